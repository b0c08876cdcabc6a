/*
 * Checks that Chance::Int leaves out its upper end and returns the lower one for an empty range,
 * and that seeds repeat.
 */
#include "engine/time/Chance.h"

#include <gtest/gtest.h>

#include <set>

TEST(Chance, RangesHoldTheirEndsAndSeedsRepeat) {
  Chance::Seed(5);
  std::set<int> seen;
  for (int i = 0; i < 200; ++i) seen.insert(Chance::Int(-1, 2));
  EXPECT_EQ(seen, (std::set{-1, 0, 1}));
  EXPECT_EQ(Chance::Int(4, 4), 4);
  EXPECT_EQ(Chance::Int(4, 1), 4);
  // The span of 4294967294 is too wide for an int.
  EXPECT_GE(Chance::Int(-2147483647, 2147483647), -2147483647);
  for (int i = 0; i < 1000; ++i) {
    const float unit = Chance::Unit();
    EXPECT_TRUE(unit >= 0 && unit < 1);
  }
  Chance::Seed(9);
  const float first = Chance::Float(2, 3);
  Chance::Seed(9);
  EXPECT_EQ(Chance::Float(2, 3), first);
}
