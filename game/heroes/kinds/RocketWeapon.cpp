#include "game/heroes/kinds/RocketWeapon.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/Enemies.h"

REGISTER(RocketWeapon, StraightBullet)

namespace {
constexpr float kSoundEnds = 1;  // seconds
}  // namespace

void RocketWeapon::SetWeaponData(const DataStruct::RolesStruct& hero) {
  StraightBullet::SetWeaponData(hero);
  _attack_boom = hero.Boom;
}

void RocketWeapon::Update() {
  if (!_is_boom) StraightBullet::Update();
}

void RocketWeapon::TriggerEnter(SceneObject& other) {
  if (IsLiveEnemy(other)) BoomAttack();
}

void RocketWeapon::BoomAttack() {
  if (std::exchange(_is_boom, true)) return;
  _show_obj->Show(false);
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::爆炸_小, _audioSource);
  const int64_t damage = ToInt64(_add_attack * static_cast<float>(_weapon_attack));
  Explode(object->Position(), _attack_boom, {damage, hero_}, BoombEffect);
  World::Destroy(object, kSoundEnds);
}
