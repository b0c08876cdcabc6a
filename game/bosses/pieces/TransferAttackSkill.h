// Vanishes, and strikes where its prey stood when it began. The clip tells when
// (SetTransformToFollowTarget, TransferToPoint, SphereHitAtAngle); something stays behind where the
// boss was.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class TransferAttackSkill : public BossSkillBase {
 public:
  float DelayTime = 1;  // seconds, until the old place tells
  Ref<SceneObject> m_OldPositionEffect;
  FIELDS(DelayTime, m_OldPositionEffect)

  void PlaySkill() override;
  void Announce() override;
};

}  // namespace BossNew
