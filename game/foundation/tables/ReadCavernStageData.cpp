#include "game/foundation/tables/ReadCavernStageData.h"

#include "game/foundation/tables/HelperParseString.h"
#include "game/foundation/tables/ReadStageStaticData.h"

using namespace DataStruct;

REGISTER(ReadCavernStageData, Component)

void ReadCavernStageData::Created() {
  _instance = this;
  ReadTable<CavernStageStruct>("Json/CavernStageData", [this](CavernStageStruct& row) {
    row._time_list = Items<StageTime, 4>(row.Time, Misfit::Zero);
    row._monster_list = Items<CavernMonster, 2>(row.Monster_Type, Misfit::Zero);
    row._elite_list = Items<CavernMonster, 2>(row.Elite_Type, Misfit::Zero);
    row._boss_list = Items<CavernMonster, 2>(row.BOSS_Type, Misfit::Zero);
    StageDataList.push_back(std::move(row));
  });
}

const CavernStageStruct& ReadCavernStageData::GetDataByLevel(int _difficulty, int _level) const {
  return FirstRow(StageDataList, [=](const CavernStageStruct& row) {
    return row.Difficulty == _difficulty && row.Level == _level;
  });
}

const CavernStageStruct& ReadCavernStageData::GetDataByLevelId(int idStage) const {
  return FirstRow(StageDataList, [=](const CavernStageStruct& row) { return row.ID == idStage; });
}
