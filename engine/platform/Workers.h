// Work beside the game's own thread.
#pragma once
#include <chrono>
#include <functional>
#include <optional>

namespace workers {

// Calls work(0) to work(count - 1) on all cores, the caller's among them; back when all are done.
void Share(int count, const std::function<void(int)>& work);

// On one of a few threads, in the order of asking. For what a player sees soon: sounds, which may
// take longer, have threads of their own.
void Begin(std::function<void()> work);

// Seconds that this thread may still spend on what is new in its picture. In the game's window a
// new mesh or portrait shows a moment later instead of stopping everything; tools and tests, which
// set nothing here, always have it at once.
inline thread_local std::optional<double> patience;

class Spending {  // of that patience, as long as one lives
 public:
  ~Spending() {
    if (patience) *patience -= std::chrono::duration<double>(Clock::now() - begun_).count();
  }

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point begun_ = Clock::now();
};

// Whoever uses Begin has to call this before the program ends: what has not begun by then is
// dropped.
void Stop();

}  // namespace workers
