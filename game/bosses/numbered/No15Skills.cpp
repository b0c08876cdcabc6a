/*
 * Throws mines in three ways. Begin picks the place, and in the first two skills a clip event
 * later makes the mine, gives it the skill's row and sends it there. The third skill is a leap:
 * LeapSkill flies it and calls Land, which strikes and then scatters three mines.
 */
#include "game/bosses/numbered/No15Skills.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Chance.h"
#include "game/bosses/numbered/Mines.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(No15Skill_1, SkillBase)
REGISTER(No15Skill_2, SkillBase)
REGISTER(No15Skill_3, LeapSkill)

namespace {
constexpr float kBehindPrey = 5;  // units
constexpr float kLane = .9f;      // half of what a sliding mine sweeps
constexpr int kMines = 3;
constexpr float kSmokeStays = 3;  // seconds
}  // namespace

// ------------------------------------------------------------------------------ 1: one slides
void No15Skill_1::Begin() {
  SkillBase::Begin();
  // Kept from here on, so the red ground and the mine's end agree even if the prey walks away.
  aim_ = Prey().Position();
  const vec3 from = object->Position();
  Warn(Circle{aim_, skillData.Attack_Range}, "OnSkill_1Over");
  // The box is centred halfway and takes half sizes: for prey 12 units off, its middle lies at 6
  // and it reaches 6 to both ends. It turns as he does, so it covers the way only while he faces
  // the prey.
  Warn(Box{(from + aim_) * .5f, {kLane, 1, glm::distance(from, aim_) / 2}, object->Rotation()},
       "OnSkill_1Over");
}

void No15Skill_1::OnSkill_1Start() {
  Skill1Particle->Play();
  const auto mine = World::Instantiate(LandMineObj, LaunchPos->Position(), kNoTurn, AllBullet())
                        ->Get<Skill1LandMineMove>();
  mine->skillData = skillData;
  mine->StartMove(aim_);
}

void No15Skill_1::PlayAttackAudio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞沉重_大);
}

// ---------------------------------------------------------------------- 2: one cuts off the way
void No15Skill_2::Begin() {
  const vec3 prey = Prey().Position(), way = Normalized(prey - object->Position());
  // With him at 0 and the prey at x = 10, the mine goes to x = 15. Height is left out after
  // normalizing, so on a slope it falls a little less than 5 behind.
  TargetPos = prey + vec3(way.x, 0, way.z) * kBehindPrey;
  SkillBase::Begin();
}

void No15Skill_2::OnSkil_2Start() {
  Skill2Particle->Play();
  const auto mine = World::Instantiate(LandMineObj, LaunchPos->Position(), kNoTurn, AllBullet())
                        ->Get<Skill2LandMineMove>();
  mine->skillData = skillData;
  mine->SetTargetAndMove(TargetPos);
}

// ---------------------------------------------------------------------------------- 3: he jumps
void No15Skill_3::Begin() {
  SkillBase::Begin();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞沉重_小);
  ShowEffect(PerpareJumpSmoke, object->Position(), kSmokeStays);
  const vec3 place = LandsAt();
  // Leap starts the flight and returns its seconds, so the ground stays red just as long as he is
  // in the air.
  bossMonster->Warn(Landing(place), Leap(place, Chance::Int(15, 20), ArcFlight::kPoints));
}

void No15Skill_3::Land() {
  boss_Animator->SetTrigger("Skill3_2");
  ShowEffect(JumpOverSmoke, object->Position(), kSmokeStays);
  LeapSkill::Land();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss重击1);
  for (int i = 0; i < kMines; i++) {
    const vec3 place = object->Position();
    const auto mine =
        World::Instantiate(LandMine, place, kNoTurn, AllBullet())->Get<Skill3LandMineMove>();
    // This is the leap's row; the mine takes its own share of the attack.
    mine->skillData = skillData;
    // Up to 10 units off along either axis, and half a unit below his own position.
    mine->SetTargetAndMove(place + vec3(Chance::Int(-10, 10), -.5f, Chance::Int(-10, 10)));
  }
}

void No15Skill_3::OnSkill3_2Over() {
  // The rest counts from the end of the landing clip, not from the jump.
  Rest();
  ChangeBossNormalState();
}
