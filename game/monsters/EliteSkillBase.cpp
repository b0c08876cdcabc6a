#include "game/monsters/EliteSkillBase.h"

#include <algorithm>

#include "engine/platform/Log.h"
#include "game/monsters/EliteAnimatorController.h"

REGISTER(EliteSkillBase, Component)

void EliteSkillBase::Init(EliteMonsterBase* eliteController) {
  m_EliteMonsterBase = eliteController;
  for (const EliteSkillBase* other : eliteController->m_EliteSkills)
    if (other->m_SkillState == m_SkillState) return Error(Where(), "another skill has its state");
  eliteController->m_EliteSkills.push_back(this);
}

bool EliteSkillBase::MayBegin() const {
  const EliteMonsterBase& elite = *m_EliteMonsterBase;
  return m_SkillEnable && m_NeedTime <= 0 &&
         static_cast<float>(elite.CurrentHp) <= data.HP_Pro * static_cast<float>(elite.TotleHp) &&
         (data.Attack_Dis == 0 || elite.m_DistanceForTarget <= data.Attack_Dis);
}

void EliteSkillBase::PlaySkill() {
  m_NeedTime = data.CD_Time;
  m_EliteMonsterBase->m_EliteAnimatorController->SetState(m_SkillState, false);
}

void EliteSkillBase::Update() { m_NeedTime = std::max(0.f, m_NeedTime - Time::delta); }
