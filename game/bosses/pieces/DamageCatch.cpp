/*
 * Hurts heroes in a circle or box at a steady beat, then hides its own object. Enabled starts the
 * routine that ticks, and Started replaces those numbers that the template marks with the ones
 * from a CatchDataBase above or below, if there is one.
 */
#include "game/bosses/pieces/DamageCatch.h"

#include "engine/content/Words.h"
#include "game/heroes/RoleController.h"
#include "game/monsters/Prey.h"

namespace BossNew {

REGISTER(CatchDataBase, Component)
REGISTER(DamageCatch, Component)
WORDS(DamageCatch, m_DamageShape, "circle box")
WORDS(DamageCatch, m_DamageAt, "own below above")

namespace {
constexpr float kHurtsOn = .6f;    // seconds after a tick
constexpr float kCatchHeight = 3;  // to either side
}  // namespace

void DamageCatch::Started() {
  const CatchDataBase* from = nullptr;
  if (m_DamageAt == DamageAtType::子节点) from = object->Below<CatchDataBase>();
  if (m_DamageAt == DamageAtType::父节点) from = object->Above<CatchDataBase>();
  if (!from) return;
  if (m_SetDamage) m_Damage = from->m_Damage;
  if (m_SetWidth) m_Width = from->m_Width;
  if (m_SetHeight) m_Height = from->m_Height;
  if (m_SetDuration) m_Duration = from->m_Duration;
}

void DamageCatch::Enabled() { StartRoutine(&DamageCatch::Burn); }

Routine DamageCatch::Burn() {
  co_await NextFrame();  // Started has read its numbers
  co_await Seconds(m_DamageStartDelayTime);
  // A duration of 1 with .2 between ticks gives about five, the first right after the delay. A
  // duration of 0 gives none. m_DamageTime must be above 0, or the loop does not end.
  for (float left = m_Duration; left > 0; left -= m_DamageTime) {
    Tick();
    co_await Seconds(m_DamageTime);
  }
  object->Show(false);
}

void DamageCatch::Tick() const {
  const SceneObject& centre = m_DamageCenter ? *m_DamageCenter : *object;
  // Used by the box alone. With m_Height 2 and an offset of .5 its centre lies 1 ahead, so it
  // reaches from 1 behind to 3 ahead.
  const vec3 ahead = centre.Forward() * m_Height * m_CenterOffset;
  for (SceneObject* prey :
       m_DamageShape == DamageShape::圆
           ? PreyIn(Circle{centre.Position(), m_Height})
           : PreyIn(Box{
                 centre.Position() + ahead, {m_Width, kCatchHeight, m_Height}, centre.Rotation()}))
    if (const auto hero = prey->Get<RoleController>()) hero->ContinuousDamage(kHurtsOn, m_Damage);
}

}  // namespace BossNew
