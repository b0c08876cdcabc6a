// Ground that burns or stings: heroes who stand in it are hurt and slowed, until a moment after
// they leave. It comes from the pool and goes back by itself.
#pragma once
#include <cstdint>

#include "engine/object/Component.h"

class TrailDamageCheckCatch : public Component {
 public:
  float m_DecreaseSpeed = 0;  // what is left of their speed; 0 slows nobody
  float m_DamageTime = .2f;   // seconds between two looks
  float m_DamageRadius = 1.5f;

  // Arms it where its object is now. A speed of 0 keeps the one it had.
  void Init(float duration, int64_t damage, float damageRadius, float decreaseSpeed);
  void PhysicsStep() override;

 private:
  int64_t m_Damage = 0;
  float m_Duration = 0, m_LastDamageTime = 0;  // seconds left: now, at the last look
  vec3 m_CheckPosition{0};
};
