// Sound is mixed block by block; gains move a part of their way in each.
#pragma once
#include <cmath>

#include "engine/audio/Limiter.h"
#include "engine/audio/Samples.h"

constexpr float kBlockMs = 1000.f * Limiter::kBlock / Samples::kRate;

// The part of a way that is gone each block, when most of it shall be gone after so many ms.
inline float Pace(float ms) { return 1 - std::exp(-3 * kBlockMs / ms); }
