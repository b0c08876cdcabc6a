// Hero 8 shoots one bullet after the other. Every fifth that goes to the same enemy marks it: for a
// few seconds everybody hurts it more.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class Particles;

class ScoutLogic : public RoleBase {
 public:
  // set in the template
  Ref<Particles> ShootParticle;
  Ref<SceneObject> _buff_effect;  // the mark
  FIELDS(ShootParticle, _buff_effect)

  Ref<SceneObject> _last_target;
  int _repeatedAttack = 0;  // shots at it since the last mark
  // of his skill: SetRoleData reads them
  float _skill_buff_time = 0;    // seconds
  float _skill_buff_attack = 0;  // share on top of all damage

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override;
  void AddBuffByObj();

 protected:
  float Strike() override;

 private:
  void CountShot();
};
