// Deals out props for the map's tiles so that neighbours seldom look alike: every list has a bag,
// which is emptied before it is filled anew. The bags last as long as the menu.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/stagemap/StageStruct.h"

struct MapPropRandomData {  // the bags of one map type
  struct Bag {
    int count = 0;  // of the list that it deals from
    std::vector<int> left;
  };
  int _type = 0;
  Bag _up_public_, _up_private_, _down_public_, _down_private_;
};

class MapPropRandomRules : public Component {
 public:
  static inline Ref<MapPropRandomRules> _instance;
  enum Slot { Upper, Lower };

  void Created() override { _instance = this; }
  // Types that it knows already keep their bags.
  void InitRandomValue(const std::vector<MapPreferStruct>& sets,
                       const std::vector<std::string>& sharedUp,
                       const std::vector<std::string>& sharedDown);
  int GetRandomValue(int mapType, Slot slot, bool shared);  // an index; 0 for an unknown type

 private:
  MapPropRandomData* DataOf(int mapType);
  static int GetNumber(MapPropRandomData::Bag& bag);
  static std::vector<int> GetHashtableRandomNum(int num, int max);
  std::vector<MapPropRandomData> _randomdata;
};
