#include "engine/play/Strain.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace {
constexpr size_t kWindow = 40, kTrialWindow = 16;  // pictures
constexpr double kGoal = 1 / 55.;  // seconds; a faster display is no reason to look worse
constexpr double kLate = 1.09;     // times what the display allows
constexpr double kFirstTrial = 8, kLastTrial = 240;
constexpr double kSurelyKeepsUp = .7;  // of the time that a frame has
constexpr double kHolds = 60;  // seconds; full quality that lasts from wave to wave only flickers
}  // namespace

// A scene that loads or another program's moment must not count: the longest pictures are left out,
// one of so many.
double Strain::TakeMean(int many) {
  std::sort(pictures_.begin(), pictures_.end());
  const auto end = pictures_.end() - std::ptrdiff_t(pictures_.size()) / many;
  const double mean = std::accumulate(pictures_.begin(), end, 0.) / double(end - pictures_.begin());
  pictures_.clear();
  return mean;
}

int Strain::Take(double seconds, double interval) {
  calm_ += seconds;
  pictures_.push_back(seconds);
  const bool isTrial = triedFrom_ && calm_ < kFirstTrial;
  const double latest = std::max(kGoal, kLate * std::max(interval, least_));
  const double others = std::accumulate(pictures_.begin(), pictures_.end(), 0.) -
                        *std::max_element(pictures_.begin(), pictures_.end());
  const bool isVain = isTrial && others > .75 * kTrialWindow * latest;  // no need to see more of it
  if (!isVain && pictures_.size() < (isTrial ? kTrialWindow : kWindow)) return level_;
  const double mean = TakeMean(isTrial ? 3 : 8);
  if (mean > latest) {
    calm_ = 0;
    // Then it is not the drawing, but a display that is slower than it says or another program.
    if (level_ == kMost) least_ = mean;
    Spare();
  } else {
    slow_ = 0;
    least_ = std::min(least_, mean);
    Try();
  }
  return level_;
}

void Strain::Spare() {
  if (level_ == kMost || (!triedFrom_ && ++slow_ < 2)) return;
  level_++, slow_ = 0;
  if (level_ != triedFrom_) return;
  triedFrom_ = 0;  // in vain: the next trial waits longer, so that nothing flickers
  trial_ = std::min(trial_ * 2, kLastTrial);
}

void Strain::Try() {
  if (triedFrom_ && calm_ >= kHolds) triedFrom_ = 0, trial_ = kFirstTrial;  // it holds
  if (level_ > 0 && !triedFrom_ && calm_ >= trial_) TryNow();
}

void Strain::TryNow() {
  triedFrom_ = std::exchange(level_, 0);
  calm_ = 0;
  pictures_.clear();
}

void Strain::Rest(double seconds) {
  if (level_ > 0 && seconds < kSurelyKeepsUp * kGoal) TryNow();
}
