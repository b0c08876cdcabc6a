#include "game/heroes/Formation.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Chance.h"

namespace {

vec3 InColumns(int index, int columns) {
  columns = std::max(columns, 1);
  return vec3(index % columns, 0, index / columns);
}

}  // namespace

vec3 Formation::Compute(int index, int squadSize, FormationType type) {
  switch (type) {
    case FormationType::Will: {
      const float x = Chance::Float(-1, 1);
      return {x, 0, Chance::Float(-1, 1)};
    }
    case FormationType::Square:
      return InColumns(index, static_cast<int>(std::sqrt(static_cast<float>(squadSize))));
    case FormationType::Rank:
      return InColumns(index, Col);
    case FormationType::Surround: {
      const int degrees = squadSize == 1 ? 0 : (index + 1) * 360 / (squadSize - 1);
      return AngleAxis(static_cast<float>(degrees), kUp) * kRight;
    }
    default:
      return vec3(0, 0, index);
  }
}
