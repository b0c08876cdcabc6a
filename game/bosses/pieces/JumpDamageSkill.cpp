/*
 * Sends the jump and the origin of its attack to one point, fixed at the start: the prey's place,
 * 2.6 units back against the boss's facing.
 */
#include "game/bosses/pieces/JumpDamageSkill.h"

#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(JumpDamageSkill, BossSkillBase)

namespace {
constexpr float m_JumpDistanceOffset = 2.6f;  // before its prey
}

void JumpDamageSkill::PlaySkill() {
  Clip().m_MoveSpeed = m_JumpSpeed;
  const vec3 ahead = m_BossController->object->Forward() * m_JumpDistanceOffset;
  Clip().m_TargetPoint = Clip().m_AttackOriginPoint = Target()->Position() - ahead - kUp;
  BossSkillBase::PlaySkill();
}

}  // namespace BossNew
