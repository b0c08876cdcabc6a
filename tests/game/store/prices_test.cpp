// Every button that takes something of what the player has won. A new one gets a row here.
#include <fmt/format.h>

#include "engine/ui/Sight.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/battle/tower/DefenseStageDataManage.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "tests/support/Board.h"

using namespace std::chrono_literals;

namespace {
using Purse = int64_t PlayerSaveData::*;
constexpr Purse gold = &PlayerSaveData::_gold, gems = &PlayerSaveData::_diamond,
                shovels = &PlayerSaveData::_shovel, medals = &PlayerSaveData::_military_exploits,
                guides = &PlayerSaveData::_tacticalGuide;
constexpr Purse kPurses[] = {gold, gems, shovels, medals, guides};

struct Price {
  int amount;
  Purse of;
  std::vector<std::string> way;  // its button is the last one
  int tile = 1301;               // chosen on the map before
};
const Price kPrices[] = {{1, shovels, {"Dig"}},
                         {10, shovels, {"Dig10"}},
                         {160, gold, {"Tab1", "HeroPack(Clone)", "LevelUp"}},
                         {50, gems, {"Tab3", "GearButton"}},
                         {13, gems, {"Tab3", "SwapButton", "CardChest(Clone)/Buy"}},
                         {10, gems, {"TopBar/Gold", "Gold1/Buy"}},
                         {180, gems, {"TopBar/Gold", "Shovels2/Buy"}},
                         {50, gems, {"TopBar/Gold", "Guides1/Buy"}},
                         {20, gems, {"Tab0", "TasksTab", "RefreshButton"}},
                         {350, medals, {"EpicButton", "EpicGood1/Buy"}},
                         {360, medals, {"EpicButton", "EpicGood2/Buy"}},
                         {10, gems, {"Survive", "SurvivalFight"}, 10004},
                         {40, gems, {"GuardButton", "GuardFight"}}};

struct Prices : BoardTest {
  // All that can be had for a price, as the next start would find it. A chest that is opened is
  // gone in any case: what counts is what was in it.
  struct Saved {
    PlayerSaveData player;
    std::string goods;
    Saved(Purse price, bool opensChest) {
      EXPECT_TRUE(FromJson(Player().GetData(), player));
      for (const Purse purse : kPurses)
        if (purse != price) goods += fmt::format("{} ", player.*purse);
      for (const ProfileManager* manager : std::initializer_list<const ProfileManager*>{
               &Heroes(), &Epic(), SurviveStageDataManage::_instance.get(),
               DefenseStageDataManage::_instance.get()})
        goods += manager->GetData();
      if (!opensChest) goods += Chests().GetData();
      for (const TaskSaveData& task : TaskDataManage::_instance->_save_data)
        goods += fmt::format(" {}", task._task_id);
    }
  };

  void ComeFar() {
    ChangeMachine();
    StartGame();
    Newcomer::Graduate();
    ItemLibraryManage::_instance->_save_data._is_shovel_Gift = true;
    for (const Purse purse : kPurses) Player()._save_data.*purse = 5000;
    Player()._save_data._task_update_number = 3;
    for (const int chest : {3021, 4001}) Chests().AddChestByID(chest);
    Epic().OpenCavernStage();
    Epic()._save_data._reward_state.clear();
    Epic()._save_data._tacticalGuide_state.clear();
    Epic()._save_data._reward_role_state.clear();
    Epic()._save_data._reward_state[2] = false;
    Epic()._save_data._reward_role_state.Add({0, DataStruct::RoleType::Role_Shotgun, false, 12});
    for (int chapter = 1; chapter <= 4; chapter++)
      SurviveStageDataManage::_instance->GetDataByChapter(chapter) = {._max_level = 30,
                                                                      ._diamond_time = 1};
    DefenseStageDataManage::_instance->_save_data.timeFreeUsed = 1;
    OpenAfter(1310);
    CloseCards();
  }
};

TEST_F(Prices, WhoIsKilledAfterAnyFrameHasThePriceOrWhatItBuys) {
  for (const auto& [amount, purse, way, tile] : kPrices) {
    SCOPED_TRACE(way.back());
    ComeFar();
    TouchTile(tile);
    drive::Seconds(1);
    Touch({way.begin(), way.end() - 1});
    drive::Seconds(1);
    const bool opensChest = way.front() == "Tab3";
    const Saved before(purse, opensChest);
    SceneObject* button = drive::At(way.back());
    ASSERT_TRUE(button);
    EXPECT_TRUE(purse == gold || button->Get<Button>()->spends || !ui::PriceAt(*button).empty());
    drive::ScrollTo(*button);
    ASSERT_TRUE(drive::Tap(button));
    int64_t paid = 0;
    for (int frame = 0; frame < 110; frame++) {
      const Saved now(purse, opensChest);
      paid = before.player.*purse - now.player.*purse;
      ASSERT_EQ(now.goods != before.goods, paid != 0) << "after frame " << frame;
      drive::Frames(1);
    }
    EXPECT_EQ(paid, amount);
  }
}

// The menu opens anew then. Each seed is another moment, before his tap or after it.
//   NIGHTS=100 SEED=1 build/tests --gtest_filter='Prices.*Midnight*'
TEST_F(Prices, WhoPaysAroundMidnightHasWhatItBuys) {
  const int first = Setting("SEED", 1);
  for (int seed = first; seed < first + Setting("NIGHTS", 1); seed++)
    for (const auto& [amount, purse, way, tile] : kPrices) {
      if (way.back() == "RefreshButton") continue;  // the day brings new tasks too
      SCOPED_TRACE(fmt::format("{}, seed {}", way.back(), seed));
      ComeFar();
      Chance::Seed(seed);
      TouchTile(tile);
      drive::Seconds(1);
      Touch({way.begin(), way.end() - 1});
      drive::Seconds(1);
      drive::ScrollTo(*drive::At(way.back()));
      const auto owned = [purse = purse] {
        std::string goods = Heroes().GetData() + Chests().GetData();
        for (const Purse other : kPurses)
          if (other != purse) goods += fmt::format(" {}", Player()._save_data.*other);
        return goods;
      };
      const auto tap = [name = way.back()] {
        SceneObject* button = drive::At(name);
        if (button && ui::WhyNotTappable(*button).empty()) drive::Tap(button);
      };
      const std::string before = owned();
      const int64_t had = Player()._save_data.*purse;
      const bool isFirst = Chance::Int(0, 3) > 0;
      if (isFirst) MoveClock(24h), drive::Frames(Chance::Int(1, 300));
      tap();
      drive::Frames(Chance::Int(0, 120));
      if (!isFirst) MoveClock(24h);
      if (Chance::Int(0, 2) == 0) tap();
      drive::Seconds(9);
      const bool isPaid = Player()._save_data.*purse != had;
      if (IsInBattle()) continue;  // the day's first entry is free
      EXPECT_EQ(isPaid, owned() != before);
      if (OpenChestLayer::_instence->IsOpen()) CloseReveal();
      CloseCards();
      WaitForNewDay();
    }
}

}  // namespace
