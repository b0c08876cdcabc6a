// Hero 11 throws darts, and with every tenth a great shuriken that circles him. His skill is a
// shadow that darts to the target and becomes a second ninja there.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class NinjaLogic : public RoleBase {
 public:
  // set in the template
  Ref<SceneObject> _skill_0_obj, _skill_1_obj;  // the shuriken, the shadow
  FIELDS(_skill_0_obj, _skill_1_obj)

  // of his skill: SetRoleData reads its seconds
  SkillCooldown _skill{._skill_cd = 0, ._is_skill = false};

  int _launch_number = 1;             // darts of a throw
  int _skill_attack_number = 0;       // throws since the last shuriken
  int _skill_attack_max_number = 10;  // ... for the next

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override { return _skill.Part(); }
  void Skill_0();
  void Skill_1();
  void Update() override { _skill.Advance(); }

 protected:
  float Strike() override;

 private:
  void Throw();
};
