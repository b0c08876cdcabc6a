/*
 * Carries one spit from launch to burst. SetData has to come before SetTargetAndMove, which hands
 * the radius to the ring and starts Fly; Fly ends in Burst, which deals the damage and schedules
 * the removal.
 */
#include "game/monsters/LongRangeWeapon.h"

#include "engine/object/World.h"
#include "engine/render/Marks.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/monsters/Prey.h"

REGISTER(LongRangeWeapon, Component)

namespace {
constexpr float kSlimeFlight = .8f;  // seconds, however far
constexpr float kSlimeArc = 5;       // the height of its control point
constexpr float kRingHeight = .06f;
constexpr int kMostSplashes = 5;  // heard at a time
constexpr float kBurstIsGone = 3, kShotGone = 1;
}  // namespace

void LongRangeWeapon::SetData(int64_t hit, float range) {
  _weapon_attack = hit;
  _boom_range = range;
}

void LongRangeWeapon::SetTargetAndMove(vec3 target) {
  if (Zone* ground = _landing ? _landing->Get<Zone>() : nullptr) {
    ground->reach = _boom_range;
    ground->fills = kSlimeFlight;
  }
  StartRoutine(&LongRangeWeapon::Fly, object->Position(), target);
}

Routine LongRangeWeapon::Fly(vec3 from, vec3 to) {
  // The curve does not reach its control point: on level ground it peaks at half of kSlimeArc, 2.5
  // above the middle.
  const vec3 control = (from + to) * .5f + kUp * kSlimeArc;
  for (const double start = Time::now; Time::now < start + kSlimeFlight;) {
    object->SetPosition(
        Bezier(from, control, to, static_cast<float>(Time::now - start) / kSlimeFlight));
    if (_landing) _landing->SetPosition({to.x, to.y + kRingHeight, to.z});
    co_await NextFrame();
  }
  // The last frame of the loop falls short of the end, and Burst measures from this position.
  object->SetPosition(to);
  Burst();
}

void LongRangeWeapon::Burst() {
  PlaySplash();
  ShowEffect(BoomParticle, object->Position(), kBurstIsGone);
  if (!_is_only_one) Hit();
  _show_obj->Show(false);
  if (_landing) _landing->Show(false);
  // Hidden at once, but kept for a second; its place among the splashes is given back only in
  // Destroyed.
  World::Destroy(object, kShotGone);
}

// The tower cannot be missed.
void LongRangeWeapon::Hit() {
  if (SceneObject* tower = Tower())
    Hurt(*tower, _weapon_attack);
  else
    for (SceneObject* hero : PreyIn(Circle{object->Position(), _boom_range}))
      Hurt(*hero, _weapon_attack);
}

void LongRangeWeapon::PlaySplash() {
  if (_sound_number >= kMostSplashes) return;
  _sound_number++;
  // Marks that this one was counted, so that Destroyed does not subtract a splash that stayed
  // silent.
  _is_play_sound = true;
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::吐口水, _audioSource);
}

void LongRangeWeapon::Destroyed() {
  if (_is_play_sound) _sound_number--;
}
