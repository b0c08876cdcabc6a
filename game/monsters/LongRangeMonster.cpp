/*
 * Replaces the bite by a spit: Bite winds up, waits and rests, while Spit launches the
 * LongRangeWeapon.
 */
#include "game/monsters/LongRangeMonster.h"

#include "engine/object/World.h"
#include "game/foundation/effects/Effects.h"
#include "game/monsters/LongRangeWeapon.h"

REGISTER(LongRangeMonster, CommonMonsterBase)

namespace {
constexpr float kFillsItsCheeks = .6f, kRests = 1;  // seconds
constexpr float kSplash = 3;                        // units
}  // namespace

Routine LongRangeMonster::Bite(Ref<SceneObject> target) {
  WindUp(*target);
  // Fixed before the wait, so a hero who moves on during the .6 seconds can escape.
  const vec3 aim = target->Position();
  co_await Seconds(kFillsItsCheeks);
  // Without a spit the rest still follows, and is_attack is released.
  if (target && IsAwake()) Spit(aim);
  co_await Seconds(kRests);
  is_attack = false;
  _target_obj = target;
}

void LongRangeMonster::Spit(vec3 aim) {
  Face(aim);
  SceneObject* spit =
      World::Instantiate(_weapon_obj, object->Position() + kUp, kNoTurn, AllBullet());
  auto weapon = spit->Get<LongRangeWeapon>();
  weapon->SetData(_attack_number, kSplash);
  weapon->_is_only_one = _is_only_one_target;
  weapon->SetTargetAndMove(aim);
}
