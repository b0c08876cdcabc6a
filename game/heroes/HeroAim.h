// Whom a hero fights: the nearest enemy in his range. He turns his model to it and tells his
// RoleBase when to shoot.
#pragma once
#include "game/heroes/HeroBody.h"

class HeroAim : public HeroBody {
 public:
  float _role_attack_rate = 0.5f;  // seconds between two looks for enemies
  float _role_attack_range = 20;
  Ref<SceneObject> _look_target_obj;
  bool _is_attack_target = false;  // an enemy was seen within the last `_attack_time` seconds
  bool _is_attack_state = false;   // the RoleBase was told to attack
  float _attack_time = 3, _attack_used_time = 0;
  bool _is_Aim = false;                   // the RoleBase turns the model itself
  float _role_angle = 0, _angle_pro = 1;  // turning to a new target

  Routine DetectionEnemy();
  void StartAttack();
  void StopAttackMoster();
  void LowerWeapon();  // until the next enemy comes
  void AddAttackRange(float factor) { _role_attack_range *= factor; }

 protected:
  void Face();  // once a frame

 private:
  void Sight(SceneObject* enemy);
  void LoseSight();
  void TurnFromHere();
  void FaceTarget();
};
