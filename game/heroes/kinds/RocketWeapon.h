// Hero 4's rocket bursts on the first enemy or at the end of its range and hits all around.
#pragma once
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/StraightBullets.h"

class AudioSource;

class RocketWeapon : public StraightBullet {
 public:
  // set in the template
  Ref<SceneObject> _show_obj;  // the rocket that is seen
  Ref<SceneObject> BoombEffect;
  Ref<AudioSource> _audioSource;
  FIELDS(_show_obj, BoombEffect, _audioSource)

  float _attack_boom = 5;  // units around it
  float _add_attack = 1;   // damage factor
  bool _is_boom = false;

  RocketWeapon() : StraightBullet(RoleType::Role_Rocketeer, 50) {}
  void SetWeaponData(const DataStruct::RolesStruct& hero) override;
  void BoomAttack();
  void Update() override;
  void TriggerEnter(SceneObject& other) override;

 protected:
  void End() override { BoomAttack(); }
};
