// Hero 13 throws three snow globes at a time; what they hit heals the squad. Two skills work by
// themselves, for everybody: a shield that breaks into cold, and stronger blows for a while. Where
// the squad is brought back to life, that is hero 13 as well.
#pragma once
#include <vector>

#include "game/foundation/tables/RoleType.h"
#include "game/heroes/RoleBase.h"

class AudioSource;
class Particles;

class FrozenLogic : public RoleBase {
 public:
  // set in the template
  Ref<Particles> ShootParticle;
  Ref<AudioSource> music;                           // of a throw
  Ref<SceneObject> _add_attack_effect;              // on each hero while blows are stronger
  Ref<SceneObject> fuhuozhao;                       // round each hero after a revive
  Ref<SceneObject> _revive_role_buffeffect_obj;     // the light of a revive
  Ref<SceneObject> _revive_monster_buffeffect_obj;  // on whom it throws back
  FIELDS(ShootParticle, music, _add_attack_effect, fuhuozhao, _revive_role_buffeffect_obj,
         _revive_monster_buffeffect_obj)

  // of his skill: SetRoleData reads them
  static inline float _hfz_time = 0;          // seconds that a shield lasts
  static inline float hp_Translate_Rate = 0;  // what it holds, as a share of the hero's health
  float _boomRange = 0;                       // factor of the blast's radius

  SkillCooldown _shield{._skill_cd = 22, ._is_skill = false};
  SkillCooldown _boost{._skill_cd = 20, ._is_skill = false};  // ready while it lasts
  float attack_rate = .25f;                                   // share on top of all blows
  float _skill_attackup_mantaintime = 4;                      // seconds of it
  int grenade_Num = 3;

  void SetRoleData(RoleType type) override;
  void StartAttack() override;
  float GetSkillPro() override { return _shield.Part(); }
  void SKill_FHZ();
  void RepelAll();

  void Started() override;
  void Update() override;
  void Destroyed() override { EndBoost(); }

 private:
  Routine Attack();
  void Throw();
  void ShieldAll();
  void BoostAll();
  void EndBoost();
  std::vector<Ref<RoleBase>> boosted_;
};
