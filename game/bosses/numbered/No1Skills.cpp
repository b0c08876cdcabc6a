/*
 * Runs a blow, a whirl and a leap, timed by events of the clips. An opening event shows red ground
 * that lasts until the event which does the damage. The whirl changes the walking speed and the
 * leap stops walking, so both must give it back. The leap is flown by Update, while its landing
 * blow comes from the clip.
 */
#include "game/bosses/numbered/No1Skills.h"

#include "engine/animation/Animator.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(No1Skill_1, SkillBase)
REGISTER(No1Skill_2, SkillBase)
REGISTER(No1Skill_3, SkillBase)

namespace {
constexpr float kSlower = .5f;   // while it whirls
constexpr float kGathers = .4f;  // seconds before it leaves the ground
constexpr vec3 kLeapsHigh{0, 5, 0};
}  // namespace

// --------------------------------------------------------------------------------- 1: the blow
void No1Skill_1::OnSkill_1Start() {
  Skill1Particle->Play();
  Warn(Around(skillData.Attack_Range), "Skill_1DamageLogic");
}

void No1Skill_1::PlaySkill1Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::电锯_普通斩);
}

void No1Skill_1::PlaySkill1_2Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss重击2);
}

void No1Skill_1::Skill_1DamageLogic() { HitTarget(skillData.Attack_Range, Blow()); }

// -------------------------------------------------------------------------------- 2: the whirl
void No1Skill_2::Begin() {
  // Given back in BreakOff, which OnSkill_2Over calls too, so the speed recovers whether the whirl
  // ends or is cut short.
  bossMonster->DownMonsterSpeed(kSlower);
  SkillBase::Begin();
}

void No1Skill_2::OnSkill_2Start() {
  Skill2Particle->Play();
  Warn(Around(skillData.Attack_Range), "OnCircleOver", true);
}

void No1Skill_2::PlaySkill2Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::电锯_旋风斩);
}

void No1Skill_2::Skill_2DamageLogic() { HitTarget(skillData.Attack_Range, Blow()); }

void No1Skill_2::OnCircleOver() {
  // The circle is done: he goes over to the skill state before the blow falls.
  ChangeBossSkillState();
  Skill_2DamageLogic();
}

void No1Skill_2::OnSkill_2Over() {
  ChangeBossNormalState();
  BreakOff();
}

void No1Skill_2::BreakOff() {
  Skill2Particle->Stop();
  bossMonster->RecoverMonsterSpeed();
}

// --------------------------------------------------------------------------------- 3: the leap
void No1Skill_3::Begin() {
  TargetPos = object->Position();
  // Chosen once at the start; the jump and the red ground both use it, so prey can still run out
  // of it.
  _end_jump_vector = LandsAt();
  bossMonster->StopMove();
  SkillBase::Begin();
  CallLater(&No1Skill_3::StartJump, kGathers);
}

void No1Skill_3::StartJump() {
  // Starts from where he is now, which need not be where Begin found him.
  jump_.Begin(object->Position(), _end_jump_vector, kLeapsHigh, ArcFlight::kPoints,
              ArcFlight::kPoints, .1f);
}

void No1Skill_3::Update() {
  // Answers the StopMove in Begin: he may walk again once he has landed.
  if (jump_.Fly(*object)) bossMonster->StartMove();
}

void No1Skill_3::OnSkill3_3Start() {
  Skill3_3Particle->Play();
  Warn(Circle{_end_jump_vector, skillData.Attack_Range}, "Skill3_3DamageLogic");
}

void No1Skill_3::PlaySkill3_3Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::电锯_普通斩);
}

void No1Skill_3::Skill3_3DamageLogic() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss重击2);
  SoldierMgr::_instance->DOShakePosition();
  // Measured from DamagePos, while the red ground lies around _end_jump_vector. The two must stay
  // close together for the warning to be true.
  HitAll(Circle{DamagePos->Position(), skillData.Attack_Range}, Blow());
}

void No1Skill_3::OnSkill3_3Over() {
  ChangeBossNormalState();
  Skill3_3Particle->Stop();
}

void No1Skill_3::BreakOff() {
  // Broken off in the first .4 seconds, he would otherwise still leave the ground later.
  CancelCalls(&No1Skill_3::StartJump);
  jump_.Drop(*object);
  Skill3_3Particle->Stop();
}

void No1Skill_3::OnSkill3_1Over() {
  boss_Animator->SetTrigger("Skill3-2");
  // The jump waits for the end of this run, since it starts from wherever he stands then.
  MoveWorldTo(object, TargetPos, SprintTime).Then(this, [this] {
    Skill3_2Particle->Stop();
    boss_Animator->SetTrigger("Skill3-3");
    StartJump();
  });
  // Reached as the run begins, not when it ends: the tween goes on by itself.
  Rest();
}

void No1Skill_3::OnSkill3_2Start() { Skill3_2Particle->Play(); }
void No1Skill_3::OnSkill3_2Over() { Skill3_2Particle->Stop(); }
