#include "game/heroes/HeroAim.h"

#include <cmath>

#include "engine/render/Particles.h"
#include "engine/time/Timers.h"
#include "game/battle/StageDataManage.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleBase.h"

REGISTER(HeroAim, HeroBody)

namespace {

constexpr float kTurnsPerSecond = 10;  // of the model to a new target

float YawOf(vec3 direction) {
  const float yaw = glm::degrees(std::atan2(direction.x, direction.z));
  return yaw < 0 ? yaw + 360 : yaw;
}

}  // namespace

// ------------------------------------------------------------------------- looking for enemies
// Those who guard the exit go on looking when the battle is over.
Routine HeroAim::DetectionEnemy() {
  while (true) {
    co_await Seconds(_is_no_attack ? 1 : _role_attack_rate);
    if (_is_can_join && (_is_death || StageDataManage::IsOver())) break;
    if (_is_no_attack) continue;
    if (SceneObject* enemy = NearestEnemyWithin(object->Position(), _role_attack_range))
      Sight(enemy);
    else
      LoseSight();
  }
  _role_base->StopAttack();
}

void HeroAim::Sight(SceneObject* enemy) {
  _attack_used_time = 0;
  if (!std::exchange(_is_attack_target, true))
    _role_base->SetRoleAction(RoleAnimationType::StartAttackState);
  if (!std::exchange(_is_attack_state, true)) CallLater(&HeroAim::StartAttack, 0.2f);
  if (_look_target_obj == enemy) return;
  _look_target_obj = _role_base->_launch_target_point = enemy;
  TurnFromHere();
}

void HeroAim::LoseSight() {
  _look_target_obj = nullptr;
  if (!std::exchange(_is_attack_state, false)) return;
  CancelCalls(&HeroAim::StartAttack);
  _role_base->StopAttack();
  TurnFromHere();
}

void HeroAim::StartAttack() {
  if (_is_death) return;
  if (_look_target_obj)
    _role_base->StartAttack();
  else
    _is_attack_state = false;  // it has gone already; the next one counts
}

void HeroAim::StopAttackMoster() {
  CancelCalls(&HeroAim::StartAttack);
  _role_base->StopAttack();
  StopRoutine(&HeroAim::DetectionEnemy);
}

// ------------------------------------------------------------------------------------- facing
void HeroAim::TurnFromHere() {
  _angle_pro = 0;
  _role_angle = YawOf(_role_obj->Forward());
}

void HeroAim::Face() {
  _role_obj->SetPosition(object->Position());
  if (!_is_attack_target) return _role_obj->SetRotation(object->Rotation());
  if (IsDue(_attack_used_time, _attack_time)) LowerWeapon();
  FaceTarget();
}

void HeroAim::LowerWeapon() {
  _is_attack_target = false;
  _role_base->SetRoleAction(RoleAnimationType::StopAttackState);
}

// Turns the shorter way, in a tenth of a second.
void HeroAim::FaceTarget() {
  if (_look_target_obj && !_is_Aim) _role_obj->LookAt(_look_target_obj->Position());
  float yaw = YawOf((_look_target_obj ? *_role_obj : *object).Forward());
  if (std::abs(_role_angle - yaw) > 180) {
    if (yaw > 180) yaw -= 360;
    if (_role_angle > 180) _role_angle -= 360;
  }
  _angle_pro = std::min(_angle_pro + Time::delta * kTurnsPerSecond, 1.f);
  _role_obj->SetEuler({0, Lerp(_role_angle, yaw, _angle_pro), 0});
  if (_angle_pro >= 0.9f) _angle_pro = 1;
}
