/*
 * SetWeaponData fills in the blast, then Started builds the visible model and starts the blinking
 * and two timers. The first timer arms the mine and the second bursts it; an enemy who enters in
 * between bursts it sooner.
 */
#include "game/heroes/kinds/EngineerWeapon.h"

#include "engine/object/World.h"
#include "engine/render/Visual.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/Enemies.h"
#include "game/profile/RolesDataManage.h"

REGISTER(EngineerWeapon, Component)

namespace {
using DataStruct::RoleType;
constexpr float kModelSize = 3;
constexpr float kBlink = 0.1f, kShellSounds = 1;  // seconds
}  // namespace

void EngineerWeapon::SetWeaponData(const DataStruct::RolesStruct& hero) {
  _attack_range = hero.Boom;
  _weapon_attack = hero.Attack;
}

void EngineerWeapon::Started() {
  const int level =
      RolesDataManage::_instance->GetRoleStaticData(RoleType::Role_Engineer).Weapon_Level;
  const int turns = StageDataManage::_instance
                        ? static_cast<int>(StageDataManage::_instance->_player_move_type)
                        : 0;
  // The squad's direction counts as quarter turns: a value of 1 turns the model by 90 degrees, and
  // with no stage it stays at 0.
  weapon_obj = World::Instantiate(LoadTemplate("Prefab/Role/Weapon/006/" + std::to_string(level)),
                                  object->Position(), AngleAxis(90.f * turns, kUp), object);
  weapon_obj->SetScale(kModelSize);
  lamp_ = weapon_obj->Below<Visual>();
  StartRoutine(&EngineerWeapon::BLINGBLING);
  CallLater(&EngineerWeapon::Arm, _activation_time);
  CallLater(&EngineerWeapon::BoomMine, _duration_time);
}

Routine EngineerWeapon::BLINGBLING() {
  // A tenth of a second on, a tenth off, until the model is gone.
  for (bool on = true; lamp_; on = !on) {
    lamp_->SetValue("_HitRole", vec4(on ? 1 : 0));
    co_await Seconds(kBlink);
  }
}

void EngineerWeapon::TriggerEnter(SceneObject& other) {
  if (_is_activation && IsLiveEnemy(other)) BoomMine();
}

void EngineerWeapon::BoomMine() {
  // The object outlives its burst by a second, in which another enemy or the timer can still call
  // this; the flag keeps it to one explosion.
  if (std::exchange(_is_boom, true)) return;
  if (weapon_obj) weapon_obj->Show(false);
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::爆炸_小, _audioSource);
  Explode(object->Position(), _attack_range, {_weapon_attack, RoleType::Role_Engineer},
          BommParticle);
  // The delay leaves the sound time to play from its source.
  World::Destroy(object, kShellSounds);
}
