// The life bar of elites, bosses and the door carrier.
#include <gtest/gtest.h>

#include "game/bosses/BossBlood.h"
#include "tests/support/Street.h"

// Checks on a single BossBlood when its bar shows and what a new InitBlood keeps.
class LifeBar : public Street {};

TEST_F(LifeBar, KeepsWhatWasLostAndHidesWhenItIsEmpty) {
  SceneObject* owner = World::New("Owner");
  SceneObject* shown = World::New("Bar", owner);
  auto& bar = *owner->Add<BossBlood>();
  bar.InitBlood(1000, false, shown, 1);
  EXPECT_FALSE(shown->IsOn());
  bar.ReduceBlood(400, false, {});
  drive::Seconds(3);
  bar.ReduceBlood(0, false, {});
  drive::Seconds(3);
  EXPECT_TRUE(shown->IsOn());
  drive::Seconds(1.2f);
  EXPECT_FALSE(shown->IsOn());

  bar.InitBlood(2000, true, nullptr, 0);
  // The 400 lost earlier carry over to the new total, 2000 - 400 = 1600, and despite the nullptr
  // the bar given first stays in use.
  EXPECT_EQ(bar.now_blood, 1600);
  bar.ReduceBlood(9999, false, {});
  bar.AddBlood(500);
  EXPECT_FALSE(shown->IsOn());
  bar.InitBlood(100, false, nullptr, 0);
  EXPECT_TRUE(shown->IsOn());
}
