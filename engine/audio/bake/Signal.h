// What every sound is made of, and the few things that are done to all of them.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstddef>
#include <numbers>
#include <vector>

namespace bake {

constexpr double kRate = 44100;  // samples a second
constexpr size_t kStep = 8;      // samples between two looks at a value that moves
constexpr double kTurn = 2 * std::numbers::pi;

using Samples = std::vector<float>;

inline double Gain(double decibels) { return std::pow(10, decibels / 20); }
inline double Fraction(double x) { return x - std::floor(x); }
inline double MsAt(size_t sample) { return sample * 1000 / kRate; }
inline size_t SamplesIn(double ms) { return size_t(std::max(0., ms) * kRate / 1000); }

// A gentle two-pole filter that may be swept while it runs.
class Filter {
 public:
  double low = 0, band = 0, high = 0;  // what came of the last sample

  void Tune(double hertz, double q) {
    reach_ = std::tan(kTurn / 2 * std::clamp(hertz, 10., 0.45 * kRate) / kRate);
    damping_ = 1 / q;
    share_ = 1 / (1 + reach_ * (reach_ + damping_));
  }
  void Push(double x) {
    const double v = (first_ + reach_ * (x - second_)) * share_;
    low = second_ + reach_ * v;
    band = damping_ * v;
    high = x - band - low;
    first_ = 2 * v - first_;
    second_ = 2 * low - second_;
  }

 private:
  double reach_ = 0, damping_ = 1, share_ = 1, first_ = 0, second_ = 0;
};

double PeakOf(const Samples& sound);  // never 0, so that one may divide by it

// How loud a listener finds it: the loudest stretch of that many ms, in LUFS
// (the weighting of ITU-R BS.1770). All channels have the same length.
double Loudness(const std::vector<Samples>& channels, double ms);

// Ms until it is heard as begun: a kazoo speaks later than a drum, so whoever plays it starts
// sooner.
double SpeaksAfter(const Samples& sound);

// Adds a sound at a place. What hangs over the end makes `into` longer; in a loop it goes to the
// start.
void AddAt(double ms, const Samples& sound, double gain, bool loops, Samples& into);

// Tape speed: slower is lower and longer, a bigger toy.
Samples AtSpeed(double speed, Samples sound);

}  // namespace bake
