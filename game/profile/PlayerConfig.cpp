#include "game/profile/PlayerConfig.h"

#include "engine/object/Numbers.h"
#include "engine/time/Chance.h"
#include "game/battle/StageDataManage.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/store/ScoreManager.h"

REGISTER(PlayerConfig, Component)

using DataStruct::AirdropScenes;
using DataStruct::PlayType;

namespace {
constexpr int kFirstAirdropStage = 1106;  // the tutorial's airdrop: never blocked

bool IsSurvival(PlayType mode) {
  return mode >= PlayType::SURVIVE_1 && mode <= PlayType::SURVIVE_14;
}
int StageNow() { return StageDataManage::_instance ? StageDataManage::_instance->_stage_id : 0; }
}  // namespace

void PlayerConfig::AddBossGuideList(int bossId) {
  if (_save_data._boss_guide_list.Contains(bossId)) return;
  _save_data._boss_guide_list[bossId] = 0;
  SaveData(false);
}

void PlayerConfig::AddShowADNumber() {
  _save_data._show_ad_number++;
  SaveData(false);
}

void PlayerConfig::StatisticsGoldByVIP(int64_t amount) {
  _save_data._vip_gold = Add(_save_data._vip_gold, amount);
}
void PlayerConfig::StatisticsMilitaryExploitsByVIP(int64_t amount) {
  _save_data._vip_military_exploits = Add(_save_data._vip_military_exploits, amount);
}
void PlayerConfig::StatisticsExpByVIP(int64_t amount) {
  _save_data._vip_exp = Add(_save_data._vip_exp, amount);
}

void PlayerConfig::ActivationVIP() {
  if (_save_data._is_vip) return;  // the bank is paid once; it stays to be shown
  _save_data._is_vip = true;
  PlayerDataManage& player = *PlayerDataManage::_instance;
  if (_save_data._vip_gold > 0) player.ChangeGold(_save_data._vip_gold, false, true);
  if (_save_data._vip_military_exploits > 0)
    player.ChangeMilitaryExploits(_save_data._vip_military_exploits, true);
  if (_save_data._vip_exp > 0) player.ChangeUserExp(_save_data._vip_exp, false);
  if (ScoreManager::_instance) ScoreManager::_instance->AddMaxScoreByScore(160);
  SaveData(false);
}

void PlayerConfig::AddAirDropNumber(PlayType mode) {
  ConfigSave& s = _save_data;
  if (mode == PlayType::CAVERN) {
    s.airdrop_cavern_play++;
    s.airdrop_show = s.airdrop_cavern_number >= s.airdrop_cavern_max;
  } else if (mode == PlayType::NORMAL) {
    const bool unlucky = Chance::Int(0, 100) > 5 * s.airdrop_normal_play++ + 10;
    s.airdrop_show = (s.airdrop_normal_number >= s.airdrop_normal_max || unlucky) &&
                     StageNow() != kFirstAirdropStage;
  } else if (IsSurvival(mode)) {
    const bool unlucky = Chance::Int(0, 100) > 10 * s.airdrop_survival_play++ + 10;
    s.airdrop_show = unlucky || s.airdrop_survival_number >= s.airdrop_survival_max;
  } else {
    s.airdrop_show = false;
  }
  SaveData(false);
}

int PlayerConfig::GetAirDropNumber(PlayType mode) const {
  if (mode == PlayType::NORMAL) return _save_data.airdrop_normal_play;
  if (mode == PlayType::CAVERN) return _save_data.airdrop_cavern_play;
  return IsSurvival(mode) ? _save_data.airdrop_survival_play : 0;
}

void PlayerConfig::StartAirDrop(PlayType mode) {
  if (!ChapterDataManager::_instance->IsPassChapter(1001) || StageNow() < kFirstAirdropStage)
    return;
  ConfigSave& s = _save_data;
  AirdropScenes scene = AirdropScenes::Normal;
  if (mode == PlayType::CAVERN) {
    s.airdrop_cavern_play = 0;
    s.airdrop_cavern_number++;
    scene = AirdropScenes::Cavern;
  } else if (mode == PlayType::NORMAL) {
    s.airdrop_normal_play = 0;
    s.airdrop_normal_number++;
  } else if (IsSurvival(mode)) {
    s.airdrop_survival_play = 0;
    s.airdrop_survival_number++;
    scene = AirdropScenes::Survival;
  }
  s.airdrop_show = true;  // one airdrop a battle
  if (launchAirdrop) launchAirdrop(scene);
  SaveData(false);
}

void PlayerConfig::UpdateAirdropNumberByDay() {
  ConfigSave& s = _save_data;
  s.airdrop_normal_play = s.airdrop_cavern_play = s.airdrop_survival_play = 0;
  s.airdrop_normal_number = s.airdrop_cavern_number = s.airdrop_survival_number = 0;
  SaveData(false);
}
