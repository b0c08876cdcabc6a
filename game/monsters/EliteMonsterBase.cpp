/*
 * Sets up an elite and puts it to sleep. InitAttribute runs MonsterBase first, because the type in
 * baseAttribute decides on bar and arrow; then the skills join through Init, and the animator
 * controller that they play through comes last.
 */
#include "game/monsters/EliteMonsterBase.h"

#include "engine/animation/Animator.h"
#include "game/battle/airdrops/WarpingPoint.h"
#include "game/battle/hud/ArrowUITipControl.h"
#include "game/bosses/BossBlood.h"
#include "game/monsters/EliteAnimatorController.h"
#include "game/monsters/EliteSkillBase.h"

REGISTER(EliteMonsterBase, SkilledMonster)

void EliteMonsterBase::InitAttribute(int MonsterID) {
  MonsterBase::InitAttribute(MonsterID);
  if (baseAttribute.Type == DataStruct::MonsterType::Elite) {
    _is_vanish = false;
    if (ArrowUITipControl::_instance)
      ArrowUITipControl::_instance->AddArrowTip(object, ArrowUITipControl::kElite);
    object->Add<BossBlood>()->InitBlood(TotleHp, false, _blood_obj, 1);
  }
  for (EliteSkillBase* skill : object->GetAll<EliteSkillBase>())
    if (Knows(*skill)) skill->Init(this);
  m_AnimatorController = boss_Animator->object->Add<EliteAnimatorController>();
  m_AnimatorController->Init(this, boss_Animator);
}

void EliteMonsterBase::SleepMonster() {
  if (!is_ActivationState) return;
  SkilledMonster::SleepMonster();
  EndWarnings();
  m_AnimatorController->SetState(EliteState::Idle, false);
  // Triggers left set could pull the animator out of Idle again.
  boss_Animator->ResetTriggers();
  boss_Animator->Play("Idle");  // its clip would go on striking and drumming
}

bool EliteMonsterBase::MayBeLured() const {
  // Needs _only_one_target to be set. A lure without a WarpingPoint counts as valid.
  const WarpingPoint* lure = _only_one_target->Get<WarpingPoint>();
  return !lure || !lure->_is_death;
}
