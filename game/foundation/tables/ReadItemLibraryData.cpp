#include "game/foundation/tables/ReadItemLibraryData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadItemLibraryData, Component)

void ReadItemLibraryData::Created() {
  _instance = this;
  ReadTable<ItemLibraryStruct>("Json/itemLibrary", [this](ItemLibraryStruct& row) {
    row._items_list = Items<ItemLibrData, 3>(row.Items, Misfit::Skip);
    AddByID(ItemLibraryList, row);
  });
}

const ItemLibraryStruct& ReadItemLibraryData::GetDataByID(int _id) const {
  return RowByID(ItemLibraryList, _id, "Json/itemLibrary");
}
