#include "game/Newcomer.h"

#include <signal.h>
#include <sys/wait.h>

#include "engine/platform/Log.h"
#include "engine/play/Driver.h"
#include "game/foundation/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/AchievementManager.h"
#include "tests/TestMachine.h"

class FirstEvening : public TestMachine {
 protected:
  void TearDown() override { World::Reset(); }
};

// From the logo through two battles to a levelled hero, by taps and the stick alone; then the game
// is started again and knows everything.
TEST_F(FirstEvening, IsPlayedAndRemembered) {
  LogRecorder log;
  ASSERT_TRUE(Newcomer{[](const std::string&) {}}.PlayFirstEvening());
  EXPECT_EQ(log.Count("", LogLevel::Error), 0);
  for (const AchievementSave& award : AchievementManager::_instance->_save_data)
    if (award._type == DataStruct::AchievementType::Kill_Normal_Monster)
      EXPECT_GE(award._complete_number, 80);
  const PlayerSaveData before = PlayerDataManage::_instance->_save_data;
  const int level =
      RolesDataManage::_instance->GetRoleDataByType(DataStruct::RoleType::Role_MachineGun)
          ->_role_level;

  World::Reset();
  drive::Load("Loding");
  ASSERT_TRUE(drive::Until([] { return World::SceneName() == "MainUIScene"; }, 20));
  drive::Seconds(1);
  const PlayerSaveData& after = PlayerDataManage::_instance->_save_data;
  EXPECT_EQ(after._gold, before._gold);
  EXPECT_EQ(after._past_stage_list.Count(), before._past_stage_list.Count());
  EXPECT_EQ(after._guideStep, 4);
  EXPECT_EQ(RolesDataManage::_instance->GetUnlockRole(0).Count(), 2);
  EXPECT_EQ(RolesDataManage::_instance->GetRoleDataByType(DataStruct::RoleType::Role_MachineGun)
                ->_role_level,
            level);
}

// The process is killed at any moment of that evening: the next start finds a whole profile,
// without a damaged file, and nothing of it is older than the last thing that was told.
TEST_F(FirstEvening, SurvivesSuddenEnds) {
  for (int round = 0; round < 10; round++) {
    for (const auto& file : std::filesystem::directory_iterator(PrivateFolder()))
      std::filesystem::remove_all(file);
    const pid_t player = fork();
    if (player == 0) {
      Newcomer{[](const std::string&) {}}.PlayFirstEvening();
      _exit(0);
    }
    usleep(15000 + 55000 * round);
    kill(player, SIGKILL);
    waitpid(player, nullptr, 0);

    const pid_t witness = fork();
    if (witness == 0) {
      LogRecorder log;
      drive::Load("Loding");
      const bool opened = drive::Until([] { return World::SceneName() != "Loding"; }, 20);
      drive::Seconds(1);
      const bool knowsBattle = PlayerDataManage::_instance->NavalGuideStep() == 0 ||
                               UIDatamManager::_instance->MapIsComplete(1001);
      _exit(opened && knowsBattle && log.Count("", LogLevel::Error) == 0 ? 0 : 1);
    }
    int status = -1;
    waitpid(witness, &status, 0);
    ASSERT_EQ(status, 0) << "after the end in round " << round;
  }
}
