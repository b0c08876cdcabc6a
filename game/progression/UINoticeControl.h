// Announcements of the publisher: a button beside the map, a list of them, and an entry's card with
// its text and the things that come with it. What was taken is remembered by the entry's id.
#pragma once
#include <string>
#include <vector>

#include "game/foundation/ui/UIBase.h"
#include "game/rewards/Reward.h"

class RewardCell;
class Text;

struct NoticeDataStruct {
  std::string _onceID, _title_str, _content_str;
  std::vector<Reward> _notice_reward_list;
  bool _is_receive_reward = false;

  bool WaitsForClaim() const { return !_is_receive_reward && !_notice_reward_list.empty(); }
};

// A row of the list. Its button opens the card.
class UINoticeItem : public Component {
 public:
  // set in the template
  Ref<Text> _tiele_text;
  std::vector<Ref<RewardCell>> reward_list;
  Ref<SceneObject> redpoint, received;
  FIELDS(_tiele_text, reward_list, redpoint, received)
  OPERATIONS(OnClick)

  NoticeDataStruct _data;

  void SetData(NoticeDataStruct data);
  void OnClick();
};

class UINoticeControl : public UIBase {
 public:
  static inline Ref<UINoticeControl> _instance;

  // set in the scene file
  Ref<SceneObject> notice_button, notice_redpoint;   // beside the map
  Ref<SceneObject> notice_item_parent, notice_item;  // the list, and the template of its rows
  FIELDS(notice_button, notice_redpoint, notice_item_parent, notice_item)
  OPERATIONS(OpenPlane, ClosePlane)

  void Created() override { _instance = this; }
  void Started() override { UpdateData(); }
  void UpdateData();  // the news have come
  void OpenPlane();
  void ClosePlane();
  void ReceiveReward(const std::string& onceid);  // its things were taken

 private:
  void UpRedPoint();
  std::vector<Ref<UINoticeItem>> rows_;
};

// As many rewards as there are cells; the others are hidden.
void ShowRewards(const std::vector<Ref<RewardCell>>& cells, const std::vector<Reward>& rewards);
