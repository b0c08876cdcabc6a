#include "engine/audio/Limiter.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float kCeiling = 0.94f;   // -0.5 dB: between two samples it may be louder
constexpr float kRecovery = 0.02f;  // of the way up, each block
}  // namespace

void Limiter::Process(float* stereo) {
  float peak = kCeiling;
  for (size_t i = 0; i < 2 * kBlock; ++i) peak = std::max(peak, std::abs(stereo[i]));
  const float next = kCeiling / peak;

  // Both ends of the ramp are low enough for the block that goes out, so all of the ramp is.
  const float recovered = gain_ + (1 - gain_) * kRecovery;
  const float end = std::min({recovered, needed_, next});
  for (size_t i = 0; i < kBlock; ++i) {
    const float gain = gain_ + (end - gain_) * float(i + 1) / kBlock;
    for (size_t ear = 0; ear < 2; ++ear) {
      const float out = waiting_[2 * i + ear] * gain;
      waiting_[2 * i + ear] = stereo[2 * i + ear];
      stereo[2 * i + ear] = out;
    }
  }
  gain_ = end;
  needed_ = next;
}
