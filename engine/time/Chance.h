// The game's one source of luck. Tests and repeated battles seed it.
#pragma once
#include <cstdint>

#include "engine/object/Math.h"

namespace Chance {
void Seed(uint64_t seed);
int Int(int from, int below);       // `from` when the range is empty
float Float(float from, float to);  // both ends may come
float Unit();                       // 0 to below 1
vec2 InCircle();                    // a point within 1 of the centre

template <class Items>
decltype(auto) Pick(Items&& items) {  // any item; there must be one
  return items[static_cast<size_t>(Int(0, static_cast<int>(items.size())))];
}
}  // namespace Chance
