// Skills that are a clip with blows and little else. Where the blows land differs.
#pragma once
#include "game/bosses/pieces/BossSkillBase.h"

namespace BossNew {

// Where the clip says (SetAttackCenterToSelf, SetAttackCenterToAttackTarget).
class OnlySetAttackSkill : public BossSkillBase {
 public:
  bool m_IsFollowTarget = false;  // keeps looking at its prey meanwhile
  FIELDS(m_IsFollowTarget)

  void Update() override;
};

// Around the boss, or ahead of it by a part of their size.
class OriginAttackSkill : public BossSkillBase {
 public:
  float m_HitCenterForwardOffset = 0;
  FIELDS(m_HitCenterForwardOffset)

  void PlaySkill() override;
};

// Before the place where the boss stood when it began: its clip may take it elsewhere.
class GhostSprintSkill : public BossSkillBase {
 public:
  void PlaySkill() override;
};

}  // namespace BossNew
