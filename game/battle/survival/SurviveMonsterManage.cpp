#include "game/battle/survival/SurviveMonsterManage.h"

#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/hud/GamingUI.h"
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/PublicSettlement.h"

REGISTER(SurviveMonsterManage, MonsterManage)

namespace {

constexpr float kBetweenWaves = 5;  // seconds
constexpr int kNextLevelAt = 50;    // as few alive
constexpr int kLastOnes = 10;

// One comes the more likely the longer none came. `waited` counts waves over all battles.
bool Comes(float& waited, float chance, float more) {
  const bool comes = Chance::Unit() <= more * waited + chance;
  waited = comes ? 0 : waited + 1;
  return comes;
}

}  // namespace

// ------------------------------------------------------------------------------------ set-up
void SurviveMonsterManage::InitMonsterData(int) {
  _play_chapter = PlayerDataManage::_instance->_survive_chapter;
  _start_level = SurviveStageDataManage::_instance->GetStartLevel(_play_chapter);
  const bool isWhole =
      SurviveStageDataManage::_instance->GetDataByChapter(_play_chapter)._max_level >=
      kSurvivalLevels;
  _end_level = isWhole ? kSurvivalLevels : _start_level + kSurvivalBlock - 1;
  _play_level = _start_level;
  _chapter_show_level = kSurvivalLevels * (_play_chapter - 1);

  _kinds = Row();
  if (_kinds.ID != 0) {
    AddNormalMonster();
    AddEliteMonster();
    AddBOSSMonster();
    StartRoutine(&SurviveMonsterManage::CreateMonster);
  } else {
    Error("SurviveMonsterManage", "chapter {} has no level {}", _play_chapter, _play_level);
  }
  TaskDataManage::_instance->CompleteTask(DataStruct::TaskType::Game_Special, 1, 0, true);
  if (!GamingUI::_instance) return;
  GamingUI::_instance->InitGameUI();
  GamingUI::_instance->UpdataSurvivalStages(ShowSurviveLevel());
  CallLater(&SurviveMonsterManage::ShowGamingUI, 1);
}

const DataStruct::SurviveStageStruct& SurviveMonsterManage::Row() const {
  return ReadSurviveStageData::_instance->GetDataByLevel(_play_chapter, _play_level);
}

void SurviveMonsterManage::AddNormalMonster() {
  AddTemplates(_kinds._monster_list, "Prefab/Monster/Monster_", _n_monster);
}
void SurviveMonsterManage::AddEliteMonster() {
  AddTemplates(_kinds._elite_list, "Prefab/Monster/Elite/Elite_", _e_monster);
}
void SurviveMonsterManage::AddBOSSMonster() {
  AddTemplates(_kinds._boss_list, "Prefab/Monster/Boss/Boss_", _b_monster);
}

void SurviveMonsterManage::ShowGamingUI() {
  if (!GamingUI::_instance) return;
  GamingUI::_instance->UpdataSurvivalStages(ShowSurviveLevel());
  GamingUI::_instance->UpdataSurvivalStagesTipAnimal(ShowSurviveLevel());
}

// ------------------------------------------------------------------------------------- the run
Routine SurviveMonsterManage::CreateMonster() {
  while (true) {
    is_create_over = false;
    _max_wave = Row()._survive_time.Count();
    for (_wave = 0; _wave < _max_wave; _wave++) {
      if (_wave > 0) co_await Seconds(kBetweenWaves);
      SetCreateNumber();
      while (_n_number + _e_number + _b_number > 0) {
        co_await Seconds(_create_cd_time);
        UpdateCreatePoint();
        if (MayCome()) CreateOneOfEach();
      }
    }
    is_create_over = true;
    if (_play_level >= _end_level) break;
    do co_await Seconds(1);
    while (_monster_life_number > kNextLevelAt);
    if (IsBattleOver()) co_return;
    CountClearedLevel();
    ShowGamingUI();
  }
  while (_monster_life_number > 0) {
    if (_monster_parent && _monster_parent->ChildCount() <= kLastOnes) PointAtAll();
    co_await Seconds(1);
  }
  if (IsBattleOver()) co_return;
  CountClearedLevel();
  is_game_over = true;
  Debug("SurviveMonsterManage", "GameOver Victory");
  if (PublicSettlement::_instance)
    PublicSettlement::_instance->SetData(GameSettlementState::Victory,
                                         PublicSettlement::InSlowMotion);
}

void SurviveMonsterManage::SetCreateNumber() {
  const auto& row = Row();
  const auto& wave = row._survive_time[_wave];
  _create_cd_time = row.Create_Time;
  _n_number = wave._monster_number;
  const bool isHeroDue = wave._down_number != 0 && _play_level % wave._down_number == 0;
  _down_number = isHeroDue && _max_role_number > 0 ? 1 : 0;
  _max_role_number -= _down_number;
  DrawLeaders();
}

void SurviveMonsterManage::DrawLeaders() {
  SurviveStageDataManage& progress = *SurviveStageDataManage::_instance;
  _e_number = Comes(progress._no_create_wave_elite, .1f, .04f) ? 1 : 0;
  _b_number = 0;
  if (_e_number) return;  // enough for this wave
  _b_number = Comes(progress._no_create_wave_boss, .05f, .02f) ? 1 : 0;
  DrawAirDrop();
}

void SurviveMonsterManage::DrawAirDrop() {
  PlayerConfig& config = *PlayerConfig::_instance;
  if (config.AirDropShow() || !StageDataManage::_instance) return;
  const auto mode = StageDataManage::_instance->_now_play_type;
  if (Chance::Int(0, 100) <= 2 * config.GetAirDropNumber(mode) + 5)
    config.StartAirDrop(mode);
  else
    config.AddAirDropNumber(mode);
}
