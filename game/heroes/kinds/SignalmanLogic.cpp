#include "game/heroes/kinds/SignalmanLogic.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/kinds/SignalmanWeapon.h"

REGISTER(SignalmanLogic, RoleBase)

namespace {
constexpr float kHums = 3;  // seconds after the last laser
}

void SignalmanLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _skill_range = _role_data.Attack_Distance;
  _skill_number = ToInt32(SkillValue(EqSkill_Type::Number));
  _skill_add_attack = SkillValue(EqSkill_Type::Attack);
}

float SignalmanLogic::Strike() {
  if (_launch_target_point) {
    if (_skill._is_skill && _is_can_used_skill) {
      Skill();
    } else {
      Call(_launch_target_point->Position());
      if (SignalmanWeapon::TierOf(_role_data.Weapon_Level) == SignalmanWeapon::Tier::Laser)
        HumLaser();
      SetRoleAction(RoleAnimationType::Attack);
    }
  }
  return _role_data.Attack_Rate;
}

SignalmanWeapon* SignalmanLogic::Call(vec3 place) {
  SceneObject* strike = World::Instantiate(_weapon_obj, place);
  if (_bullet_parent) strike->SetParent(_bullet_parent);
  auto weapon = strike->Get<SignalmanWeapon>();
  weapon->SetWeaponData(_role_data);
  return weapon;
}

void SignalmanLogic::Skill() {
  PlaySkillEffectSound(Female);
  std::vector<SceneObject*> near = LiveEnemiesWithin(object->Position(), _skill_range);
  if (near.empty()) return;
  _skill.Restart();
  OpenSkill();
  std::vector<vec3> places;
  for (int i = 0; i < _skill_number && !near.empty(); i++) {
    SceneObject* enemy = Chance::Pick(near);
    places.push_back(enemy->Position());
    std::erase(near, enemy);
  }
  for (const vec3 place : places)
    Call(place)->_add_attack = _skill_add_attack;  // from the second blast on
  ReportSkill(RoleType::Role_Signalman);
}

void SignalmanLogic::HumLaser() {
  if (!std::exchange(_is_wxjg, true))
    EffectSoundManager::PlaySingleSustainMusic3D(EffectSoundType::武器_卫星激光,
                                                 _role_controller->_audioSource);
  CancelCalls(&SignalmanLogic::StopWXJGSound);
  CallLater(&SignalmanLogic::StopWXJGSound, kHums);
}

void SignalmanLogic::StopWXJGSound() {
  if (std::exchange(_is_wxjg, false) && _role_controller)
    EffectSoundManager::StopSingleSustainMusic3D(_role_controller->_audioSource);
}
