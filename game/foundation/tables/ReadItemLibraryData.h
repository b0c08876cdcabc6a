// Loot libraries: weighted lists that drops, digs and daily gifts are drawn from.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"

namespace DataStruct {

enum class ItemLibraryType {
  DayGift_day_1 = 1,
  DayGift_day_2,
  DayGift_day_3,
  DayGift_day_4,
  Shovel,
  MonsterDrop
};

struct ItemLibrData {
  int _type = 0, _number = 0, _weight = 0;
};

struct ItemLibraryStruct {
  int ID = 0;
  ItemLibraryType Type{};
  int Weight = 0;  // among the libraries of its type
  int ADD = 0;     // weight gained for each dig that passed it over
  Cell Items;
  List<ItemLibrData> _items_list;
  FIELDS(ID, Type, Weight, ADD, Items)
};

}  // namespace DataStruct

class ReadItemLibraryData : public Component {
 public:
  static inline Ref<ReadItemLibraryData> _instance;
  Map<int, DataStruct::ItemLibraryStruct> ItemLibraryList;

  void Created() override;
  const DataStruct::ItemLibraryStruct& GetDataByID(int _id) const;
};
