/*
 * Throws a bomb in an arc to a point that is fixed at the throw. PlaySkill leaves Throw with the
 * clip as its action, and Throw gives the bomb its damage, radius and goal through Init. From then
 * on the bomb flies by its own Update, until Land hurts those around it.
 */
#include "game/bosses/pieces/BombSkill.h"

#include "engine/object/World.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/monsters/Danger.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(BombSkill, BossSkillBase)
REGISTER(BombBase, Component)

void BombSkill::PlaySkill() {
  Clip().m_SkillAction = [this] { Throw(); };
  BossSkillBase::PlaySkill();
}

void BombSkill::Update() {
  CoolDown();
  if (IsActive()) LookAtTarget();
}

void BombSkill::Throw() const {
  // The prey may be gone when the clip comes to the throw; then no bomb is made.
  if (!Target()) return;
  VesselPool::Instance()
      .Instantiate(m_BombPrefab->name, m_BombPrefab, object->Parent(), m_Hand->Position(), kNoTurn)
      ->Get<BombBase>()
      ->Init(data.Attack, data.Attack_Range, Target()->Position());
}

// ---------------------------------------------------------------------------------------- bomb
void BombBase::Init(int64_t damage, float damageRange, vec3 targetPoint) {
  m_Damage = damage;
  m_DamageRange = damageRange;
  const vec3 from = object->Position();
  // The arc is drawn towards a point m_Height above the middle of the way.
  m_Lob = {
      .target = targetPoint, .lead = (from + targetPoint) / 2.f + kUp * m_Height, .speed = m_Speed};
  // The circle has the radius of the blow in Land and is shown for the time of the flight.
  ShowDanger(Circle{targetPoint, damageRange}, m_Lob.Seconds(from));
}

void BombBase::Update() {
  // The landed bomb stays for m_HideTime seconds; without this it would land and hurt again every
  // frame.
  if (m_IsEnd) return;
  if (m_Lob.IsThere(object->Position(), Time::delta)) return Land();
  object->SetPosition(m_Lob.Next(object->Position(), Time::delta));
}

void BombBase::Land() {
  m_IsEnd = true;
  for (SceneObject* hero : PreyIn(Circle{object->Position(), m_DamageRange})) Hurt(*hero, m_Damage);
  PlaySoundNamed(m_Sound);
  ShowLanded(true);
  World::Destroy(object, m_HideTime);
}

// One list shows while the other hides. Enabled passes false, so a bomb starts with its flight
// effects on.
void BombBase::ShowLanded(bool on) const {
  for (SceneObject* effect : m_HideEffects) effect->Show(!on);
  for (SceneObject* effect : m_ShowEffects) effect->Show(on);
}

}  // namespace BossNew
