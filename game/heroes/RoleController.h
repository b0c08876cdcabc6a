// One hero in battle: he moves (the captain by the stick, the others to their slots), turns to the
// nearest enemy and tells his RoleBase when to shoot. Whoever hurts him calls HitPlayer.
//
// A unit is two objects in a container of its own: this one, which walks, and the model, which
// follows it and carries the look, the health bar and the way of fighting.
//   RoleController.cpp         a hero's frame: walking, facing, looking for enemies
//   RoleController_Health.cpp  hits, healing, shields, slows, death
//   RoleController_Join.cpp    landing on the map, joining the squad, merging
#pragma once
#include <utility>

#include "engine/object/Component.h"
#include "game/heroes/RoleMoveType.h"
#include "game/heroes/RoleType.h"

class AudioSource;
class Joystick;
class Particles;
class RoleBase;
class RoleBlood;
class SoldierMove;
class Visual;

inline void ShowIfThere(const Ref<SceneObject>& effect, bool on) {
  if (effect) effect->Show(on);
}

class RoleController : public Component {
 public:
  using RoleType = DataStruct::RoleType;

  // set in the template
  Ref<Particles> _leader_tip;   // greets the new captain
  Ref<SceneObject> _arrow_obj;  // the captain's ring, with an arrow where he is heading
  Ref<SceneObject> _star_2_effect, _star_3_effect;  // merged once, twice
  Ref<SceneObject> _synthesis_range;                // come here to join
  Ref<Particles> _synthesis_effect;                 // the burst of a merge
  Ref<SceneObject> _parachute_obj, _sos_obj, _no_attack_effect;
  Ref<SceneObject> _miao_zhun_effect, _jia_shu_effect;  // takes aim; is fast
  Ref<Particles> _hit_effect;
  Ref<SceneObject> _shadow_obj;
  bool _is_show_shadow = true;
  Ref<SceneObject> shield;
  Ref<AudioSource> _audioSource;
  FIELDS(_leader_tip, _arrow_obj, _star_2_effect, _star_3_effect, _synthesis_range,
         _synthesis_effect, _parachute_obj, _sos_obj, _no_attack_effect, _miao_zhun_effect,
         _jia_shu_effect, _hit_effect, _shadow_obj, _is_show_shadow, shield, _audioSource)
  OPERATIONS(HitPlayer, RestoreHP)

  // Who he is
  RoleType _role_type{};
  Ref<RoleBase> _role_base;
  Ref<SceneObject> _role_create_obj, _role_obj;  // what the model is copied from, the model
  std::vector<Ref<Visual>> m_Materials;          // for the flash of a hit
  int _role_synthesis_level = 1;                 // merge level, to 3
  bool _is_Captain = false, _is_death = false;
  bool _is_join = true;      // false: waits on the map
  bool _is_can_join = true;  // false: guards the exit and never leaves it
  bool _escape_rule_role = false;
  bool _is_can_used_skill = true;

  // Numbers
  int64_t _role_max_hp = 0, _role_hp = 0, _role_attack = 0;
  float _role_attack_rate = 0.5f;  // seconds between two looks for enemies
  float _role_attack_range = 20;
  float _role_speed = 0;            // walking
  float _role_moeve_speed = 10.5f;  // the captain's, and of those who catch up

  // Moving
  Ref<Joystick> joystick;
  Ref<SoldierMove> _role_move;
  RoleMoveType _role_move_type{};
  int _role_move_x = 1, _role_move_z = 1;
  float _initY = 0;  // the captain's height
  bool _is_role_move = false;
  bool _move_role_state = false;  // somebody pulls him
  vec3 _move_role_star_point{0}, _move_role_end_point{0};
  float _move_role_all_time = 2, _move_role_used_time = 0;

  // Fighting
  Ref<SceneObject> _look_target_obj;
  bool _is_attack_target = false;  // an enemy was seen within the last `_attack_time` seconds
  bool _is_attack_state = false;   // the RoleBase was told to attack
  float _attack_time = 3, _attack_used_time = 0;
  bool _is_no_attack = false;             // looks for nobody: idle on the map, or stunned
  bool _is_Aim = false;                   // the RoleBase turns the model itself
  float _role_angle = 0, _angle_pro = 1;  // turning to a new target

  // Landing
  bool _is_land = false, _is_show_arrow = true, _is_show_star = false, _is_show_sos = false;
  vec3 _start_land_point{0}, _end_land_point{0};
  float _land_time = 0;

  // Health
  float _harm_reduction_pro = 1;                        // part of each hit that counts
  float _invincible_time = 0, _invincible_time_hd = 0;  // seconds left; of the shield
  // Fire and poison: left, between, since.
  float _continuous_all_time = 0, _continuous_cd = 0.5f, _continuous_time = 0;
  int64_t _continuous_attack = 10;
  float _continuous_speed_scale = 1, _continuous_speed_all_time = 0;  // 0 is stunned, above 1 fast
  int64_t tmp_hp = 0;      // the last hit, also one that did not count
  bool attack_new = true;  // ... since GetTmpHP
  bool _is_revive = false;
  float _revive_scale = 0.4f;  // part of the health that a revived hero has

  // Set-up by the squad
  void SetRoleModel(RoleType type);
  void SetRoleModel2(RoleType type);  // of the showcase
  void SetRoleData();
  void SetRoleJoystick(Joystick* stick);
  void CancelRoleJoystick();
  void HideDownJoystick();
  void GetMaterials();

  // Moving and fighting
  void JoystickHandlerMoving();
  void Rotating(float h, float v);
  void MoveToPointByTime(vec3 end, float seconds);
  Routine DetectionEnemy();
  void StartAttack();
  void StopAttackMoster();
  void StopUsedSkill() { _is_can_used_skill = false; }
  void AddAttackRange(float factor) { _role_attack_range *= factor; }
  float GetSkillPro() const;
  bool GetSKillState() const;

  // Health: what enemies, bosses, drops and other heroes do to him
  void HitPlayer(int64_t damage, bool playSound = true);  // below 0: 5 % of what he has left
  virtual void ContinuousDamage(float seconds, int64_t damage);
  void RestoreHP(int64_t percent);
  void RestoreHPbyVal(int64_t amount);
  void Hudun(float seconds);                               // a shield that can break
  void Protect(const SceneObject* bubble, float seconds);  // one that cannot
  void SlowDownBySpeed(float seconds, float factor);
  void AddBuffByObj(const SceneObject* effect, float seconds);
  void VertigoState(const SceneObject* effect, float seconds);
  void RecoveryNoAttackState() { _is_no_attack = false; }
  void SetRevive() { _is_revive = true; }
  std::pair<int64_t, bool> GetTmpHP();
  void Death();
  Routine SetHitColor();
  void PlayDeathSoundEffect();
  // Heroes are tougher on the first maps; elsewhere the factor stays.
  static float HarmOnThisMap(float otherwise);

  // Landing, joining, merging
  void SetLandData(vec3 point);
  void SetSurviveEndPointState();
  void RoleSynthesis();
  void RoleSynthesisDisappear();

  void Created() override;
  void Started() override;
  void Update() override;
  void Disabled() override { Flash(0); }  // his model may still be seen

 private:
  void SetUpModel();
  void StartLanding();

  // A frame, in its order; a step that answers true has used it up
  void CutRevived();
  void KeepNumbersPositive();
  bool Land();
  bool JoinCaptain();
  void RecoverFromShields();
  bool BePulled();
  void Lead();
  void Follow();
  void Face();
  void TurnStars();
  void SufferAndRecover();

  void ReadStageTurn();
  void FaceTarget();
  void Sight(SceneObject* enemy);
  void LoseSight();
  void TouchDown();
  bool IsSafe() const;
  int64_t WoundOf(int64_t damage) const;
  void Flash(float on);
  void Heal(int64_t amount);
  void GrowBubble(const SceneObject* bubble, float height, float seconds);
  RoleBlood* Bar() const;
};
