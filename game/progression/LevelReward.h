// A gift along the player's level bar. It can be taken once the bar has come so far; heroes,
// shovels and rulebooks come from here.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadUserData.h"

class Image;
class Text;

class LevelReward : public Component {
 public:
  // set in the template
  Ref<Image> cell, icon, stem;
  Ref<Text> percent;
  Ref<SceneObject> taken;
  FIELDS(cell, icon, stem, percent, taken)
  OPERATIONS(GetRewardButton)

  void SetData(const DataStruct::UserRewardData& gift, float reached);  // percent of the level
  void GetRewardButton();
  bool IsWaiting() const { return waits_; }

 private:
  DataStruct::UserRewardData data_;
  bool waits_ = false;
};
