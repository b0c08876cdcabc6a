/*
 * Throws bursting kegs and runs a charge that ends in a blow. A throw gives the keg a copy of the
 * skill row and the spot where the prey stands, and the keg then flies, marks its landing and
 * bursts without the boss. The charge is a delayed call to the blow, which Update brings forward
 * when the prey is near enough.
 */
#include "game/bosses/numbered/No3Skills.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Particles.h"
#include "engine/time/Chance.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(KegSkill, SkillBase)
REGISTER(No3Skill_1, KegSkill)
REGISTER(No3Skill_2, SkillBase)
REGISTER(No3Skill_3, KegSkill)
REGISTER(Skill3Weapon, Component)

namespace {
constexpr float kAngrySpeed = 2, kHalfAngle = 30;
constexpr float kBurstStays = 3;  // seconds
}  // namespace

// ----------------------------------------------------------------------------- 1, 3: the kegs
void KegSkill::Throw() {
  // The prey may be gone by the time the clip reaches the throw; then no keg is made.
  if (!bossMonster->PlayerRoleTarget) return;
  ShootParticle->Play();
  SceneObject* keg =
      World::Instantiate(WeawponPrefab, WeawponLaunch->Position(), kNoTurn, AllBullet());
  keg->Get<Skill3Weapon>()->SetWeaponData(skillData, Prey().Position());
}

void No3Skill_1::AttackAudio_1() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞沉重_大);
}
void No3Skill_1::AttackAudio_2() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss重击2);
}
void No3Skill_1::Skill1_Audio() { EffectSoundManager::PlaySingleMusic(EffectSoundType::飞刀); }

void No3Skill_3::Skill3_InstatiateWeapon() {
  // Throw checks this too, but here it also holds back the sound and the turn.
  if (!bossMonster->PlayerRoleTarget) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::飞镖);
  bossMonster->FaceTarget();
  Throw();
}

// ------------------------------------------------------------------------------- 2: the charge
void No3Skill_2::Begin() {
  SkillBase::Begin();
  SpeedUp_Effect->Play();
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss冲锋);
  bossMonster->DownMonsterSpeed(kAngrySpeed, skillData.Duration, nullptr);
  // The latest moment for the blow: it comes after Duration even if he has not caught up with
  // anyone.
  CallLater(&No3Skill_2::PlaySkill2, skillData.Duration);
}

void No3Skill_2::Update() {
  // The pending call doubles as the sign that he is still charging, so nothing happens here once
  // the blow has begun.
  if (IsCallPending(&No3Skill_2::PlaySkill2) && bossMonster->PlayerRoleTarget &&
      bossMonster->ToTarget() <= Skill_Des)
    PlaySkill2();
}

void No3Skill_2::PlaySkill2() {
  // When Update calls early, the timer is still running and would strike a second time.
  CancelCalls(&No3Skill_2::PlaySkill2);
  SpeedUp_Effect->Stop();
  // Another state means the charge no longer has hold of him, so no blow follows. The effect is
  // stopped before this check, so it ends either way.
  if (bossMonster->CurrentBossState != BossState::StopAttack) return;
  ChangeBossSkillState();
  if (bossMonster->PlayerRoleTarget) bossMonster->FaceTarget();
  boss_Animator->SetTrigger("Skill2");
  Skill_Effect->Play();
}

void No3Skill_2::OnSkill_2Start() {
  ChangeBossSkillState();
  Warn(Before(skillData.Attack_Range, kHalfAngle), "Skill_2DamageLogic");
}

void No3Skill_2::Skill_2DamageLogic() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::挥舞沉重_大);
  for (SceneObject* prey : PreyIn(Before(skillData.Attack_Range, kHalfAngle), Whom::HeroesAndTower))
    if (Hurt(*prey, prey == Tower() ? bossMonster->AttackNumber : skillData.Attack))
      ShowEffect(BoombEffect, prey->Position(), kBurstStays);
}

void No3Skill_2::BreakOff() {
  CancelCalls(&No3Skill_2::PlaySkill2);
  SpeedUp_Effect->Stop();
}

// ----------------------------------------------------------------------------------- the keg
void Skill3Weapon::SetWeaponData(const DataStruct::BossSkillAttribute& row, vec3 target) {
  bossSkillData = row;
  // Drawn anew for each keg, so two kegs thrown at the same spot can take different curves.
  const vec3 bend(Chance::Int(-3, 5), Chance::Int(3, 5), Chance::Int(-3, 5));
  flight_.Begin(object->Position(), target, bend, ArcFlight::kPoints, ArcFlight::kPoints - 1);
  // Must follow Begin, because the mark lasts as long as the flight, whose seconds are asked for
  // here.
  danger_ = ShowDanger(Circle{target, row.Attack_Range}, flight_.Seconds());
}

void Skill3Weapon::Update() {
  if (flight_.Fly(*object)) Explode();
}

void Skill3Weapon::TriggerEnter(SceneObject& other) {
  // A keg whose flight has not begun or is already over does not burst at a touch.
  if (other.HasTag("Player") && flight_.IsFlying()) Explode();
}

void Skill3Weapon::Explode() {
  if (danger_) World::Destroy(danger_);  // it may have met a hero on the way
  ShowEffect(BoombEffect, object->Position(), kBurstStays);
  EffectSoundManager::PlaySingleMusic(EffectSoundType::爆炸_小);
  for (SceneObject* prey :
       PreyIn(Circle{object->Position(), bossSkillData.Attack_Range}, Whom::HeroesAndTower))
    Hurt(*prey, bossSkillData.Attack);
  // Last, since the effect and the circle of damage are both placed by the keg's own position.
  World::Destroy(object);
}
