// Hero 2 shocks a few enemies who stand together and patches up the whole squad every five seconds.
// Her skill is a bubble around every hero: nothing hurts them while it lasts.
#pragma once
#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class DoctorLogic : public RoleBase {
 public:
  // set in the template; `_weapon_obj` is the flash between her and whom she strikes
  Ref<SceneObject> _target_effect, _hfz_effect, _add_hp_effect;
  FIELDS(_target_effect, _hfz_effect, _add_hp_effect)
  OPERATIONS(Skill, AddHPSkill)

  static inline SquadSkill _shield{{20}};
  float _hfz_time = 0;   // seconds that the shield lasts; SetRoleData reads them
  float _add_hp_cd = 5;  // seconds from one healing to the next

  // Flashes and whom they strike, side by side
  std::vector<Ref<SceneObject>> _attack_line_list, _attack_target_list;
  std::vector<Ref<SceneObject>> _skill_line_list, SkillTargets;  // from one to the next
  bool Is_Skill = false;  // the chain shows; she does nothing else meanwhile
  int _skill_attack_number = 3;
  float _skill_range = 15;  // units

  void SetRoleData(RoleType type) override;
  float GetSkillPro() override { return _shield.Part(); }
  void SKill_FHZ();  // the shield
  void AddHPSkill();
  void Skill();  // lightning that jumps from enemy to enemy
  void ClearUpAttack();
  void CloseSkillParticle();

  void Started() override;
  void Update() override;
  void Disabled() override { CloseSkillParticle(); }

 private:
  float Strike() override;
  void Shock();
  void Strike(SceneObject& enemy);
  SceneObject* Flash(vec3 from, const SceneObject& enemy);
  void KeepFlashesOnTargets();
};
