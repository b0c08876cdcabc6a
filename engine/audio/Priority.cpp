/*
 * Turns down starts that come too soon or are one too many, and makes gains from a smoothed
 * highest rank; its clock is the count of blocks that Pass keeps.
 */
#include "engine/audio/Priority.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Block.h"

namespace {
constexpr float kStepBackMs = 80;
constexpr float kReturnMs = 900;  // longer than the pause between two words
}  // namespace

bool Priority::Admits(const Sound& sound, float volume, int heard) const {
  const auto latest = latest_.find(&sound);
  const bool isTooSoon = latest != latest_.end() && latest->second.volume >= volume &&
                         float(now_ - latest->second.block) * kBlockMs < sound.gap;
  return !isTooSoon && heard < sound.most;
}

void Priority::Began(const Sound& sound, float volume) { latest_[&sound] = {now_, volume}; }

void Priority::Pass(float highest) {
  highest_ += (highest - highest_) * Pace(highest > highest_ ? kStepBackMs : kReturnMs);
  ++now_;
}

float Priority::GainOf(const Sound& sound, float raised) const {
  if (!sound.rank) return 1;
  // With highest_ at 0, a rank of -12 gives 10^(-12/20), about 0.25; min keeps a higher rank from
  // exceeding 1.
  return std::pow(10.f, std::min(0.f, *sound.rank + raised - highest_) / 20);
}
