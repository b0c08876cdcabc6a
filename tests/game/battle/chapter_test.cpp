// A chapter's street: waves come, the last enemy's death is the victory, loot is credited once.
#include <gtest/gtest.h>

#include <set>

#include "engine/ui/Text.h"
#include "game/battle/drops/DropItemData.h"
#include "game/battle/drops/DropItemManage.h"
#include "game/battle/hud/PickupControl.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/monsters/MonsterBase.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Street.h"

using DataStruct::RoleType;

namespace {

class StreetWaves : public Street {
 protected:
  void SetUp() override {  // the spawner runs
    ProfileTest::SetUp();
    Player().SetNavalGuideStep(5);
  }
  static std::vector<CommonMonsterBase*> Zombies() {
    std::vector<CommonMonsterBase*> found;
    for (SceneObject* enemy : World::Find("Monster")->Children())
      if (auto zombie = enemy->Get<CommonMonsterBase>()) found.push_back(zombie);
    return found;
  }
  static void KillAll() {
    for (CommonMonsterBase* zombie : Zombies())
      zombie->MonsterBeHit(1'000'000, RoleType::Role_Medic, 0);
  }
  DataStruct::StageStaticStruct& Row(int stage) {
    return ReadStageStaticData::_instance->StageDataList.At(stage);
  }
};

class Loot : public Street {
 protected:
  static SceneObject* Drop(DropType type, int number, float away) {
    DropItemManage::_instance->DropItemByType(type, number, CaptainPlace() + vec3(0, 0, away));
    return DropItemManage::_instance->Drops().empty()
               ? nullptr
               : DropItemManage::_instance->Drops().back().get();
  }
};

}  // namespace

TEST_F(StreetWaves, TheyComeOneByOneUntilNoneIsLeft) {
  Row(1001)._time_list = {{9, 0, 0, 0}, {13, 0, 0, 0}, {18, 0, 0, 0}};
  Row(1001).Create_Time = 1;
  Open(1001);            // ten seconds between the waves
  Spawner().StarGame();  // the tutorial says so every frame
  drive::Seconds(.8f);
  EXPECT_EQ(Zombies().size(), 0u);
  drive::Seconds(8.6f);
  EXPECT_EQ(Zombies().size(), 9u);
  drive::Seconds(9.5f);
  EXPECT_EQ(Zombies().size(), 9u);
  drive::Seconds(2);
  EXPECT_GE(Zombies().size(), 10u);
  ASSERT_TRUE(drive::Until([] { return Spawner().is_create_over; }, 60));
  EXPECT_EQ(Spawner().monster_life_number(), 40);
  EXPECT_FALSE(Spawner().is_game_over);
  ComeOut();
  KillAll();
  drive::Seconds(1.1f);  // bodies still lie about
  EXPECT_TRUE(Spawner().is_game_over);
  EXPECT_EQ(Battle().GetAllKillNumber(), 40);
}

TEST_F(StreetWaves, TwoBossesComeBothAndEndItOnlyTogether) {
  Row(1001)._time_list = {{0, 0, 2, 0}};
  Row(1001)._boss_list = {{21001, 21013}};
  Open(1001);
  ASSERT_TRUE(drive::Until([] { return Spawner().is_create_over; }, 15));
  std::vector<MonsterBase*> bosses;
  for (SceneObject* enemy : World::AllWithTag("MonsterBoss"))
    bosses.push_back(enemy->Get<MonsterBase>());
  ASSERT_EQ(bosses.size(), 2u);
  EXPECT_NE(bosses[0]->baseAttribute.Key, bosses[1]->baseAttribute.Key);
  drive::Seconds(6);  // they have arrived
  bosses[0]->UpdateHp(-bosses[0]->CurrentHp);
  drive::Seconds(3);
  EXPECT_FALSE(Spawner().is_game_over);
  bosses[1]->UpdateHp(-bosses[1]->CurrentHp);
  drive::Seconds(3);
  EXPECT_TRUE(Spawner().is_game_over);
  EXPECT_EQ(Battle()._kill_Boss, 2);
}

TEST_F(StreetWaves, AnyOfItsBossesMayComeFirst) {
  Row(1001)._time_list = {{0, 0, 1, 0}};
  Row(1001)._boss_list = {{21001, 21013}};
  std::set<int> first;
  for (int battle = 0; battle < 12; battle++) {
    Open(1001);
    ASSERT_TRUE(drive::Until([] { return Spawner().is_create_over; }, 15));
    first.insert(World::AllWithTag("MonsterBoss").back()->Get<MonsterBase>()->baseAttribute.ID);
  }
  EXPECT_EQ(first.size(), 2u);
}

TEST_F(StreetWaves, WhatIsMissingLeavesAWinnableStreet) {
  ExpectError("monster 5 stays away");
  ExpectError("names none");
  ReadMonsterTable::_Instance->AllMonsterDataDic[5] = {.ID = 5, .Key = 5};
  DataStruct::StageStaticStruct& row = Row(1001);
  row._monster_list = {{5}, {1001, 5}, {}};
  row._elite_list = {{5}, {5}, {5}};
  for (auto& wave : row._time_list) wave = {2, 1, 0, 0};
  Open(1001);
  ASSERT_TRUE(drive::Until(
      [] {
        KillAll();
        return Spawner().is_game_over;
      },
      60));
  EXPECT_EQ(Battle().GetAllKillNumber(), 2);
}

TEST_F(StreetWaves, WithoutAPlaceToComeOutTheStreetIsWon) {
  Open(1001);
  Spawner()._monster_create_point.clear();
  EXPECT_TRUE(drive::Until([] { return Spawner().is_game_over; }, 70));
  EXPECT_EQ(Zombies().size(), 0u);
}

TEST_F(StreetWaves, TwoMonstersOfOneModelKeepTheirOwnRows) {
  auto& monsters = ReadMonsterTable::_Instance->AllMonsterDataDic;
  monsters[7] = DataStruct::MosterBaseAttribute(monsters[1001]);
  monsters[7].ID = 7;
  Row(1001)._time_list = {{1, 0, 0, 0}, {1, 0, 0, 0}};
  Row(1001)._monster_list = {{0, 1001}, {7}};
  Open(1001);
  ASSERT_TRUE(drive::Until([] { return Spawner().is_create_over; }, 15));
  ASSERT_EQ(Zombies().size(), 2u);
  EXPECT_EQ(Zombies()[0]->_monster_id, 1001);
  EXPECT_EQ(Zombies()[1]->_monster_id, 7);
}

TEST_F(StreetWaves, WhoIsCalledComesOnlyWhereThereIsAPlaceAndAKind) {
  Row(1001)._monster_list = {{1001, 1024, 1124}};  // the door of two chapters
  Open(1001);
  Spawner().StopAllRoutines();
  const auto lay = [](std::vector<vec3> points) {
    Spawner()._monster_create_point = std::move(points);
    Spawner().UpdateCreatePoint();
  };
  const vec3 close(5, 0, 0), near(20, 0, 0), far(40, 0, 0);
  const struct {
    std::vector<vec3> points;
    vec3 chosen;
  } cases[] = {{{close, near, far}, far}, {{close, near}, near}, {{close}, close}};
  for (const auto& c : cases) {
    lay(c.points);
    EXPECT_EQ(Spawner().CreateMonsterByID(1001)->Position().x, c.chosen.x);
  }
  for (int call = 0; call < 10; call++)  // never the one with the door
    EXPECT_EQ(Spawner().CreateMonsterByType(0, vec3(0))->Get<CommonMonsterBase>()->_monster_id,
              1001);
  const int alive = Spawner().monster_life_number();
  EXPECT_EQ(alive, 13);
  EXPECT_FALSE(Spawner().CreateMonsterByType(1, vec3(0)));
  EXPECT_FALSE(Spawner().CreateMonsterByNormal(far));
  Spawner()._n_monster.erase(Spawner()._n_monster.begin());
  EXPECT_FALSE(Spawner().CreateMonsterByNormal(vec3(0)));
  lay({});
  EXPECT_FALSE(Spawner().CreateMonsterByID(1001));
  EXPECT_EQ(Spawner().monster_life_number(), alive);
}

TEST_F(StreetWaves, AHundredAreEnoughAtOnce) {
  Row(1001)._time_list[0] = {120, 0, 0, 0};
  Row(1001).Create_Time = .02f;
  Open(1001);
  drive::Seconds(12);
  EXPECT_EQ(Spawner().monster_life_number(), 100);
  for (CommonMonsterBase* zombie : Zombies()) EXPECT_EQ(zombie->_is_run_state, 1);
  KillAll();
  drive::Seconds(1);
  EXPECT_GT(Spawner().monster_life_number(), 0);
}

TEST_F(Loot, IsCreditedOnceWhoeverComesFirst) {
  Drop(DropType::GOLD, 10, 5);    // flies to the captain
  Drop(DropType::GOLD, 100, 60);  // out of reach
  Drop(DropType::DIAMOND, 3, 60);
  Drop(DropType::CHEST, 1001, 0);
  drive::Seconds(.7f);
  EXPECT_EQ(Battle()._stage_gold, 0);
  drive::Seconds(.8f);
  EXPECT_EQ(Battle()._stage_gold, 10);
  EXPECT_TRUE(Battle()._stage_chest_list.empty());  // it lies for a moment first
  drive::Seconds(1.5f);
  EXPECT_EQ(Battle()._stage_chest_list.size(), 1u);
  for (int twice = 0; twice < 2; twice++) DropItemManage::_instance->GameOverDrop();
  drive::Seconds(25);
  EXPECT_EQ(Battle()._stage_gold, 110);
  EXPECT_EQ(Battle()._stage_diamond, 3);
}

TEST_F(Loot, WithoutATemplateIsCreditedAtOnce) {
  DropItemManage::_instance->_drop_shovel = nullptr;
  EXPECT_FALSE(Drop(DropType::SHOVEL, 2, 60));
  EXPECT_EQ(Battle()._stage_shovel, 2);
}

TEST_F(Loot, ComesByItselfAfterTwentySeconds) {
  Drop(DropType::SHOVEL, 2, 60);
  drive::Seconds(19);
  EXPECT_EQ(Battle()._stage_shovel, 0);
  drive::Seconds(2);
  EXPECT_EQ(Battle()._stage_shovel, 2);
  EXPECT_TRUE(DropItemManage::_instance->Drops().empty());
}

TEST_F(Loot, IsWorthLessWhereEnemiesNeverEnd) {
  Battle()._now_play_type = DataStruct::PlayType::DEFENSE;
  Drop(DropType::GOLD, 10, 3);
  Drop(DropType::CHEST, 1002, 3);
  drive::Seconds(4);
  EXPECT_EQ(Battle()._stage_gold, 3);
  EXPECT_EQ(Battle()._stage_chest_list, std::vector<int>{1002});
}

TEST_F(Loot, MeatFeedsWhoNeedsItMostAndGoesBad) {
  Captain()._role_max_hp = 1000;
  Captain()._role_hp = 500;
  SceneObject* meat = Drop(DropType::MEAT, 1, 1);
  drive::Seconds(1);
  meat->SetPosition(CaptainPlace());
  drive::Seconds(1);
  EXPECT_EQ(Captain()._role_hp, 600);
  Ref<SceneObject> far = Drop(DropType::MEAT, 1, 60);
  drive::Seconds(22);
  EXPECT_FALSE(far);
  EXPECT_EQ(Captain()._role_hp, 600);
}

TEST_F(Loot, TheListShowsTheLastFiveNewestOnTop) {
  World::Instantiate(LoadTemplate("Prefab/UI/GamingUI"));
  for (const char* part : {"Gaming", "Pickups"}) drive::At(part)->Show(true);
  PickupControl& list = *PickupControl::_instence;
  const auto shown = [&] {
    std::vector<std::string> amounts;
    for (SceneObject* line : list.drop_obj_parent->Children())
      if (line->IsOn()) amounts.push_back(line->Child("数量")->Get<Text>()->text);
    return amounts;
  };
  using Amounts = std::vector<std::string>;
  for (int amount = 1; amount <= 3; amount++) list.DropTip(DropType::GOLD, amount);
  drive::Seconds(.1f);
  EXPECT_EQ(shown(), (Amounts{"1"}));
  drive::Seconds(.6f);
  EXPECT_EQ(shown(), (Amounts{"3", "2", "1"}));
  for (int amount = 4; amount <= 7; amount++) list.DropTip(DropType::GOLD, amount);
  drive::Seconds(1.5f);
  EXPECT_EQ(shown(), (Amounts{"7", "6", "5", "4", "3"}));
  EXPECT_GT(list.drop_obj_parent->Child(0)->LocalPosition().y,
            list.drop_obj_parent->Child(4)->LocalPosition().y);
  list.DropTip(DropType::GOLD, 8);
  list.GameOver();
  EXPECT_EQ(shown(), Amounts{});
  drive::At("Pickups")->Show(false);
  list.DropTip(DropType::GOLD, 9);  // it was in the air
  drive::At("Pickups")->Show(true);
  list.DropTip(DropType::GOLD, 10);
  drive::Seconds(1);
  EXPECT_EQ(shown(), Amounts{"10"}) << "nothing of one battle shows in the next";
}
