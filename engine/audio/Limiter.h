// Keeps the sum of all sounds below full scale without a click or a crackle: it looks one block
// ahead and turns down before a peak arrives, then up again within a fifth of a second.
#pragma once
#include <array>
#include <cstddef>

class Limiter {
 public:
  static constexpr size_t kBlock = 64;  // frames, 1.5 ms; what comes out is as much late

  void Process(float* stereo);  // one block of frames, in place

 private:
  std::array<float, 2 * kBlock> waiting_{};
  float needed_ = 1;  // what the waiting block needs
  float gain_ = 1;    // at the end of the last block that went out
};
