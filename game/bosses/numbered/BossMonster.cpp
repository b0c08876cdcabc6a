#include "game/bosses/numbered/BossMonster.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/navigation/Agent.h"
#include "engine/object/Numbers.h"
#include "engine/platform/Log.h"
#include "engine/render/Particles.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/bosses/numbered/SkillBase.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/foundation/tables/ReadBossSkillTable.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/Prey.h"

REGISTER(BossMonster, MonsterBase)

namespace {
constexpr float kLooksEvery = .5f;  // seconds
constexpr float kSees = 10000;      // units
constexpr float kDeathStays = 4;
constexpr float kFeltWithin = 16;  // units: it comes out of the ground
}  // namespace

void BossMonster::Started() {
  for (SkillBase* skill : object->GetAll<SkillBase>()) skills.push_back(skill);
  _allowload_skill.assign(baseAttribute.AllowLoadSkillID.begin(),
                          baseAttribute.AllowLoadSkillID.end());
  CallRepeating(&BossMonster::DetectionTarget, 0, kLooksEvery);
  LoadSkills(true);
}

// ------------------------------------------------------------------------------------- skills
float BossMonster::Life() const {
  return static_cast<float>(CurrentHp) / static_cast<float>(TotleHp);
}

void BossMonster::LoadSkills(bool atFirst) {
  const auto& rows = ReadBossSkillTable::_Instance->AllBossSkillDataDic;
  const float life = Life();
  for (const int id : _allowload_skill) {
    if (!rows.Contains(id)) {
      if (atFirst) Error(Where(), "there is no skill {} in the table", id);
      continue;
    }
    const DataStruct::BossSkillAttribute& row = rows.At(id);
    if (atFirst ? row.HP_Pro != 1 : life > row.HP_Pro) continue;
    for (SkillBase* skill : skills) {
      if (skill->SkillIDMark != row.Type) continue;
      Learn(*skill, row);
      skill->skillData.Attack = ToInt64(_skill_attack_scale * static_cast<double>(row.Attack));
    }
  }
  std::erase_if(_allowload_skill, [&](int id) {
    return rows.Contains(id) && std::ranges::any_of(CurrentLoadSkills, [&](SkillBase* skill) {
             return skill->SkillIDMark == rows.At(id).Type;
           });
  });
}

void BossMonster::Learn(SkillBase& skill, const DataStruct::BossSkillAttribute& row) {
  skill.skillData = row;
  skill.IsSkillActive = true;
  CurrentLoadSkills.push_back(&skill);
}

// ------------------------------------------------------------------------------------ the hunt
void BossMonster::DetectionTarget() {
  const SoldierMgr* squad = SoldierMgr::_instance;
  if (_is_death || !squad) return;
  PlayerRoleTarget = nullptr;
  float best = kSees;
  const auto consider = [&](SceneObject* prey) {
    const float distance = glm::distance(object->Position(), prey->Position());
    if (distance > best) return;
    best = distance;
    PlayerRoleTarget = prey;
  };
  for (const Ref<Soldier>& soldier : squad->_soldiers)
    if (soldier) consider(soldier->object);
  if (Tower()) consider(Tower());
}

float BossMonster::ToTarget() const {
  const float distance = glm::distance(object->Position(), PlayerRoleTarget->Position());
  return PlayerRoleTarget == Tower()
             ? distance - DefenseStaticHelper::GetExtScope(DefenseStaticHelper::Boss)
             : distance;
}

void BossMonster::FaceTarget() {
  const vec3 way = PlayerRoleTarget->Position() - object->Position();
  if (way.x != 0 || way.z != 0) object->SetForward({way.x, 0, way.z});
}

void BossMonster::PhysicsStep() {
  if (_is_death) return;
  if (!PlayerRoleTarget) return ShowPace();  // it goes to where the last hero fell
  if (Tower()) PlayerRoleTarget = Tower();
  if (!is_ActivationState) return;
  if (!MayWalk()) {
    if (Time::now < aimsUntil_) FaceTarget();
    return StopMove();
  }
  const float distance = ToTarget();
  if (PlayerRoleTarget == Tower() && distance <= kBeforeWalls)
    StopMove(), ShowPace();
  else
    Chase(distance);
  if (CurrentBossState != BossState::StopAttack && !IsAttack_Rate && distance <= StrikesAt() &&
      MayAttack())
    Strike();
}

bool BossMonster::MayWalk() const {
  return CurrentBossState == BossState::Normal || CurrentBossState == BossState::StopAttack;
}

float BossMonster::StrikesAt() const { return baseAttribute.Attack_Range; }

void BossMonster::Chase(float distance) {
  if (_mesh_agent->IsEnabled())
    HeadFor(*_mesh_agent, PlayerRoleTarget->Position(), _is_only_one_target);
  _mesh_agent->speed = distance <= baseAttribute.Run_Range ? runSpeed() : moveSpeed();
  boss_Animator->SetTrigger("Run");
  ShowPace();
}

void BossMonster::ShowPace() {
  boss_Animator->SetFloat("Pace", glm::length(_mesh_agent->Velocity()));
}

void BossMonster::Strike() {
  StopMove();
  FaceTarget();
  if (AttackParticle) AttackParticle->Play();
  CurrentBossState = BossState::Attack;  // the clip says so too late: a skill might begin
  boss_Animator->SetFloat("Pace", 0);
  boss_Animator->SetTrigger("Attack");
  IsAttack_Rate = true;
  StartRoutine(&BossMonster::RecoverAttack_Rate);
}

void BossMonster::Aim(const SceneObject& muzzle, float range, float halfWidth, const char* event) {
  if (!PlayerRoleTarget) return;
  FaceTarget();
  aimsUntil_ = Time::now + TimeTo(event);
  Warn(Lane(muzzle, object->Forward(), range, halfWidth), event, true);
}

Box BossMonster::Lane(const SceneObject& muzzle, vec3 way, float range, float halfWidth) const {
  const vec3 from = muzzle.Position(), ground(from.x, object->Position().y, from.z);
  return {ground + way * (range / 2), {halfWidth, 1, range / 2 + halfWidth}, LookRotation(way)};
}

void BossMonster::Arrive() {
  const SceneObject* captain = Captain();
  if (captain && glm::distance(captain->Position(), object->Position()) < kFeltWithin)
    SoldierMgr::_instance->DOShakePosition();
}

void BossMonster::OnAttackAnimationStart() {
  if (CurrentBossState != BossState::Attack) return;
  if (AttackParticle) AttackParticle->Play();
  Warn(Circle{object->Position(), baseAttribute.Hit_Range}, "AttackDamageLogic");
}

void BossMonster::AttackDamageLogic() {
  if (PlayerRoleTarget && ToTarget() <= baseAttribute.Hit_Range)
    Hurt(*PlayerRoleTarget, AttackNumber);
}

// ------------------------------------------------------------------------- what is done to it
void BossMonster::ActivationMonster() {
  MonsterBase::ActivationMonster();
  CurrentBossState = BossState::Normal;
}

void BossMonster::SleepMonster() {
  if (!is_ActivationState) return;
  MonsterBase::SleepMonster();
  EndWarnings();
  for (SkillBase* skill : CurrentLoadSkills) skill->BreakOff();
  boss_Animator->ResetTriggers();
  boss_Animator->SetFloat("Pace", 0);  // it would run on the spot
  boss_Animator->Play("Idle");
}

void BossMonster::UpdateHp(int64_t Value) {
  if (_is_death) return;
  MonsterBase::UpdateHp(Value);
  if (CurrentHp <= 0)
    Fall();
  else
    LoadSkills(false);
}

void BossMonster::Fall() {
  boss_Animator->Play("Death");
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::boss死亡1, Get<AudioSource>());
  EndSkills();
  _mesh_agent->Enable(false);
  ShowEffect(_die_effect, object->Position(), kDeathStays);
  if (SoldierMgr::_instance) SoldierMgr::_instance->DOShakePosition();
}

void BossMonster::PlayAudio(std::string sound) { PlaySoundNamed(sound); }

void BossMonster::EndSkills() {
  for (SkillBase* skill : CurrentLoadSkills) {
    skill->IsSkillActive = false;
    skill->BreakOff();
  }
  boss_Animator->ResetTriggers();
}

void BossMonster::ResurrectionBoss() {
  _mesh_agent->Enable(true);
  MonsterBase::ResurrectionBoss();
  boss_Animator->Play("Idle");
}
