// One announcement: its text, and what comes with it. The things are paid when the player takes
// them, once for each id.
#pragma once
#include "game/progression/UINoticeControl.h"

class UINoticePopUp : public UIBase {
 public:
  static inline Ref<UINoticePopUp> _instance;

  // set in the scene file
  Ref<Text> notice_title_text;
  Ref<SceneObject> have_reward_plane, nohave_reward_plane;  // one of them shows
  Ref<Text> have_notice_des_text, nohave_notice_des_text;   // they scroll when they are long
  Ref<SceneObject> have_receive_button, received;           // one of them shows
  std::vector<Ref<RewardCell>> reward_list;
  FIELDS(notice_title_text, have_reward_plane, nohave_reward_plane, have_notice_des_text,
         nohave_notice_des_text, have_receive_button, received, reward_list)
  OPERATIONS(ClosePlane, ReceiveOnClick)

  void Created() override { _instance = this; }
  void OpenPlane(const NoticeDataStruct& data);
  void ClosePlane();
  void ReceiveOnClick();

 private:
  void SetData();
  NoticeDataStruct _data;
};
