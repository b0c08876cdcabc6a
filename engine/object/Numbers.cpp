/*
 * Converts and combines numbers with every out-of-range case decided before a cast or sum could be
 * undefined.
 */
#include "engine/object/Numbers.h"

#include <cfenv>
#include <cmath>
#include <limits>

int64_t ToInt64(double value) {
  using Limits = std::numeric_limits<int64_t>;
  if (std::isnan(value)) return 0;
  // Must come before the next test, which would send infinity to the highest value.
  if (value == std::numeric_limits<double>::infinity()) return Limits::min();
  // The highest int64_t has no exact double, so the limit is 2^63 itself, already excluded.
  if (value >= 9223372036854775808.0) return Limits::max();
  if (value < -9223372036854775808.0) return Limits::min();
  return static_cast<int64_t>(value);
}

int64_t ToInt64(float value) { return ToInt64(static_cast<double>(value)); }

int32_t ToInt32(float value) {
  using Limits = std::numeric_limits<int32_t>;
  if (std::isnan(value)) return 0;
  if (value >= 2147483648.f) return Limits::max();
  if (value < -2147483648.f) return Limits::min();
  return static_cast<int32_t>(value);
}

int64_t Add(int64_t a, int64_t b) {
  int64_t sum;
  if (!__builtin_add_overflow(a, b, &sum)) return sum;
  // Only operands of equal sign can overflow, so a alone tells the direction.
  return a < 0 ? std::numeric_limits<int64_t>::min() : std::numeric_limits<int64_t>::max();
}

int64_t Multiply(int64_t a, int64_t b) {
  int64_t product;
  if (!__builtin_mul_overflow(a, b, &product)) return product;
  return (a < 0) != (b < 0) ? std::numeric_limits<int64_t>::min()
                            : std::numeric_limits<int64_t>::max();
}

// Follows the current rounding mode; by default 2.5 gives 2 and 3.5 gives 4.
float NearestEven(float value) { return std::nearbyint(value); }
