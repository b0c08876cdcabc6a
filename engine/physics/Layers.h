// The layers by name. Several together, as queries take them: MaskOf(Layer::Monster, Layer::Boss).
// These are the engine's own; a game names more of them.
#pragma once
#include <cstdint>
#include <string_view>

namespace Layer {
inline constexpr int Default = 0, UI = 5, Grounds = 8, TransparentObj = 9, SceneBounds = 10;
}  // namespace Layer

bool NameLayer(std::string_view name, int layer);  // one from 0 to 31; before scenes are read
int LayerNamed(std::string_view name);             // as scene files write it; -1: there is none

template <class... T>
constexpr uint32_t MaskOf(T... layers) {
  return ((1u << layers) | ...);
}
inline constexpr uint32_t kAllLayers = ~0u;
