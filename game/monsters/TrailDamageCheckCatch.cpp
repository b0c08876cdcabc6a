#include "game/monsters/TrailDamageCheckCatch.h"

#include "engine/render/Marks.h"
#include "engine/time/Timers.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/heroes/RoleController.h"
#include "game/monsters/Prey.h"

REGISTER(TrailDamageCheckCatch, Component)

namespace {
constexpr float kGoesOn = .6f;  // seconds, after it touched somebody
}

void TrailDamageCheckCatch::Init(float duration, int64_t damage, float damageRadius,
                                 float decreaseSpeed) {
  if (decreaseSpeed != 0) m_DecreaseSpeed = decreaseSpeed;
  m_Duration = m_LastDamageTime = duration;
  m_Damage = damage;
  m_DamageRadius = damageRadius;
  m_CheckPosition = object->Position();
  if (Zone* embers = object->Below<Zone>()) embers->burns = duration;
}

void TrailDamageCheckCatch::PhysicsStep() {
  if (CountDown(m_Duration, Time::kStep)) return VesselPool::Instance().Destroy(object);
  if (m_LastDamageTime - m_Duration <= m_DamageTime) return;
  m_LastDamageTime = m_Duration;
  for (SceneObject* found : PreyIn(Circle{m_CheckPosition, m_DamageRadius})) {
    auto hero = found->Get<RoleController>();
    if (!hero) continue;
    if (m_DecreaseSpeed != 0) hero->SlowDownBySpeed(kGoesOn, m_DecreaseSpeed);
    hero->ContinuousDamage(kGoesOn, m_Damage);
  }
}
