#include "game/foundation/tables/ReadStageStaticData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadStageStaticData, Component)

void ReadStageStaticData::Created() {
  _instance = this;
  ReadTable<StageStaticStruct>("Json/stageData", [this](StageStaticStruct& row) {
    row._position = Numbers(row.Position, '|');
    row._time_list = Items<StageTime, 4>(row.Time, Misfit::Zero);
    row._monster_list = NumbersByItem(row.Monster_Type);
    row._elite_list = NumbersByItem(row.Elite_Type);
    row._boss_list = NumbersByItem(row.BOSS_Type);
    row._normal_point_list = Numbers(row.Normal_Point, '|');
    row._move_point_list = Numbers(row.Move_Point, '|');
    row._jump_point_list = Numbers(row.Jump_Point, '|');
    row._move_time_list = Items<StageTime, 4>(row.Move_Time, Misfit::Zero);
    row._jump_time_list = Items<StageTime, 4>(row.Jump_Time, Misfit::Zero);
    row._landing_point_list = Numbers(row.LandingPoint, '|');
    row._reward_point_list = Numbers(row.RewardPoint, '|');
    row._reward_list = Items<StageReward_Escape, 3>(row.RewardList, Misfit::Zero);
    AddByID(StageDataList, row);
  });
}

const StageStaticStruct& ReadStageStaticData::GetDataByID(int _id) const {
  return RowByID(StageDataList, _id, "Json/stageData");
}
