/*
 * Counts a buff's seconds down by physics steps; the step that finds none left destroys this
 * component alone and subtracts nothing more.
 */
#include "game/bosses/pieces/BossBuffBase.h"

#include "engine/object/World.h"

namespace BossNew {

REGISTER(BossBuffBase, Component)

void BossBuffBase::Init(BossController* bossController, float duration, BossState skill) {
  m_BossController = bossController;
  m_Duration = duration;
  m_BossSkill = skill;
}

void BossBuffBase::PhysicsStep() {
  if (m_Duration <= 0) return World::Destroy(this);
  m_Duration -= Time::kStep;
}

}  // namespace BossNew
