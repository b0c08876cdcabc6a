// Elites and bosses: where the ring warns, and what their bars say.
#include <gtest/gtest.h>

#include "game/bosses/BossBlood.h"
#include "game/monsters/LargeMonster.h"
#include "tests/Street.h"

class Large : public Street {};

TEST_F(Large, WhoLeavesTheRingInTimeIsNotHit) {
  SceneObject* made = World::Instantiate(LoadTemplate("Prefab/Monster/Elite/Elite_1"), CaptainPlace() + vec3(0, 0, 3), AngleAxis(180, kUp), World::Find("Monster"));
  auto& elite = *made->Get<LargeMonster>();
  elite.SetMonsterData(13001);
  elite.ActivationMonster();
  const auto warns = [&] { return elite.danger->IsOn(); };
  const auto isDown = [&] { return !elite.danger->IsOn(); };

  ASSERT_TRUE(drive::Until(warns, 8));
  const int64_t full = Captain()._role_hp;
  ASSERT_TRUE(drive::Until(isDown, 2));
  EXPECT_EQ(Captain()._role_hp, full - elite._attack_number);

  ASSERT_TRUE(drive::Until(warns, 8));
  Captain().object->SetPosition(made->Position() + vec3(8, 0, 0));
  ASSERT_TRUE(drive::Until(isDown, 2));
  EXPECT_EQ(Captain()._role_hp, full - elite._attack_number);

  for (int shot = 0; shot < 4; shot++) elite.MonsterBeHit(100, DataStruct::RoleType::Role_Shotgun, 5);
  drive::Seconds(.3f);
  const auto& bar = *made->Get<BossBlood>();
  EXPECT_EQ(bar.allblood - bar.now_blood, 400);
  EXPECT_TRUE(elite.bar->IsOn());
  elite.MonsterBeHit(1'000'000, DataStruct::RoleType::Role_Shotgun, 5);
  EXPECT_FALSE(elite.bar->IsOn());
}

TEST_F(Large, ABarKeepsWhatWasLostAndHidesWhenItIsEmpty) {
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
  EXPECT_EQ(bar.now_blood, 1600);
  bar.ReduceBlood(9999, false, {});
  bar.AddBlood(500);
  EXPECT_FALSE(shown->IsOn());
  bar.InitBlood(100, false, nullptr, 0);
  EXPECT_TRUE(shown->IsOn());
}
