#include "game/monsters/SkilledMonster.h"

#include "engine/navigation/Agent.h"
#include "engine/platform/Log.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/bosses/BossBlood.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/Prey.h"
#include "game/monsters/SkillAnimator.h"
#include "game/monsters/SkillPiece.h"

REGISTER(SkilledMonster, MonsterBase)

namespace {

constexpr float kFaces = .3f;  // how far its look may be off
constexpr float kTurnsFast = 10;
constexpr float kNobody = 10000;  // units

}  // namespace

// ------------------------------------------------------------------------------------ set-up
bool SkilledMonster::AddSkill(SkillPiece& skill) {
  if (SkillOf(skill.m_SkillState)) {
    Error(skill.Where(), "another skill has its state");
    return false;
  }
  m_Skills.push_back(&skill);
  return true;
}

SkillPiece* SkilledMonster::SkillOf(EliteState state) const {
  for (SkillPiece* skill : m_Skills)
    if (skill->m_SkillState == state) return skill;
  return nullptr;
}

void SkilledMonster::ChangeAttribute(int i) {
  TotleHp = CurrentHp = baseAttribute.HP / i;
  AttackNumber = baseAttribute.Attack / i;
  for (SkillPiece* skill : m_Skills) skill->data.Attack /= i;
  if (const auto bar = Get<BossBlood>()) bar->InitBlood(TotleHp, true, nullptr, 0);
}

// ----------------------------------------------------------------------------------- a frame
void SkilledMonster::Update() {
  if (!m_AnimatorController) return;  // it has no row yet
  ShowDistance();
  if (SleepsOn() || _is_death) return;
  DetectionTarget();
  if (!m_FollowTarget) m_FollowTarget = Tower();
  if (!m_FollowTarget) m_FollowTarget = Captain();
  if (!m_FollowTarget) {
    m_DistanceForTarget = kNobody;
    // Until the frozen hero has brought the squad back. What it has begun ends by itself: a boss
    // below the ground would never come up.
    if (m_State == EliteState::Run) m_AnimatorController->SetState(EliteState::Idle, false);
    return;
  }
  if (m_DontMoveAndAttack || !is_ActivationState) return;
  m_DistanceForTarget = glm::distance(object->Position(), m_FollowTarget->Position());
  Decide();
  WearOff();
}

void SkilledMonster::Decide() {
  const float more = DefenseStaticHelper::GetExtScope(DefenseStaticHelper::Elite);
  if (m_State == EliteState::Idle) {
    if (SkillCheck()) return;
    if (m_DistanceForTarget > baseAttribute.Hit_Range + more)
      Chase();
    else if (!KeepAway() && LookToTarget() && MayAttack())
      m_AnimatorController->SetState(EliteState::Attack, false);
  } else if (m_State == EliteState::Run) {
    if (SkillCheck()) return;
    if (m_DistanceForTarget > baseAttribute.Attack_Range + more)
      Chase();
    else if (!KeepAway())
      m_AnimatorController->SetState(EliteState::Idle, false);
  }
}

void SkilledMonster::Chase() {
  m_AnimatorController->SetState(EliteState::Run, m_DistanceForTarget > RunsWithin());
  if (_mesh_agent->IsEnabled())
    HeadFor(*_mesh_agent, m_FollowTarget->Position(), _is_only_one_target);
}

// Looks at one hero a frame. Who lures it comes first.
void SkilledMonster::DetectionTarget() {
  const SoldierMgr* squad = SoldierMgr::_instance;
  if (!squad || squad->_soldiers.empty()) return;
  if (m_TargetFindIndex >= squad->_soldiers.size()) m_TargetFindIndex = 0;
  if (const Soldier* soldier = squad->_soldiers[m_TargetFindIndex++]) {
    const float distance = glm::distance(object->Position(), soldier->object->Position());
    if (distance <= m_TargetMinDistance) {
      m_TargetMinDistance = distance;
      m_FindTarget = soldier->object;
    }
  }
  if (Tower()) m_FindTarget = Tower();
  _is_only_one_target = _is_only_one_target && _only_one_target && MayBeLured();
  m_FollowTarget = _is_only_one_target ? _only_one_target : m_FindTarget;
}

// Its last skills come first: it learns them late, and some fights are short.
bool SkilledMonster::SkillCheck() {
  if (!MayAttack()) return false;
  for (auto last = m_Skills.rbegin(); last != m_Skills.rend(); ++last) {
    SkillPiece* skill = *last;
    if (!MayBegin(*skill)) continue;
    _mesh_agent->speed = 0;
    if (!LookToTarget()) return true;
    skill->m_NeedTime = skill->data.CD_Time;
    m_AnimatorController->m_IsSelfOriginPoint = false;
    m_AnimatorController->m_HitCenterForwardOffset = 0;
    skill->PlaySkill();
    return true;
  }
  return false;
}

bool SkilledMonster::MayBegin(const SkillPiece& skill) const {
  return skill.m_SkillEnable && skill.m_NeedTime <= 0 &&
         static_cast<float>(CurrentHp) <= skill.data.HP_Pro * static_cast<float>(TotleHp) &&
         (skill.data.Attack_Dis == 0 || m_DistanceForTarget <= skill.data.Attack_Dis);
}

bool SkilledMonster::LookToTarget() {
  const vec3 way = m_FollowTarget->Position() - object->Position();
  const vec3 wanted = Normalized({way.x, 0, way.z});
  if (wanted == vec3(0)) return true;
  const bool faces = glm::distance(wanted, object->Forward()) <= kFaces;
  if (faces)
    object->SetForward(wanted);
  else
    object->SetRotation(
        Nlerp(object->Rotation(), LookRotation(wanted), std::min(1.f, Time::delta * kTurnsFast)));
  return faces;
}

// ------------------------------------------------------------------------- what is done to it
void SkilledMonster::UpdateHp(int64_t Value) {
  MonsterBase::UpdateHp(Value);
  if (CurrentHp <= 0) m_AnimatorController->SetState(EliteState::Die, false);
}
