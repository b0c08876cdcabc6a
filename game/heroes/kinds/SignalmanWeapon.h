// A strike that hero 10 called: for three seconds it hits a spot again and again, whoever stands
// there, and needs him no more.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadRolesData.h"

class AudioSource;

class SignalmanWeapon : public Component {
 public:
  enum class Tier { Gun, HeavyGun, Shells, Laser };
  static Tier TierOf(int weaponLevel);

  // set in the template
  Ref<SceneObject> _bullet_range;  // marks the spot, one unit wide to each side
  Ref<SceneObject> _bullet_1, _bullet_2, _bullet_3, _bullet_4;  // what comes down, by tier
  Ref<AudioSource> _audioSource;
  FIELDS(_bullet_range, _bullet_1, _bullet_2, _bullet_3, _bullet_4, _audioSource)

  DataStruct::RolesStruct _struct_data;  // the hero's numbers
  float _add_attack = 1;                 // damage factor

  void SetWeaponData(const DataStruct::RolesStruct& hero);  // begins at once
  void Boom();
  void CreateBoomBullet();
  void HideRange();
  void EndEffectSound();

 private:
  Routine Volley();
  Routine Bombard();
  Ref<SceneObject> _bullet_obj;
  Tier tier_{};
};

class SignalmanBullet : public Component {  // a falling shell
 public:
  // set in the template
  Ref<SceneObject> BoombEffect;
  Ref<SceneObject> _show_obj;  // the shell that is seen
  Ref<AudioSource> _audioSource;
  FIELDS(BoombEffect, _show_obj, _audioSource)

  vec3 _target_point{0};
  Ref<SceneObject> _weapon_range;  // the strike's mark
  float _bullet_range = 1;         // units
  int64_t _bullet_attack = 1;
  float _add_attack = 1;  // damage factor

  void Boom();
  void Started() override { StartRoutine(&SignalmanBullet::Fall); }

 private:
  Routine Fall();
};
