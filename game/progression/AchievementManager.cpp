#include "game/progression/AchievementManager.h"

#include <algorithm>

#include "game/progression/AchievementPropControl.h"
#include "game/rewards/Reward.h"

REGISTER(AchievementManager, Component)

AchievementManager::AchievementManager() : SavingManager("AchievementManager.json") {}

using DataStruct::AchievementStruct;
using DataStruct::AchievementType;

namespace {
const AchievementStruct& Row(const AchievementSave& line, int level) {
  return ReadAchievementData::_instance->GetDataByLevel(line._type, level, line._target_id);
}

bool SetsItsTotal(AchievementType type) {
  return type == AchievementType::Survive_level || type == AchievementType::Role_level ||
         type == AchievementType::Complete_Chapter;
}
}  // namespace

void AchievementManager::Started() {
  _instance = this;
  LoadingData();
}

void AchievementManager::Repair() {
  KeepKnown(_save_data, unknown_, std::identity(),
            [](const AchievementSave& line) { return Row(line, 1).ID >= 1; });
  for (AchievementSave& line : _save_data) {
    int highest = 1;
    while (highest < line._level && Row(line, highest + 1).ID >= 1) highest++;
    const auto level = [type = line._type, target = line._target_id](auto& lines) -> int& {
      return std::ranges::find_if(lines,
                                  [=](const AchievementSave& one) {
                                    return one._type == type && one._target_id == target;
                                  })
          ->_level;
    };
    LowerForNow(_save_data, unknown_, level, highest);
    line._need_number = Row(line, highest).Number;  // an earlier version may have asked for more
    line._is_complete |= line._complete_number >= line._need_number;
    if (Row(line, highest + 1).ID >= 1) line._is_Receive = false;  // only the last one stays taken
  }
}

void AchievementManager::CompleteAchievementByType(AchievementType type, int number, int target_id,
                                                   bool is_save) {
  for (AchievementSave& line : _save_data) {
    if (line._type != type || line._target_id != target_id) continue;
    line._complete_number = SetsItsTotal(type) ? number : line._complete_number + number;
    if (line._complete_number < line._need_number || line._is_complete) continue;
    line._is_complete = true;
    if (AchievementPropControl::_intance) AchievementPropControl::_intance->GetNewAchiveTip(line);
  }
  if (is_save) SaveData(false);
}

void AchievementManager::ReceiveReward(AchievementType type, int target_id) {
  for (AchievementSave& line : _save_data)
    if (line._type == type && line._target_id == target_id && !line._is_Receive)
      line.ReceiveAchievementReward();
  SaveData(false);
}

void AchievementSave::ReceiveAchievementReward() {
  const auto rewards = Row(*this, _level)._reward_list;
  _is_Receive = true;
  if (const AchievementStruct& next = Row(*this, _level + 1); next.ID >= 1) {
    _level++;
    _need_number = next.Number;
    _is_Receive = false;
    _is_complete = _complete_number >= _need_number;
  }
  for (const auto& reward : rewards) Grant(FromTask(reward));
}

void AchievementManager::InitAchievement() {
  _save_data.clear();
  UpdateAchievement();
  SaveData(false);
}

void AchievementManager::UpdateAchievement() {
  for (const AchievementStruct& start : ReadAchievementData::_instance->GetInitAchievement()) {
    const bool known =
        std::any_of(_save_data.begin(), _save_data.end(), [&](const AchievementSave& line) {
          return line._type == start.Type && line._target_id == start.Target;
        });
    if (known || start.Level != 1) continue;
    AchievementSave line;
    line._type = start.Type;
    line._target_id = start.Target;
    line._need_number = Row(line, 1).Number;
    _save_data.Add(line);
  }
}
