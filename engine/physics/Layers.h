// The layers by name. Several together, as queries take them: MaskOf(Layer::Monster, Layer::Boss).
#pragma once
#include <cstdint>
#include <string_view>

namespace Layer {
inline constexpr int Default = 0, UI = 5, Grounds = 8, TransparentObj = 9, SceneBounds = 10,
                     Monster = 11, Boss = 12, DefenseTower = 13, Player = 14, Mine = 15, Trap = 16;
}  // namespace Layer

int LayerNamed(std::string_view name);  // as scene files write it; -1: there is none

template <class... T>
constexpr uint32_t MaskOf(T... layers) {
  return ((1u << layers) | ...);
}
inline constexpr uint32_t kAllLayers = ~0u;
