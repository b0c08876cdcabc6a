// Hero 4 fires slow, heavy rockets. Every fifth of them charges his skill: a volley of stronger
// ones.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class Particles;

class RocketLogic : public RoleBase {
 public:
  Ref<Particles> ShootParticle;  // fire at the muzzle; set in the template
  Ref<SceneObject> _volley_obj;  // a rocket of the volley
  FIELDS(ShootParticle, _volley_obj)

  // of his skill: SetRoleData reads them
  int SkillAttack_MaxTargetCount = 0;  // rockets of a volley
  float _skill_attack_scale = 0;       // its damage

  float SkillAttack_Dis = 20;                 // units; with nobody so near the volley is wasted
  bool _is_can_skill = false;                 // it is ready
  int _skill_time = 0, _skill_need_time = 5;  // rockets since the last charge, for one

  void SetRoleData(RoleType type) override;
  void StartAttack() override;
  float GetSkillPro() override;

 private:
  Routine Attack();
  Routine Volley();
  void Charge();
  SceneObject* Launch(const SceneObject* rocket, vec3 target, float damageFactor);
};
