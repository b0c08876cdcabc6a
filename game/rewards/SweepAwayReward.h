// What a sweep of a survival chapter brought: a cell for each reward, uncovered one after the
// other. All of it is paid already; the button only sends each to where it is kept.
#pragma once
#include <vector>

#include "game/foundation/ui/UIBase.h"

class Button;

struct SweepAwayRewardStruct {
  int _type = 0;          // 1 gold, 2 gems, 3 shovels, 4 one chest, 5 medals
  int _number = 0;        // how many; of a chest its id
  Ref<SceneObject> _obj;  // its cell
};

class SweepAwayReward : public UIBase {
 public:
  static inline Ref<SweepAwayReward> _instance;

  // set in the scene file
  Ref<SceneObject> reward_parent, reward_obj;  // the cells, and their template
  Ref<SceneObject> firework_effect;
  Ref<Button> receive_button;
  FIELDS(reward_parent, reward_obj, firework_effect, receive_button)
  OPERATIONS(CloseRewardPlane)

  bool is_open_rewardpalne = false;
  std::vector<SweepAwayRewardStruct> reward_list;

  void Created() override { _instance = this; }
  void Started() override;
  void OpenRewardPlane(std::vector<SweepAwayRewardStruct> _reward_list);
  void CloseRewardPlane();

 private:
  void SetData(std::vector<SweepAwayRewardStruct> rewards);
  void CloneReward(SweepAwayRewardStruct& reward);
  Routine RewardOpenAnimal();
  void RewardReceiveAnimal();
  void DestroyRewardData();
};
