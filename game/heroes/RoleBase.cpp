#include "game/heroes/RoleBase.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/animation/Animator.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"
#include "game/battle/hud/GamingRoleSkill.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/Falls.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/foundation/tables/ReadRoleSkillData.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/heroes/StraightBullets.h"
#include "game/profile/RolesDataManage.h"

REGISTER(RoleBase, Component)

namespace {
constexpr float kOpeningShows = 2;  // seconds
}  // namespace

void SkillCooldown::Advance() {
  if (!_is_skill) _is_skill = IsDue(_skill_time, _skill_cd);
}

void SquadSkill::OfferTo(RoleBase& hero) {
  if (!owner) owner = &hero;
}
void SquadSkill::AdvanceFor(RoleBase& hero) {
  if (hero._is_join && !hero._is_death) OfferTo(hero);
  if (owner == &hero) Advance();
}
bool SquadSkill::IsReadyFor(const RoleBase& hero) const {
  return _is_skill && owner == &hero && hero._is_can_used_skill;
}

void RoleBase::Created() {
  _is_join = false;
  _animator = Get<RoleAnimatorController>();
  _bullet_parent = AllBullet();
}

void RoleBase::SetRoleData(RoleType type) {
  const RolesDataManage& heroes = *RolesDataManage::_instance;
  _role_data = heroes.GetRoleAddEqData(type);
  _is_can_used_skill = heroes.IsRoleEqUnLock(_role_data.Skill_Eq);
  if (_is_can_used_skill) _skill_level = std::max(1, heroes.GetEqLevel(_role_data.Skill_Eq));
}

// The others close the gap that he leaves, and zombies stand around him.
void RoleBase::BeginsToFall() {
  if (!_role_controller) return;
  constexpr float kNear = 5;
  const vec3 here = _role_controller->object->Position();
  std::vector<vec3> others;
  for (const SceneObject* enemy : LiveEnemiesWithin(here, kNear))
    others.push_back(enemy->Position());
  for (const RoleController* hero : SoldierMgr::Squad())
    for (const vec3 place : {hero->object->Position(), hero->Get<Soldier>()->Stands().place})
      others.push_back(place);
  FallBeside(others, *_role_controller->_role_obj, *Get<Animator>());
}

float RoleBase::SkillValue(EqSkill_Type type) const {
  const HeroKind& kind = KindOf(_role_data.Type);
  const SkillNumber* number = kind.FindSkill(type);
  if (!number)
    return Error(kind.name, "his line in HeroKind.cpp lacks the skill's number {}", int(type)), 0;
  const float value =
      ReadRoleSkillData::_instance->GetDataByType(_role_data.Type, _skill_level).Value(*number);
  return number->IsPercent() ? value / 100 : value;
}

void RoleBase::StartAttack() {
  is_attack = true;
  StopRoutine(&RoleBase::Attack);
  StartRoutine(&RoleBase::Attack);
}

Routine RoleBase::Attack() {
  while (is_attack) co_await Seconds(Strike());
}

void RoleBase::SetRoleAction(RoleAnimationType type) {
  if (_animator) _animator->PlayAnimation(type);
}

void RoleBase::PlaySkillEffectSound(int gender) {
  constexpr EffectSoundType kVoices[2][3] = {
      {EffectSoundType::技能_女1, EffectSoundType::技能_女2, EffectSoundType::技能_女3},
      {EffectSoundType::技能_男1, EffectSoundType::技能_男2, EffectSoundType::技能_男3}};
  const int draw = Chance::Int(0, 4);
  // The first one twice as often.
  EffectSoundManager::PlaySingleMusic(kVoices[gender != Female][std::max(0, draw - 1)]);
}

void RoleBase::StrengthRoleBase(const DataStruct::DefenseStrengthData& upgrade) {
  const auto has = DefenseStaticHelper::IsHaveStregth;
  if (has(upgrade.ValueAttack)) {
    const float attack = (static_cast<float>(upgrade.ValueAttack) + 1) * _role_data.Attack;
    const int64_t rounded = ToInt64(NearestEven(attack));
    _role_data.Attack = rounded < 0 ? std::numeric_limits<int64_t>::max() : rounded;
  }
  if (has(upgrade.SpeedAttack))
    _role_data.Attack_Rate =
        std::max(0.f, _role_data.Attack_Rate / (static_cast<float>(upgrade.SpeedAttack) + 1));
  if (has(upgrade.ScopeAttack))
    _role_data.Attack_Distance += static_cast<float>(upgrade.ScopeAttack);
  if (has(upgrade.SpeedMove)) _role_data.Move_Speed *= static_cast<float>(upgrade.SpeedMove) + 1;
}

void RoleBase::MultiplyAttack(double factor) {
  constexpr double kHair = 1e-12;  // of it: 20.999... is 21
  const auto whole = [this] { return ToInt64(exactAttack_ * (1 + kHair)); };
  if (whole() != _role_data.Attack) exactAttack_ = static_cast<double>(_role_data.Attack);
  exactAttack_ *= factor;
  _role_data.Attack = whole();
}

// Two with the same weapon are told apart: the captain's sounds higher, and louder than all others.
void RoleBase::PlayShot(EffectSoundType sound) {
  if (_role_controller) PlayShot(sound, _role_controller->_audioSource);
}

void RoleBase::PlayShot(EffectSoundType sound, AudioSource* source) {
  constexpr float kFollower = 0.89f;  // two semitones
  constexpr float kBehind = 0.6f;
  constexpr float kRaised = 4;  // dB by which all others step back for the captain's
  if (!source) return;
  const bool leads = !_role_controller || SoldierMgr::IsCaptain(*_role_controller->object);
  source->pitch = leads ? 1 : kFollower;
  source->volume = leads ? 1 : kBehind;
  source->raised = leads ? kRaised : 0;
  EffectSoundManager::PlaySingleMusic3D(sound, source);
}

SceneObject* RoleBase::Fire(SceneObject* from) {
  return Fire(_weapon_obj, from->Position(), _launch_target_point->Position());
}

SceneObject* RoleBase::Fire(const SceneObject* shot, vec3 from, vec3 target) {
  // Who bites him is nearer than the muzzle: a shot from there would fly backwards.
  if (const vec3 here = object->Position(); glm::distance(here, target) < glm::distance(here, from))
    from = {here.x, from.y, here.z};
  return Launch(shot, from, LookRotation({target.x - from.x, 0, target.z - from.z}));
}

// Out of his middle, not his hand: the shot in the middle hits whom he looks at.
SceneObject* RoleBase::Fire(const SceneObject* shot, float heading) {
  const vec3 here = object->Position();
  return Launch(shot, {here.x, _launch_point->Position().y, here.z}, FromEuler({0, heading, 0}));
}

SceneObject* RoleBase::Launch(const SceneObject* shot, vec3 from, const quat& direction) {
  // Level, from the hands of one who has grown, it would fly over their heads.
  if (shot->Get<StraightBullet>()) from.y = std::min(from.y, object->Position().y + kHighestShot);
  SceneObject* flying = World::Instantiate(shot, from, direction);
  if (auto bullet = flying->Get<StraightBullet>()) bullet->SetWeaponData(_role_data);
  if (_bullet_parent) flying->SetParent(_bullet_parent);
  return flying;
}

void RoleBase::OpenSkill() {
  SetRoleAction(RoleAnimationType::Skill);
  ShowEffectOn(*object, _skill_opens, kOpeningShows);
}

void RoleBase::ReportSkill(RoleType type) {
  if (GamingRoleSkill::_intance) GamingRoleSkill::_intance->UseSkill(type);
}
