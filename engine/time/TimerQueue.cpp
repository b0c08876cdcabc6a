/*
 * Keeps timers in a ring of 256 slices of 1/64 s, with those beyond the ring in a far list;
 * TakeDue hands out the due ones in order. It looks through the near slices from the last one
 * taken up to now, and first_ moves only forward until Clear.
 */
#include "engine/time/TimerQueue.h"

#include <algorithm>

namespace {
constexpr double kTolerance = 0.0001;  // so that 11 frames of 1/55 s make 0.2 s

bool Sooner(const Timer& a, const Timer& b) {
  return a.due != b.due ? a.due < b.due : a.order < b.order;
}
}  // namespace

void TimerQueue::Push(const Timer& timer) {
  // A time already passed goes into the current slice, where the next TakeDue looks first.
  const int64_t slice = std::max(SliceOf(timer.due), first_);
  if (slice < first_ + kSlices)
    near_[slice % kSlices].push_back(timer);
  else
    far_.push_back(timer);
}

void TimerQueue::TakeDue(double now, int frame, std::vector<Timer>& due) {
  due.clear();
  kept_.clear();
  const int64_t last = SliceOf(now + kTolerance);
  const bool wrapped = last / (kSlices / 2) != first_ / (kSlices / 2);
  for (int64_t slice = first_; slice <= std::min(last, first_ + kSlices - 1); slice++) {
    for (const Timer& timer : near_[slice % kSlices])
      (timer.due <= now + kTolerance && timer.frame < frame ? due : kept_).push_back(timer);
    near_[slice % kSlices].clear();
  }
  first_ = std::max(first_, last);
  // Asked at time 0, a wait of 5 s has slice 320 and goes far; once slice 128 is reached it fits
  // below 384 and comes near.
  if (wrapped) {  // twice in a round of the slices: the far ones come nearer
    std::vector<Timer> far;
    far.swap(far_);
    for (const Timer& timer : far) {
      if (timer.due <= now + kTolerance && timer.frame < frame)
        due.push_back(timer);
      else
        Push(timer);
    }
  }
  for (const Timer& timer : kept_) Push(timer);
  if (!std::is_sorted(due.begin(), due.end(), Sooner)) std::sort(due.begin(), due.end(), Sooner);
}

void TimerQueue::Clear() {
  for (auto& slice : near_) slice.clear();
  far_.clear();
  first_ = 0;
}
