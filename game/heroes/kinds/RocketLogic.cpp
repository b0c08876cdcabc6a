#include "game/heroes/kinds/RocketLogic.h"

#include "engine/render/Particles.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/ReadRoleSkillData.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/kinds/RocketWeapon.h"

REGISTER(RocketLogic, RoleBase)

namespace {
constexpr float kBetweenRockets = 0.1f;  // seconds, in a volley
}

void RocketLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  SkillAttack_Dis = 20;
  const DataStruct::RoleSkillStruct& skill =
      ReadRoleSkillData::_instance->GetDataByType(type, _skill_level);
  _skill_attack_scale = skill.Attack * 0.01f + 1;
  SkillAttack_MaxTargetCount = skill.Number + 5;
}

float RocketLogic::GetSkillPro() {
  return _is_can_skill ? 1 : static_cast<float>(_skill_time) / static_cast<float>(_skill_need_time);
}

void RocketLogic::StartAttack() {
  is_attack = true;
  StartRoutine(&RocketLogic::Attack);
}

Routine RocketLogic::Attack() {
  while (is_attack) {
    if (_launch_target_point) {
      if (_is_can_skill && _is_can_used_skill) {
        co_await Volley();
      } else {
        Charge();
        Launch(_launch_target_point->Position(), 1);
      }
    }
    co_await Seconds(_role_data.Attack_Rate);
  }
}

void RocketLogic::Charge() {
  if (++_skill_time < _skill_need_time) return;
  _is_can_skill = true;
  _skill_time = 0;
}

// All fly at his target; once it is gone, to where it was.
Routine RocketLogic::Volley() {
  PlaySkillEffectSound(1);
  const bool somebody = !LiveEnemiesWithin(object->Position(), SkillAttack_Dis).empty();
  vec3 target = _launch_target_point->Position();
  for (int i = 0; somebody && i < SkillAttack_MaxTargetCount; i++) {
    if (i > 0) co_await Seconds(kBetweenRockets);
    if (_launch_target_point) target = _launch_target_point->Position();
    Launch(target, _skill_attack_scale);
  }
  _is_can_skill = false;
  ReportSkill(RoleType::Role_Rocketeer);
}

void RocketLogic::Launch(vec3 target, float damageFactor) {
  ShootParticle->Play();
  Fire(_weapon_obj, _launch_point->Position(), target)->Get<RocketWeapon>()->_add_attack =
      damageFactor;
  SetRoleAction(RoleAnimationType::Attack);
  PlayShot(EffectSoundType::武器_火箭炮);
}
