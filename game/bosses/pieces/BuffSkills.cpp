/*
 * Holds two skills that each add a buff component beside themselves, and the buffs, which do their
 * work in PhysicsStep after the base has counted down. A skill keeps a Ref to its buff and does
 * nothing when played while that is set, so buffs of one kind do not pile up.
 */
#include "game/bosses/pieces/BuffSkills.h"

#include "engine/animation/Animator.h"
#include "engine/time/Timers.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/VesselPool.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/monsters/TrailDamageCheckCatch.h"

namespace BossNew {

REGISTER(TrailDamageBuff, BossBuffBase)
REGISTER(BuffAddSkill, BossSkillBase)
REGISTER(ResetCDBuff, BossBuffBase)
REGISTER(ResetCDSkill, BossSkillBase)

namespace {
constexpr float kSlows = .7f;
}

// --------------------------------------------------------------------------------------- trail
void TrailDamageBuff::PhysicsStep() {
  BossBuffBase::PhysicsStep();
  // IsDue is asked only while the boss lives; after its death no more pieces are laid.
  if (m_BossController->_is_death || !IsDue(m_SinceBirth, m_TrailBirthTime, Time::kStep)) return;
  VesselPool::Instance()
      .Instantiate(m_TrailPrefab->name, m_TrailPrefab, object->Parent(), object->Position(),
                   kNoTurn)
      ->Get<TrailDamageCheckCatch>()
      ->Init(m_TrailHideTime, m_Damage, m_Radius, kSlows);
}

void BuffAddSkill::PlaySkill() {
  if (m_HasTrailDamageBuff) return;
  m_HasTrailDamageBuff = object->Add<TrailDamageBuff>();
  m_HasTrailDamageBuff->Init(m_BossController, data.Duration, m_SkillState);
  m_HasTrailDamageBuff->m_TrailPrefab = m_TrailBuffPrefab;
  // Pieces last as long as the buff that lays them. With a Duration of 4 they are laid for 4
  // seconds and stay 4 each, so the ground is clear about 8 seconds after the start.
  m_HasTrailDamageBuff->m_TrailHideTime = data.Duration;
  m_HasTrailDamageBuff->m_Damage = data.Attack;
  m_HasTrailDamageBuff->m_Radius = data.Attack_Range;
  BossSkillBase::PlaySkill();
}

// As long as it stands there.
void BuffAddSkill::Announce() {
  const Animator& animator = *m_BossController->boss_Animator;
  m_BossController->Warn(Circle{object->Position(), data.Attack_Range},
                         animator.Length(animator.State()), true);
}

// ------------------------------------------------------------------------------------- no rest
void ResetCDBuff::PhysicsStep() {
  BossBuffBase::PhysicsStep();
  // Set again at each step, so a cool-down that begins when the first skill is used is gone at the
  // next step.
  if (m_BossSkillBase) m_BossSkillBase->m_NeedTime = 0;
}

void ResetCDSkill::PlaySkill() {
  SkillPiece* first = m_BossController->SkillOf(BossState::Skill_1);
  if (m_HasResetCDBuff || !first) return;
  m_HasResetCDBuff = object->Add<ResetCDBuff>();
  m_HasResetCDBuff->Init(m_BossController, data.Duration, m_SkillState);
  m_HasResetCDBuff->m_BossSkillBase = first;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss提速);
  m_BossController->AddBuffByObj(ShowEffectOn(*object, m_BuffEffect, data.Duration));
}

}  // namespace BossNew
