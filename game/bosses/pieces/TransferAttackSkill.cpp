/*
 * Leaves an effect at the place the boss vanishes from, while the clip does the strike itself.
 */
#include "game/bosses/pieces/TransferAttackSkill.h"

#include "game/foundation/effects/Effects.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(TransferAttackSkill, BossSkillBase)

void TransferAttackSkill::PlaySkill() {
  Clip().m_IsSelfOriginPoint = true;
  // The old place is copied now: when the effect comes, the boss may stand elsewhere.
  CallLater([this, old = object->Position()] { ShowEffect(m_OldPositionEffect, old, 3); },
            DelayTime);
  BossSkillBase::PlaySkill();
}

void TransferAttackSkill::Announce() {
  if (Target())
    m_BossController->Warn(Circle{Target()->Position(), data.Attack_Range}, "SphereHitAtAngle");
}

}  // namespace BossNew
