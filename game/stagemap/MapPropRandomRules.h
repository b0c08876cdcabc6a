// Deals out props for the map's tiles so that neighbours seldom look alike: each list is shuffled
// and used up, all but one, before it starts anew.
#pragma once
#include <map>
#include <tuple>
#include <vector>

class MapPropRandomRules {
 public:
  // kind: 0 upper, 1 lower prop; shared: of the list for all map types. Answers an index below
  // count.
  int GetRandomValue(int mapType, int kind, bool shared, int count);

 private:
  std::map<std::tuple<int, int, bool>, std::vector<int>> bags_;
};
