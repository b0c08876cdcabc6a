// The layers of this game, beside the engine's own.
#pragma once
#include "engine/physics/Layers.h"

namespace Layer {
inline constexpr int Monster = 11, Boss = 12, DefenseTower = 13, Player = 14, Mine = 15, Trap = 16;
}  // namespace Layer
