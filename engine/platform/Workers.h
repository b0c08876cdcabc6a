// Background threads.
#pragma once
#include <chrono>
#include <functional>
#include <optional>

namespace workers {

// A parallel for: calls work(0) to work(count - 1) on all cores and returns when all are done.
void Share(int count, const std::function<void(int)>& work);

// In the background, first come, first served. For what the player is about to see: sounds, which
// take longer, have threads of their own.
void Begin(std::function<void()> work);

// Seconds that this frame may still wait for new meshes and portraits: one that is not ready shows
// a few frames later. None, as in tools and tests: every frame waits for all of them.
inline thread_local std::optional<double> patience;

class Spending {  // takes the time that one lives off that patience
 public:
  ~Spending() {
    if (patience) *patience -= std::chrono::duration<double>(Clock::now() - begun_).count();
  }

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point begun_ = Clock::now();
};

// Ends the threads, before the program may end. What has not begun by then is dropped.
void Stop();

}  // namespace workers
