/*
 * Moves the monster by a routine of three clips instead of a steady run. Chase and Wander both
 * start Hop, and IsBusy holds for as long as it runs.
 */
#include "game/monsters/JumpMonster.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/navigation/Agent.h"

REGISTER(JumpMonster, CommonMonsterBase)

namespace {
constexpr float kAlmostOver = .8f;           // part of a clip
constexpr float kFlies = .2f, kLands = .2f;  // seconds
constexpr float kBurst = 15;                 // times its speed
}  // namespace

void JumpMonster::StartDetectionPlayer() {
  CommonMonsterBase::StartDetectionPlayer();
  StopFind();  // each leap picks its own way
}

Routine JumpMonster::Hop() {
  FindPlayer();
  _mesh_agent->speed = 0;
  _animation->Restart("Run");
  co_await Until(
      [this] { return !_animation->IsPlaying("Run") || _animation->Progress() >= kAlmostOver; });
  if (!IsAwake()) co_return;
  // The target was chosen before the crouch; a held monster plays the leap on the spot.
  _mesh_agent->speed = IsHeld() ? 0 : RunSpeed() * kBurst + _add_speed;
  _animation->Restart("Run2");
  co_await Seconds(kFlies);
  // The speed halves each frame, so the burst dies away within a few frames.
  while (_animation->IsPlaying("Run2") && _animation->Progress() < kAlmostOver) {
    _mesh_agent->speed /= 2;
    co_await NextFrame();
  }
  _mesh_agent->speed = 0;
  if (!IsAwake()) co_return;
  _animation->Restart("Run3");
  co_await Seconds(kLands);
}

void JumpMonster::Strike(SceneObject& target) {
  const vec3 way = target.Position() - object->Position();
  // Reach is compared by squared distance, hence the dot product.
  if (IsInReach({&target, glm::dot(way, way)})) CommonMonsterBase::Strike(target);
}
