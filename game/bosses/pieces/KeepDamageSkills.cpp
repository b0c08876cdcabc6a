/*
 * Keeps hurting prey in a cone before the boss for as long as a buff lasts. PlaySkill adds the
 * buff switched off and gives it to the clip, which switches it on after winding up; Enabled then
 * starts the effect and the red ground. Physics steps do the harm, frames do the walking and
 * turning, and Destroyed lets the animator leave its loop and clears up. The derived skills differ
 * in how the boss moves meanwhile.
 */
#include "game/bosses/pieces/KeepDamageSkills.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/time/Timers.h"
#include "game/monsters/Danger.h"
#include "game/monsters/SkillAnimator.h"

namespace BossNew {

REGISTER(KeepDamageBuff, BossBuffBase)
REGISTER(KeepDamageSkill, BossSkillBase)
REGISTER(KeepFireSkill, KeepDamageSkill)
REGISTER(SpitVenomSkill, KeepDamageSkill)

namespace {
constexpr float kHurtsEvery = .2f;  // seconds
constexpr float kNear = 5;          // it walks no closer
constexpr float kTurnsStanding = 1, kTurnsWalking = 5;
}  // namespace

// ---------------------------------------------------------------------------------------- buff
void KeepDamageBuff::Init(BossController* bossController, float duration, const Jet& jet,
                          SkillEffectBase* effect) {
  BossBuffBase::Init(bossController, duration, bossController->m_State);
  m_Jet = jet;
  // Off until the clip enables it, so nobody is hurt during the wind-up.
  Enable(false);
  m_Effect = effect;
  bossController->boss_Animator->SetBool("IsSkill", true);
}

void KeepDamageBuff::Enabled() {
  if (m_Effect) m_Effect->Play();
  if (m_BossController)
    m_Ground =
        ShowBurning(Cone{object->Position(), object->Forward(), m_Jet.radius, m_Jet.angle / 2},
                    m_Duration, object);
}

void KeepDamageBuff::PhysicsStep() {
  const bool isStunned = m_BossController && !m_BossController->is_ActivationState;
  // A stun cuts the duration to 0 before the base class takes its step, so that step already sees
  // a buff whose time is up.
  if (isStunned) m_Duration = 0;
  BossBuffBase::PhysicsStep();
  if (!m_BossController || m_BossController->_is_death || isStunned) return;
  // Counts in physics steps, not in frames, because this method runs once a step.
  if (!IsDue(m_SinceDamage, kHurtsEvery, Time::kStep)) return;
  for (SceneObject* hero :
       PreyIn(Cone{object->Position(), object->Forward(), m_Jet.radius, m_Jet.angle / 2}))
    Hurt(*hero, m_Jet.damage);
}

void KeepDamageBuff::Update() {
  if (m_BossController && !m_BossController->_is_death && m_BossController->m_FollowTarget)
    Follow();
}

void KeepDamageBuff::Follow() {
  vec3 way = m_BossController->m_FollowTarget->Position() - object->Position();
  way.y = 0;
  const bool walks = m_Jet.moveSpeed > 0, isFar = glm::length(way) > kNear;
  if (walks) {
    // It walks where it faces, not straight at the prey; the turn below is what steers it. Within
    // 5 units it stands still but goes on turning.
    if (isFar) object->Move(object->Forward() * m_Jet.moveSpeed * Time::delta);
    m_BossController->boss_Animator->SetBool("SkillMove", isFar);
  }
  // The factor is the part of the remaining turn made in a frame: at 0.02 seconds a tenth when
  // walking, a fiftieth when standing.
  if (m_Jet.turns)
    object->SetForward(Slerp(object->Forward(), Normalized(way),
                             Time::delta * (walks ? kTurnsWalking : kTurnsStanding)));
}

void KeepDamageBuff::Destroyed() {
  if (m_BossController && m_BossController->boss_Animator)
    m_BossController->boss_Animator->SetBool("IsSkill", false);
  if (m_Effect) m_Effect->Stop();
  if (m_Ground) World::Destroy(m_Ground);
}

// -------------------------------------------------------------------------------------- skills
void KeepDamageSkill::PlaySkill() {
  // One buff at a time: while the last one is there, a new cast does nothing.
  if (m_HasKeepDamageBuff) return;
  m_HasKeepDamageBuff = object->Add<KeepDamageBuff>();
  m_HasKeepDamageBuff->Init(
      m_BossController, data.Duration,
      {.damage = data.Attack,
       .angle = m_HitAngle,
       .radius = data.Attack_Range,
       .turns = m_Manner.turns,
       .moveSpeed = m_BossController->baseAttribute.Run_Speed * m_Manner.walks},
      m_BuffEffect);
  Clip().m_Mono = m_HasKeepDamageBuff;
  BossSkillBase::PlaySkill();
}

// As long as its first clip winds up.
void KeepDamageSkill::Announce() {
  const Animator& animator = *m_BossController->boss_Animator;
  const Cone reach{object->Position(), object->Forward(), data.Attack_Range, m_HitAngle / 2};
  m_BossController->Warn(reach, animator.Length(animator.State()), true);
}

void KeepDamageSkill::Update() {
  CoolDown();
  // Destroying the buff also stops its effect and removes the ground, which a dead boss would
  // otherwise keep until the time is up.
  if (IsBossDead() && m_HasKeepDamageBuff) World::Destroy(m_HasKeepDamageBuff);
}

void SpitVenomSkill::PlaySkill() {
  KeepDamageSkill::PlaySkill();
  if (!m_BuffEffect) return;
  SceneObject& jet = *m_BuffEffect->object;
  // Under the boss's parent the jet no longer moves with the boss. Place and rotation are set
  // after the change of parent, so they hold under the new one.
  jet.SetParent(object->Parent());
  jet.SetPosition(object->Position());
  jet.SetRotation(object->Rotation());
}

}  // namespace BossNew
