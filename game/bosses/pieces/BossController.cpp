/*
 * Joins a boss to the skill components on its object and decides when it backs off from its prey.
 * InitAttribute hands table rows to the skills first, then adds the animator controller that later
 * calls drive. KeepAway weighs the distance to the prey against limits that grow by the same extra
 * scope, and BackOff picks the place to run to, with IsBlocked choosing the side.
 */
#include "game/bosses/pieces/BossController.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Log.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/bosses/pieces/BossAnimatorController.h"
#include "game/bosses/pieces/BossSkillBase.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "game/monsters/Prey.h"

namespace BossNew {

REGISTER(BossController, SkilledMonster)

namespace {
constexpr float kThere = .5f;
}  // namespace

void BossController::InitAttribute(int MonsterID) {
  MonsterBase::InitAttribute(MonsterID);
  SetUpSkills();
  m_AnimatorController = boss_Animator->object->Add<BossAnimatorController>();
  m_AnimatorController->Init(this, boss_Animator);
}

// Each component takes the row of its kind; who finds none is never used.
void BossController::SetUpSkills() {
  const auto& table = ReadBossSkillTable::_Instance->AllBossSkillDataDic;
  const auto skills = object->GetAll<BossSkillBase>();
  for (int id : baseAttribute.AllowLoadSkillID) {
    const auto* row = table.Find(id);
    if (!row) {
      // Id 0 without a row is passed over in silence; other ids without one are logged.
      if (id) Error(Where(), "there is no skill {}", id);
      continue;
    }
    for (BossSkillBase* skill : skills) {
      if (skill->m_Id != row->Type) continue;
      // An ID that is set means Init has run, so a second row of the same Type is reported and the
      // first one stays.
      if (skill->data.ID)
        Error(skill->Where(), "has skill {} already, not {}", skill->data.ID, id);
      else
        skill->Init(this, id);
    }
  }
}

void BossController::ResurrectionBoss() {
  m_AnimatorController->Rebirth();
  SkilledMonster::ResurrectionBoss();
}

// A skill that has begun goes on. Its legs stand still.
void BossController::SleepMonster() {
  SkilledMonster::SleepMonster();
  if (m_State == BossState::Run) m_AnimatorController->SetAnimatorState(0);
}

float BossController::RunsWithin() const {
  return baseAttribute.Run_Range + DefenseStaticHelper::GetExtScope(DefenseStaticHelper::Boss);
}

// ----------------------------------------------------------------------------- at a distance
bool BossController::KeepAway() {
  if (m_BackDistanc < 0) return false;
  const float more = DefenseStaticHelper::GetExtScope(DefenseStaticHelper::Boss);
  if (m_State == BossState::Idle) {
    if (m_DistanceForTarget > m_BackDistanc + more) return false;
  } else {
    // With m_BackDistanc 4, Attack_Range 10 and no extra scope, an idle boss starts at 4 or
    // nearer, but one already moving goes on up to 7, (4 + 10) / 2. The gap keeps it from starting
    // and stopping around one limit.
    const float enough = (m_BackDistanc + baseAttribute.Attack_Range) / 2 + more;
    const bool isUnderWay = _mesh_agent->RemainingDistance() > kThere;
    if (isUnderWay && m_DistanceForTarget <= enough) return true;
    if (m_DistanceForTarget >= enough) return false;
  }
  BackOff();
  return true;
}

bool BossController::IsBlocked() const {
  const float length = KeptDistance() + DefenseStaticHelper::GetExtScope(DefenseStaticHelper::Boss);
  const auto wall = Physics::Ray(object->Position() + kUp, object->Forward(), length,
                                 MaskOf(Layer::TransparentObj));
  if (wall) Debug(Where(), "后面没有退路");
  return wall.has_value();
}

// Away from its prey; where something stands in its way, past it to the other side.
void BossController::BackOff() {
  m_AnimatorController->SetState(BossState::Run, false);
  if (!_mesh_agent->IsEnabled()) return;
  const vec3 prey = m_FollowTarget->Position();
  // With the same 4 and 10 the goal lies 8.4 from the prey, (4 + 10) * .6, beyond the 7 at which
  // KeepAway is content.
  const vec3 away = Normalized(object->Position() - prey) * KeptDistance();
  HeadFor(*_mesh_agent, IsBlocked() ? prey - away : prey + away, _is_only_one_target);
}

}  // namespace BossNew
