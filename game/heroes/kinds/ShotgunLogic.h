// Hero 5 blasts everybody in front of him, the more the merrier. His skill is a frenzy of three
// seconds: faster, farther, and it pushes twice as hard.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class Particles;

class ShotgunLogic : public RoleBase {
 public:
  Ref<Particles> _weapon_effect, _frenzy_effect;  // copied for every blast
  Ref<SceneObject> _buff_effect;
  FIELDS(_weapon_effect, _frenzy_effect, _buff_effect)

  SkillCooldown _skill{15};
  float _buff_time = 3;  // seconds
  // of his skill: SetRoleData reads them
  float _skill_add_range = 0;  // units
  float _skill_add_rate = 0;   // share on top of 1

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override { return _skill.Part(); }
  void UsedSkill();
  void HideBuff();
  void Update() override { _skill.Advance(); }

 private:
  float Strike() override;
  void Blast();
};
