#include "game/foundation/tables/ReadSurviveStageData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadSurviveStageData, Component)

void ReadSurviveStageData::Created() {
  _instance = this;
  ReadTable<SurviveStageStruct>("Json/SurviveStageData", [this](SurviveStageStruct& row) {
    const auto range = Items<TwoIntValueClass, 2>(row.Level, Misfit::Skip);
    if (range.empty()) throw CellError(&row.Level, "holds no range such as 1|10");
    row._min_level = range[0].oneValue;
    row._max_level = range[0].twoValue;
    row._survive_time = Items<SurviveTime, 2>(row.Time, Misfit::Zero);
    row._monster_list = Items<SurviveMonster, 2>(row.Monster_Type, Misfit::Zero);
    row._elite_list = Items<SurviveMonster, 2>(row.Elite_Type, Misfit::Zero);
    row._boss_list = Items<SurviveMonster, 2>(row.BOSS_Type, Misfit::Zero);
    StageDataList.push_back(std::move(row));
  });
}

const SurviveStageStruct& ReadSurviveStageData::GetDataByLevel(int _chapter, int _level) const {
  return FirstRow(StageDataList, [=](const SurviveStageStruct& row) {
    return row.Chapter == _chapter && row._min_level <= _level && _level <= row._max_level;
  });
}
