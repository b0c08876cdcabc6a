// Hero 3 shoots far and through two at once. His skill is one great shot: for three seconds he aims
// at the worst enemy in sight, and whatever stands on that line is hit.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class Particles;

class SniperLogic : public RoleBase {
 public:
  // set in the template
  Ref<Particles> ShootParticle;    // fire at the muzzle
  Ref<SceneObject> Skill_Bullet;   // hidden; its copies fly
  Ref<SceneObject> _skill_effect;  // the mark on whom he aims at, with a beam from the muzzle
  FIELDS(ShootParticle, Skill_Bullet, _skill_effect)

  SkillCooldown _skill{30};
  float _skill_attack_pro = 0;  // what the great shot takes of a boss's life; SetRoleData reads it
  bool _is_used_skill = false;  // he aims or has just fired the great shot
  Ref<SceneObject> _skill_target_obj;

  void SetRoleData(RoleType type) override;
  void StartAttack() override;
  void RoleDeath() override;
  float GetSkillPro() override { return _skill.Part(); }
  SceneObject* GetSkillTarget() const;  // any boss, else any elite, else any zombie; or none
  void UsedSkill();
  void LaunchBullet();
  void RecoveryState();
  void Update() override;

 private:
  Routine Attack();
  void Shoot();
  void Aim();
  void ShowAim(bool on);
  void DropAim();
  vec3 _aim_point{0};  // where the target was last seen
};
