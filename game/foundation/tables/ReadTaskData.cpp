#include "game/foundation/tables/ReadTaskData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadTaskData, Component)

void ReadTaskData::Created() {
  _instance = this;
  ReadTable<TaskStaticStruct>("Json/taskData", [this](TaskStaticStruct& row) {
    row._reward_list = Items<RewardData, 2>(row.RewardContent, Misfit::Skip);
    AddByID(TaskDataList, row);
  });
}

const TaskStaticStruct& ReadTaskData::GetDataByID(int _id) const {
  return RowByID(TaskDataList, _id, "Json/taskData");
}
