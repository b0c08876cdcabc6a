// Bosses: where the ring warns, and what their bars say.
#include <gtest/gtest.h>

#include "game/bosses/BossBlood.h"
#include "game/monsters/LargeMonster.h"
#include "tests/support/Street.h"

// Lets a boss attack the captain and feeds a life bar by hand, checking lost life and visibility
// after driven game time. The first test follows one boss from its first ring to its death, so
// each step builds on the life left by the one before.
class Large : public Street {};

TEST_F(Large, WhoLeavesTheRingInTimeIsNotHit) {
  SceneObject* made = World::Instantiate(LoadTemplate("Prefab/Monster/Boss/Boss_308"),
                                         CaptainPlace() + vec3(0, 0, 3), AngleAxis(180, kUp),
                                         World::Find("Monster"));
  auto& boss = *made->Get<LargeMonster>();
  boss.SetMonsterData(13001);
  boss.ActivationMonster();
  const auto warns = [&] { return boss.danger->IsOn(); };
  const auto isDown = [&] { return !boss.danger->IsOn(); };

  ASSERT_TRUE(drive::Until(warns, 8));
  // Read while the ring is still on, so that the loss found after it is exactly one attack.
  const int64_t full = Captain()._role_hp;
  ASSERT_TRUE(drive::Until(isDown, 2));
  EXPECT_EQ(Captain()._role_hp, full - boss._attack_number);

  ASSERT_TRUE(drive::Until(warns, 8));
  Captain().object->SetPosition(made->Position() + vec3(8, 0, 0));
  ASSERT_TRUE(drive::Until(isDown, 2));
  EXPECT_EQ(Captain()._role_hp, full - boss._attack_number);

  for (int shot = 0; shot < 4; shot++)
    boss.MonsterBeHit(100, DataStruct::RoleType::Role_Shotgun, 5);
  drive::Seconds(.3f);
  const auto& bar = *made->Get<BossBlood>();
  EXPECT_EQ(bar.allblood - bar.now_blood, 400);
  EXPECT_TRUE(boss.bar->IsOn());
  boss.MonsterBeHit(1'000'000, DataStruct::RoleType::Role_Shotgun, 5);
  // No time is driven since the last hit: the bar has to go off within that call.
  EXPECT_FALSE(boss.bar->IsOn());
}

TEST_F(Large, ABarKeepsWhatWasLostAndHidesWhenItIsEmpty) {
  SceneObject* owner = World::New("Owner");
  SceneObject* shown = World::New("Bar", owner);
  auto& bar = *owner->Add<BossBlood>();
  bar.InitBlood(1000, false, shown, 1);
  EXPECT_FALSE(shown->IsOn());
  bar.ReduceBlood(400, false, {});
  drive::Seconds(3);
  // A loss of 0 starts the wait anew: the bar is still on 6 seconds after the first hit, yet off
  // 4.2 seconds after this one.
  bar.ReduceBlood(0, false, {});
  drive::Seconds(3);
  EXPECT_TRUE(shown->IsOn());
  drive::Seconds(1.2f);
  EXPECT_FALSE(shown->IsOn());

  bar.InitBlood(2000, true, nullptr, 0);
  EXPECT_EQ(bar.now_blood, 1600);
  bar.ReduceBlood(9999, false, {});
  // Life added to an empty bar does not show it again; the next InitBlood does.
  bar.AddBlood(500);
  EXPECT_FALSE(shown->IsOn());
  bar.InitBlood(100, false, nullptr, 0);
  EXPECT_TRUE(shown->IsOn());
}
