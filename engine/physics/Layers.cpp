#include "engine/physics/Layers.h"

#include <utility>

int LayerNamed(std::string_view name) {
  static constexpr std::pair<std::string_view, int> kNames[] = {
      {"Default", Layer::Default},
      {"UI", Layer::UI},
      {"Grounds", Layer::Grounds},
      {"TransparentObj", Layer::TransparentObj},
      {"SceneBounds", Layer::SceneBounds},
      {"Monster", Layer::Monster},
      {"Boss", Layer::Boss},
      {"DefenseTower", Layer::DefenseTower},
      {"Player", Layer::Player},
      {"Mine", Layer::Mine},
      {"Trap", Layer::Trap}};
  for (const auto& [known, layer] : kNames)
    if (known == name) return layer;
  return -1;
}
