/*
 * Picks one of two death clips for an elite and the angle of its blows.
 */
#include "game/monsters/EliteAnimatorController.h"

#include "engine/animation/Animator.h"
#include "engine/time/Chance.h"
#include "game/monsters/SkillPiece.h"

REGISTER(EliteAnimatorController, SkillAnimator)

namespace {
constexpr float kBlowAngle = 60;  // degrees to either side
}

void EliteAnimatorController::Fall() {
  if (m_Owner->m_State == EliteState::Die) return;
  SkillAnimator::Fall();
  m_Animator->SetBool(Chance::Int(0, 2) == 0 ? "IsDie_0" : "IsDie_1", true);
}

float EliteAnimatorController::AngleOf(const SkillPiece* skill, const Shape& shape) const {
  // A blow without a skill, or with a shape that does not push, gets 60 degrees.
  return skill && shape.pushes ? skill->m_HitAngle : kBlowAngle;
}
