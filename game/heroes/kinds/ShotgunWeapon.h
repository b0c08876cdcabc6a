// The shotgun in the hands of hero 5: no bullet, one blast hits all who stand in front of it.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/ReadRolesData.h"

class ShotgunWeapon : public Component {
 public:
  Ref<SceneObject> _weapon_star;  // the muzzle: tip and direction of the cone
  float _attack_angle = 45;       // degrees, from edge to edge
  FIELDS(_weapon_star, _attack_angle)

  float _attack_range = 10;
  int64_t _weapon_attack = 1;
  float _attack_repel = 1;

  void SetWeaponData(const DataStruct::RolesStruct& hero);
  void HitMonster();
};
