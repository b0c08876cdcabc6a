// Hero 14 shoots arrows through two at once: one, one, then three in a fan. His skill calls toy
// animals, one for each level of his bow; new ones come when the last has run off.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class MagicboyLogic : public RoleBase {
 public:
  // set in the template
  std::vector<Ref<SceneObject>> AnimalList;  // who comes first, second and so on
  FIELDS(AnimalList)

  // of his skill: SetRoleData reads them
  SkillCooldown _skill{._skill_cd = 0, ._is_skill = false};
  float _skill_add_attack = 0;  // damage factor of the animals

  int _attack_time = 0;  // shots since the last fan

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override { return _skill.Part(); }
  void UsedScatterSkill();
  void Update() override { _skill.Advance(); }

 protected:
  float Strike() override;

 private:
  void CallAnimals();
  void Shoot();
};
