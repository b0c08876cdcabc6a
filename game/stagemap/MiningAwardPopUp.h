// What ten shovels dug up or a sweep brought, in cells; the great finds shine. OK sends each to
// where it is kept.
#pragma once
#include <vector>

#include "game/foundation/RewardData.h"
#include "game/foundation/UIBase.h"

class Text;

struct MiningFind {
  enum Type { Challenge, Gold, Diamonds, Shovels, Chest, Medals, Gift };
};

class MiningAwardItem : public Component {  // one cell
 public:
  Ref<SceneObject> _surper_reward_effect;
  Ref<Image> _reward_icon;
  Ref<Text> _reward_number;
  FIELDS(_surper_reward_effect, _reward_icon, _reward_number)

  void SetData(const DataStruct::RewardData& find);
  void Move();

 private:
  DataStruct::RewardData _data;
};

class MiningAwardPopUp : public UIBase {
 public:
  static inline Ref<MiningAwardPopUp> _instance;
  std::vector<Ref<MiningAwardItem>> _reward_list;
  FIELDS(_reward_list)
  OPERATIONS(CloseRewardPlane)

  void Created() override { _instance = this; }
  void SetData(const std::vector<DataStruct::RewardData>& finds);
  void CloseRewardPlane();
  static bool IsSurperReward(const DataStruct::RewardData& find);
  static bool ISSurperReward(const std::vector<DataStruct::RewardData>& finds);

 private:
  bool is_open = false;
};
