#include "engine/play/Pace.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Time.h"

namespace {
constexpr double kStep = Time::kFrame;
constexpr double kMostDrawn = 75;  // pictures a second on a processor
constexpr double kNear = .35;      // of an interval: so early or late a program is woken
constexpr double kPull = .1;       // how quickly the shown time follows the clock
}  // namespace

void Pace::Follow(double refreshRate, bool onProcessor) {
  interval_ = (onProcessor ? std::ceil(refreshRate / kMostDrawn - .01) : 1) / refreshRate;
}

void Pace::Begin(double now) { shown_ = stepped_ = now; }

// The display shows pictures at an even beat, but the program is woken a little early or late. Time
// that followed the clock would make everything tremble, so it goes on by whole intervals.
void Pace::Next(double now, double most) {
  if (shown_ < 0) Begin(now - kStep);
  const double passed = now - shown_;
  const double beats = std::max(1., std::round(passed / interval_)) * interval_;
  const double off = passed - beats;
  shown_ += std::abs(off) < kNear * interval_ ? beats + off * kPull : passed;
  stepped_ = std::max(stepped_, shown_ - most);
}

bool Pace::TakeStep(double speed) {
  const double step = kStep / speed;
  if (shown_ - stepped_ < step * (1 - 1e-6)) return false;
  stepped_ += step_ = step;
  return true;
}

float Pace::Between() const { return std::clamp(float((shown_ - stepped_) / step_), 0.f, 1.f); }
