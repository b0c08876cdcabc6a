#include "game/foundation/tables/ReadChestData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadChestData, Component)

void ReadChestData::Created() {
  _instance = this;
  ReadTable<ChestStruct>("Json/chestData", [this](ChestStruct& row) {
    if (const auto range = Items<TwoIntValueClass, 2>(row.Number, Misfit::Skip);
        range.size() == 1) {
      row.min_number = range[0].oneValue;
      row.max_number = range[0].twoValue;
    }
    row._reward_list = Items<ChestReward, 2>(row.Content, Misfit::Skip);
    AddByID(ChestDataList, row);
  });
}

const ChestStruct& ReadChestData::GetDataByID(int _id) const {
  return RowByID(ChestDataList, _id, "Json/chestData");
}
