/*
 * Sets where the blows of three simple skills are centred, or turns the boss meanwhile. What the
 * clip needs is written before BossSkillBase::PlaySkill, so that it is there when the clip starts.
 */
#include "game/bosses/pieces/BlowSkills.h"

#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(OnlySetAttackSkill, BossSkillBase)
REGISTER(OriginAttackSkill, BossSkillBase)
REGISTER(GhostSprintSkill, BossSkillBase)

void OnlySetAttackSkill::Update() {
  CoolDown();
  if (IsActive() && m_IsFollowTarget) LookAtTarget();
}

void OriginAttackSkill::PlaySkill() {
  Clip().m_HitCenterForwardOffset = m_HitCenterForwardOffset;
  Clip().m_IsSelfOriginPoint = true;
  BossSkillBase::PlaySkill();
}

void GhostSprintSkill::PlaySkill() {
  const SceneObject& boss = *m_BossController->object;
  // A range of 8 puts the centre 4 units ahead, fixed from here on.
  Clip().m_AttackOriginPoint = boss.Position() + boss.Forward() * (data.Attack_Range / 2);
  BossSkillBase::PlaySkill();
}

}  // namespace BossNew
