/*
 * Lets a trap lie, arm itself and spring once. Started sets two clocks, one for arming and one for
 * the end; a live enemy who enters in between sets off BoomTarp, which catches all live enemies in
 * range and destroys the trap.
 */
#include "game/heroes/kinds/HunterTrap.h"

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/Enemies.h"

REGISTER(HunterTrap, Component)

namespace {
constexpr float kTrapSize = 3;
constexpr float kTrapBurstShows = 2;             // seconds
constexpr float kSlowFactor = .5f, kSlowed = 5;  // of their speed; for so many seconds
constexpr float kHeld = 3;
}  // namespace

void HunterTrap::Started() {
  const SceneObject* model =
      LoadTemplate(Holds() ? "Prefab/Role/Weapon/009/2" : "Prefab/Role/Weapon/009/1");
  World::Instantiate(model, object->Position(), kNoTurn, object)->SetScale(kTrapSize);
  // TrapSustainTime has to be longer than _trigger_time, or the trap is gone before it can catch
  // anybody. Both are 1 by default, so whoever lays it sets the first.
  CallLater(&HunterTrap::Arm, _trigger_time);
  World::Destroy(object, TrapSustainTime);
}

void HunterTrap::TriggerEnter(SceneObject& other) {
  if (armed_ && IsLiveEnemy(other)) BoomTarp();
}

void HunterTrap::BoomTarp() {
  // Disarmed first, so that a second enemy entering before the object is gone cannot spring it
  // again.
  armed_ = false;
  EffectSoundManager::PlaySingleMusic(Holds() ? EffectSoundType::陷阱_固定
                                              : EffectSoundType::陷阱_减速);
  ShowEffect(Range_buffeffect, object->Position(), kTrapBurstShows);
  for (SceneObject* enemy : LiveEnemiesWithin(object->Position(), _trigger_range)) {
    if (Holds())
      SlowEnemy(*enemy, 0, kHeld, Stop_buffeffect);
    else
      SlowEnemy(*enemy, kSlowFactor, kSlowed, Slow_buffeffect);
    ShowEffect(Trigger_buffeffect, enemy->Position(), kTrapBurstShows);
  }
  World::Destroy(object);
}
