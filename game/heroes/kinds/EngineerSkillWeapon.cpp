/*
 * A mine passes through three stages: a hop driven frame by frame, a search for an enemy, and a
 * chase steered from Update. SetWeaponData starts the hop, and the landing starts the timers and
 * the search. A touch once it is armed, or the end of its time, makes it burst.
 */
#include "game/heroes/kinds/EngineerSkillWeapon.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/Enemies.h"
#include "game/monsters/Enemy.h"

REGISTER(EngineerSkillWeapon, Component)

namespace {
// units: heights, and to any side.
constexpr float kThrownFrom = 2, kThrownOver = 5, kThrownFar = 3;
constexpr int kHopFrames = 30;    // of which the last is the ground's
constexpr float kRunSpeed = 10;   // twice a zombie's: one sees them walk
constexpr float kSeeksEvery = 1;  // seconds
}  // namespace

void EngineerSkillWeapon::Created() {
  _nav_agent = Get<Agent>();
  // Standing still, the agent doesn't pull against Hop, which sets the position itself.
  _nav_agent->speed = 0;
}

void EngineerSkillWeapon::SetWeaponData(const DataStruct::RolesStruct& hero) {
  _attack_range = hero.Boom;
  _weapon_attack = hero.Attack;
  _run_range = hero.Attack_Distance;
  const vec2 aside = Chance::InCircle() * kThrownFar;
  // Taken before the mine is lifted, so that it lands at the height where it was made.
  const vec3 landing = object->Position() + vec3(aside.x, 0, aside.y);
  object->Move(kUp * kThrownFrom);
  SetTargetAndMove(landing);
}

void EngineerSkillWeapon::SetTargetAndMove(vec3 landing) {
  StartRoutine(&EngineerSkillWeapon::Hop, landing);
}

Routine EngineerSkillWeapon::Hop(vec3 landing) {
  // `top` only bends the path. Thrown from 2 units up to a landing at 0, it lies at 6, yet halfway
  // the mine is 3.5 units up.
  const vec3 start = object->Position(), top = (start + landing) * 0.5f + kUp * kThrownOver;
  for (int frame = 1; frame < kHopFrames; frame++) {
    object->SetPosition(Bezier(start, top, landing, static_cast<float>(frame) / kHopFrames));
    co_await NextFrame();
  }
  // Both times count from the landing, however long the hop took.
  CallLater(&EngineerSkillWeapon::BoomMine, _duration_time);
  CallLater(&EngineerSkillWeapon::Arm, _activation_time);
  has_landed_ = true;
  _animation_obj->Play("idle");
  StartRoutine(&EngineerSkillWeapon::SeekMonster);
}

Routine EngineerSkillWeapon::SeekMonster() {
  while (true) {
    const std::vector<SceneObject*> near = LiveEnemiesWithin(object->Position(), _run_range);
    if (!near.empty()) {
      // Picked by chance, so mines that land together can go after different enemies.
      _target_obj = Chance::Pick(near);
      break;
    }
    co_await Seconds(kSeeksEvery);
  }
}

void EngineerSkillWeapon::Update() {
  if (!has_landed_) return;
  // It runs on after who hides, and meets him as he shows up.
  const bool hasLost = !_target_obj || _target_obj->Get<Enemy>()->_is_death;
  // Without the second check, each frame without a target would start a search, past the wait of a
  // second.
  if (hasLost && !IsRoutineRunning(&EngineerSkillWeapon::SeekMonster)) {
    _target_obj = nullptr;
    StartRoutine(&EngineerSkillWeapon::SeekMonster);
  }
  RunAt(_target_obj ? kRunSpeed : 0);
  if (_target_obj) _nav_agent->SetDestination(_target_obj->Position());
}

void EngineerSkillWeapon::RunAt(float speed) {
  // The animation changes only when the speed does, not on every frame.
  if (std::exchange(_nav_agent->speed, speed) != speed)
    _animation_obj->Play(speed > 0 ? "turn" : "idle");
}

void EngineerSkillWeapon::Touch(SceneObject& other) {
  // Enter, stay and exit all lead here. An enemy who already touches the mine as it is armed sends
  // no new enter, but his stay sets it off.
  if (_is_activation && IsLiveEnemy(other)) BoomMine();
}

void EngineerSkillWeapon::BoomMine() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::爆炸_小);
  // A factor of 1.5 and an attack of 40 give 60.
  const int64_t damage = ToInt64(_add_attack * static_cast<float>(_weapon_attack));
  Explode(object->Position(), _attack_range, {damage, DataStruct::RoleType::Role_Engineer},
          BommParticle);
  World::Destroy(object);
}
