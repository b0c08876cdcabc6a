/*
 * Hurts prey that stands between two circles around the boss, both of which widen. Announce paints
 * the ring on the ground. When the clip reaches its action, AddRing puts a FireCircleBuff on the
 * boss and hands it the numbers, the visible ring and a fresh patch of burning ground. From then
 * on the buff's Update moves the edges and does the harm.
 */
#include "game/bosses/pieces/FireCircleSkill.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Marks.h"
#include "engine/time/Timers.h"
#include "game/monsters/Danger.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(FireCircleBuff, BossBuffBase)
REGISTER(FireCircleSkill, BossSkillBase)

namespace {
constexpr float kBroad = 5;  // the ring, units

void Mark(SceneObject* ground, float outside, float inside) {
  if (!ground) return;
  const auto zone = ground->Get<Zone>();
  zone->reach = outside;
  zone->hole = inside;
}
}  // namespace

void FireCircleBuff::Update() {
  if (!m_BossController || m_BossController->_is_death) return World::Destroy(this);
  // Both edges move by the same step, so the ring keeps its breadth. With a range of 8 and a speed
  // of 1 it burns between 3 and 8 at first, and between 5 and 10 two seconds later.
  m_DamageRange += m_Speed * Time::delta;
  m_NoDamageRange += m_Speed * Time::delta;
  if (m_Ring) m_Ring->SetScale(m_DamageRange);
  Mark(m_Ground, m_DamageRange, m_NoDamageRange);
  if (!IsDue(m_SinceDamage, m_DamageDeltaTime)) return;
  for (SceneObject* hero : PreyIn(Circle{object->Position(), m_DamageRange}))
    if (glm::distance(hero->Position(), object->Position()) > m_NoDamageRange)
      Hurt(*hero, m_Damage);
}

void FireCircleBuff::Destroyed() {
  // The ring is the skill's and is shown again at the next cast, so it is hidden here. The ground
  // was made for this cast and goes.
  if (m_Ring) m_Ring->Show(false);
  if (m_Ground) World::Destroy(m_Ground);
}

void FireCircleSkill::PlaySkill() {
  Clip().m_SkillAction = [this] { AddRing(); };
  BossSkillBase::PlaySkill();
}

void FireCircleSkill::Announce() {
  SceneObject* ground = ShowDanger(Circle{object->Position(), data.Attack_Range},
                                   m_BossController->TimeTo("PlaySkillAction"), object);
  Mark(ground, data.Attack_Range, data.Attack_Range - kBroad);
  m_BossController->AddBuffByObj(ground);
}

void FireCircleSkill::AddRing() {
  if (m_Buff) World::Destroy(m_Buff);
  m_Buff = object->Add<FireCircleBuff>();
  m_Buff->Init(m_BossController, data.Duration, m_SkillState);
  m_Buff->m_Damage = data.Attack;
  m_Buff->m_DamageRange = data.Attack_Range;
  m_Buff->m_NoDamageRange = data.Attack_Range - kBroad;
  m_Buff->m_DamageDeltaTime = m_DamageDeltaTime;
  m_Buff->m_Speed = m_Speed;
  m_Buff->m_Ring = m_Ring;
  if (m_Ring) m_Ring->Show(true);
  m_Buff->m_Ground = ShowBurning(
      Cone{object->Position(), object->Forward(), data.Attack_Range, 180}, data.Duration, object);
}

}  // namespace BossNew
