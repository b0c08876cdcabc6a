#include "game/battle/epic/CavernMonsterManage.h"

#include <algorithm>

#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/battle/Mode.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/hud/GamingUI.h"
#include "game/profile/PlayerConfig.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/PublicSettlement.h"
#include "game/services/SdkHolder.h"

REGISTER(CavernMonsterManage, MonsterManage)

using DataStruct::PlayType;
using DataStruct::TaskType;

namespace {

constexpr int kEndlessDifficulty = 2020, kEndlessLevel = 666;  // where its row stands
constexpr float kEndlessPause = .1f;                           // seconds from one to the next
constexpr int kCheckpoint = 30;                                // endless levels
constexpr int kLevelsOnDisplay = 15;
constexpr int kLastOnes = 10;

// More of them from level to level, up to the fiftieth.
int DrawElites(int endlessLevel) {
  const int tens = std::min(endlessLevel / 10, 5), draw = Chance::Int(0, 100);
  if (draw < 20 - 4 * tens) return 0;
  return draw < 70 + 2 * tens ? 1 : draw < 95 + 2 * tens ? 2 : 3;
}

int DrawHeroes() {
  const int draw = Chance::Int(0, 100);
  return draw < 65 ? 0 : draw < 90 ? 1 : 2;
}

void TryAirDrop() {
  PlayerConfig& config = *PlayerConfig::_instance;
  if (!config.AirDropShow() &&
      10 * config.GetAirDropNumber(PlayType::CAVERN) >= Chance::Int(0, 100))
    config.StartAirDrop(PlayType::CAVERN);
}

}  // namespace

// ------------------------------------------------------------------------------------ set-up
void CavernMonsterManage::InitMonsterData(int) {
  isEndless_ = IsEndlessEpic();
  _play_level = 1;
  _play_difficulty = Epic()._save_data._difficulty;
  if (isEndless_) BeginEndless();

  if (Row().ID != 0) {  // its crowd serves all levels
    AddNormalMonster();
    AddEliteMonster();
    AddBOSSMonster();
    _max_wave = 1;
    SetCreateNumber();
    StartRoutine(&CavernMonsterManage::CreateMonster);
  } else {
    Error("CavernMonsterManage", "difficulty {} has no level {}", _play_difficulty, _play_level);
  }
  TaskDataManage::_instance->CompleteTask(TaskType::Game_Special, 1, 0, true);
  if (GamingUI::_instance) {
    GamingUI::_instance->InitGameUI();
    GamingUI::_instance->InitChallengeModelLevel(_play_difficulty);
  }
  if (isEndless_) {  // together they are the level on display
    _play_difficulty = kEpicDifficulties + 1 + Epic()._endless_level;
    _play_level = 0;
  }
  ShowLevel();
}

// On from the last checkpoint. Records of old have none: their difficulty went on counting.
void CavernMonsterManage::BeginEndless() {
  Epic()._endless_level = Epic()._save_data._endless_level_new;
  if (Epic()._endless_level == 0 && _play_difficulty > kEpicDifficulties) {
    Epic()._endless_level = (_play_difficulty - kEpicDifficulties) / kCheckpoint * kCheckpoint;
    Epic().SaveData(Epic()._endless_level, false);
  }
  _play_difficulty = kEndlessDifficulty;
  _play_level = kEndlessLevel;
}

const DataStruct::CavernStageStruct& CavernMonsterManage::Row() const {
  return ReadCavernStageData::_instance->GetDataByLevel(_play_difficulty, _play_level);
}

void CavernMonsterManage::AddNormalMonster() {
  AddTemplates(Row()._monster_list, "Prefab/Monster/Monster_", _n_monster);
}
void CavernMonsterManage::AddEliteMonster() {
  AddTemplates(Row()._elite_list, "Prefab/Monster/Elite/Elite_", _e_monster);
}
void CavernMonsterManage::AddBOSSMonster() {
  AddTemplates(Row()._boss_list, "Prefab/Monster/Boss/Boss_", _b_monster);
}

void CavernMonsterManage::SetCreateNumber() {
  if (isEndless_) {
    _create_cd_time = kEndlessPause;
    _n_number = Chance::Int(0, 200);
    _e_number = DrawElites(Epic()._endless_level);
    _down_number = std::min(DrawHeroes(), _max_number_d);
    _max_number_d -= _down_number;
    return;
  }
  const auto& row = Row();
  const auto crowd = row._time_list.empty() ? DataStruct::StageTime{} : row._time_list[0];
  _create_cd_time = row.Create_Time;
  _n_number = crowd._normal_number;
  _e_number = crowd._elite_number;
  _b_number = crowd._boss_number;
  _down_number = crowd._down_number;
}

void CavernMonsterManage::ShowLevel() const {
  if (GamingUI::_instance)
    GamingUI::_instance->UpdataStageDifficulty(
        isEndless_ ? _play_difficulty + _play_level : _play_level, kLevelsOnDisplay, _b_number > 0);
}

// ------------------------------------------------------------------------------------- the run
Routine CavernMonsterManage::CreateMonster() {
  do {
    is_create_over = false;
    while (!is_create_over) {
      co_await Seconds(_create_cd_time);
      UpdateCreatePoint();
      if (!MayCome()) continue;
      CreateOneOfEach();
      is_create_over = _n_number + _e_number + _b_number <= 0;
    }
    while (_monster_life_number > 0) {
      if (_monster_life_number <= kLastOnes) PointAtAll();
      co_await Seconds(1);
    }
    _monster_life_number = 0;
  } while (!IsBattleOver() && NextLevel());
}

void CavernMonsterManage::CountClearedLevel() {
  _play_level++;
  if (isEndless_)
    NextEndlessLevel();
  else if (_play_level <= kEpicLevels)
    Epic().CavernLevelUp();
}

bool CavernMonsterManage::NextLevel() {
  CountClearedLevel();
  if (!isEndless_ && _play_level > kEpicLevels) {
    is_game_over = true;
    if (PublicSettlement::_instance)
      PublicSettlement::_instance->SetData(GameSettlementState::Victory,
                                           PublicSettlement::InSlowMotion);
    return false;
  }
  if (!isEndless_ && _play_level < kEpicLevels) TryAirDrop();
  SetCreateNumber();
  ShowLevel();
  return true;
}

void CavernMonsterManage::NextEndlessLevel() {
  const int reached = ++Epic()._endless_level;
  if (reached % kCheckpoint == 0) Epic().SaveData(reached, false);
  SdkHolder::PostScore(reached + std::min(Epic()._save_data._difficulty, kEpicDifficulties),
                       SdkLeaderboard::Infinite_Mode);
  TaskDataManage::_instance->CompleteTask(TaskType::Game_Cavern_level, 1, 0, true);
}
