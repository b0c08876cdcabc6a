/*
 * Runs two leaps and a salvo. The first leap fixes its landing point when it begins, warns of it,
 * and jumps when the stance is over; the other warns and jumps in one step. The salvo is armed by
 * StartShoot and then paced by PhysicsStep, which lets off at most one shell a step. Each of the
 * three closes by calling Rest and then going back to the normal state.
 */
#include "game/bosses/numbered/No24Skills.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Chance.h"
#include "game/bosses/numbered/Mines.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(No24Skill_1, LeapSkill)
REGISTER(No24Skill_2, SkillBase)
REGISTER(No24Skill_3, LeapSkill)

namespace {
constexpr int kSlowPoints = 60;
int LeapsHigh() { return Chance::Int(5, 8); }
}  // namespace

// ----------------------------------------------------------------------- 1: stance, then a leap
void No24Skill_1::Begin() {
  SkillBase::Begin();
  // Fixed once here, so that the mark and the leap use the same point even if the prey walks on.
  Skill_1TargetPos = LandsAt();
}

void No24Skill_1::OnSkill_1Start() { Warn(Landing(Skill_1TargetPos), "PlayAttackAudio"); }
void No24Skill_1::OnStayAniOver() { Leap(Skill_1TargetPos, LeapsHigh(), ArcFlight::kPoints); }

void No24Skill_1::Land() {
  Skill1Particle->Play();
  LeapSkill::Land();
}

void No24Skill_1::OnSkill_1Over() {
  Rest();
  ChangeBossNormalState();
}

void No24Skill_1::PlayAttackAudio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞风声_小);
}
void No24Skill_1::PlayEffectSound() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞沉重_小);
}

// ----------------------------------------------------------------------------------- 2: a salvo
void No24Skill_2::Begin() {
  SkillBase::Begin();
  Skill1Particle->Play();
}

// Starts the count afresh; the shells themselves leave in PhysicsStep. With a draw of 6, six steps
// fire and the seventh clears the flag.
void No24Skill_2::StartShoot() {
  TotalBulletCount = Chance::Int(5, 8);
  CurrentCount = 0;
  IsStartShoot = true;
}

void No24Skill_2::PhysicsStep() {
  if (!IsStartShoot) return;
  if (CurrentCount >= TotalBulletCount) {
    IsStartShoot = false;
  } else if (bossMonster->PlayerRoleTarget) {
    Shoot();
    CurrentCount++;
  }
}

void No24Skill_2::Shoot() {
  // Each shell gets its own scatter on x and z, at height 0. Prey at (10, 0, 4) with draws of 2
  // and -3 gives (12, 0, 1).
  const vec3 prey = Prey().Position();
  const vec3 place(prey.x + static_cast<float>(Chance::Int(-3, 3)), 0,
                   prey.z + static_cast<float>(Chance::Int(-3, 3)));
  const auto shell = World::Instantiate(Bullet, ShootPos->Position(), kNoTurn, AllBullet())
                         ->Get<Skill1BulletMove>();
  // The row goes in before the shell is set moving, so that it is there for the whole flight.
  shell->skillData = skillData;
  shell->SetTargetAndMove(place);
}

void No24Skill_2::OnSkill_2Over() {
  Rest();
  ChangeBossNormalState();
}

void No24Skill_2::BreakOff() {
  // Without this PhysicsStep would go on firing the rest of the salvo, as it looks at the flag and
  // not at the boss's state.
  IsStartShoot = false;
  SkillBase::BreakOff();
}

// ------------------------------------------------------------------------------ 3: a leap at once
void No24Skill_3::Begin() {
  SkillBase::Begin();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞沉重_小);
  const vec3 place = LandsAt();
  // Leap starts the jump and gives back its seconds, which become the time the mark is shown.
  bossMonster->Warn(Landing(place), Leap(place, LeapsHigh(), kSlowPoints));
}

void No24Skill_3::Land() {
  SkillParticle->Play();
  LeapSkill::Land();
}

void No24Skill_3::OnSkill_3Over() {
  Rest();
  ChangeBossNormalState();
}

void No24Skill_3::PlayEffectSound() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss重击2);
}
