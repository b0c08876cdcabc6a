#include "game/heroes/kinds/SignalmanWeapon.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/heroes/Enemies.h"

REGISTER(SignalmanWeapon, Component)
REGISTER(SignalmanBullet, Component)

namespace {

using DataStruct::RoleType;

// seconds
constexpr float kLasts = 3;  // however many blasts
constexpr float kShotShows = 1;
constexpr float kRunsOut = .2f, kEnds = .5f, kMarkStays = 1;  // after the last blast
constexpr float kLongestWait = 1;                             // for the first shell
constexpr float kShellRange = 5, kShellHeight = 20, kShellBangSize = 1.5f;
constexpr int kFallFrames = 50;
constexpr float kShellSoundEnds = 1;

int64_t Damage(int64_t attack, float factor) {
  return ToInt64(static_cast<float>(attack) * factor);
}

}  // namespace

SignalmanWeapon::Tier SignalmanWeapon::TierOf(int weaponLevel) {
  return weaponLevel <= 3   ? Tier::Gun
         : weaponLevel <= 6 ? Tier::HeavyGun
         : weaponLevel <= 9 ? Tier::Shells
                            : Tier::Laser;
}

void SignalmanWeapon::SetWeaponData(const DataStruct::RolesStruct& hero) {
  _struct_data = hero;
  tier_ = TierOf(hero.Weapon_Level);
  const Ref<SceneObject> shots[] = {_bullet_1, _bullet_2, _bullet_3, _bullet_4};
  _bullet_obj = shots[static_cast<int>(tier_)];
  const bool isShells = tier_ == Tier::Shells;
  _bullet_range->SetScale(isShells ? kShellRange : hero.Boom);
  if (isShells)
    StartRoutine(&SignalmanWeapon::Bombard);
  else
    StartRoutine(&SignalmanWeapon::Volley);
}

// ----------------------------------------------------------------------------- guns and the laser
Routine SignalmanWeapon::Volley() {
  for (int left = _struct_data.Shot; left > 0; left--) {
    ShowEffect(_bullet_obj, object->Position(), kShotShows);
    Boom();
    if (tier_ != Tier::Laser)
      EffectSoundManager::PlaySingleMusic3D(EffectSoundType::武器_火神机枪1, _audioSource);
    if (left == 1) {
      CallLater(&SignalmanWeapon::HideRange, kMarkStays);
      CallLater(&SignalmanWeapon::EndEffectSound, kRunsOut);
    }
    co_await Seconds(kLasts / static_cast<float>(_struct_data.Shot));
  }
  World::Destroy(object, kEnds);
}

void SignalmanWeapon::Boom() {
  HitAllWithin(object->Position() + kUp, _struct_data.Boom,
               {Damage(_struct_data.Attack, _add_attack), RoleType::Role_Signalman});
}

void SignalmanWeapon::HideRange() { _bullet_range->Show(false); }

void SignalmanWeapon::EndEffectSound() {
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::武器_火神机枪2, _audioSource);
}

// ---------------------------------------------------------------------------------------- shells
Routine SignalmanWeapon::Bombard() {
  co_await Seconds(Chance::Float(0, kLongestWait));
  for (int i = 0; i < _struct_data.Shot; i++) {
    CreateBoomBullet();
    co_await Seconds(kLasts / static_cast<float>(_struct_data.Shot));
  }
  World::Destroy(object, kEnds);
}

void SignalmanWeapon::CreateBoomBullet() {
  const vec3 spot = object->Position();
  auto shell = World::Instantiate(_bullet_obj, spot + kUp * kShellHeight)->Get<SignalmanBullet>();
  shell->_target_point = spot;
  shell->_weapon_range = _bullet_range;
  shell->_bullet_range = kShellRange;
  shell->_bullet_attack = _struct_data.Attack;
  shell->_add_attack = _add_attack;
}

Routine SignalmanBullet::Fall() {
  const vec3 start = object->Position();
  for (int frame = 1; frame <= kFallFrames; frame++) {
    object->SetPosition(Lerp(start, _target_point, static_cast<float>(frame) / kFallFrames));
    co_await NextFrame();
  }
  Boom();
}

void SignalmanBullet::Boom() {
  _show_obj->Show(false);
  if (_weapon_range) _weapon_range->Show(false);
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::爆炸_中, _audioSource);
  HitAllWithin(object->Position() + kUp, _bullet_range,
               {Damage(_bullet_attack, _add_attack), RoleType::Role_Signalman});
  ShowEffect(BoombEffect, object->Position(), 2)->SetScale(kShellBangSize);
  World::Destroy(object, kShellSoundEnds);
}
