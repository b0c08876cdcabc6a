// The clip events of elites. Where a tower is defended their blows reach it alone; one that is
// lured away hurts nobody.
#pragma once
#include "game/monsters/SkillAnimator.h"

class EliteAnimatorController : public SkillAnimator {
 protected:
  void Fall() override;
  Whom Prey() const override { return Whom::TowerElseHeroes; }
  bool IsHarmless() const override { return m_Owner->_is_only_one_target; }
  float AngleOf(const SkillPiece* skill, const Shape& shape) const override;
  float BeforePrey() const override { return 2; }
};
