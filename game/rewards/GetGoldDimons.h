// One burst of icons on its way: they jump out of what was won, fly to a counter or a tab and
// vanish in it. The unit is free again when it is hidden.
#pragma once
#include "engine/object/Component.h"

class Particles;
class Sprite;

// The last two bring a picture of their own.
enum class Burst { Gold = 1, Diamonds, Shovels, Guides, Medals, ForHeroes, ForInformation = 8 };

class GetGoldDimons : public Component {
 public:
  enum class Flight { Gold = 1, Diamonds, Shovels, ToHeroes, ToMap, ToInformation };

  // set in the scene file
  Ref<SceneObject> goldObj, dimondsObj;  // markers at the two counters, beside the units
  const Sprite *goldSprite = nullptr, *dimondsSprite = nullptr, *shovelSprite = nullptr,
               *TacticalGuide = nullptr, *madelSprite = nullptr;
  Ref<Particles> goldPartic, dimondsPartic;  // at the counters, on arrival
  FIELDS(goldObj, dimondsObj, goldSprite, dimondsSprite, shovelSprite, TacticalGuide, madelSprite,
         goldPartic, dimondsPartic)
  OPERATIONS(UnitMove)

  Flight type = Flight::Gold;
  int64_t lastGoldNumber = 0, lastDimondNumber = 0;  // before the gain: where the counting begins

  void PlayerAnim(SceneObject* start, Burst kind, int64_t number = 0,
                  const Sprite* picture = nullptr);
  void UnitMove();  // the burst's clip calls it at its end

 private:
  const Sprite* PictureOf(Burst kind, const Sprite* given) const;
  void Fly(vec3 goal, vec3 landing, std::function<void()> arrived);
  void FlyToTab(int tab, std::function<void()> arrived);
  void FlyShovels();
  void GoldArrives();
  void DiamondsArrive();
};
