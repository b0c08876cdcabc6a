// What ten shovels dug up, in cells; the great finds shine. All of it is granted already: OK only
// sends each to where it is kept.
#pragma once
#include <vector>

#include "game/foundation/tables/RewardData.h"
#include "game/foundation/ui/UIBase.h"

class Button;
class Text;

struct MiningFind {  // what the type of a find stands for
  enum Type { Challenge, Gold, Diamonds, Shovels, Chest, Medals, Gift };
  static int GiftKind(int gift) { return gift / 1000; }  // which wrapping it has
};

class MiningAwardItem : public Component {  // one cell, beside its RewardCell
 public:
  // set in the scene file
  Ref<SceneObject> _surper_reward_image, _surper_reward_effect;
  Ref<Image> _reward_icon;
  Ref<Text> _reward_number;
  FIELDS(_surper_reward_image, _surper_reward_effect, _reward_icon, _reward_number)

  void SetData(const DataStruct::RewardData& find);
  void Move();
  static bool IsSurperReward(const DataStruct::RewardData& find);
  static std::string GetGiftName(int gift);

 private:
  void UpRewardIcon();
  void ShowOffer(const std::string& picture, const std::string& name, vec2 size);
  DataStruct::RewardData _data;
};

class MiningAwardPopUp : public UIBase {
 public:
  static inline Ref<MiningAwardPopUp> _instance;

  // set in the scene file
  Ref<Button> sure_button;
  std::vector<Ref<MiningAwardItem>> _reward_list;
  FIELDS(sure_button, _reward_list)
  OPERATIONS(CloseRewardPlane)

  bool is_open = false;

  void Created() override { _instance = this; }
  void Started() override;
  void SetData(const std::vector<DataStruct::RewardData>& finds);
  void CloseRewardPlane();
  static bool ISSurperReward(const std::vector<DataStruct::RewardData>& finds);  // any of them

 private:
  void WaitClose() { CloseLayer(); }
};
