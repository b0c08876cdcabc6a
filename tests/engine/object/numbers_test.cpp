/*
 * Checks that conversion to int64_t, sums and products end at the limits of the type instead of
 * wrapping round.
 */
#include "engine/object/Numbers.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

TEST(Numbers, ConversionToInt64SaturatesAndKeepsItsOddCases) {
  const int64_t most = std::numeric_limits<int64_t>::max(),
                least = std::numeric_limits<int64_t>::min();
  // Fractions are cut towards zero. Huge finite values go to the limit of their sign, but positive
  // infinity gives the least value, and NaN gives 0.
  const struct {
    float value;
    int64_t expected;
  } cases[] = {{2.9f, 2}, {-2.9f, -2},       {1e30f, most},     {-1e30f, least},
               {NAN, 0},  {INFINITY, least}, {-INFINITY, least}};
  for (const auto& c : cases) EXPECT_EQ(ToInt64(c.value), c.expected) << c.value;
}

TEST(Numbers, SumsAndProductsStayAtTheLimit) {
  const int64_t most = std::numeric_limits<int64_t>::max(),
                least = std::numeric_limits<int64_t>::min();
  EXPECT_EQ(Add(most, 1), most);
  EXPECT_EQ(Add(least, -1), least);
  EXPECT_EQ(Multiply(most, -2), least);
  EXPECT_EQ(Multiply(-4, -5), 20);
}
