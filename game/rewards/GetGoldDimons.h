// One burst of icons on its way. Free again when it is hidden.
#pragma once
#include "engine/object/Component.h"

class Particles;
class Sprite;
class Text;

enum class Burst { Gold = 1, Diamonds, Shovels, Guides, Medals, ForHeroes, ForInformation = 8 };

class GetGoldDimons : public Component {
 public:
  // set in the scene file
  Ref<SceneObject> goldObj, dimondsObj;  // markers at the two counters, beside the units
  const Sprite *goldSprite = nullptr, *dimondsSprite = nullptr, *shovelSprite = nullptr,
               *TacticalGuide = nullptr, *madelSprite = nullptr;
  Ref<SceneObject> goldPartic, dimondsPartic;
  FIELDS(goldObj, dimondsObj, goldSprite, dimondsSprite, shovelSprite, TacticalGuide, madelSprite,
         goldPartic, dimondsPartic)
  OPERATIONS(UnitMove)

  void PlayerAnim(SceneObject* start, Burst kind, int64_t number = 0,
                  const Sprite* picture = nullptr);
  void UnitMove();  // the burst's clip calls it at its end

 private:
  void FlyToCounter(bool gold);
  void FlyToTab(int tab);
  Burst kind_ = Burst::Gold;
  int64_t before_ = 0;  // what the counter showed
};
