#pragma once
#include <array>

#include "engine/audio/bake/Signal.h"

namespace bake {

// The inside of a toy box: a short bright room, heard with two ears. Eight echoes feed one another.
class Room {
 public:
  Room() {
    for (size_t i = 0; i < kWalls; ++i) walls_[i].resize(kLengths[i]);
  }
  std::array<double, 2> Push(double x) {
    double sum = 0;
    for (size_t i = 0; i < kWalls; ++i) {
      dull_[i] += 0.55 * (walls_[i][now_ % kLengths[i]] - dull_[i]);
      sum += dull_[i];
    }
    for (size_t i = 0; i < kWalls; ++i)
      walls_[i][now_ % kLengths[i]] = float(x + (dull_[i] - sum / 4) * (1 - kLengths[i] / 5200.));
    ++now_;
    return {dull_[0] - dull_[2] + dull_[4] - dull_[6], dull_[1] - dull_[3] + dull_[5] - dull_[7]};
  }

 private:
  static constexpr size_t kWalls = 8;
  static constexpr size_t kLengths[kWalls] = {557,  683,  823,  977,
                                              1129, 1297, 1481, 1693};  // samples
  std::array<Samples, kWalls> walls_;
  std::array<double, kWalls> dull_{};
  size_t now_ = 0;
};

}  // namespace bake
