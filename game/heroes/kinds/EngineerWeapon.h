// A mine of hero 6. It blinks where he left it and bursts under the first enemy, or after a while.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadRolesData.h"

class AudioSource;
class Visual;

class EngineerWeapon : public Component {
 public:
  // set in the template
  Ref<SceneObject> BommParticle;
  Ref<AudioSource> _audioSource;
  FIELDS(BommParticle, _audioSource)

  float _attack_range = 10;  // units around it
  int64_t _weapon_attack = 1;
  float _duration_time = 15;      // seconds until it bursts by itself
  float _activation_time = 0.1f;  // ... until it is armed
  bool _is_activation = false, _is_boom = false;
  Ref<SceneObject> weapon_obj;  // what is seen: as good as his weapon

  void SetWeaponData(const DataStruct::RolesStruct& hero);
  void BoomMine();

  void Started() override;
  void TriggerEnter(SceneObject& other) override;

 private:
  Routine BLINGBLING();
  void Arm() { _is_activation = true; }
  Ref<Visual> lamp_;
};
