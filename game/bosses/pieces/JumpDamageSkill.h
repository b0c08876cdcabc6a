// Jumps to where its prey stands and comes down there: who has left in time is not hit.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

class JumpDamageSkill : public BossSkillBase {
 public:
  float m_JumpSpeed = 20;
  FIELDS(m_JumpSpeed)

  void PlaySkill() override;
};

}  // namespace BossNew
