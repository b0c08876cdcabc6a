// Hero 13's snow globe: lobbed, it bursts on the first enemy or on the ground. The more enemies it
// hits, the more it heals every hurt hero; what flies to the captain then only shows it.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadRolesData.h"

class AudioSource;

class FrozenWeapon : public Component {
 public:
  // set in the template
  Ref<SceneObject> _show_obj;  // the globe that is seen
  Ref<SceneObject> BoombEffect;
  Ref<SceneObject> _add_hp_effect;  // on whom it heals
  Ref<SceneObject> _suck_blood;     // a drop of life
  Ref<AudioSource> _audioSource;
  FIELDS(_show_obj, BoombEffect, _add_hp_effect, _suck_blood, _audioSource)

  float _attack_range = 14;  // units: how long it may hang in the air
  float _attack_boom = 2;    // units around it
  int64_t _weapon_attack = 1;
  float suck_blood_scale = 1;  // part of a hero's health, for one enemy
  bool _is_boom = false;

  void SetWeaponData(const DataStruct::RolesStruct& hero);
  void SetTargetAndMove(vec3 end) { StartRoutine(&FrozenWeapon::Fly, end); }
  void BoomAttack();
  void TriggerEnter(SceneObject& other) override;

 private:
  Routine Fly(vec3 end);
  void Heal(int hits);
};

class Suck_blood : public Component {
 public:
  void SetTargetAndMove(vec3 start, vec3 end);

 private:
  Routine Fly(vec3 start, vec3 end);
};
