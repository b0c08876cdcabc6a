// Waits sorted into slices of time: asking costs the same however many wait.
#pragma once
#include <array>
#include <cstdint>
#include <vector>

struct ScheduledTask;

struct Timer {
  double due;
  uint64_t order;  // of asking
  ScheduledTask* task;
  uint32_t wait;  // the task's wait it belongs to; another number: outdated
  int frame;      // in which it was asked
};

class TimerQueue {
 public:
  void Push(const Timer& timer);
  void TakeDue(double now, int frame, std::vector<Timer>& due);  // by due time, then order
  void Clear();

 private:
  static constexpr double kSlice = 1.0 / 64;
  static constexpr int64_t kSlices = 256;  // 4 seconds; later ones wait in far_
  int64_t SliceOf(double time) const { return static_cast<int64_t>(time / kSlice); }
  std::array<std::vector<Timer>, kSlices> near_;
  std::vector<Timer> far_;
  int64_t first_ = 0;  // the slice that was taken last
  std::vector<Timer> kept_;
};
