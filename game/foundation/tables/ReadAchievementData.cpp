#include "game/foundation/tables/ReadAchievementData.h"

#include <set>

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadAchievementData, Component)

void ReadAchievementData::Created() {
  _instance = this;
  ReadTable<AchievementStruct>("Json/AchievementData", [this](AchievementStruct& row) {
    row._reward_list = Items<RewardData, 2>(row.RewardContent, Misfit::Skip);
    AddByID(AchievementDataList, row);
  });
}

const AchievementStruct& ReadAchievementData::GetDataByID(int _id) const {
  return RowByID(AchievementDataList, _id, "Json/AchievementData");
}

std::vector<AchievementStruct> ReadAchievementData::GetInitAchievement() const {
  std::vector<AchievementStruct> starts;
  std::set<std::pair<AchievementType, int>> lines;
  for (const auto& [id, row] : AchievementDataList)
    if (lines.emplace(row.Type, row.Target).second) starts.push_back(row);
  return starts;
}

const AchievementStruct& ReadAchievementData::GetDataByLevel(AchievementType _type, int _level,
                                                             int _target_id) const {
  static const AchievementStruct none{-1};
  for (const auto& [id, row] : AchievementDataList)
    if (row.Type == _type && row.Level == _level && row.Target == _target_id) return row;
  return none;
}
