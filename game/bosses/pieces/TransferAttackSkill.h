// Vanishes, and strikes from beside its prey. The clip tells when (SetTransformToFollowTarget,
// TransferToPoint); something stays behind where the boss stood.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class TransferAttackSkill : public BossSkillBase {
 public:
  float DelayTime = 1;  // seconds, until the old place tells
  Ref<SceneObject> m_OldPositionEffect;
  FIELDS(DelayTime, m_OldPositionEffect)

  void PlaySkill() override;
};

}  // namespace BossNew
