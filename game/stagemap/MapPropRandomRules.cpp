#include "game/stagemap/MapPropRandomRules.h"

#include <algorithm>

#include "engine/time/Chance.h"

REGISTER(MapPropRandomRules, Component)

void MapPropRandomRules::InitRandomValue(const std::vector<MapPreferStruct>& sets,
                                         const std::vector<std::string>& sharedUp,
                                         const std::vector<std::string>& sharedDown) {
  const auto bagFor = [](const std::vector<std::string>& props) {
    return MapPropRandomData::Bag{static_cast<int>(props.size()), {}};
  };
  for (const MapPreferStruct& set : sets)
    if (!DataOf(set._type))
      _randomdata.push_back(
          {set._type, bagFor(sharedUp), bagFor(set._up), bagFor(sharedDown), bagFor(set._down)});
}

MapPropRandomData* MapPropRandomRules::DataOf(int mapType) {
  const auto found = std::ranges::find(_randomdata, mapType, &MapPropRandomData::_type);
  return found == _randomdata.end() ? nullptr : &*found;
}

int MapPropRandomRules::GetRandomValue(int mapType, Slot slot, bool shared) {
  MapPropRandomData* data = DataOf(mapType);
  if (!data) return 0;
  if (slot == Upper) return GetNumber(shared ? data->_up_public_ : data->_up_private_);
  return GetNumber(shared ? data->_down_public_ : data->_down_private_);
}

// One prop of the list sits out each round.
int MapPropRandomRules::GetNumber(MapPropRandomData::Bag& bag) {
  if (bag.left.empty()) bag.left = GetHashtableRandomNum(bag.count - 1, bag.count);
  const int index = bag.left.back();
  bag.left.pop_back();
  return index;
}

// So many different numbers below max.
std::vector<int> MapPropRandomRules::GetHashtableRandomNum(int num, int max) {
  if (num <= 0) return {0};
  std::vector<int> drawn;
  while (static_cast<int>(drawn.size()) < num)
    if (const int one = Chance::Int(0, max); std::ranges::count(drawn, one) == 0)
      drawn.push_back(one);
  return drawn;
}
