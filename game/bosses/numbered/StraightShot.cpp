/*
 * Moves a shot straight ahead and destroys it once it has flown its range or, unless it pierces,
 * at its first hit.
 */
#include "game/bosses/numbered/StraightShot.h"

#include "engine/object/World.h"
#include "game/foundation/effects/Effects.h"
#include "game/monsters/Prey.h"

REGISTER(StraightShot, Component)

namespace {
constexpr float kEffectStays = 2;  // seconds
}

void StraightShot::Launch(vec3 towards, float range, int64_t attack) {
  object->SetForward(towards);
  range_ = range;
  attack_ = attack;
}

void StraightShot::Update() {
  const float way = FlySpeed * Time::delta;
  object->Move(object->Forward() * way);
  UsedFlyDis += way;
  // The range is 0 until Launch, so an unlaunched shot goes in its first Update.
  if (UsedFlyDis >= range_) World::Destroy(object);
}

void StraightShot::TriggerEnter(SceneObject& other) {
  const bool isPrey = other.HasTag("Player") || other.HasTag("DefenseTower");
  // Where Hurt returns false, the shot flies on without an effect.
  if (!isPrey || !Hurt(other, attack_)) return;
  ShowEffect(trigger_Effect, object->Position(), kEffectStays);
  if (!pierces_) World::Destroy(object);
}
