// Taps anywhere in the menu, from four points of a newcomer's way: nothing fails, and nobody is
// locked in.
//   EVENINGS=200 build/tests --gtest_filter='*RandomMenu*'
#include <array>
#include <random>

#include "engine/platform/Log.h"
#include "engine/play/Driver.h"
#include "engine/time/Chance.h"
#include "engine/ui/Pointer.h"
#include "game/battle/hud/GamingUI.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/tutorial/MainSceneGuide.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/rewards/PublicSettlement.h"
#include "game/selfplay/Newcomer.h"
#include "game/stagemap/MapControl.h"
#include "tests/support/TestMachine.h"

namespace {

struct RandomMenu : TestMachine, testing::WithParamInterface<int> {
  std::mt19937 dice;
  int Up(int count) {
    return static_cast<int>(dice() % count);
  }  // our own: the game's chance stays as it is

  void Begin(int passed) {
    trial::Start();
    PlayerDataManage& player = *PlayerDataManage::_instance;
    for (int stage = 1001; stage <= passed; stage++) player.AddPastStage(stage);
    if (passed == 1001) {  // the sheriff waits at headquarters
      AchievementManager::_instance->CompleteAchievementByType(
          DataStruct::AchievementType::Game_Success, 1, 0, true);
      player.ChangeGold(Up(2) ? -player.GetGoldNumber() : 0, false, true);
      player.SetNavalGuideStep(1);
    } else {
      RolesDataManage::_instance->UnlockRoleByType(DataStruct::RoleType::Role_Shotgun);
      player.SetIsClickTwoFight(true);
      player.SetNavalGuideStep(passed == 1002 ? 3 : 4);
    }
    player.ChangeShovel(3 * Up(2), false, true);
    drive::Load("MainUIScene");
  }

  void Tap() {
    vec2 place(Up(720), Up(1280));
    if (Up(3) == 0)
      place.y = 60;  // the tabs
    else if (Up(3) == 0)
      place = vec2(260 + Up(200), 180 + Up(120));  // what the map offers
    drive::Drag(place, Up(8) ? place : place + vec2(Up(400) - 200, Up(400) - 200), 2);
    drive::Seconds(0.02f + 0.01f * static_cast<float>(Up(Up(3) ? 10 : 120)));
  }

  void ComeHome() {
    if (IsInMenu()) return;
    drive::Until([] { return UIDatamManager::_instance->gameState == GameState::Gaming; }, 10);
    drive::Seconds(1);
    GamingUI::_instance->BackHome();
    const auto leave = [] {
      PublicSettlement::_instance->BackHome();  // nothing, unless a run's result shows
      return IsInMenu();
    };
    ASSERT_TRUE(drive::Until(leave, 20));
  }

  // Hears everybody out and does what the hand shows.
  void Obey() {
    drive::Seconds(6);
    for (int i = 0; i < 40 && IsInMenu(); i++) {
      if (drive::IsShown("SpeechMask"))
        drive::Tap("SpeechMask");
      else if (MainSceneGuide::_instence->IsPointing())
        drive::Drag(MainSceneGuide::_instence->Aim(), MainSceneGuide::_instence->Aim(), 2);
      drive::Seconds(1);
    }
  }
};

TEST_P(RandomMenu, NobodyIsLockedIn) {
  dice.seed(GetParam());
  Chance::Seed(GetParam());
  Begin(std::array{1001, 1002, 1004, 1005}[GetParam() % 4]);
  for (int i = 0; i < 300; i++) Tap(), ComeHome();
  for (int i = 0; i < 2; i++) Obey(), ComeHome();
  EXPECT_FALSE(MainSceneGuide::_instence->IsPointing());
  EXPECT_FALSE(MapControl::_instance->NoTouch->IsOn());
  EXPECT_TRUE(MapControl::_instance->is_click_mappalne);
  World::Reset();
  EXPECT_TRUE(Newcomer().PlayFirstEvening()) << "the next start leads on";
  World::Reset();
}

INSTANTIATE_TEST_SUITE_P(Evenings, RandomMenu, testing::Range(0, Setting("EVENINGS", 8)));

}  // namespace
