// Several rewards under a title. They are paid when the player takes them, by OK or by a tap beside
// the card, and then fly to where they are kept. What a season has earned comes with its best wave;
// what tasks have earned is paid before, and only shown.
#pragma once
#include <functional>
#include <vector>

#include "game/foundation/ui/UIBase.h"
#include "game/rewards/Reward.h"

class Rect;
class Text;

class GeneralRewardPopUp : public UIBase {
 public:
  static inline Ref<GeneralRewardPopUp> _instance;
  // set in the scene file
  Ref<Text> title_text;
  Ref<SceneObject> clone_parent, clone_obj;  // the list, and the template of its cells
  Ref<Rect> rewardList;                      // its window; gives way to the season's words
  Ref<Text> seasonTimeTipText, seasonDataTipText, seasonLayerTipText;
  Ref<SceneObject> picture;  // where the season's words would be
  FIELDS(title_text, clone_parent, clone_obj, rewardList, seasonTimeTipText, seasonDataTipText,
         seasonLayerTipText, picture)
  OPERATIONS(ClosePlane)

  bool is_open = false;

  void Created() override { _instance = this; }
  // taken: called when the rewards are paid. While another one shows, nothing happens.
  void OpenPlane(const std::string& title, std::vector<Reward> rewards, std::function<void()> taken,
                 bool isSeasonRewards = false);
  void ShowPayOfTasks(std::vector<Reward> paid);
  void ClosePlane();

 private:
  void SetData();
  void SeasonRewards(bool on);
  Routine RewardAnimal();
  void WaitClose();
  void Clear();

  struct Row {
    Reward reward;
    Ref<SceneObject> cell;
  };
  std::vector<Row> reward_list;
  std::function<void()> close_back;
  bool isPaid_ = false;
  bool seasonShown_ = false;
  vec2 listPlace_{0}, listSize_{0};  // without the season's words
};
