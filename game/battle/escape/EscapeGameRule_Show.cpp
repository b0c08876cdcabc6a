#include <algorithm>
#include <optional>

#include "engine/animation/ClipPlayer.h"
#include "engine/navigation/Agent.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Camera.h"
#include "engine/time/Chance.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/drops/DropItemData.h"
#include "game/battle/drops/DropItemManage.h"
#include "game/battle/escape/EscapeGameRule.h"
#include "game/battle/escape/EscapeRide.h"
#include "game/heroes/RoleAnimatorController.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/MonsterBase.h"
#include "game/monsters/Prey.h"
#include "game/rewards/PublicSettlement.h"

namespace {

constexpr float kThere = .5f;  // units
constexpr float kGlide = 3;    // part of the way left, each second
constexpr int kCrowd = 5;      // zombies for each of our people at the exit
constexpr float kCrowdAway = 10, kCrowdSpread = 5;
constexpr float kRun = 10;       // units a second
constexpr float kTipAhead = 10;  // units
constexpr float kSignSeen = 2;   // scale of the exit's sign while the camera shows it
constexpr float kCharge = 5;     // units a second: the last zombies
constexpr float kSafe = 100;     // seconds
constexpr float kAlmost = 5.5f;  // units from where he leaps: the ride sets off

struct Runner {
  Ref<SceneObject> model;
  vec3 offset{0};   // beside the leader
  size_t next = 1;  // point of the way
  int seat = 0;     // from 1
  vec3 beside{0};   // the ride, where he leaps
  std::optional<TweenHandle> boards = {};
};

bool IsAlmostAboard(const Runner& runner) {
  return !runner.model || runner.boards ||
         (runner.seat && glm::distance(runner.model->Position(), runner.beside) < kAlmost);
}

// True: he has arrived.
bool RunOn(Runner& runner, const std::vector<vec3>& way, EscapeRide* ride) {
  if (!runner.model) return true;
  if (runner.boards) return !runner.boards->IsRunning();
  const vec3 aim = runner.seat ? runner.beside : way[runner.next] + runner.offset,
             left = (aim - runner.model->Position()) * vec3(1, 0, 1);
  const float distance = glm::length(left);
  if (distance < kThere) {
    if (runner.next + 1 < way.size()) {
      runner.next++;
      return false;
    }
    if (ride && !runner.seat) {
      runner.seat = ride->TakeSeat();
      runner.beside = ride->Beside(runner.seat);
      return false;
    }
    runner.model->Below<RoleAnimatorController>()->PlayAnimation(RoleAnimationType::StopRun);
    runner.boards = ride ? ride->Board(*runner.model, runner.seat) : TweenHandle();
    return !ride;
  }
  runner.model->SetRotation(
      Nlerp(runner.model->Rotation(), LookRotation(left), Clamp01(10 * Time::delta)));
  runner.model->Move(left / distance * std::min(distance, kRun * Time::delta));
  return false;
}

// Only his model runs on.
Runner SetOff(RoleController& hero) {
  hero._invincible_time = kSafe;
  hero._role_base->_is_can_used_skill = false;
  hero._role_base->SetRoleAction(RoleAnimationType::StopAttackState);
  hero._role_base->SetRoleAction(RoleAnimationType::StartRun);
  return {hero._role_obj};
}

std::vector<Runner> SquadSetsOff() {
  std::vector<Runner> runners;
  for (RoleController* hero : SoldierMgr::Squad()) {
    Runner runner = SetOff(*hero);
    if (!runners.empty()) {
      const vec3 beside = runners[0].model->Position() - runner.model->Position();
      runner.offset = Normalized(beside) * 2.f;
    }
    runners.push_back(runner);
    hero->object->Show(false);
  }
  return runners;
}

void TakeAllDrops(SceneObject* leader) {
  if (!DropItemManage::_instance) return;
  for (const Ref<SceneObject>& drop : std::vector(DropItemManage::_instance->Drops()))
    if (drop) drop->Get<DropItemData>()->SetTargetAndGet(leader);
}

// Sleepers wake, too. Who still climbs or leaps out follows as soon as he can.
void Charge(CommonMonsterBase& zombie, SceneObject* friendly) {
  zombie._is_only_one_target = true;
  zombie._only_one_target = zombie._target_obj = friendly;
  if (zombie._is_death || zombie._is_jump) return;
  zombie.StopAllRoutines();  // its hunt
  zombie.is_ActivationState = true;
  zombie.Get<ClipPlayer>()->Play("Run");
  Agent& legs = *zombie.Get<Agent>();
  legs.speed = kCharge;
  legs.SetDestination(friendly->Position());
}

}  // namespace

// --------------------------------------------------------------------------- flight to the exit
void EscapeGameRule::MoveCamera(std::function<void()> moveMiddle, std::function<void()> moveEnd,
                                float waitTime) {
  moveMiddle_ = std::move(moveMiddle);
  moveEnd_ = std::move(moveEnd);
  StartRoutine(&EscapeGameRule::MoveCameraC, waitTime);
}

// The camera watches an unseen traveller, so it keeps its height and direction.
Routine EscapeGameRule::MoveCameraC(float waitTime) {
  CrowdTheExit();
  CameraRig* camera = SoldierMgr::_instance->_camera_rig;
  const Ref<SceneObject> home = camera ? camera->follow : nullptr;
  const Ref<SceneObject> eye = World::New("Eye");
  const vec3 from = home ? home->Position() : m_StartPoint;
  eye->SetPosition(from);
  if (camera) camera->Watch(eye);
  if (m_FXEndPoint) m_FXEndPoint->SetScale(kSignSeen);
  co_await Glide(eye, m_EndPoint);
  if (moveMiddle_) moveMiddle_();
  if (waitTime > 0) {
    co_await Seconds(waitTime);
    m_MoveMiddleEndFlag = true;
  }
  while (!m_MoveMiddleEndFlag) co_await NextFrame();
  co_await Glide(eye, from);
  if (m_FXEndPoint) m_FXEndPoint->SetScale(1);
  if (const SceneObject* captain = Captain(); captain && camera)
    camera->Watch(captain->Child("CamTarget"));
  World::Destroy(eye);
  if (moveEnd_) moveEnd_();
}

Routine EscapeGameRule::Glide(Ref<SceneObject> eye, vec3 to) {
  while (glm::distance(eye->Position(), to) > kThere) {
    co_await NextFrame();
    eye->SetPosition(Lerp(eye->Position(), to, Clamp01(kGlide * Time::delta)));
  }
}

void EscapeGameRule::CrowdTheExit() {
  if (!ways_out_ || _n_monster.empty() || m_StartPoint == m_EndPoint) return;
  const vec3 back = glm::normalize((m_StartPoint - m_EndPoint) * vec3(1, 0, 1)) * kCrowdAway;
  for (const SceneObject* friendly : ways_out_->Children())
    for (int i = 0; i < kCrowd; i++) {
      const float x = Chance::Float(-kCrowdSpread, kCrowdSpread);
      Send(Chance::Pick(_n_monster),
           friendly->Position() + back + vec3(x, 0, Chance::Float(-kCrowdSpread, kCrowdSpread)));
    }
}

// Arrows on the ground before the squad.
void EscapeGameRule::ShowTheWay() {
  const SceneObject* starts = World::Find("PlayerSpawn");
  const SceneObject* start = starts ? starts->Child(_stage_data.Start_Index) : nullptr;
  if (!m_TargetTip || !start) return;
  m_TargetTip->SetPosition(m_StartPoint + start->Forward() * kTipAhead);
  m_TargetTip->SetRotation(start->Rotation());
  m_TargetTip->Show(true);
}

// ---------------------------------------------------------------------------------- the run out
void EscapeGameRule::Success(const std::vector<SceneObject*>& way) {
  hasEscaped_ = true;
  if (StageDataManage::_instance) StageDataManage::_instance->_is_monster_drop = false;
  std::vector<vec3> points;
  for (const SceneObject* point : way) points.push_back(point->Position());
  StartRoutine(&EscapeGameRule::SuccessC, points);
}

Routine EscapeGameRule::SuccessC(std::vector<vec3> way) {
  for (RoleController* hero : World::All<RoleController>())
    if (hero->_role_base) hero->StopAttackMoster();  // also who still waits for us on the street
  std::vector<Runner> runners = SquadSetsOff();
  if (!runners.empty()) TakeAllDrops(runners[0].model);
  LureAll();
  std::vector<Runner> friends;
  for (const Ref<Soldier>& friendly : m_EndSoldierList) {
    RoleController& hero = *friendly->Get<RoleController>();
    friends.push_back(SetOff(hero));
    hero.Enable(false);
    ShowIfThere(hero._shadow_obj, false);
  }
  if (ride_) ride_->Call();
  StartRoutine(&EscapeGameRule::WatchTheRide);
  for (bool isOut = way.size() < 2; !isOut;) {
    isOut = true;
    if (ride_ && std::ranges::all_of(runners, IsAlmostAboard)) ride_->Leave();
    for (Runner& runner : runners) isOut = RunOn(runner, way, ride_.get()) && isOut;
    for (Runner& runner : friends) RunOn(runner, way, ride_.get());
    ChaseOurPeople();
    co_await NextFrame();
  }
  Debug("EscapeGameRule", "逃生成功");
  if (PublicSettlement::_instance)
    PublicSettlement::_instance->SetData(GameSettlementState::Victory, PublicSettlement::AtOnce);
}

Routine EscapeGameRule::WatchTheRide() {
  CameraRig* camera = SoldierMgr::_instance->_camera_rig;
  if (!ride_ || !camera || !camera->follow) co_return;
  if (m_FXEndPoint) m_FXEndPoint->Show(false);
  const Ref<SceneObject> eye = World::New("Eye");
  eye->SetPosition(camera->follow->Position());
  camera->Watch(eye);
  co_await Glide(eye, ride_->object->Position());
}

// Each runs after the one who lured it, and when he is aboard, as far as the street goes.
void EscapeGameRule::ChaseOurPeople() const {
  if (!_monster_parent) return;
  for (SceneObject* enemy : _monster_parent->Children()) {
    const auto zombie = enemy->Get<CommonMonsterBase>();
    if (!zombie || zombie->_is_death || !zombie->_only_one_target) continue;
    const auto friendly = zombie->_only_one_target->Get<RoleController>();
    if (friendly) zombie->Get<Agent>()->SetDestination(friendly->_role_obj->Position());
  }
}

SceneObject* EscapeGameRule::SomebodyAtTheExit() const {
  std::vector<SceneObject*> there;
  for (const Ref<Soldier>& friendly : m_EndSoldierList)
    if (friendly) there.push_back(friendly->object);
  return there.empty() ? nullptr : Chance::Pick(there);
}

void EscapeGameRule::LureAll() {
  if (!_monster_parent || !SomebodyAtTheExit()) return;
  for (SceneObject* enemy : _monster_parent->Children()) {
    if (auto zombie = enemy->Get<CommonMonsterBase>()) Charge(*zombie, SomebodyAtTheExit());
    auto large = enemy->Get<MonsterBase>();
    if (!large || large->_is_death) continue;
    if (large->_mesh_agent) large->_mesh_agent->SetDestination(SomebodyAtTheExit()->Position());
    large->is_ActivationState = false;
  }
}
