// The fixture for battles, as the menu starts them: the squad stands, the first zombies come.
#pragma once
#include "engine/play/Driver.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/hud/GamingUI.h"
#include "game/foundation/tables/PlayType.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/heroes/SquadRevive.h"
#include "game/menus/UIDatamManager.h"
#include "game/rewards/PublicSettlement.h"
#include "tests/support/Profile.h"

inline bool HasBattleBegun() {
  return MonsterManage::_instance && GamingUI::_instance &&
         GamingUI::_instance->Gaming_Plane->IsVisible();
}

// Taps a button of the menu that leads to a battle. The squad can't fall there.
inline void FightBy(const char* button) {
  ASSERT_TRUE(drive::Tap(button));
  ASSERT_TRUE(drive::Until(HasBattleBegun, 15));
  trial::ProtectSquad();
}

inline void RemoveEnemies() {
  MonsterManage& spawner = *MonsterManage::_instance;
  for (SceneObject* enemy : spawner._monster_parent->Children()) World::Destroy(enemy);
  spawner._monster_life_number = 0;
}

// All fall, and somebody can bring them back.
inline void BeginRevive() {
  drive::Frames(1);
  SoldierMgr::_instance->_revive->_is_can_revive = true;
  for (RoleController* hero : SoldierMgr::Squad()) hero->HitPlayer(1'000'000'000);
  ASSERT_FALSE(SoldierMgr::_instance->_captain);
}

class BattleTest : public ProfileTest {
 protected:
  void SetUp() override {
    Chance::Seed(7);
    trial::StartForBattles();
    for (int stage = 1001; stage <= 1004; stage++) Player()._save_data._past_stage_list.Add(stage);
  }
  void TearDown() override {
    ProfileTest::TearDown();
    Time::SetScale(1);
  }

  void Enter(int stage, const std::string& scene = "Scene_city_01") {
    trial::Enter({.stage = stage, .scene = scene});
    ASSERT_TRUE(drive::Until(HasBattleBegun, 5)) << "no battle began";
  }
  static StageDataManage& Stage() { return *StageDataManage::_instance; }
  static GamingUI& Display() { return *GamingUI::_instance; }
  static PublicSettlement& Result() { return *PublicSettlement::_instance; }

  void End(GameSettlementState outcome) {  // with the result screen, until its buttons work
    Result().SetData(outcome, 1);
    EXPECT_TRUE(drive::Until([] { return !Result().is_SettlementAnimal; }, 5));
  }
};
