#include "engine/play/Strain.h"

#include <algorithm>
#include <numeric>

namespace {
constexpr size_t kWindow = 40;       // pictures
constexpr double kSlow = 1.12 / 55;  // seconds; a faster display is no reason to look worse
constexpr double kFirstTrial = 8, kLastTrial = 240;
}  // namespace

// A scene that loads or another program's moment must not count: the longest pictures are left out.
bool Strain::IsSlow() {
  std::sort(pictures_.begin(), pictures_.end());
  const auto end = pictures_.end() - kWindow / 8;
  const double mean = std::accumulate(pictures_.begin(), end, 0.) / double(end - pictures_.begin());
  pictures_.clear();
  return mean > kSlow;
}

int Strain::Take(double seconds) {
  calm_ += seconds;
  pictures_.push_back(seconds);
  if (pictures_.size() < kWindow) return level_;
  if (IsSlow()) {
    calm_ = 0;
    if (++slow_ < 2 || level_ == kMost) return level_;
    level_++, slow_ = 0;
    // The better level was too much: the next trial waits longer, so that nothing flickers.
    trial_ = tries_ ? std::min(trial_ * 2, kLastTrial) : trial_;
    tries_ = false;
  } else {
    slow_ = 0;
    if (level_ == 0 || calm_ < trial_) return level_;
    if (tries_) trial_ = kFirstTrial;  // the last trial held
    level_--, calm_ = 0, tries_ = true;
  }
  return level_;
}
