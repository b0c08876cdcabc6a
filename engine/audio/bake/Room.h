#pragma once
#include <array>
#include <cmath>
#include <complex>

#include "engine/audio/bake/Signal.h"

namespace bake {

constexpr double kEchoMs = 700;  // how long the room goes on after a sound

// The inside of a toy box: a short bright room, heard with two ears. Eight echoes feed one another.
// Its walls sway a little: between walls that stand still, some notes would ring on and others
// hardly sound.
class Room {
 public:
  // A tune that repeats after so many samples finds the walls where they were.
  explicit Room(size_t loop = 10 * kRate)
      : turn_(std::polar(1., kTurn * std::ceil(kSwaysPerSecond * loop / kRate) / loop)) {}

  std::array<double, 2> Push(double x) {
    rumble_ += kRumble * (x - rumble_);
    x = Smear(x - rumble_);
    sway_ *= turn_;
    const double nearer[] = {1 + sway_.real(), 1 + sway_.imag(), 1 - sway_.real(),
                             1 - sway_.imag()};
    double sum = 0;
    for (size_t i = 0; i < kWalls; ++i) {
      const double ahead = kReach * nearer[i % 4];
      const size_t whole = size_t(ahead), place = now_ - kLengths[i] + whole;
      const float early = walls_[i][place % kTape], late = walls_[i][(place + 1) % kTape];
      dull_[i] += 0.55 * (early + (ahead - double(whole)) * (late - early) - dull_[i]);
      sum += dull_[i];
    }
    for (size_t i = 0; i < kWalls; ++i)
      walls_[i][now_ % kTape] = float(x + (dull_[i] - sum / 4) * (1 - kLengths[i] / 5200.));
    ++now_;
    return {dull_[0] - dull_[2] + dull_[4] - dull_[6], dull_[1] - dull_[3] + dull_[5] - dull_[7]};
  }

 private:
  static constexpr size_t kWalls = 8, kTape = 2048;
  static constexpr size_t kLengths[kWalls] = {557,  683,  823,  977,
                                              1129, 1297, 1481, 1693};  // samples
  static constexpr double kReach = 14, kSwaysPerSecond = 1.6;
  static constexpr double kRumble = 0.04;               // below 280 Hz little comes back
  static constexpr size_t kThings[] = {113, 241, 389};  // samples
  std::array<std::array<float, kTape>, kWalls> walls_{};
  std::array<std::array<float, 512>, std::size(kThings)> things_{};
  std::array<double, kWalls> dull_{};
  std::complex<double> sway_{1, 0}, turn_;
  double rumble_ = 0;
  size_t now_ = 0;

  // Things stand about in it: a knock comes back as one murmur, not as eight knocks.
  double Smear(double x) {
    for (size_t i = 0; i < std::size(kThings); ++i) {
      const float earlier = things_[i][(now_ - kThings[i]) % 512];
      const double out = earlier - 0.6 * x;
      things_[i][now_ % 512] = float(x + 0.6 * out);
      x = out;
    }
    return x;
  }
};

}  // namespace bake
