// What the player of build/career can do beyond a newcomer's road.
#include "engine/content/Load.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/popups/ShieldPop.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/selfplay/Newcomer.h"
#include "tests/support/Battle.h"

namespace {

class HalfAnHour : public BattleTest {
 protected:
  void TearDown() override {
    drive::Stick(0, 0);
    BattleTest::TearDown();
  }
};

TEST_F(HalfAnHour, WalksUpToTheLastSpitterWhoStaysAway) {
  Enter(1001);
  MonsterManage& street = *MonsterManage::_instance;
  street.StopAllRoutines();
  drive::Frames(2);
  for (SceneObject* zombie : World::AllWithTag("Monster")) World::Destroy(zombie);
  street.is_create_over = true;
  const vec3 captain = SoldierMgr::_instance->_captain->object->Position();
  const Ref<SceneObject> spitter =
      street.Send(LoadTemplate("Prefab/Monster/Monster_1030"), captain + vec3(0, 0, 24), 1030);
  ASSERT_TRUE(spitter);
  EXPECT_TRUE(drive::Until([&] { return Newcomer::Steer() || !spitter; }, 40));
  EXPECT_FALSE(spitter);
}

TEST_F(HalfAnHour, WhoStandsStillStillClosesThePopupOfANewZombie) {
  Enter(1001);
  ShieldPop& popup = *ShieldPop::_instence;
  popup.ShowThisLayer();
  drive::Seconds(1);
  ASSERT_TRUE(popup.showCloseObj->IsOn());
  EXPECT_TRUE(drive::Until([&] { return Newcomer::Watch() || !popup.showCloseObj->IsOn(); }, 5));
  EXPECT_FALSE(popup.showCloseObj->IsOn());
}

TEST_F(HalfAnHour, TakesEverythingOnceAndSpendsWhatItBrings) {
  for (int chest : {1001, 2001, 4001, 3002}) Chests().AddChestByID(chest);
  Player().ChangeShovel(5, false, true);
  for (TaskSaveData& task : TaskDataManage::_instance->_save_data) task._is_complete = true;
  for (int rounds = 0; rounds < 6; rounds++) Newcomer::TakeAll();  // a find may hold another one
  const PlayerDataManage& player = Player();
  EXPECT_GT(player.GetGoldNumber(), 1000);
  EXPECT_EQ(player.GetShovelNumber(), 0);
  const Belongings once = Belongings::Now();
  const int chests = Chests()._save_data.Count();
  Newcomer::TakeAll();
  EXPECT_EQ(Belongings::Now(), once) << "something was paid twice";
  EXPECT_EQ(Chests()._save_data.Count(), chests);

  EXPECT_GT(Newcomer::SpendAll(), 0);
  EXPECT_LT(player.GetGoldNumber(), once.gold);
  for (const RolesDataSave& hero : Heroes()._save_data)
    if (hero._role_level > 0)
      EXPECT_FALSE(Heroes().IsEnoughGold(hero._role_type) &&
                   Heroes().IsEnoughFragment(hero._role_type) &&
                   Heroes().IsEnoughTacticalGuide(hero._role_type))
          << "hero " << static_cast<int>(hero._role_type) << " could have risen";
}

}  // namespace
