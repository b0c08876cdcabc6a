#include "game/heroes/kinds/RocketLogic.h"

#include "engine/object/Numbers.h"
#include "engine/render/Particles.h"
#include "game/foundation/sound/EffectSoundType.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/kinds/RocketWeapon.h"

REGISTER(RocketLogic, RoleBase)

namespace {
constexpr float kBetweenRockets = 0.1f;  // seconds, in a volley
constexpr float kVolleyLeans = 160;      // degrees, from the first to the last: their ways part
constexpr float kVolleyWidth = 6;        // units; all of them reach whom he aims at
}  // namespace

void RocketLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill_attack_scale = SkillValue(EqSkill_Type::Attack);
  SkillAttack_MaxTargetCount = ToInt32(SkillValue(EqSkill_Type::Number));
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
        Launch(_weapon_obj, _launch_target_point->Position(), 1);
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

// They come down side by side, in a row across his target; once it is gone, across where it was.
Routine RocketLogic::Volley() {
  OpenSkill();
  PlaySkillEffectSound(Male);
  const bool somebody = !LiveEnemiesWithin(object->Position(), SkillAttack_Dis).empty();
  vec3 target = _launch_target_point->Position();
  const std::vector<float> leans = Fan(0, kVolleyLeans, SkillAttack_MaxTargetCount),
                           beside = Fan(0, kVolleyWidth, SkillAttack_MaxTargetCount);
  for (int i = 0; somebody && i < SkillAttack_MaxTargetCount; i++) {
    if (i > 0) co_await Seconds(kBetweenRockets);
    if (_is_death) co_return;
    if (_launch_target_point) target = _launch_target_point->Position();
    const vec3 way = target - object->Position(), right = Normalized({way.z, 0, -way.x});
    const vec3 end = target + right * beside[i];
    SceneObject* rocket = Launch(_volley_obj, end, _skill_attack_scale);
    rocket->Get<RocketWeapon>()->_attack_range = glm::distance(rocket->Position(), end);
    rocket->SetRotation(rocket->Rotation() * AngleAxis(leans[i], kForward));
  }
  _is_can_skill = false;
  ReportSkill(RoleType::Role_Rocketeer);
}

SceneObject* RocketLogic::Launch(const SceneObject* rocket, vec3 target, float damageFactor) {
  ShootParticle->Play();
  SceneObject* flying = Fire(rocket, _launch_point->Position(), target);
  flying->Get<RocketWeapon>()->_add_attack = damageFactor;
  SetRoleAction(RoleAnimationType::Attack);
  PlayShot(EffectSoundType::武器_火箭炮);
  return flying;
}
