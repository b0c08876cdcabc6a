#include "game/foundation/tables/ReadTaskLibraryData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadTaskLibraryData, Component)

void ReadTaskLibraryData::Created() {
  _instance = this;
  ReadTable<TaskLibraryStruct>("Json/taskLibrary", [this](TaskLibraryStruct& row) {
    row._task_list = Items<TaskWeight, 2>(row.Tasks, Misfit::Skip);
    TaskDataList.push_back(std::move(row));
  });
}

const TaskLibraryStruct& ReadTaskLibraryData::GetDataByID(int _id) const {
  return FirstRow(TaskDataList, [=](const TaskLibraryStruct& row) { return row.ID == _id; });
}
