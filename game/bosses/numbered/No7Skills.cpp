/*
 * Runs a rage, a sprint that ends in a slam, and a tornado. The rage takes hold when its clip is
 * over and goes on beside whatever he does next. The sprint moves him by a tween with navigation
 * switched off, so both its normal end and a break have to switch it on again. The tornado is an
 * object of its own, which chases the boss's current target and hurts on a timer.
 */
#include "game/bosses/numbered/No7Skills.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(No7Skill_1, SkillBase)
REGISTER(No7Skill_2, SkillBase)
REGISTER(No7Skill_3, SkillBase)
REGISTER(Skill3WeaponLogic, Component)

namespace {
constexpr float kHowlSpeed = 2;
constexpr float kSprints = .5f;    // seconds, however far
constexpr float kStopsBefore = 3;  // units: its prey, whom the slam is for
constexpr float kLaneWidth = 3.6f;
constexpr float kBeforeBoss = 8;  // units to the tornado
constexpr float kHurtsEvery = .5f;
}  // namespace

// --------------------------------------------------------------------------------- 1: the rage
void No7Skill_1::Begin() {
  SkillBase::Begin();
  Prepare_Effect->Play();
}

void No7Skill_1::OnSkill_1Over() {
  // He goes back to the normal state first, so he can walk and fight while the rage lasts.
  ChangeBossNormalState();
  SpeedUp_Effect->Play();
  bossMonster->DownMonsterSpeed(kHowlSpeed, Run_Stay_Time, nullptr);
  // The effect gets the same Run_Stay_Time as the speed, so both end together.
  CallLater(&No7Skill_1::CalmDown, Run_Stay_Time);
}

void No7Skill_1::CalmDown() { SpeedUp_Effect->Stop(); }
void No7Skill_1::BreakOff() { CalmDown(); }
void No7Skill_1::Attack_Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞风声_小);
}
void No7Skill_1::Skill1_Audio() { EffectSoundManager::PlaySingleMusic(EffectSoundType::狼人_暴气); }

// ------------------------------------------------------------------- 2: the sprint and the slam
void No7Skill_2::Begin() {
  SkillBase::Begin();
  // The end lies three units short of the prey, measured along his facing, so he should already be
  // turned to it. From z 0, facing up z, with prey at z 12, he stops at z 9; the box is then
  // centred on 4.5 with a half-length of 4.5.
  const vec3 from = object->Position(), to = Prey().Position() - object->Forward() * kStopsBefore;
  bossMonster->Warn(Box{(from + to) * .5f,
                        {kLaneWidth / 2, 1, glm::distance(from, to) / 2},
                        LookRotation(object->Forward())},
                    kSprints);
  // With the agent on, navigation and the tween would both be moving him.
  bossMonster->_mesh_agent->Enable(false);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss冲锋);
  // The slam's clip starts on arrival, not at a set time in the sprint's animation.
  MoveWorldTo(object, to, kSprints).Then(this, [this] { boss_Animator->SetTrigger("Skill2"); });
}

void No7Skill_2::OnSkill_2Start() {
  SkillAttack_Effect->Play();
  ChangeBossSkillState();
  Warn(Slam(), "Skill2_3Audio");
}

void No7Skill_2::Skill2_2Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞风声_大);
}

// Deals the slam's damage as well as its sound, so the clip cannot do without this event.
void No7Skill_2::Skill2_3Audio() {
  SoldierMgr::_instance->DOShakePosition();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss重击1);
  HitAll(Slam(), skillData.Attack);
}

void No7Skill_2::OnSkill_2Over() {
  bossMonster->_mesh_agent->Enable(true);
  ChangeBossNormalState();
}

void No7Skill_2::BreakOff() {
  // Ends a sprint under way, which would otherwise carry him on after the break.
  StopTweens(object);
  bossMonster->_mesh_agent->Enable(true);
}

// ------------------------------------------------------------------------------ 3: the tornado
vec3 No7Skill_3::Place() const { return object->Position() + object->Forward() * kBeforeBoss; }

void No7Skill_3::OnSkill_3Start() {
  ChangeBossSkillState();
  Warn(Circle{Place(), skillData.Attack_Range}, "InstantiatetTornado");
}

void No7Skill_3::Skill3_1Audio() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞风声_大);
}

void No7Skill_3::InstantiatetTornado() {
  SceneObject* tornado = World::Instantiate(TornadoParticle, Place(), kNoTurn, AllBullet());
  // Called once the tornado stands in its place, because the burning ground is laid out from its
  // position.
  tornado->Get<Skill3WeaponLogic>()->SetWeaponData(skillData, bossMonster);
}

void Skill3WeaponLogic::SetWeaponData(const DataStruct::BossSkillAttribute& row,
                                      BossMonster* boss) {
  bossSkillData = row;
  bossMonster = boss;
  // The angle counts to either side, so 180 makes a full circle, of the same radius that
  // HitDetection uses.
  ShowBurning(Cone{object->Position(), object->Forward(), row.Attack_Range, 180}, SurvivalTime,
              object);
}

void Skill3WeaponLogic::Started() {
  _agent = Get<Agent>();
  World::Destroy(object, SurvivalTime);
  EffectSoundManager::PlaySingleSustainMusic(EffectSoundType::僵尸新娘飓风, object);
  // The first round comes at once, then one every half second: about sixteen in the eight seconds
  // of SurvivalTime.
  CallRepeating(&Skill3WeaponLogic::HitDetection, 0, kHurtsEvery);
}

void Skill3WeaponLogic::Update() {
  // Without a boss or a target the tornado gets no new heading, but it still hurts whoever is
  // near.
  if (!bossMonster || !bossMonster->PlayerRoleTarget) return;
  _agent->speed = agent_Speed;
  HeadFor(*_agent, bossMonster->PlayerRoleTarget->Position(), false);
}

// Keeps no list of those already hit, so prey that stays inside is hurt again in each round.
void Skill3WeaponLogic::HitDetection() {
  for (SceneObject* prey :
       PreyIn(Circle{object->Position(), bossSkillData.Attack_Range}, Whom::HeroesAndTower))
    Hurt(*prey, bossSkillData.Attack);
}
