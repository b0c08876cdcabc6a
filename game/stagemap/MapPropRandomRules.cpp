#include "game/stagemap/MapPropRandomRules.h"

#include <algorithm>
#include <numeric>

#include "engine/time/Chance.h"

int MapPropRandomRules::GetRandomValue(int mapType, int kind, bool shared, int count) {
  if (count < 2) return 0;
  std::vector<int>& bag = bags_[{mapType, kind, shared}];
  if (bag.empty()) {
    bag.resize(count);
    std::iota(bag.begin(), bag.end(), 0);
    for (int i = count - 1; i > 0; i--) std::swap(bag[i], bag[Chance::Int(0, i + 1)]);
    bag.pop_back();
  }
  const int prop = bag.back();
  bag.pop_back();
  return prop;
}
