#include "game/heroes/kinds/ShotgunWeapon.h"

#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/Enemies.h"

REGISTER(ShotgunWeapon, Component)

namespace {
constexpr float kRightAtTheMuzzle = 1.5f;  // hit on every side
}

void ShotgunWeapon::SetWeaponData(const DataStruct::RolesStruct& hero) {
  _attack_range = hero.Attack_Distance;
  _weapon_attack = hero.Attack;
  _attack_repel = hero.Repel;
}

void ShotgunWeapon::HitMonster() {
  const vec3 muzzle = _weapon_star->Position(), forward = _weapon_star->Forward();
  for (SceneObject* enemy : LiveEnemiesWithin(muzzle, _attack_range)) {
    const vec3 offset = enemy->Position() - muzzle;
    if (glm::length(offset) < kRightAtTheMuzzle || Angle(forward, offset) < _attack_angle * 0.5f)
      HitEnemy(*enemy, {_weapon_attack, DataStruct::RoleType::Role_Shotgun, _attack_repel});
  }
}
