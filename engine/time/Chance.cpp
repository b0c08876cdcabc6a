/*
 * Draws random numbers from one shared 64-bit Mersenne Twister, so each call moves the sequence on
 * for all later ones; the same seed repeats it only with the same order of calls.
 */
#include "engine/time/Chance.h"

#include <cmath>
#include <random>

namespace {
std::mt19937_64 source(std::random_device{}());

// 24 bits fill a float exactly; the standard distributions differ between libraries.
uint32_t Bits() { return static_cast<uint32_t>(source() >> 40); }
}  // namespace

void Chance::Seed(uint64_t seed) { source.seed(seed); }

int Chance::Int(int from, int below) {
  if (below <= from) return from;
  const uint64_t range = static_cast<uint64_t>(int64_t{below} - from);
  // Scales a 32-bit draw to the range: 0x80000000 with a range of 6 gives 3.
  return static_cast<int>(from + static_cast<int64_t>((source() >> 32) * range >> 32));
}

float Chance::Float(float from, float to) {
  return from + (to - from) * (static_cast<float>(Bits()) / static_cast<float>((1 << 24) - 1));
}

float Chance::Unit() { return static_cast<float>(Bits()) / static_cast<float>(1 << 24); }

vec2 Chance::InCircle() {
  // The root spreads the points evenly over the area; without it they would crowd at the centre.
  const float angle = Unit() * 6.2831853f, radius = std::sqrt(Unit());
  return {std::cos(angle) * radius, std::sin(angle) * radius};
}
