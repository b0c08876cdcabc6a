#include "game/monsters/EliteMonsterBase.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "game/battle/hud/ArrowUITipControl.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/bosses/BossBlood.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/EliteAnimatorController.h"
#include "game/monsters/EliteSkillBase.h"
#include "game/monsters/Prey.h"

REGISTER(EliteMonsterBase, MonsterBase)

namespace {

constexpr float kFaces = .3f;  // how far its look may be off
constexpr float kTurnsFast = 10;
constexpr float kNobody = 10000;  // units

}  // namespace

// ------------------------------------------------------------------------------------ set-up
void EliteMonsterBase::InitAttribute(int MonsterID) {
  MonsterBase::InitAttribute(MonsterID);
  if (baseAttribute.Type == DataStruct::MonsterType::Elite) {
    _is_vanish = false;
    if (ArrowUITipControl::_instance) ArrowUITipControl::_instance->AddArrowTip(object, 2);
    object->Add<BossBlood>()->InitBlood(TotleHp, false, _blood_obj, 1);
  }
  for (EliteSkillBase* skill : object->GetAll<EliteSkillBase>())
    if (Knows(*skill)) skill->Init(this);
  m_EliteAnimatorController = boss_Animator->object->Add<EliteAnimatorController>();
  m_EliteAnimatorController->Init(this, boss_Animator);
}

// ----------------------------------------------------------------------------------- a frame
void EliteMonsterBase::Update() {
  if (!m_EliteAnimatorController) return;  // it has no row yet
  if (SleepsOn() || _is_death) return;
  DetectionTarget();
  if (!m_FollowTarget) m_FollowTarget = Tower();
  if (!m_FollowTarget) m_FollowTarget = Captain();
  if (!m_FollowTarget) {
    m_DistanceForTarget = kNobody;
    return m_EliteAnimatorController->SetState(EliteState::Idle, false);
  }
  if (m_DontMoveAndAttack || !is_ActivationState) return;
  m_DistanceForTarget = glm::distance(object->Position(), m_FollowTarget->Position());
  Decide();
  WearOff();
}

void EliteMonsterBase::Decide() {
  const float more = DefenseStaticHelper::GetExtScope(2);
  if (m_EliteState == EliteState::Idle) {
    if (SkillCheck()) return;
    if (m_DistanceForTarget > baseAttribute.Hit_Range + more)
      Chase(baseAttribute.Run_Range + more);
    else if (LookToTarget() && m_CanAttack)
      m_EliteAnimatorController->SetState(EliteState::Attack, false);
  } else if (m_EliteState == EliteState::Run) {
    if (SkillCheck()) return;
    if (m_DistanceForTarget > baseAttribute.Attack_Range + more)
      Chase(baseAttribute.Run_Range);
    else
      m_EliteAnimatorController->SetState(EliteState::Idle, false);
  }
}

void EliteMonsterBase::Chase(float walksBeyond) {
  m_EliteAnimatorController->SetState(EliteState::Run, m_DistanceForTarget > walksBeyond);
  if (_mesh_agent->IsEnabled())
    HeadFor(*_mesh_agent, m_FollowTarget->Position(), _is_only_one_target);
}

// Looks at one hero a frame. Who lures it comes first; it hurts nobody then.
void EliteMonsterBase::DetectionTarget() {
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
  _is_only_one_target = _is_only_one_target && _only_one_target;
  m_FollowTarget = _is_only_one_target ? _only_one_target : m_FindTarget;
}

bool EliteMonsterBase::SkillCheck() {
  if (!m_CanAttack) return false;
  for (EliteSkillBase* skill : m_EliteSkills) {
    if (!skill->MayBegin()) continue;
    _mesh_agent->speed = 0;
    if (LookToTarget()) skill->PlaySkill();
    return true;
  }
  return false;
}

bool EliteMonsterBase::LookToTarget() {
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
void EliteMonsterBase::UpdateHp(int64_t Value) {
  if (_is_death) return;
  MonsterBase::UpdateHp(Value);
  if (CurrentHp <= 0) m_EliteAnimatorController->SetState(EliteState::Die, false);
}

void EliteMonsterBase::SleepMonster() {
  MonsterBase::SleepMonster();
  m_EliteAnimatorController->SetState(EliteState::Idle, false);
}
