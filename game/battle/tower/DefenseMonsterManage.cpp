#include "game/battle/tower/DefenseMonsterManage.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/battle/hud/GamingUI.h"
#include "game/battle/tower/AttributeUpPopUp.h"
#include "game/battle/tower/DefenseStageDataManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/battle/tower/DefenseTowerManager.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/tables/ReadCavernStageData.h"
#include "game/foundation/tables/ReadDefenseRelateData.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/Prey.h"
#include "game/store/Purchase.h"

REGISTER(DefenseMonsterManage, MonsterManage)

namespace {

constexpr float kBetweenTwo = .1f;  // seconds
constexpr int kFewest = 80, kMost = 99;
constexpr int kBatches = 3;  // of elites and of bosses in a layer
constexpr int kLastOnes = 10;
constexpr float kFlashes = 2;  // seconds

bool HasTowerFallen() {
  const DefenseTowerManager* tower = DefenseTowerManager::_instance;
  return tower && tower->isDeath;
}

}  // namespace

bool DefenseMonsterManage::IsDecided() const { return HasTowerFallen(); }

void DefenseMonsterManage::InitMonsterData(int) {
  const int id = DefenseStageDataManage::_instance->idStage;
  const auto& row = ReadCavernStageData::_instance->GetDataByLevelId(id);
  AddTemplates(row._monster_list, "Prefab/Monster/Monster_", _n_monster);
  AddTemplates(row._elite_list, "Prefab/Monster/Elite/Elite_", _e_monster);
  AddTemplates(row._boss_list, "Prefab/Monster/Boss/Boss_", _b_monster);
  _max_wave = 1;
  if (_n_monster.empty()) {
    Error("DefenseMonsterManage", "row {} names nobody who could march on the tower", id);
  } else {
    SetCreateNumber();
    StartRoutine(&DefenseMonsterManage::CreateMonster);
  }
  if (!GamingUI::_instance) return;
  GamingUI::_instance->InitGameUI();
  GamingUI::_instance->InitChallengeModelLevel(1);
  ShowLayer();
}

void DefenseMonsterManage::ShowLayer() const {
  if (GamingUI::_instance)
    GamingUI::_instance->UpdataStageDifficulty(DefenseStaticHelper::currLayer, 15, false);
}

void DefenseMonsterManage::SetCreateNumber() {
  const int layer = DefenseStaticHelper::currLayer;
  _n_number = Chance::Int(kFewest, kMost + 1);
  _e_number = std::min(layer / 5 + 5, 35);
  _b_number = std::min(layer / 10 + 2, 20);
  _create_cd_time = kBetweenTwo;
}

// --------------------------------------------------------------------------------------- a layer
Routine DefenseMonsterManage::CreateMonster() {
  is_create_over = false;
  StartRoutine(&DefenseMonsterManage::CreateEliteMonsterIEnum);
  StartRoutine(&DefenseMonsterManage::CreateBossMonsterIEnum);
  while (_n_number + _e_number + _b_number > 0) {
    co_await Seconds(_create_cd_time);
    UpdateCreatePoint();
    if (_n_number > 0) CreateNormalMonster();
    if (SoldierMgr::_instance) SoldierMgr::_instance->InitLandRoleInDefense();
  }
  is_create_over = true;
  StartRoutine(&DefenseMonsterManage::NextLevel);
}

Routine DefenseMonsterManage::CreateEliteMonsterIEnum() {
  return SendInBatches(_e_number, _e_monster);
}
Routine DefenseMonsterManage::CreateBossMonsterIEnum() {
  return SendInBatches(_b_number, _b_monster);
}

Routine DefenseMonsterManage::SendInBatches(int& number, const Templates& kinds) {
  for (int batch = 1; number > 0; batch++) {
    const int some = number >= 4 ? Chance::Int(1, number / 2) : 1;
    const int coming = batch == kBatches ? number : some;
    co_await Seconds(Chance::Float(3, 5));
    number -= coming;
    for (int i = 0; i < coming; i++) SendAny(kinds, FarPlace());
  }
}

Routine DefenseMonsterManage::NextLevel() {
  while (_monster_life_number > 0) {
    if (_monster_life_number <= kLastOnes) PointAtAll();
    co_await Seconds(1);
  }
  if (IsBattleOver() || HasTowerFallen()) co_return;
  ClimbLayer();
  SetCreateNumber();
  StartRoutine(&DefenseMonsterManage::CreateMonster);
  ShowLayer();
}

void DefenseMonsterManage::ClimbLayer() {
  _play_level++;
  const int layer = ++DefenseStaticHelper::currLayer;
  if (SceneObject* tower = Tower())
    ShowEffectOn(*tower, LoadTemplate("Prefab/Tower/Held"), kFlashes);
  if (DefenseTowerManager::_instance && HasAllOffers())
    DefenseTowerManager::_instance->CheckScrollAddProp();
  DefenseStaticHelper::UpdateMilitaryId(layer);  // saves the progress too
  const int cardsEvery = TowerRules().TimesUIStrengthShow;
  if (cardsEvery != 0 && layer % cardsEvery == 0 && AttributeUpPopUp::_instance)
    AttributeUpPopUp::_instance->OpenPlane(layer);
}
