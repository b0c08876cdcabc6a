#include "game/battle/tower/DefenseTowerManager.h"

#include <algorithm>

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/hud/GamingUI.h"
#include "game/battle/tower/GuardPropertyText.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/SmallEffects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/heroes/Enemies.h"
#include "game/rewards/PublicSettlement.h"

REGISTER(DefenseTowerManager, Component)

namespace {

constexpr float kShare = .02f;  // of what is left, that a negative hit takes
constexpr double kMostLife = 9.223372036854776e18;
constexpr float radioEffectHurt = .6f;  // of its life: with less it smokes
constexpr float kStrikeShows = .1f;     // seconds
constexpr size_t kMostFlashes = 5;      // at once: more of them hide the tower

void Switch(SceneObject* effect, bool on) {
  if (effect) effect->Show(on);
}

}  // namespace

void DefenseTowerManager::Created() {
  _instance = this;
  const auto& rules = TowerRules();
  currHp = currHpMax = rules.HpMax;
  currAttackDis = rules.ScopeAttack;
  currAttackMaxTargetCount = rules.NumAttack;
  currAttackSpeed = rules.SpeedAttack;
  currAttackValue = rules.ValueAttack;
  UpdateTowerScope();
}

void DefenseTowerManager::Started() { StartRoutine(&DefenseTowerManager::DetectionMonster); }

void DefenseTowerManager::Update() {
  if (isDeath) return;
  if (currHp <= 0) Fall();
  if (currHp != preHp) ShowLife();
  Strike();
}

// --------------------------------------------------------------------------------------- its life
void DefenseTowerManager::HitPlayer(int64_t hp, bool is_play_sound) {
  if (isDeath || StageDataManage::IsOver()) return;
  currHpMax = std::min(currHpMax, kMostLife);
  currHp = std::min(currHp, kMostLife);
  const int64_t most = ToInt64(currHpMax * DefenseStaticHelper::TowerHurtThreshold);
  currHp -= static_cast<double>(hp >= 0 ? std::min(hp, most) : ToInt64(currHp * kShare));
  animator->SetTrigger("Bitten");
  if (!is_play_sound) return;
  EffectSoundManager::PlaySingleMusic(EffectSoundType::玩家受击);
  PlaySoundNamed("tower_hurt");
}

void DefenseTowerManager::ShowLife() {
  currHp = std::min(currHp, currHpMax);
  const float share = std::max(static_cast<float>(currHp / currHpMax), 0.f);
  if (GamingUI::_instance) GamingUI::_instance->UpDefenseTowerBlood(share, 0);
  preHp = currHp;
  Switch(GoEffectTowerHurt, share < radioEffectHurt && !isDeath);
}

void DefenseTowerManager::Fall() {
  isDeath = true;
  if (GuardPropertyText::_instance) GuardPropertyText::_instance->ClearBuff();
  Switch(GoEffectTowerCommon, false);
  Switch(GoEffectTowerDeath, true);
  Switch(goScope, false);
  Switch(transPointEffect, false);
  ShowToEverybody();
  CallLater(&DefenseTowerManager::SetDeath, .1f);
}

// The run is decided, wherever the squad is.
void DefenseTowerManager::ShowToEverybody() const {
  constexpr float kQuickly = .2f;
  CameraRig* camera = World::First<CameraRig>();
  if (!camera) return;
  camera->lag = kQuickly;
  camera->Watch(object);
}

void DefenseTowerManager::SetDeath() {
  Switch(GoTowerALive, false);
  Switch(GoTowerDeath, true);
  CallLater(&DefenseTowerManager::OpenResultUI, 2);
}

void DefenseTowerManager::OpenResultUI() {
  if (PublicSettlement::_instance)
    PublicSettlement::_instance->SetData(GameSettlementState::Victory, PublicSettlement::AtOnce);
}

// ------------------------------------------------------------------------------------ its strikes
Routine DefenseTowerManager::DetectionMonster() {
  while (!isDeath) {
    co_await Seconds(static_cast<float>(currAttackSpeed));
    for (SceneObject* enemy :
         LiveEnemiesWithin(object->Position(), static_cast<float>(currAttackDis)))
      if (std::ssize(listTarget) <= currAttackMaxTargetCount)  // one more than the count
        listTarget.emplace_back(enemy);
  }
}

void DefenseTowerManager::ShowFlash(const Ref<SceneObject>& target) {
  const auto isLit = [&](const Ref<Lightning>& flash) { return flash->EndPostion == target; };
  if (flashes.size() == kMostFlashes || std::ranges::any_of(flashes, isLit)) return;
  SceneObject* flash = World::Instantiate(weaponObj, launchPoint->Position(), kNoTurn, AllBullet());
  auto ends = flash->Get<Lightning>();
  ends->StartPosition = launchPoint;
  ends->EndPostion = target;
  World::Destroy(flash, kStrikeShows);
  flashes.emplace_back(ends);
}

void DefenseTowerManager::Strike() {
  const Blow blow{ToInt64(currAttackValue * 2), DataStruct::RoleType::No_Role};
  bool hits = false;
  std::erase_if(flashes, [](const Ref<Lightning>& flash) { return !flash; });
  for (const Ref<SceneObject>& target : listTarget) {
    if (!target || !HitEnemy(*target, blow)) continue;
    hits = true;
    ShowFlash(target);
  }
  // A strong tower strikes in every frame: the sound would begin anew and never be heard.
  if (const auto sound = Get<AudioSource>(); hits && !sound->IsPlaying())
    EffectSoundManager::PlayOwn(sound);
  listTarget.clear();
}

void DefenseTowerManager::UpdateTowerScope() {
  const float unit = 1 / object->Scale().x;
  goScope->SetScale(static_cast<float>(currAttackDis) * 2 * unit + 2);
}
