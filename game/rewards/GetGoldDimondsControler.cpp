#include "game/rewards/GetGoldDimondsControler.h"

#include "engine/object/World.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(GetGoldDimondsControler, Component)

// A counter that leaves with its scene no longer ends its own sound.
void GetGoldDimondsControler::Destroyed() {
  EffectSoundManager::StopSingleSustainMusic(EffectSoundType::计数_金币);
  EffectSoundManager::StopSingleSustainMusic(EffectSoundType::计数_钻石);
}

GetGoldDimons& GetGoldDimondsControler::GetUnit() {
  Ref<SceneObject> unit;
  for (const Ref<SceneObject>& one : rwardList)
    if (one && !one->IsOn()) unit = one;
  if (!unit) {
    unit = World::Instantiate(rewardUnit, object);
    unit->SetScale(1);
    rwardList.push_back(unit);
  }
  unit->Show(true);
  return *unit->Get<GetGoldDimons>();
}

void GetGoldDimondsControler::GetGold(SceneObject* start, int64_t number) {
  GetUnit().PlayerAnim(start, Burst::Gold, number);
}
void GetGoldDimondsControler::GetDimond(SceneObject* start, int64_t number) {
  GetUnit().PlayerAnim(start, Burst::Diamonds, number);
}
void GetGoldDimondsControler::GetShovol(SceneObject* start) {
  GetUnit().PlayerAnim(start, Burst::Shovels);
}
void GetGoldDimondsControler::GetTacticalGuide(SceneObject* start) {
  GetUnit().PlayerAnim(start, Burst::Guides);
}
void GetGoldDimondsControler::GetMedal(SceneObject* start) {
  GetUnit().PlayerAnim(start, Burst::Medals);
}
void GetGoldDimondsControler::GetRoleFrag(SceneObject* start, const Sprite* picture) {
  GetUnit().PlayerAnim(start, Burst::ForHeroes, 0, picture);
}
void GetGoldDimondsControler::GetRoleEq(SceneObject* start, const Sprite* picture) {
  GetUnit().PlayerAnim(start, Burst::ForHeroes, 0, picture);
}
void GetGoldDimondsControler::GetVIP(SceneObject* start, const Sprite* picture) {
  GetUnit().PlayerAnim(start, Burst::ForInformation, 0, picture);
}
