#include "game/battle/tower/DefenseTowerWeapon.h"

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/Enemies.h"

REGISTER(DefenseTowerWeapon, Component)
REGISTER(FitDefenseHpPos, Component)

void DefenseTowerWeapon::SetTarget(vec3 point) {
  targetPoint = point;
  IsStartMove = true;
}

void DefenseTowerWeapon::Update() {
  if (!IsStartMove || _is_boom) return;
  const float way = _speed * Time::delta;
  object->Move(object->Forward() * way);
  FlyDistance += way;
  const DefenseTowerManager* tower = DefenseTowerManager::_instance;
  if (!tower || FlyDistance >= tower->currAttackDis) BoomAttack();
}

void DefenseTowerWeapon::TriggerEnter(SceneObject& other) {
  if (IsLiveEnemy(other)) BoomAttack();
}

void DefenseTowerWeapon::BoomAttack() {
  constexpr float kShows = 3;  // seconds
  if (_is_boom) return;
  _is_boom = true;
  _show_obj->Show(false);
  ShowEffect(BoombEffect, object->Position(), kShows);
  EffectSoundManager::PlaySingleMusic3D(EffectSoundType::爆炸_小, _audioSource);
  if (const DefenseTowerManager* tower = DefenseTowerManager::_instance)
    HitAllWithin(object->Position(), _attack_boom,
                 {ToInt64(tower->currAttackValue), DataStruct::RoleType::No_Role});
  World::Destroy(object, 1);
}

float FitDefenseHpPos::HeightFor(vec2 screen) {
  constexpr float kWide = 1.78f, kTall = 2.1f;
  const float ratio = screen.y / screen.x;
  if (ratio > kTall) return -700;
  if (ratio < kWide) return -640;
  return (2.11f - ratio) / .33f * 60 - 700;
}

void FitDefenseHpPos::Enabled() {
  Rect& rect = RectOf(*object);
  rect.SetAnchoredPosition({rect.AnchoredPosition().x, HeightFor(ui::ScreenSize())});
}
