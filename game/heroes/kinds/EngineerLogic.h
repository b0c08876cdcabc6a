// Hero 6 does not shoot: he leaves mines behind, wherever the squad goes. His skill throws a batch
// of mines with legs, which run to the enemies by themselves.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class EngineerLogic : public RoleBase {
 public:
  Ref<SceneObject> _skill_weapon_obj;  // a mine with legs; set in the template
  FIELDS(_skill_weapon_obj)

  SkillCooldown _skill{15};
  // of his skill: SetRoleData reads them
  int _skill_number = 0;        // mines with legs
  float _skill_add_attack = 0;  // their damage factor

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override { return _skill.Part(); }
  void Skill();
  void Update() override { _skill.Advance(); }

 private:
  float Strike() override;
  void LayMine();
};
