#include "game/heroes/kinds/AnimalControl.h"

#include "engine/animation/Animator.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Chance.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/Enemies.h"

REGISTER(AnimalControl, Component)

namespace {
constexpr float kLooksAbout = .5f, kPetLooksEvery = .2f;  // seconds
constexpr float kPuffShows = 1;
constexpr float kLeash = 2;          // units that he may go before it follows
constexpr float kFollowRate = 2.5f;  // of the way, each second
constexpr float kStands = .01f;      // units per second
}  // namespace

void AnimalControl::Started() {
  object->SetRotation(_move_target->Rotation());
  ShowEffect(Skill_obj, object->Position(), kPuffShows);
  EffectSoundManager::PlayOwn(Source);
  Before = _move_target->Position();
  FollowRadius = glm::distance(object->Position(), Before) + kLeash;
  StartRoutine(&AnimalControl::FindTarget);
}

Routine AnimalControl::FindTarget() {
  co_await Seconds(kLooksAbout);
  while (!_is_open_attack) {
    const std::vector<SceneObject*> near =
        LiveEnemiesWithin(_move_target->Position(), _attack_range);
    if (near.empty()) {
      co_await Seconds(kPetLooksEvery);
      continue;
    }
    const vec3 target = Chance::Pick(near)->Position();
    object->LookAt({target.x, object->Position().y, target.z});
    _is_open_attack = true;
  }
}

void AnimalControl::Update() {
  const float speed = _is_open_attack ? Charge() : Follow();
  if (AnimalAnimator) AnimalAnimator->SetFloat("Speed", speed);
  const bool runs = speed > kStands;
  if (RunParticleSystem && RunParticleSystem->IsPlaying() != runs)
    runs ? RunParticleSystem->Play() : RunParticleSystem->Stop();
}

float AnimalControl::Charge() {
  const float way = sprintSpeed * Time::delta;
  object->Move(object->Forward() * way);
  sprintDistance += way;
  if (sprintDistance >= sprintDistanceMax) World::Destroy(object);
  return sprintSpeed;
}

float AnimalControl::Follow() {
  const SceneObject& hero = *_move_target;
  const vec3 here = object->Position(), there = hero.Position();
  const float heroSpeed = glm::distance(there, std::exchange(Before, there)) / Time::delta;
  follows_ |= glm::distance(here, there) > FollowRadius;
  if (!follows_) return 0;
  const vec3 place = there - hero.Forward() * before + hero.Right() * right;
  object->LookAt({place.x, here.y, place.z});
  object->SetPosition(Lerp(here, place, kFollowRate * Time::delta));
  return heroSpeed;
}

void AnimalControl::TriggerEnter(SceneObject& other) {
  if (!_is_open_attack) return;
  HitEnemy(other, {ToInt64(_add_attack * static_cast<float>(_struct_data.Attack)),
                   DataStruct::RoleType::Role_Magicboy});
}
