// A stage as the menu starts it: the squad stands, the first zombies are on their way.
#pragma once
#include "engine/play/Driver.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/PlayType.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/hud/GamingUI.h"
#include "game/foundation/ui/UIDatamManager.h"
#include "game/rewards/PublicSettlement.h"
#include "tests/support/Profile.h"

class BattleTest : public ProfileTest {
 protected:
  void SetUp() override {
    Chance::Seed(7);
    trial::StartForBattles();
    for (int stage = 1001; stage <= 1004; stage++) Player()._save_data._past_stage_list.Add(stage);
  }
  void TearDown() override {
    ProfileTest::TearDown();
    Time::scale = 1;
  }

  void Enter(int stage, const std::string& scene = "Scene_city_01") {
    trial::Enter({.stage = stage, .scene = scene});
    ASSERT_TRUE(drive::Until(
        [&] { return MonsterManage::_instance && Display().Gaming_Plane->IsVisible(); }, 5))
        << "no battle began";
  }
  static StageDataManage& Stage() { return *StageDataManage::_instance; }
  static GamingUI& Display() { return *GamingUI::_instance; }
  static PublicSettlement& Result() { return *PublicSettlement::_instance; }

  void End(GameSettlementState outcome) {  // at once, until it can be left
    Result().SetData(outcome, 1);
    EXPECT_TRUE(drive::Until([] { return !Result().is_SettlementAnimal; }, 5));
  }
};
