#include "game/profile/PlayerConfig.h"

#include <algorithm>

#include "engine/object/Numbers.h"
#include "engine/time/Chance.h"
#include "game/battle/Mode.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/airdrops/ItemBoxManager.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/tables/ReadAirdropData.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/store/ScoreManager.h"

REGISTER(PlayerConfig, Component)

PlayerConfig::PlayerConfig() : SavingManager("PlayerConfig.json") {}

using DataStruct::AirdropScenes;
using DataStruct::PlayType;

namespace {
constexpr int kMostBattles = 1000;  // without an airdrop: by then it is certain

int StageNow() { return StageDataManage::_instance ? StageDataManage::_instance->_stage_id : 0; }

// What the profile counts for one kind of battle.
struct AirdropCount {
  AirdropScenes kind;
  int ConfigSave::*battles;  // without one
  int ConfigSave::*today;    // that came
  int ConfigSave::*most;
  int luck;  // percent more for each battle without one; 0: there is always luck
};
constexpr AirdropCount kAirdropCounts[] = {
    {AirdropScenes::Normal, &ConfigSave::airdrop_normal_play, &ConfigSave::airdrop_normal_number,
     &ConfigSave::airdrop_normal_max, 5},
    {AirdropScenes::Survival, &ConfigSave::airdrop_survival_play,
     &ConfigSave::airdrop_survival_number, &ConfigSave::airdrop_survival_max, 10},
    {AirdropScenes::Cavern, &ConfigSave::airdrop_cavern_play, &ConfigSave::airdrop_cavern_number,
     &ConfigSave::airdrop_cavern_max, 0}};

// None: the mode has no airdrops that count.
const AirdropCount* CountOf(PlayType mode) {
  for (const AirdropCount& count : kAirdropCounts)
    if (count.kind == RulesOf(mode).airdrops) return &count;
  return nullptr;
}
}  // namespace

void PlayerConfig::Repair() {
  ConfigSave& s = _save_data;
  const ConfigSave fresh;
  for (const AirdropCount& count : kAirdropCounts) {
    s.*count.battles = std::min(s.*count.battles, kMostBattles);
    s.*count.most = std::min(s.*count.most, fresh.*count.most);
  }
  int64_t wholeWay = 0;  // from the first level to the last
  for (const auto& level : ReadUserData::_instance->UserDataList) wholeWay += level.Exp;
  LowerForNow(s, unknown_, &ConfigSave::_vip_exp, std::min(s._vip_exp, wholeWay));
}

void PlayerConfig::AddBossGuideList(int bossId) {
  if (_save_data._boss_guide_list.Contains(bossId)) return;
  _save_data._boss_guide_list[bossId] = 0;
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
  s.airdrop_show = false;
  if (const AirdropCount* count = CountOf(mode)) {
    const int battles = s.*count->battles;
    const bool isUnlucky = count->luck > 0 && Chance::Int(0, 100) > count->luck * battles + 10;
    const bool isTutorial =
        count->kind == AirdropScenes::Normal && StageNow() == kFirstAirdropStage;
    s.airdrop_show = (isUnlucky || s.*count->today >= s.*count->most) && !isTutorial;
    s.*count->battles += 1;
  }
  SaveData(false);
}

int PlayerConfig::GetAirDropNumber(PlayType mode) const {
  const AirdropCount* count = CountOf(mode);
  return count ? _save_data.*count->battles : 0;
}

void PlayerConfig::StartAirDrop(PlayType mode) {
  const bool isTooEarly = RulesOf(mode).hasStages && StageNow() < kFirstAirdropStage;
  if (isTooEarly || !ChapterDataManager::_instance->IsPassChapter(kFirstChapter)) return;
  if (!ItemBoxManager::MayCome()) return;  // waves go on behind a result and without a leader
  const AirdropCount* count = CountOf(mode);
  if (count) {
    _save_data.*count->battles = 0;
    _save_data.*count->today += 1;
  }
  _save_data.airdrop_show = true;  // one airdrop a battle
  if (ItemBoxManager::_instance)
    ItemBoxManager::_instance->LaunchBullet(count ? count->kind : AirdropScenes::Normal);
  SaveData(false);
}

void PlayerConfig::UpdateAirdropNumberByDay() {
  ConfigSave& s = _save_data;
  s.airdrop_normal_play = s.airdrop_cavern_play = s.airdrop_survival_play = 0;
  s.airdrop_normal_number = s.airdrop_cavern_number = s.airdrop_survival_number = 0;
  SaveData(false);
}
