#include "game/foundation/tables/ReadChapterData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadChapterData, Component)

void ReadChapterData::Created() {
  _instance = this;
  ReadTable<ChapterStruct>("Json/ChapterData", [this](ChapterStruct& row) {
    row._stage_list = Numbers(row.Stage_List, '|');
    row._reward_list = Items<RewardData, 2>(row.Reward, Misfit::Skip);
    AddByID(ChapterDataList, row);
  });
}

const ChapterStruct& ReadChapterData::GetDataByID(int _id) const {
  return RowByID(ChapterDataList, _id, "Json/ChapterData");
}
