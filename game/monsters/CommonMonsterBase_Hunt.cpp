/*
 * Runs the hunt in two routines that StartDetectionPlayer starts. DetectionPlayer looks round
 * every 0.1 seconds and chooses between roaming, chasing, lurking and biting; SeekPlayer just as
 * often sends the agent towards _target_obj. They meet in _target_obj and is_attack: while the
 * latter is set, FindPlayer gives no new way. PlaceBeside and its helpers spread a horde round its
 * prey. Strollers also run FreeMove until they are woken, and jumpers first follow the points of
 * SetTargetAndMove and join the hunt on landing.
 */
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/animation/ClipPlayer.h"
#include "engine/navigation/Agent.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Chance.h"
#include "game/battle/Mode.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/Distance.h"
#include "game/foundation/Walls.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/Prey.h"
#include "game/profile/PlayerDataManage.h"

namespace {

constexpr float kLook = .1f;      // seconds between two looks round
constexpr float kViewAngle = 60;  // degrees to either side
constexpr float kFarFromSquad = 30;
constexpr float kWindUp = .5f;      // from the raised arms to the bite
constexpr float kBiteIsOver = .8f;  // part of the clip
constexpr int kJumpSamples = 60;
constexpr float kArm = 1.6f;  // from its own middle to the hero's
constexpr float kClose = 4, kNearPrey = 14;
constexpr float kRoundAWall = 1.5f;  // seconds
constexpr float kFarAgain = 26, kFlank = 12;
constexpr float kNewFlank = 1;   // seconds
constexpr float kKeepsAway = 5;  // at most, once it has stopped strolling
constexpr float kNearer = 1;     // units
constexpr float kPatience = 4;   // seconds
constexpr float kOtherSide = 2;  // radians from the last one

}  // namespace

void CommonMonsterBase::PlayInAction() {
  _animation->Enable(true);
  _animation->Restart("Enter");
  ShowEffect(_climb_up_effect, object->Position(), 3);
}

void CommonMonsterBase::StartDetectionPlayer() {
  // Lifts only the death that stands for the climb; one that is dead without crawling stops at the
  // next line and starts no routine.
  if (_is_Crawl) _is_Crawl = _is_death = false;
  if (_is_death) return;
  if (is_walk_state) {
    _animation->Play("Idle");
    _walk_start_point = object->Position();
    StartRoutine(&CommonMonsterBase::FreeMove);
  } else {
    _animation->Play("Gnawing");
  }
  // A stroller gets both as well; they do nothing for it while is_ActivationState is false.
  StartRoutine(&CommonMonsterBase::DetectionPlayer);
  StartRoutine(&CommonMonsterBase::SeekPlayer);
}

// ------------------------------------------------------------------------- looking and biting
Routine CommonMonsterBase::DetectionPlayer() {
  while (!_is_death && !StageDataManage::IsOver()) {
    // Ends the rest that Roam began. _is_InEscape_Suspend tells it from the sleep of SleepMonster,
    // which must not be broken here.
    if (_is_InEscape_Suspend && RulesNow().farEnemiesRest && !IsFarFromSquad()) {
      _is_InEscape_Suspend = false;
      is_ActivationState = true;
    }
    if (is_ActivationState && !IsBusy()) {
      const Prey prey = FindPrey();
      if (!prey.target) {
        Roam();
      } else if (!IsInReach(prey)) {
        Chase();
        _target_obj = prey.target;
      } else if (_is_can_attack) {
        // Waits for the whole bite, so it does not look round or change its mind meanwhile.
        co_await Bite(prey.target);
      } else {
        _target_obj = prey.target;
        Lurk();
      }
    }
    co_await Seconds(kLook);
  }
  // SeekPlayer may still be running, but StopMove sets is_attack, and so it sends the zombie
  // nowhere.
  if (StageDataManage::IsOver()) StopMove();
}

// Who lures it comes first.
CommonMonsterBase::Prey CommonMonsterBase::FindPrey() {
  const vec3 place = object->Position();
  Prey prey = LookRound();
  if (_is_only_one_target) {
    if (_only_one_target)
      prey = {_only_one_target, Distance2(_only_one_target->Position(), place)};
    else
      ComeToItself();
  }
  // Whoever the target is, reach is now measured to the tower: with a hero 3 units away and the
  // tower 20, distance2 is 400, not 9. Without a target the number is not used.
  if (const SceneObject* tower = IsTowerBattle() ? Tower() : nullptr)
    prey.distance2 = Distance2(tower->Position(), place);
  return prey;
}

// A hero, else the tower.
CommonMonsterBase::Prey CommonMonsterBase::LookRound() const {
  // One list for all zombies: it holds good only until the next look, so nothing may keep it
  // across a wait.
  static Physics::Found towers;
  Prey prey = NearestHero();
  if (prey.target || !IsTowerBattle()) return prey;
  Physics::Sphere(object->Position(), _track_range, {"DefenseTower"}, towers);
  if (!towers.empty()) prey.target = towers.back();
  return prey;
}

// Before its eyes.
CommonMonsterBase::Prey CommonMonsterBase::NearestHero() const {
  static Physics::Found near;
  const vec3 place = object->Position(), forward = object->Forward();
  // The limit starts at the squared range and shrinks with each hero taken. With a range of 20,
  // heroes at 12 and then 8 units bring it from 400 to 144 to 64, so the nearest in view wins.
  Prey prey{nullptr, _track_range * _track_range};
  Physics::Sphere(place, _track_range, {"Player"}, near);
  for (SceneObject* hero : near) {
    const vec3 way = hero->Position() - place;
    const float distance2 = glm::dot(way, way);
    if (distance2 < prey.distance2 && Angle(forward, way) < kViewAngle) prey = {hero, distance2};
  }
  return prey;
}

bool CommonMonsterBase::IsInReach(const Prey& prey) const {
  // The extra is added to the square, not to the units: a range of 5 with an extra of 11 makes 36,
  // a reach of 6 units.
  return prey.distance2 <= _attack_range * _attack_range +
                               DefenseStaticHelper::GetExtScope(DefenseStaticHelper::Zombie);
}

void CommonMonsterBase::WindUp(const SceneObject& target) {
  // Cleared as the arms go up, so the cooldown runs during the bite already.
  _is_can_attack = false;
  StopMove();
  _animation->Play(BiteClip(target));
  if (Chance::Int(0, 3) == 0)
    EffectSoundManager::PlaySingleMusic3D(EffectSoundType::僵尸_攻击, _audio);
}

Routine CommonMonsterBase::Bite(Ref<SceneObject> target) {
  WindUp(*target);
  co_await Seconds(kWindUp);
  // Asked again after the wind-up: by now the prey may be gone or the zombie no longer awake. What
  // lures it is bitten at but not hurt.
  if (target && !_is_only_one_target && IsAwake()) Strike(*target);
  if (rest_ > 0)
    co_await Seconds(rest_);
  else
    co_await Until([this] {
      // Another clip ends the wait too, such as the Idle that a stun plays.
      return !_animation->IsPlaying("Attack") || _animation->Progress() >= kBiteIsOver;
    });
  is_attack = false;
  _target_obj = target;
}

void CommonMonsterBase::Strike(SceneObject& target) { Hurt(target, _attack_number); }

// ------------------------------------------------------------------------------------ walking
void CommonMonsterBase::Go(const char* clip, float speed) {
  _animation->Play(clip);
  // A pace of 0 alone would not hold it, as callers add _add_speed on top: 15 times 0 plus 6 would
  // still walk at 6.
  _mesh_agent->speed = IsHeld() ? 0 : speed;
}

void CommonMonsterBase::Roam() {
  // IsFarFromSquad takes a missing captain for far away, which would put it to rest here.
  if (!Captain()) return;
  if (RulesNow().farEnemiesRest && IsFarFromSquad()) {
    is_ActivationState = false;
    _is_InEscape_Suspend = true;
  } else {
    Wander();
  }
}

void CommonMonsterBase::Chase() { Go("Run", RunSpeed() + _add_speed); }

void CommonMonsterBase::Lurk() {
  // A bite is left at 0.8 of its clip; this lets the remainder play out before it idles.
  if (_animation->IsAtEnd()) _animation->Play("Idle");
}

void CommonMonsterBase::Wander() {
  // The sprint multiplies the run speed but not the bonus: a run of 10 with a bonus of 4 gives 10
  // * 1.5 + 4 = 19.
  if (_is_run_state <= 0)
    Go("Walk", WalkSpeed() + _add_speed);
  else
    Go("Run", RunSpeed() * (_is_run_state == 1 ? 1 : 1.5f) + _add_speed);
}

bool CommonMonsterBase::IsFarFromSquad() const {
  const SceneObject* captain = Captain();
  return !captain ||
         Distance2(captain->Position(), object->Position()) >= kFarFromSquad * kFarFromSquad;
}

Routine CommonMonsterBase::SeekPlayer() {
  while (!_is_death) {
    FindPlayer();
    co_await Seconds(kLook);
  }
}

void CommonMonsterBase::FindPlayer() {
  if (_is_death || !is_ActivationState || is_Repel) return;
  // Only picks the captain; the walk to him begins with the next look.
  if (!_target_obj)
    _target_obj = Captain();
  else if (!is_attack)
    WalkTo(PlaceBeside(_target_obj->Position()));
}

// From afar all walk side by side, as wide as the street is: each goes for a place beside its prey.
// Once near it is done with that, or it could walk to and fro between two ways for ever.
vec3 CommonMonsterBase::PlaceInTheFront(vec3 prey) {
  if (is_near_) return prey;
  if (Time::now >= looks_again_) {
    looks_again_ = Time::now + kNewFlank;
    const vec3 aside(std::sin(side_), 0, std::cos(side_));
    // With a wall 6 units from the prey on this side the place is 4.4 units out, with none 10.4. A
    // wall nearer than 1.6 leaves 0, the prey itself.
    flank_ = aside * std::max(0.f, WayToWall(prey, aside, kFlank).value_or(kFlank) - kArm);
  }
  return prey + flank_;
}

// Who comes no nearer for a while: two ways round a house may be equally long, or its place may lie
// in a pond.
void CommonMonsterBase::TryAnotherSide(float away) {
  // Within 4 units it has arrived and keeps its side. Further off it must gain more than 1 unit:
  // from a nearest of 20, 18.5 renews the 4 seconds and 19.5 does not.
  const bool isComing = away < kClose || away < nearest_ - kNearer;
  if (!isComing && Time::now < patience_ends_) return;
  if (!isComing) side_ += kOtherSide;
  // Taken anew even if it is further away, so that a new side is measured from here.
  nearest_ = away;
  patience_ends_ = Time::now + kPatience;
}

// Each has a side of its own: a horde closes in from all round instead of queuing. Behind a wall it
// goes for its prey itself, for the same reason.
vec3 CommonMonsterBase::PlaceBeside(vec3 prey) {
  const vec3 from = object->Position() - prey;
  const float away2 = glm::dot(from, from);
  TryAnotherSide(std::sqrt(away2));
  // Two limits, so that it does not waver at one: near begins at 14 units and ends beyond 26; in
  // between it stays as it was.
  if (away2 > kFarAgain * kFarAgain) is_near_ = false;
  if (away2 > kNearPrey * kNearPrey) return PlaceInTheFront(prey);
  is_near_ = true;
  if (Time::now < straight_until_) return prey;
  const float bearing = std::atan2(from.x, from.z);
  // Goes round the prey by at most 1 radian from where it stands: bearing 0.5 and side_ 3 give
  // 1.5. The remainder takes the shorter way: bearing 0.2 and side_ 6.1 differ by -0.38, not 5.9.
  const float angle =
      bearing + glm::clamp(std::remainder(side_ - bearing, 2 * glm::pi<float>()), -1.f, 1.f);
  // Closes in as it comes: 10 units away it aims 4 from the prey. The upper limit holds from 12.5
  // units on, the lower one from 4 down.
  const float apart = glm::clamp(glm::length(from) * .4f, kArm, 5.f);
  const vec3 beside = prey + vec3(std::sin(angle), 0, std::cos(angle)) * apart;
  const vec3 way = beside - object->Position();
  if (!WayToWall(object->Position(), way, glm::length(way))) return beside;
  straight_until_ = Time::now + kRoundAWall;
  return prey;
}

// Ends the steering only; DetectionPlayer goes on looking and biting.
void CommonMonsterBase::StopFind() { StopRoutine(&CommonMonsterBase::SeekPlayer); }

void CommonMonsterBase::WalkTo(vec3 point) { HeadFor(*_mesh_agent, point, _is_only_one_target); }

void CommonMonsterBase::StopMove() {
  is_attack = true;
  _mesh_agent->SetDestination(object->Position());
  _mesh_agent->speed = 0;
  if (_target_obj) Face(_target_obj->Position());
}

// Leaves is_attack as it is, so the caller has to clear it before FindPlayer steers again.
void CommonMonsterBase::StartMove() { _mesh_agent->speed = WalkSpeed(); }

// Close by it walks sideways rather than lose sight of it.
void CommonMonsterBase::EyePrey() {
  if (!is_ActivationState || !_target_obj) return;
  const vec3 way = _target_obj->Position() - object->Position();
  if (glm::dot(way, way) < kClose * kClose)
    object->SetRotation(Nlerp(object->Rotation(), LookRotation({way.x, 0, way.z}), .25f));
}

void CommonMonsterBase::Face(vec3 point) {
  const vec3 way = point - object->Position();
  object->SetForward({way.x, 0, way.z});
}

// Strolls round the place where it came to itself.
Routine CommonMonsterBase::FreeMove() {
  while (!is_ActivationState && is_walk_state) {
    const double goesOn = Time::now + Chance::Float(3, 4);
    co_await Until([this, goesOn] { return is_ActivationState || Time::now >= goesOn; });
    const vec2 away = Chance::InCircle() * Chance::Float(2, 3);
    if (is_attack || _is_death) continue;
    _mesh_agent->speed = .5f;
    // For the stroll only, so that it reaches its point. After the loop an attack range of 5 gives
    // 1.7, and one of 20 is cut from 9.2 to 5.
    _mesh_agent->stoppingDistance = .1f;
    WalkTo(_walk_start_point + vec3(away.x, 0, away.y));
  }
  // Never so far that it could not bite.
  _mesh_agent->stoppingDistance = glm::clamp((_attack_range - kArm) / 2, 0.f, kKeepsAway);
}

// ------------------------------------------------------------------------------------ jumping
void CommonMonsterBase::SetTargetAndMove(vec3 target) {
  const vec3 start = object->Position(), back = start - target;
  // Has to be set before SetMonsterData, or TakeStats would put it in the ground.
  _is_jump = true;
  _jump_target_position = target;
  RadianVector = start + back * .5f;
  // A drop or climb of 2 units or more becomes an arc: from height 12 to 0 the middle point is
  // lifted from 6 to 16. Otherwise the path is a straight line.
  if (std::abs(back.y) >= 2) RadianVector.y += 10;
  Points.clear();
  for (int i = 0; i < kJumpSamples; i++)
    Points.push_back(Bezier(start, RadianVector, target, static_cast<float>(i) / kJumpSamples));
}

void CommonMonsterBase::JumpIn() {
  if (!_is_jump || Points.empty()) return;
  _animation->Play("Drop");
  // One point a frame, counted up first because point 0 is where it already stands; 60 points take
  // 59 frames. Clearing _is_jump at the last one keeps the index inside the list.
  object->SetPosition(Points[++_point_index]);
  if (_point_index < static_cast<int>(Points.size()) - 1) return;
  _is_jump = false;
  CallLater(&CommonMonsterBase::StartMoveJump, .1f);
}

void CommonMonsterBase::StartMoveJump() {
  // Appear turned agent and collider off for the jump; the hunt needs the agent back before it
  // starts.
  _mesh_agent->Enable(true);
  _cap_col->Enable(true);
  _animation->Play("Run");
  StartDetectionPlayer();
}
