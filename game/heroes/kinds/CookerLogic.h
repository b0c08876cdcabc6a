// Hero 7 throws knives, one after the other. His skill makes the whole squad run for ten seconds.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class CookerLogic : public RoleBase {
 public:
  Ref<SceneObject> ShootParticle;  // copied for every throw; set in the template
  FIELDS(ShootParticle)

  static inline SquadSkill _run{{30}};
  // of his skill: SetRoleData reads them
  float _skill_speed = 0;  // factor
  float _skill_time = 0;   // seconds

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override { return _run.Part(); }
  void UsedSkill();
  void Update() override { _run.AdvanceFor(*this); }

 private:
  float Strike() override;
  void Throw();
};
