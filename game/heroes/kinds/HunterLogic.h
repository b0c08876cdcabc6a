// Hero 9 shoots arrows through two at once, now and then three in a fan. His skill leaves a trap
// where he stands: half of them slow, half of them hold.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class Particles;

class HunterLogic : public RoleBase {
 public:
  // set in the template
  Ref<Particles> ShootParticle;
  Ref<SceneObject> SkillPrefab;   // the trap
  Ref<SceneObject> _scatter_obj;  // an arrow of a fan
  FIELDS(ShootParticle, SkillPrefab, _scatter_obj)

  SkillCooldown _trap{._skill_cd = 12, ._is_skill = false};
  SkillCooldown _scatter{._skill_cd = 7, ._is_skill = false};
  float _tarp_show_time = 0;  // seconds that a trap waits for somebody; SetRoleData reads them
  int MaxSkillTarpCount = 100;
  std::vector<Ref<SceneObject>> TempSkillObj;  // his traps

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override { return _trap.Part(); }
  void UsedScatterSkill();
  void Update() override;

 protected:
  float Strike() override;

 private:
  bool MayLayTrap();
  void LayTrap();
  void Shoot();
};
