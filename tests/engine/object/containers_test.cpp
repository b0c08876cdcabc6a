/*
 * Fixes at compile time that items of a List or Map can be changed only through a named object
 * that is not const, and at run time that copies share their items while clones do not.
 */
#include "engine/object/Containers.h"

#include <gtest/gtest.h>

namespace {
template <class L>
constexpr bool kGrows = requires(L&& list) {
  // forward keeps the kind of access: List<int>& stands for a named list, plain List<int> for a
  // temporary.
  std::forward<L>(list).Add(1);
};
template <class L>
constexpr bool kTakesValues = requires(L&& list) {
  std::forward<L>(list).At(0) = 1;
};
template <class L>
constexpr bool kGivesItemsAway = requires(L&& list) {
  std::forward<L>(list).Items().clear();
};

// What a getter returns has no name: it shares the items of a table or a save.
static_assert(kGrows<List<int>&> && !kGrows<const List<int>&> && !kGrows<List<int>>);
static_assert(kGivesItemsAway<List<int>&> && !kGivesItemsAway<const List<int>&> &&
              !kGivesItemsAway<List<int>>);
static_assert(kTakesValues<Map<int, int>&> && !kTakesValues<const Map<int, int>&> &&
              !kTakesValues<Map<int, int>>);

TEST(Containers, CopiesShareTheirItemsAndClonesDoNot) {
  List<int> table = {1, 2};
  // Cloned before the 3 is added, so it keeps two items.
  const List<int> own = table.Clone();
  List<int> copy = table;
  copy.Add(3);
  EXPECT_EQ(table.Items(), (std::vector{1, 2, 3}));
  EXPECT_EQ(own.Items(), (std::vector{1, 2}));
}
}  // namespace
