// Hero 1 fires bullet after bullet, with two guns from some weapon levels on. His skill is a rage:
// for eight seconds he is bigger, tougher, faster and reaches farther.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class Particles;

class MachineGun : public RoleBase {
 public:
  // set in the template
  Ref<SceneObject> _launch_point_2;
  Ref<Particles> _launch_effect, _launch_effect_2;  // fire at the muzzles
  Ref<SceneObject> _buff_effect;
  FIELDS(_launch_point_2, _launch_effect, _launch_effect_2, _buff_effect)

  bool is_two_weapon = false;
  SkillCooldown _skill{38};
  float _buff_time = 8;  // seconds
  float _start_size = 1, _end_size = 1;
  // Shares on top of 1. SetRoleData reads the first two.
  float _skill_add_attack = 0, _skill_add_reduction = 0, _skill_add_range = 0.25f;

  void SetRoleData(RoleType type) override;
  void StartAttack() override;
  void StopAttack() override;
  float GetSkillPro() override { return _skill.Part(); }
  void UsedSkill();
  void HideBuff();
  void Update() override { _skill.Advance(); }

 private:
  float Strike() override;
  Routine ChangeSize();
  void Shoot();
  void ShootFrom(SceneObject* muzzle, Particles* flame);
  void ShowFire(bool on);
  void GrowTo(float size);
  float RestingSize() const;
};
