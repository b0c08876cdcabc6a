/*
 * Ties a skill to its elite: Init must run before PlaySkill, which reaches the animator controller
 * through the stored elite.
 */
#include "game/monsters/EliteSkillBase.h"

#include "game/monsters/EliteAnimatorController.h"
#include "game/monsters/EliteMonsterBase.h"

REGISTER(EliteSkillBase, SkillPiece)

void EliteSkillBase::Init(EliteMonsterBase* eliteController) {
  m_EliteMonsterBase = eliteController;
  eliteController->AddSkill(*this);
}

void EliteSkillBase::PlaySkill() {
  m_EliteMonsterBase->m_AnimatorController->SetState(m_SkillState, false);
}
