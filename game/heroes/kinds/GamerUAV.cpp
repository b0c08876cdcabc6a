/*
 * Runs a hero's drone as a machine of four states: at home, on the way, over its target,
 * returning. Update moves the drone each frame, while one routine looks for enemies and drops and
 * another shoots. They meet in _point_target: the search sets or clears it, Update turns home when
 * it is gone, and the shooting ends with it. Follow has to come before Started, which already
 * reads the gamer's data.
 */
#include "game/heroes/kinds/GamerUAV.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Chance.h"
#include "game/battle/drops/DropItemData.h"
#include "game/battle/drops/DropItemManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/kinds/GamerLogic.h"

REGISTER(GamerUAV, Component)

namespace {

constexpr float kCircle = 3;        // units
constexpr float kTurnsBy = 165;     // degrees, each second
constexpr float kFliesBy = .25f;    // units, each frame
constexpr float kGathers = .1f;     // of the way to its place on the circle, each frame
constexpr float kOver = 2;          // ... from its target, seen from above: it hovers there
constexpr float kInReach = 5;       // ... it shoots on the way
constexpr float kLooksEvery = .2f;  // seconds
constexpr float kChest = 1.5f;      // the gamer's, above the ground
constexpr float kFetchRange = 14;

constexpr int kLargeLevel = 7;  // the weapon level whose drone is twice as big

}  // namespace

// ----------------------------------------------------------------------------------------- life
void GamerUAV::Started() {
  InitUAV();
  StartRoutine(&GamerUAV::FindTarget);
  // Only a drone that is shown can start waiting. It stays hidden for as long as `_is_land` is
  // set, then Update lets it out; one that was hidden from the start needs a call of FlyOut.
  waits_ = _rotate_target->IsOn() && IsGamerInTheAir();
  if (waits_) _rotate_target->Show(false);
}

bool GamerUAV::IsGamerInTheAir() const {
  const RoleController* hero = _gamer->_role_controller;
  return hero && hero->_is_land;
}

void GamerUAV::Follow(GamerLogic& gamer) {
  const bool isNew = !_gamer;
  _gamer = &gamer;
  _move_target = gamer.object;
  object->SetParent(gamer.object->Parent());  // it goes when he does
  // Without a target it flies to its new gamer; left in AtHome, it would jump there in one frame.
  // With a target it goes on fighting.
  if (!isNew && !_point_target) ChangeUAVState(State::Returning);
}

void GamerUAV::InitUAV() {
  const int level = _gamer->_role_data.Weapon_Level;
  const SceneObject* model =
      LoadTemplate("Prefab/Role/Bullet/Gamer/Weapon/Weapon012_" + std::to_string(level));
  if (model)
    World::Instantiate(model, _rotate_target->Child(0))->SetScale(level == kLargeLevel ? 2 : 1);
}

void GamerUAV::FlyOut() {
  if (_rotate_target->IsOn()) return;
  _rotate_target->SetPosition(_move_target->Position() + kUp * kChest);
  _rotate_target->Show(true);
}

void GamerUAV::UAVDeath() {
  // The flag ends Update, and stopping the routines ends search and shots. The object itself is
  // not destroyed here.
  _is_death = true;
  StopAllRoutines();
  _UAV_Animator->Play("Die");
}

// --------------------------------------------------------------------------------------- flying
vec3 GamerUAV::Home() const { return _move_target->Position() + kUp * kHeight; }

// Takes the drone's own height, so distances to this point are level ones and a drone on its way
// neither climbs nor sinks.
vec3 GamerUAV::AboveTarget() const {
  const vec3 target = _point_target->Position();
  return {target.x, object->Position().y, target.z};
}

bool GamerUAV::IsNear(vec3 point) const {
  return glm::distance(object->Position(), point) <= kOver;
}

void GamerUAV::FlyTo(vec3 point) {
  // A step of .25 is much shorter than the 2 units of IsNear, so the drone cannot leap over its
  // goal and swing back and forth.
  object->Move(Normalized(point - object->Position()) * kFliesBy);
}

// All drones of a gamer turn together, evenly spread, so that they can be counted: over her head as
// well as over an enemy.
void GamerUAV::Circle() {
  const auto& all = _gamer->_UAV_list;
  // The index gives each drone its share of the circle: the second of three starts at 120 degrees,
  // and the common clock adds the same turn to all. The drone has to be in the list, which also
  // keeps the division from being by zero.
  const auto mine = std::find(all.begin(), all.end(), this) - all.begin();
  const float heading = 360.f * static_cast<float>(mine) / static_cast<float>(all.size()) +
                        static_cast<float>(std::fmod(Time::now * kTurnsBy, 360.));
  _rotate_move_target = AngleAxis(heading, kUp) * kRight * kCircle;
  // Each frame covers a tenth of what is left, so after ten frames about a third remains (.9^10 =
  // .35). This turns a jump of the centre into a glide.
  _rotate_target->SetLocalPosition(
      Lerp(_rotate_target->LocalPosition(), _rotate_move_target, kGathers));
}

void GamerUAV::CircleAround(vec3 point) {
  // Moving the centre carries the visible drone along, so its place is read first and put back
  // afterwards. Circle then draws it in to the new ring.
  const vec3 seen = _rotate_target->Position();
  object->SetPosition(point);
  _rotate_target->SetPosition(seen);
}

void GamerUAV::Update() {
  if (_is_death) return;
  if (waits_ && !IsGamerInTheAir()) waits_ = false, FlyOut();
  // These two states use the target in the switch below, so they have to be left before it when
  // the target is gone.
  const bool hasLostIt = _move_state == State::OnTheWay || _move_state == State::OverTarget;
  if (hasLostIt && !_point_target) ChangeUAVState(State::Returning);
  Circle();
  switch (_move_state) {
    case State::AtHome:
      object->SetPosition(Home());
      break;
    case State::OnTheWay:
      if (IsNear(AboveTarget())) return ChangeUAVState(State::OverTarget);
      if (glm::distance(object->Position(), AboveTarget()) < kInReach) StartShooting();
      FlyTo(AboveTarget());
      break;
    case State::OverTarget: {
      // The centre is put over the enemy in each frame, so this is met only when he has moved more
      // than 2 units since the last one.
      if (!IsNear(AboveTarget())) return ChangeUAVState(State::OnTheWay);
      const vec3 target = AboveTarget();
      object->SetPosition({target.x, Home().y, target.z});
      break;
    }
    case State::Returning:
      if (!IsNear(Home())) return FlyTo(Home());
      CircleAround(Home());
      // A target left here would pass in ChooseTarget as already chosen, and the drone would stay
      // at home with the enemy in range.
      _point_target = nullptr;
      _move_state = State::AtHome;
      break;
  }
}

void GamerUAV::ChangeUAVState(State state) {
  _move_state = state;
  if (state == State::OverTarget) {
    // Shots begun on the way keep their rhythm, as a running routine is not started again.
    StartShooting();
    CircleAround(AboveTarget());
  } else {
    StopRoutine(&GamerUAV::AttackTarget);
  }
}

// ------------------------------------------------------------------------------------- fighting
Routine GamerUAV::FindTarget() {
  while (true) {
    ChooseTarget();
    FetchDrops();
    co_await Seconds(kLooksEvery);
  }
}

void GamerUAV::ChooseTarget() {
  // Off guard the target is just dropped; Update sees that and sends the drone home.
  if (!_gamer->IsOnGuard()) return void(_point_target = nullptr);
  const std::vector<SceneObject*> near = LiveEnemiesWithin(_move_target->Position() + kUp * kChest,
                                                           _gamer->_role_data.Attack_Distance);
  // It stays with its enemy while he lives and is in range. The range is measured from the gamer,
  // so a fleeing enemy cannot draw the drone ever farther away.
  if (std::find(near.begin(), near.end(), _point_target.get()) != near.end()) return;
  if (near.empty())
    _point_target = nullptr;
  else
    SetAttackTarget(Chance::Pick(near));
}

void GamerUAV::SetAttackTarget(SceneObject* enemy) {
  if (!enemy || enemy == _point_target) return;
  // Stored before SendAll, so that a call back here with the same enemy would end at the check
  // above.
  _point_target = enemy;
  _gamer->SendAll();
  ChangeUAVState(State::OnTheWay);
}

void GamerUAV::FetchDrops() {
  if (!DropItemManage::_instance || !_gamer->_is_join) return;
  // One that is taken leaves the list.
  const std::vector<Ref<SceneObject>> drops = DropItemManage::_instance->Drops();
  for (const Ref<SceneObject>& drop : drops) {
    DropItemData* item = drop ? drop->Get<DropItemData>() : nullptr;
    const bool isMine = item && item->_drop_type != DropType::CHEST;
    // Measured from the drone, so it also gathers around an enemy it hovers over. From 4 units up,
    // 14 units reach about 13.4 along the ground.
    if (isMine && glm::distance(drop->Position(), object->Position()) < kFetchRange)
      item->SetTargetAndGet(object);
  }
}

void GamerUAV::StartShooting() {
  // Update asks for this in each frame within reach; a second routine would add its own shots to
  // those of the first.
  if (!IsRoutineRunning(&GamerUAV::AttackTarget)) StartRoutine(&GamerUAV::AttackTarget);
}

Routine GamerUAV::AttackTarget() {
  while (_point_target) {
    Shoot();
    co_await Seconds(_gamer->_role_data.Attack_Rate);
  }
}

void GamerUAV::Shoot() {
  SceneObject& muzzle = *_bullet_effect->object;
  muzzle.SetPosition(_rotate_target->Position());
  muzzle.LookAt(_point_target->Position() + kUp);
  _bullet_effect->Play();
  _gamer->PlayShot(EffectSoundType::武器_手枪, _audioSource);
  // The hit is dealt at once; the effect above is only what is seen of it.
  HitEnemy(*_point_target, {_gamer->DroneAttack(), DataStruct::RoleType::Role_Player});
}
