// The gifts on the road of all levels: a plate at the bar, grey and violet until the bar comes so
// far.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/foundation/tables/RoleType.h"

class Image;
class Sprite;
class Text;

class BaseDeUnit : public Component {
 public:
  // set in the template
  Ref<Image> BgImage;  // the plate
  const Sprite *reached_sprite = nullptr, *ahead_sprite = nullptr;
  Ref<Text> rewardProText, rewardName;
  Ref<SceneObject> blackLine, yellowLine;  // from the bar to the plate
  FIELDS(BgImage, reached_sprite, ahead_sprite, rewardProText, rewardName, blackLine, yellowLine)

  int LocalLevel = 0, Index = 0;  // the level and, from 1, the place among its gifts

  virtual void SetData(const DataStruct::UserRewardData& data, bool isReached);
  virtual void GetText();
  virtual void SetModelScaleZero() {}

 protected:
  virtual void ShowReached(bool isReached);
  std::string RewardText() const;
};

// Gold, chests and the like: picture and name.
class DeUnitNoModel : public BaseDeUnit {
 public:
  Ref<Image> icon;
  FIELDS(icon)
  void SetData(const DataStruct::UserRewardData& data, bool isReached) override;
};

// A hero: he turns on his plate, beside his weapon, his strength and a word about him.
class DeUnitModel : public BaseDeUnit {
 public:
  Ref<SceneObject> clockNode, unclockNode;  // shown before and after he is reached
  Ref<Text> weapenName, hpText, attakText, DesSpaceText;
  Ref<SceneObject> stand;  // where he stands
  FIELDS(clockNode, unclockNode, weapenName, hpText, attakText, DesSpaceText, stand)

  Ref<SceneObject> modelObjb;

  void SetData(const DataStruct::UserRewardData& data, bool isReached) override;
  void GetText() override;
  void SetModelScaleZero() override;
  void Update() override;

 protected:
  void ShowReached(bool isReached) override;

 private:
  void PutUp();
  DataStruct::RoleType dataType{};
};
