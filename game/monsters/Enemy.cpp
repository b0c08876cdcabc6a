/*
 * Keeps the slow, the weakness and the stun of an enemy, each with its seconds left. WearOff
 * counts down the first two and SleepsOn the stun, so both have to be called for the effects to
 * end by themselves. Signs are destroyed with their effect or by EndBuffs.
 */
#include "game/monsters/Enemy.h"

#include <algorithm>

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/time/Timers.h"
#include "game/foundation/effects/Effects.h"

REGISTER(Enemy, Component)

namespace {

constexpr float kRepelled = 3.5f, kSignComes = .5f;  // seconds

void End(const Ref<SceneObject>& effect) {
  if (effect) World::Destroy(effect);
}

}  // namespace

// ------------------------------------------------------------------------------- slow and weak
void Enemy::DownMonsterSpeed(float factor, float seconds, SceneObject* sign) {
  // A new slow replaces factor and time even if it is weaker: .3 for 5 seconds followed by .8 for
  // 1 leaves .8 for 1 second.
  End(_down_speed_obj);
  _down_speed_obj = sign;
  AddBuffByObj(sign);
  pace_ = factor;
  slow_left_ = seconds;
}

void Enemy::RecoverMonsterSpeed() { pace_ = 1; }

void Enemy::DeepenDamage(float factor, float seconds) {
  _hit_scale = factor;
  weak_left_ = seconds;
}

// Exact where it can be: a blow as large as all its life leaves nothing.
int64_t Enemy::Felt(int64_t damage) const {
  // A float holds 24 bits of a whole number, so 16777217 would come back as 16777216 and leave one
  // life.
  return _hit_scale == 1 ? damage : ToInt64(_hit_scale * static_cast<float>(damage));
}

void Enemy::WearOff() {
  if (slow_left_ > 0 && CountDown(slow_left_)) {
    RecoverMonsterSpeed();
    End(_down_speed_obj);
  }
  if (CountDown(weak_left_)) _hit_scale = 1;
}

// ------------------------------------------------------------------------------------- stunned
void Enemy::Stun(float seconds) {
  SleepMonster();
  // The longer stun wins: with 3 seconds left, one of 1 changes nothing.
  stun_left_ = std::max(stun_left_, seconds);
}

bool Enemy::SleepsOn() {
  if (stun_left_ <= 0) return false;
  if (CountDown(stun_left_)) ActivationMonster();
  return true;
}

void Enemy::ActivationMonster() {
  is_ActivationState = true;
  stun_left_ = 0;
  End(_revive_effect);
}

void Enemy::Repel(vec3 from, float units, SceneObject* sign) {
  const vec3 stood = object->Position();
  object->Move(Normalized(stood - from) * units);
  ShowFlight(object, stood);
  Stun(kRepelled);
  StartRoutine(&Enemy::SetReviveEffect, Ref<SceneObject>(sign));
}

Routine Enemy::SetReviveEffect(Ref<SceneObject> effect) {
  co_await Seconds(kSignComes);
  // It may have been woken, or have died, during the wait; then no sign appears.
  if (!effect || stun_left_ <= 0 || _is_death) co_return;
  End(_revive_effect);
  _revive_effect = World::Instantiate(effect, object->Position());
}

// ------------------------------------------------------------------------------------- effects
void Enemy::AddBuffByObj(SceneObject* effect) {
  std::erase_if(_buff_list, [](const Ref<SceneObject>& one) { return !one; });
  if (effect) _buff_list.push_back(effect);
}

void Enemy::EndBuffs() {
  for (const auto& effect : _buff_list) End(effect);
  End(_revive_effect);
}
