// Hero 10 does not shoot: he calls fire down on where his target stands. What comes depends on his
// weapon's level: guns, shells, or a laser from the sky. His skill calls it on several at once.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class SignalmanWeapon;

class SignalmanLogic : public RoleBase {
 public:
  SkillCooldown _skill{15};
  // of his skill: SetRoleData reads them
  int _skill_number = 0;        // strikes of a skill
  float _skill_range = 0;       // units around him
  float _skill_add_attack = 0;  // their damage factor

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override { return _skill.Part(); }
  void Skill();
  void StopWXJGSound();
  void Update() override { _skill.Advance(); }
  void Destroyed() override { StopWXJGSound(); }

 protected:
  float Strike() override;

 private:
  SignalmanWeapon* Call(vec3 place);
  void HumLaser();
  bool _is_wxjg = false;  // the laser is heard
};
