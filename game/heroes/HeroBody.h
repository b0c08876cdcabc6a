// What is done to a hero: others hit, heal, shield, slow, stun and pull him, and he gets over it.
// RoleController.h tells what else he is made of.
#pragma once
#include <utility>
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

class Particles;
class RoleBase;
class RoleBlood;
class Visual;

inline void ShowIfThere(const Ref<SceneObject>& effect, bool on) {
  if (effect) effect->Show(on);
}

class HeroBody : public Component {
 public:
  using RoleType = DataStruct::RoleType;

  // set in the template
  Ref<Particles> _hit_effect, _bounce_effect;  // a blow lands, or bounces off his bubble
  Ref<SceneObject> _jia_shu_effect;            // he is fast
  Ref<SceneObject> shield;
  FIELDS(_hit_effect, _bounce_effect, _jia_shu_effect, shield)
  OPERATIONS(HitPlayer, RestoreHP)

  RoleType _role_type{};
  Ref<SceneObject> _role_obj;            // his model
  Ref<RoleBase> _role_base;              // on it: how he fights
  std::vector<Ref<Visual>> m_Materials;  // of it, for the flash of a hit

  int64_t _role_max_hp = 0, _role_hp = 0;
  bool _is_death = false;
  bool _is_can_join = true;                             // false: guards the exit, and is never hurt
  bool _is_no_attack = false;                           // idle on the map, or stunned
  float _harm_reduction_pro = 1;                        // part of each hit that counts; at first
                                                        // what game/battle/HeroDamage.h says
  float _invincible_time = 0, _invincible_time_hd = 0;  // seconds left; of the shield
  // Fire and poison: left, between, since.
  float _continuous_all_time = 0, _continuous_cd = 0.5f, _continuous_time = 0;
  int64_t _continuous_attack = 10;
  float _continuous_speed_scale = 1, _continuous_speed_all_time = 0;  // 0 is stunned, above 1 fast
  int64_t tmp_hp = 0;          // the last hit, also one that did not count
  bool attack_new = true;      // ... since GetTmpHP
  bool _is_revive = false;     // he has just come back to life, and is about to be weakened
  float _revive_scale = 0.4f;  // part of his health that he keeps then

  bool _move_role_state = false;  // somebody pulls him
  vec3 _move_role_star_point{0}, _move_role_end_point{0};
  float _move_role_all_time = 2, _move_role_used_time = 0;

  void HitPlayer(int64_t damage, bool playSound = true);  // below 0: 5 % of what he has left
  virtual void ContinuousDamage(float seconds, int64_t damage);
  void RestoreHP(int64_t percent);
  void RestoreHPbyVal(int64_t amount);
  void Hudun(float seconds);                               // a shield that can break
  void Protect(const SceneObject* bubble, float seconds);  // one that cannot; at least so long
  void SlowDownBySpeed(float seconds, float factor);
  void AddBuffByObj(const SceneObject* effect, float seconds);
  void VertigoState(const SceneObject* effect, float seconds);
  void RecoveryNoAttackState() { _is_no_attack = false; }
  void MoveToPointByTime(vec3 end, float seconds);
  void SetRevive() { _is_revive = true; }
  std::pair<int64_t, bool> GetTmpHP();
  Routine SetHitColor();
  void GetMaterials();

  void Disabled() override;

 protected:
  virtual void Death() = 0;
  void GrowHealth(float factor);  // what he has lost stays lost
  void Flash(const char* how, float on);

  // Steps of a frame
  void CutRevived();
  void RecoverFromShields();
  bool BePulled();  // true: he can do nothing else
  void SufferAndRecover();
  void CarrySigns();

  vec3 SeenAt() const;  // on the ground, also while a blow throws him

 private:
  bool IsSafe() const;
  int64_t WoundOf(int64_t damage) const;
  void Fall();
  void ShowBlow(int64_t wound);
  void Heal(int64_t amount);
  void GrowBubble(const SceneObject* bubble, float height, float seconds);
  RoleBlood* Bar() const;

  std::vector<Ref<SceneObject>> signs_;  // shields, stars round a stunned head
};
