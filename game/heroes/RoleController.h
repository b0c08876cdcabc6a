// One hero in battle, and how he gets about: the captain by the stick, the others to their slots.
//
// A unit is two objects in a container of its own: this one, which walks, and the model, which
// follows it and carries the look, the health bar and the way of fighting. This class stands on
// three others, of which each knows only those after it:
//   HeroArrival  how he lands on the map, joins the squad and merges
//   HeroAim      whom he fights
//   HeroBody     what is done to him: hits, healing, shields, slows, stuns, pulls
#pragma once
#include "game/heroes/HeroArrival.h"
#include "game/heroes/RoleMoveType.h"

class AudioSource;
class Joystick;

class RoleController : public HeroArrival {
 public:
  // set in the template
  Ref<Particles> _leader_tip;          // greets the new captain
  Ref<SceneObject> _arrow_obj;         // the captain's ring, with an arrow where he is heading
  Ref<SceneObject> _crowded_obj;       // a follower's ring, while the dead are close to him
  Ref<SceneObject> _miao_zhun_effect;  // takes aim
  Ref<SceneObject> _shadow_obj;
  bool _is_show_shadow = true;
  Ref<AudioSource> _audioSource;
  FIELDS(_leader_tip, _arrow_obj, _crowded_obj, _miao_zhun_effect, _shadow_obj, _is_show_shadow,
         _audioSource)

  Ref<SceneObject> _role_create_obj;  // what his model is copied from
  bool _is_can_used_skill = true;

  bool _is_Captain = false;
  Ref<Joystick> joystick;           // the captain's
  float _role_speed = 0;            // walking
  float _role_moeve_speed = 10.5f;  // the captain's, and of those who catch up
  RoleMoveType _role_move_type{};   // where the street leads; the stick goes by the picture
  int _role_move_x = 1, _role_move_z = 1;
  float _initY = 0;  // the captain's height
  bool _is_role_move = false;

  // Set-up by the squad
  void SetRoleModel(RoleType type);
  void SetRoleModel2(RoleType type);  // of the showcase
  void SetRoleData();
  void SetRoleJoystick(Joystick* stick);
  void CancelRoleJoystick();
  void HideDownJoystick();

  void JoystickHandlerMoving();
  void Rotating(float h, float v);
  void FlyFrom(vec3 place);  // seen thrown here by a blow
  void StopUsedSkill() { _is_can_used_skill = false; }
  float GetSkillPro() const;
  bool GetSKillState() const;
  void Death() override;
  void PlayDeathSoundEffect();

  void Created() override;
  void Started() override;
  void Update() override;

 private:
  void SetUpModel();
  void KeepNumbersPositive();

  void Lead();
  void PointAhead();
  void Walk();
  void ReadStageTurn();
  bool IsStreetAcross() const;
  vec3 OnTheGround(vec2 push) const;
  void Follow();
  bool IsCrowded();
  void StandOut(bool isCrowded);
  void StandGuard();

  quat pointsTo_ = kNoTurn;  // his arrow
  bool standsOut_ = false;
  double crowdedUntil_ = 0;
};
