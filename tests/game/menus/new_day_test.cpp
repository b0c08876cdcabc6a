// A game that stays open has every morning what a start would bring.
#include "engine/platform/Controls.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/menus/popups/SetUp.h"
#include "game/menus/start/LoadingScene.h"
#include "game/profile/PlayerConfig.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/PublicSettlement.h"
#include "game/services/LocalPeer.h"
#include "game/store/ScoreManager.h"
#include "game/store/ShopDataManage.h"
#include "game/store/offers/LimitedOffers.h"
#include "tests/support/Board.h"
#include "tests/support/Offer.h"

using namespace std::chrono_literals;

namespace {

struct NewDays : BoardTest {
  NewDays() { BeginAnew(); }

  void BeginAnew() {  // a minute before midnight
    ChangeMachine();
    UseLocalPeer();
    StopClock(DateOf(2026, 3, 2, 23, 59));
    StartGame();
    Newcomer::Graduate();
    trial::PassUpTo(1205);
    StartInTheMenu();
  }
  void StartInTheMenu() {
    StartGame();
    OpenMenu();
    CloseCards();
  }

  // All that a day counts. What luck has drawn for it is not told, only whether it is new.
  static std::vector<std::string> Day() {
    const PlayerSaveData& player = Player()._save_data;
    const ConfigSave& config = PlayerConfig::_instance->_save_data;
    const ShopDayGift& shop = ShopDataManage::_instance->_save_data;
    const lItemLibrarySave& digs = ItemLibraryManage::_instance->_save_data;
    const auto [paid, allPaid, vip, free] = DefenseStaticHelper::GetGuardModeFightTimes();
    std::vector<std::string> day{
        fmt::format("day {}, {} starts, {} begun", player._sign_day, player.Login_number,
                    player._begun_days.Count()),
        fmt::format("{} shovels, {} rewards, {} refreshes", player.Used_Shovl, player.Day_Reward,
                    player._task_update_number),
        fmt::format("{} of {} gifts, next {}, until {}", shop._receive_number,
                    shop._reward_list.Count(), shop._receive_time, shop._day_time),
        fmt::format("dug gift {} on {}", digs._is_shovel_Gift, digs._shovel_Gift_time),
        fmt::format("lighthouse {} {} {}", paid, vip, free),
        fmt::format("epic video {}, level {}", Epic()._save_data._isshowad,
                    Epic()._save_data._level),
        ToJson(SurviveStageDataManage::_instance->_save_data),
        ToJson(ScoreManager::_instance->_save_data),
        fmt::format("{} airdrops, VIP was offered {}", config.airdrop_normal_number,
                    config._is_open_vip)};
    for (const TaskSaveData& task : TaskDataManage::_instance->_save_data)
      day.push_back(fmt::format("task {} {}", task._is_complete, task._is_receive));
    return day;
  }

  static void SpendTheDay() {
    TaskDataManage& tasks = *TaskDataManage::_instance;
    for (const TaskSaveData& task : std::vector(tasks._save_data.Items())) {
      tasks.CompleteTask(task._type, task._target_number, task._target_id, true);
      tasks.ReceiveTask(task._task_id);
    }
    ShopDataManage::_instance->ReceiveReward();
    ItemLibraryManage::_instance->_save_data._is_shovel_Gift = true;
    ItemLibraryManage::_instance->SaveData(false);
    SurviveStageDataManage::_instance->AddDiamondNumber(1);
    DefenseStaticHelper::SetGuardModeFightTimes(0);
    Epic()._save_data._isshowad = true;
    Epic().SaveData(false);
    PlayerConfig::_instance->_save_data.airdrop_normal_number = 2;
    PlayerConfig::_instance->SetIsOpenVipLayer(true);
    Player()._save_data.Used_Shovl = Player()._save_data.Day_Reward = 3;
    Player().AddTaskUpdateNumber();
  }

  // What he is at when midnight comes, if it comes.
  enum Night { Looks, Fights, Buys };
  static void SpendTheNight(Night night, const std::function<void()>& midnight) {
    const auto passes = [&] {
      const int today = Player()._save_data._sign_day;
      midnight();
      drive::Seconds(3);
      EXPECT_EQ(Player()._save_data._sign_day, today) << "it is interrupted";
    };
    if (night == Looks) return midnight();
    if (night == Buys) {
      ASSERT_TRUE(drive::Tap("TopBar/Gems"));
      CloseCards();
      Services().delay = 5;
      const int64_t gems = Player().GetDiamondNumber();
      ASSERT_TRUE(drive::Tap("Gems1/Buy"));
      drive::Seconds(1);
      passes();
      ASSERT_TRUE(drive::Until([] { return !IsCovered(); }, 5));
      EXPECT_EQ(Player().GetDiamondNumber(), gems + 100);
      Services().delay = 0;
      return;
    }
    trial::Enter({.stage = 1008});
    drive::Seconds(5);
    passes();
    PublicSettlement::_instance->SetData(GameSettlementState::Defeated, 1);
    drive::Seconds(3);
    PublicSettlement::_instance->BackHome();
    ASSERT_TRUE(drive::Until(IsInMenu, 10));
  }
};

TEST_F(NewDays, ThreeMidnightsInOneWindowBringWhatAStartEachMorningBrings) {
  std::vector<std::vector<std::string>> mornings[2];
  for (const bool staysOpen : {false, true}) {
    BeginAnew();
    for (const Night night : {Looks, Fights, Buys}) {
      SCOPED_TRACE(fmt::format("night {}, stays open: {}", int(night), staysOpen));
      SpendTheDay();
      SpendTheNight(night, [&] {
        if (staysOpen) MoveClock(2min);
      });
      if (!staysOpen) {
        MoveClock(2min);
        StartInTheMenu();
      }
      WaitForNewDay();
      mornings[staysOpen].push_back(Day());
      MoveClock(24h - 2min);
    }
  }
  EXPECT_EQ(mornings[true], mornings[false]);
}

TEST_F(NewDays, WhatIsOpenAtMidnightIsFinishedFirst) {
  const std::pair<const char*, const char*> cards[] = {{"TopBar/Settings", "Settings/Body/Close"},
                                                       {"NewsButton", "NewsCard/Body/Close"}};
  for (const auto& [opens, closes] : cards) {
    Touch({opens});
    MoveClock(24h);
    drive::Seconds(5);
    EXPECT_TRUE(Player().IsNewDay()) << opens;
    Touch({closes});
    WaitForNewDay();
  }
}

TEST_F(NewDays, WaitUntilNobodyTouchesAnything) {
  const auto take = [](const InputEvent& event) { ui::Take({event}, ui::ScreenSize()); };
  const std::pair<const char*, std::function<void()>> uses[] = {
      {"taps",
       [] {
         drive::Drag({360, 100}, {360, 100}, 2);
       }},
      {"rests a finger",
       [] {
         ui::Press({360, 100});
       }},
      {"has the mouse in his hand", [&] { take({.kind = InputEvent::PointerMove, .x = 9}); }},
      {"turns the wheel", [&] { take({.kind = InputEvent::Wheel, .y = 1}); }},
      {"presses keys", [&] { take({.kind = InputEvent::KeyDown, .key = Key::Tab}); }},
      {"holds the stick", [&] { take({.kind = InputEvent::Stick, .x = 1}); }}};
  for (const auto& [name, use] : uses) {
    SCOPED_TRACE(name);
    MoveClock(24h);
    for (int i = 0; i < 5; i++) {
      use();
      drive::Seconds(3);
      EXPECT_TRUE(Player().IsNewDay());
    }
    ui::LetGo();
    WaitForNewDay();
  }
}

// Not by a start: whoever ends the game had the time to take it.
TEST_F(NewDays, FinishedTasksArePaidOnceBeforeOthersComeInTheirPlace) {
  struct Saved {  // as the next start would find it
    int64_t gold = 0;
    bool isAnyToTake = false;
    Saved() {
      PlayerSaveData player;
      List<TaskSaveData> tasks;
      EXPECT_TRUE(FromJson(Player().GetData(), player));
      EXPECT_TRUE(FromJson(TaskDataManage::_instance->GetData(), tasks));
      gold = player._gold;
      for (const TaskSaveData& task : tasks) isAnyToTake |= task._is_complete && !task._is_receive;
    }
  };
  for (const Night night : {Looks, Fights, Buys}) {
    SCOPED_TRACE(int(night));
    BeginAnew();
    LoadingScene::GetHttpReuest();
    drive::Seconds(1);
    PlayerSaveData& player = Player()._save_data;
    player._user_exp = ReadUserData::_instance->GetDataByLevel(player._user_level).Exp - 1;
    TaskDataManage& tasks = *TaskDataManage::_instance;
    int64_t pay = 0;
    for (const TaskSaveData& task : std::vector(tasks._save_data.Items())) {
      tasks.CompleteTask(task._type, task._target_number, task._target_id, true);
      for (const auto& reward : ReadTaskData::_instance->GetDataByID(task._task_id)._reward_list)
        if (FromTask(reward).kind == RewardKind::Gold) pay += reward._number;
    }
    ASSERT_GT(pay, 0);
    const int64_t had = Saved().gold;
    SpendTheNight(night, [night] { MoveClock(night == Fights ? 48h : 2min); });
    for (int frame = 0; frame < 600 && night != Fights; frame++) {  // a fight pays, too
      const Saved now;
      ASSERT_EQ(now.gold - had, now.isAnyToTake ? 0 : pay) << "after frame " << frame;
      drive::Frames(1);
    }
    const int64_t gold = Saved().gold;
    EXPECT_GE(gold - had, pay);
    const std::vector<std::string> cards = CloseCards();
    EXPECT_EQ(std::ranges::count(cards, "RewardsOk"), 1);
    if (night != Fights)  // which brings the level itself
      EXPECT_EQ(std::ranges::count(cards, "OfferCard/Body/Close"), 1) << "of the new level";
    EXPECT_EQ(Saved().gold, gold);
    StartInTheMenu();
    EXPECT_EQ(Saved().gold, gold);
  }
}

TEST_F(NewDays, NewOffersComeWhenTheFirstEnd) {
  for (const int zone : {-300, 480}) {  // New York, Shanghai
    SCOPED_TRACE(zone);
    StopClock(DateOf(2026, 3, 2, 12), zone);
    StartGame();
    LoadingScene::GetHttpReuest();
    OpenMenu();
    CloseCards();
    const auto running = [] {
      return std::ranges::count_if(
          Player().activitiesRes.listKestromActivity,
          [](const KestromActivity& offer) { return LimitedOffers::IsForSale(offer, true); });
    };
    const auto all = running();
    ASSERT_GT(all, 1);
    for (int look = 0; look < 6; look++) {
      MoveClock(5h);
      drive::Seconds(8);
      CloseCards();
      EXPECT_EQ(running(), all) << DateText(LocalNow());
    }
  }
}

TEST_F(NewDays, OffersAreAskedForAgainWhereTheServiceStillNamesEndedOnes) {
  StopClock(DateOf(2026, 3, 2, 12));
  StartInTheMenu();
  KestromActivity ended = Offer("01");
  ended.endtime = UtcSeconds() - 1;
  Player().SetactivitiesRes({{ended}});  // its clock is behind
  drive::Seconds(2);
  EXPECT_EQ(Player().activitiesRes.listKestromActivity.Count(), 1);
  MoveClock(11min);
  drive::Seconds(2);
  EXPECT_GT(Player().activitiesRes.listKestromActivity.Count(), 1);
}

TEST_F(NewDays, AClockThatIsSetBackOpensNothingAnew) {
  const Ref<Component> menu = MapControl::_instance.get();
  for (const auto wrong : {-48h, 48h, -24h * 3650, 24h * 3650}) {
    MoveClock(wrong);
    drive::Seconds(3);
    EXPECT_TRUE(menu) << wrong.count();
  }
}

TEST_F(NewDays, GoOnAfterAClockThatWasWrong) {
  for (const auto wrong : {24h * 3650, -24h * 3650}) {
    SCOPED_TRACE(wrong.count());
    for (const auto way : {wrong, -wrong}) {
      MoveClock(way);
      drive::Seconds(7);
      CloseCards();
    }
    const int begun = Player()._save_data.Login_number;
    for (int day = 0; day < 3; day++) {
      MoveClock(24h);
      drive::Seconds(7);
      CloseCards();
    }
    EXPECT_GT(Player()._save_data.Login_number, begun);
  }
}

}  // namespace
