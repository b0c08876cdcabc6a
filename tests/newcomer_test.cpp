#include "game/Newcomer.h"

#include "engine/platform/Log.h"
#include "engine/play/Driver.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/AchievementManager.h"
#include "tests/TestMachine.h"

class FirstEvening : public TestMachine {
 protected:
  void TearDown() override { World::Reset(); }
};

// From the logo through two battles to a levelled hero, by taps and the stick alone; then the game is
// started again and knows everything.
TEST_F(FirstEvening, IsPlayedAndRemembered) {
  LogRecorder log;
  ASSERT_TRUE(Newcomer{[](const std::string&) {}}.PlayFirstEvening());
  EXPECT_EQ(log.Count("", LogLevel::Error), 0);
  for (const AchievementSave& award : AchievementManager::_instance->_save_data)
    if (award._type == DataStruct::AchievementType::Kill_Normal_Monster) EXPECT_GE(award._complete_number, 80);
  const PlayerSaveData before = PlayerDataManage::_instance->_save_data;
  const int level = RolesDataManage::_instance->GetRoleDataByType(DataStruct::RoleType::Role_MachineGun)->_role_level;

  World::Reset();
  drive::Load("Loding");
  ASSERT_TRUE(drive::Until([] { return World::SceneName() == "MainUIScene"; }, 20));
  drive::Seconds(1);
  const PlayerSaveData& after = PlayerDataManage::_instance->_save_data;
  EXPECT_EQ(after._gold, before._gold);
  EXPECT_EQ(after._past_stage_list.Count(), before._past_stage_list.Count());
  EXPECT_EQ(after._guideStep, 4);
  EXPECT_EQ(RolesDataManage::_instance->GetUnlockRole(0).Count(), 2);
  EXPECT_EQ(RolesDataManage::_instance->GetRoleDataByType(DataStruct::RoleType::Role_MachineGun)->_role_level, level);
}
