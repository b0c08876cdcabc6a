#include <gtest/gtest.h>

#include <cmath>
#include <ctime>

#include "engine/platform/Log.h"
#include "game/battle/epic/CavernStageDataManage.h"
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/battle/tower/DefenseStageDataManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/profile/OnlineDataManage.h"
#include "game/profile/PlayerConfig.h"
#include "game/progression/AchievementManager.h"
#include "game/progression/SevenDaySignManager.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/ItemLibraryManage.h"
#include "game/stagemap/ChapterDataManager.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/LoopRoolGiftManager.h"
#include "game/store/ShopDataManage.h"
#include "game/store/ShovolGiftManager.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Offer.h"
#include "tests/support/Profile.h"

using DataStruct::RoleType;
using namespace std::chrono_literals;

namespace {

struct Profile : ProfileTest {};

TEST_F(Profile, ANewPlayerBeginsAndFindsEverythingAsItWas) {
  EXPECT_EQ(Player().GetGoldNumber(), 1000);
  EXPECT_EQ(Player()._save_data.Login_number, 1);
  EXPECT_TRUE(Heroes().IsRoleUnLock(RoleType::Role_MachineGun));
  EXPECT_EQ(TaskDataManage::_instance->_save_data.size(), 5u);
  Player().ChangeGold(500, false, true);
  Player().SetNavalGuideStep(70);
  Heroes().UnlockEqByID(1001);
  const int64_t chest = ChestDataManage::_instance->AddChestByID(3001);
  StartGame();
  EXPECT_EQ(Player().GetGoldNumber(), 1500);
  EXPECT_EQ(Player().NavalGuideStep(), 70);
  EXPECT_EQ(Player()._save_data.Login_number, 1);  // the same day
  EXPECT_EQ(Heroes().GetEqLevel(1001), 1);
  EXPECT_NE(ChestDataManage::_instance->GetChestByData(chest), nullptr);
}

TEST_F(Profile, MoneyNeverFallsBelowNoughtNorOverflows) {
  Player().ChangeGold(-5000, false, true);
  EXPECT_EQ(Player().GetGoldNumber(), 0);
  Player().ChangeGold(INT64_MAX, false, false);
  Player().ChangeGold(5, false, true);
  EXPECT_EQ(Player().GetGoldNumber(), INT64_MAX);
}

TEST_F(Profile, ExperienceRaisesLevelsAndBanksAQuarterForVip) {
  const int need = ReadUserData::_instance->GetDataByLevel(1).Exp +
                   ReadUserData::_instance->GetDataByLevel(2).Exp;
  Player().ChangeUserExp(need + 3, false);
  EXPECT_EQ(Player()._save_data._user_level, 3);
  EXPECT_EQ(Player()._save_data._user_exp, 3);
  EXPECT_EQ(PlayerConfig::_instance->GetExpByVIP(), (need + 3) / 4);
  const int64_t gold = Player().GetGoldNumber();
  PlayerConfig::_instance->StatisticsGoldByVIP(700);
  PlayerConfig::_instance->ActivationVIP();
  PlayerConfig::_instance->ActivationVIP();
  EXPECT_EQ(Player().GetGoldNumber(), gold + 700);  // paid once
}

TEST_F(Profile, TheSpeedButtonGoesRoundAndVipGoesFaster) {
  const auto press = [&](int times) {
    std::vector<float> speeds;
    for (int i = 0; i < times; i++) {
      Player().LoopGlobaleTimeScale();
      speeds.push_back(Time::scale);
    }
    return speeds;
  };
  EXPECT_EQ(press(3), (std::vector<float>{1.5f, 1, 1.5f}));
  PlayerConfig::_instance->ActivationVIP();
  EXPECT_EQ(press(5), (std::vector<float>{2, 2.5f, 3, 1, 1.5f}));
}

TEST_F(Profile, HeroesFightWithWhatTheyWear) {
  const auto bare = Heroes().GetRoleAddEqData(RoleType::Role_MachineGun);
  Heroes().UnlockEqByID(1001);  // attack, in percent
  const int percent = ReadRoleEqData::_instance->GetDataByID(1001).Number;
  const float factor = 1 + static_cast<float>(percent) / 100;
  EXPECT_EQ(Heroes().GetRoleAddEqData(RoleType::Role_MachineGun).Attack,
            int64_t(factor * static_cast<float>(bare.Attack)));
  Heroes().UnlockEqByID(1001);
  EXPECT_EQ(Heroes().GetRoleAddEqData(RoleType::Role_MachineGun).Attack,
            int64_t(factor * 1.4f * static_cast<float>(bare.Attack)));
  EXPECT_EQ(Heroes().GetAddEqScale(1001, 2)[1], int(static_cast<float>(percent) * 1.4f + .5f));
}

TEST_F(Profile, AnUpgradeIsPaidAndCountsOrNamesWhatIsShort) {
  using DataStruct::TaskType;
  auto& tasks = TaskDataManage::_instance->_save_data;
  tasks.clear();
  tasks.Add({._type = TaskType::Role_Up_level, ._target_number = 5});
  tasks.Add({._type = TaskType::One_Role_Up_level, ._target_number = 5, ._target_id = 1});
  Player().ChangeGold(-1000, false, true);
  EXPECT_EQ(Heroes().RoleLevelUp(RoleType::Role_MachineGun), Shortage::Gold);
  Player().ChangeGold(1000000, false, true);
  EXPECT_EQ(Heroes().RoleLevelUp(RoleType::Role_MachineGun), Shortage::None);
  EXPECT_EQ(Heroes().GetRoleDataByType(RoleType::Role_MachineGun)->_role_level, 2);
  EXPECT_EQ(
      Player().GetGoldNumber(),
      1000000 -
          ReadRolesData::_instance->GetRoleDataByLevel(RoleType::Role_MachineGun, 1, 0).GoldNumber);
  EXPECT_EQ(std::pair(tasks[0]._number, tasks[1]._number), std::pair(1, 1));
}

TEST_F(Profile, APassedTileOpensItsNeighbours) {
  const struct {
    StagePoint tile;
    std::vector<StagePoint> around;
  } cases[] = {{{4, 5}, {{4, 6}, {4, 4}, {4, 3}, {4, 7}, {3, 4}, {3, 6}}},
               {{4, 6}, {{5, 7}, {4, 8}, {4, 7}, {5, 5}, {4, 4}, {4, 5}}}};
  for (const auto& [tile, around] : cases) {
    const auto found = PlayerDataManage::NeighboursOf(tile);
    for (StagePoint one : around)
      EXPECT_NE(std::find(found.begin(), found.end(), one), found.end())
          << one._stage_x << " " << one._stage_y;
  }
  Player().UpdateStagePoint(1001);
  EXPECT_EQ(Player()._unlock_stage_list.size(), 1u);
  Player().AddPastStage(1001);
  ChapterDataManager::_instance->UpdateChapterData();
  Player().UpdateStagePoint(1001);
  EXPECT_EQ(ChapterDataManager::_instance->GetChapterState(1001), 1);
  EXPECT_EQ(ChapterDataManager::_instance->GetChapterState(1002), 0);
}

TEST_F(Profile, AChestsWaitCostsGemsByStartedBlocks) {
  const int64_t chest = ChestDataManage::_instance->AddChestByID(3001);
  ChestSaveData& held = *ChestDataManage::_instance->GetChestByData(chest);
  const struct {
    std::chrono::seconds left;
    int gems;
  } cases[] = {{0s, 0}, {1s, 1}, {299s, 1}, {300s, 2}, {3600s, 13}, {-5s, 0}};
  for (const auto& c : cases) {
    held._chest_end_time = DateText(LocalNow() + c.left);
    EXPECT_EQ(ChestDataManage::_instance->GetReceiveDiamond(chest), c.gems) << c.left.count();
  }
  EXPECT_FALSE(ChestDataManage::_instance->ReceiveAwards(chest).empty());
  EXPECT_EQ(ChestDataManage::_instance->GetChestByData(chest), nullptr);
}

// Begun at any hour of the nights when the clocks change.
TEST_F(Profile, WhatLastsAnHourLastsAnHourInSummerAndWinter) {
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  int64_t chest = 0;
  CavernStageDataManage& epic = *CavernStageDataManage::_instance;
  const struct {
    const char* name;
    std::function<void()> begin;
    std::function<std::chrono::duration<double>()> left;
  } waits[] = {
      {"chest", [&] { chest = ChestDataManage::_instance->AddChestByID(3001); },
       [&] { return ChestDataManage::_instance->GetChestRemainingTime(chest); }},
      {"gift of the shop",
       [] {
         ShopDataManage::_instance->UpdateByDay();
         ShopDataManage::_instance->ReceiveReward();
       },
       [] { return ShopDataManage::_instance->GetReceiveBySurplus(); }},
      {"pack", [] { GiftPackageDataManager::_instence->Init(); },
       [] { return GiftPackageDataManager::_instence->_save_data[0].GetTime(); }},
      {"hero who comes back", [] { LoopRoolGiftManager::_instence->RefreshTime(); },
       [] { return std::chrono::duration<double>(LoopRoolGiftManager::_instence->ShowTime()); }},
      {"goods of the epic mode", [&] { epic.OpenCavernStage(); },
       [&] { return std::chrono::duration<double>(epic.GetUpdateTime()); }},
      {"play of the epic mode", [&] { epic._save_data._update_play_time = DateText(UtcNow()); },
       [&] { return epic.GetUpdatePlayTime(); }},
  };
  for (const auto evening :
       {std::chrono::sys_days(2026y / 3 / 28), std::chrono::sys_days(2026y / 10 / 24)})
    for (auto later = 20h; later < 28h; later += 1h)
      for (const auto& wait : waits) {
        StopClock(UtcTime(evening + later));
        wait.begin();
        const auto whole = wait.left();
        EXPECT_EQ(std::fmod(whole.count(), 600), 0)
            << wait.name << " from " << DateText(LocalNow());
        MoveClock(std::chrono::duration_cast<std::chrono::milliseconds>(whole) - 1min);
        EXPECT_EQ(wait.left(), 1min) << wait.name << " until " << DateText(LocalNow());
      }
  unsetenv("TZ");
  tzset();
}

TEST_F(Profile, OfferCodesAreSortedAndFireOnce) {
  Player()._save_data._past_stage_list.Add(1003);
  Player().SetactivitiesRes(
      {{Offer("broken", "(a.x):(2,one-two)"), Offer("day", "(b.2):(2,1-300)/rest")}});
  ASSERT_EQ(Player().activitiesRes_DayPurchase.listKestromActivity.size(), 1u);
  EXPECT_TRUE(Player().activitiesRes_CoinTimeLimit.listKestromActivity.empty());
  for (int i = 0; i < 2; i++) Player().TriggerActivityWindows(2, 10000);
  ASSERT_EQ(Player()._save_data._activitiesRes_DayPurchase_ID.size(), 1u);
  EXPECT_EQ(Player()._save_data._activitiesRes_DayPurchase_ID[0].purchaseTimesMax, 2);
}

TEST_F(Profile, TheCloudBringsAWholeProfileOrNone) {
  ExpectError("the cloud save is damaged", 2);
  Player().SetFbUserData("Tom & Jerry * Co");
  Player().SetAnoncementIDs("a&b*c");
  Player().ChangeGold(4000, false, true);
  OnlineDataManage::_instance->_save_data._play_time = 500;
  const std::string bundle = OnlineDataManage::_instance->SaveOnlineData();
  EXPECT_EQ(std::count(bundle.begin(), bundle.end(), '*'),
            std::count(bundle.begin(), bundle.end(), '&'));
  Player().SaveData(true);
  OnlineDataManage::_instance->SaveData(true);
  EXPECT_EQ(Player().GetGoldNumber(), 1000);
  const size_t heroes = bundle.find("\"_role_type\"");
  for (const std::string& damaged :
       {bundle.substr(0, heroes) + "}" + bundle.substr(heroes), bundle + "ScoreManager&[1]*"}) {
    EXPECT_FALSE(OnlineDataManage::_instance->LoadOnlineData(damaged));
    EXPECT_EQ(Player().GetGoldNumber(), 1000);  // one damaged entry: nothing changed
  }
  EXPECT_TRUE(OnlineDataManage::_instance->LoadOnlineData(bundle + "Stranger&{*"));
  EXPECT_EQ(Player().GetGoldNumber(), 5000);
  EXPECT_EQ(Player().FbUserData(), "Tom & Jerry * Co");
  EXPECT_TRUE(Player().CheckHasAnoncementID("a&b*c"));
}

// The title plays on with the cloud's copy: there is no next start that could complete it.
TEST_F(Profile, ACopyOfAnOlderGameHasTheNewAwardsAndGiftsAtOnce) {
  AchievementManager& awards = *AchievementManager::_instance;
  ShovolGiftManager& gifts = *ShovolGiftManager::_instence;
  const size_t allAwards = awards._save_data.size(), allGifts = gifts._save_data.size();
  awards.LoadingData("[]");
  gifts.LoadingData("[]");
  EXPECT_EQ(awards._save_data.size(), allAwards);
  EXPECT_EQ(gifts._save_data.size(), allGifts);
}

TEST_F(Profile, LastSeasonsLayerIsKnownAtTheStartAfterARestore) {
  DefenseStageDataManage::_instance->LoadingData(
      R"({"advanceLayer":8,"currMilitaryId":1003,"Season":1})");
  StartGame();
  DefenseStageDataManage& guard = *DefenseStageDataManage::_instance;
  guard.LoadinInitData();
  EXPECT_EQ(guard.lastLayer, 40);
  EXPECT_EQ(guard._save_data.advanceLayer, 0);
  EXPECT_EQ(guard._save_data.currMilitaryId, 1001);
}

TEST_F(Profile, BuyingAGiftClosesItsOwnShopPackAlone) {
  const struct {
    int gift;
    std::vector<int> closed;
  } cases[] = {{5001, {}}, {2, {2}}, {5, {2, 4, 5}}};
  GiftPackageDataManager& shop = *GiftPackageDataManager::_instence;
  shop.Init();
  for (const auto& [gift, closed] : cases) {
    shop.BuyGiftPackage(gift);
    std::vector<int> done;
    for (const GiftSaveData& pack : shop._save_data)
      if (pack.is_buy) done.push_back(pack.id);
    EXPECT_EQ(done, closed) << gift;
  }
}

// Half an hour a day for a year: every draw, claim and reset, and nothing runs dry or wild.
TEST_F(Profile, AYearOfDaysPassesInSeconds) {
  // The processor's time: others may keep the machine busy.
  [[maybe_unused]] const std::clock_t began = std::clock();
  const auto& stages = ReadStageStaticData::_instance->StageDataList;
  for (int day = 0; day < 365; day++) {
    MoveClock(24h);
    ASSERT_TRUE(Player().InitSignDay());
    Player().UpdatePlayer();
    ASSERT_EQ(TaskDataManage::_instance->_save_data.size(), 5u) << day;
    for (int i = 0; i < 4; i++) {
      ShopDataManage::_instance->ExpediteAD(60);
      ShopDataManage::_instance->ReceiveReward();
    }
    for (int i = 0; i < 5; i++) {
      const TaskSaveData task = TaskDataManage::_instance->_save_data[i];
      TaskDataManage::_instance->CompleteTask(task._type, task._target_number, task._target_id,
                                              false);
      TaskDataManage::_instance->ReceiveTask(task._task_id);
    }
    if (day < stages.Count()) Player().AddPastStage(stages.EntryAt(day).first);
    ItemLibraryManage::_instance->GetItemIDByType(DataStruct::ItemLibraryType::Shovel);
    if (!SevenDaySignManager::_instence->DayIsSign()) SevenDaySignManager::_instence->Sign();
    while (!ChestDataManage::_instance->_save_data.empty())
      ChestDataManage::_instance->ReceiveAwards(ChestDataManage::_instance->_save_data[0].once_id);
    GiftPackageDataManager::_instence->GetShowGift();
  }
  EXPECT_GT(Player()._save_data._user_level, 20);
#ifndef __SANITIZE_ADDRESS__  // which takes its time
  EXPECT_LT(double(std::clock() - began) / CLOCKS_PER_SEC, 5);
#endif
  LogRecorder log;
  StartGame();
  EXPECT_EQ(log.Count("numbers are back in their range"), 0) << "an honest record needs no repair";
}

TEST_F(Profile, WhatWasTakenWhileTheClockRanAYearAheadComesBackWithinDays) {
  using Tower = DefenseStaticHelper;
  const auto startIn = [this](std::chrono::hours time) {
    MoveClock(time);
    StartGame();
    DefenseStageDataManage::_instance->LoadinInitData();
  };
  for (int stage : {1001, 1002, 1003}) Player().AddPastStage(stage);
  startIn(365 * 24h);
  ShopDataManage::_instance->ReceiveReward();
  ItemLibraryManage::_instance->_save_data._is_shovel_Gift = true;
  ItemLibraryManage::_instance->SaveData(false);
  SurviveStageDataManage::_instance->AddDiamondNumber(1);
  Tower::GetGuardModeFightTimes();
  Tower::SetGuardModeFightTimes(0);
  Tower::SetWeeklyReward();
  GiftPackageDataManager::_instence->Init();
  GiftPackageDataManager::_instence->BuyGiftPackage(1);  // the second one is on offer
  ShovolGiftManager::_instence->AddShovolGift();

  startIn(-365 * 24h);
  EXPECT_LE(ShovolGiftManager::_instence->GetShovolGift()->GetTime(), 1h);
  EXPECT_LE(GiftPackageDataManager::_instence->GetShowGift()->GetTime(), 48h) << "its own length";
  SurviveStageDataManage::_instance->UpdateByDay();  // as the open map does
  EXPECT_EQ(SurviveStageDataManage::_instance->GetDiamondNumber(1), 0) << "at once";
  EXPECT_EQ(Tower::GetGuardModeFightTimes().free, 1) << "at once";
  startIn(3 * 24h);  // a Wednesday
  EXPECT_EQ(Player()._save_data.Login_number, 3);
  EXPECT_EQ(ShopDataManage::_instance->_save_data._receive_number, 0);
  EXPECT_FALSE(ItemLibraryManage::_instance->_save_data._is_shovel_Gift);
  EXPECT_EQ(Tower::GetWeeklyReward(), Tower::StateWeekReward::CanReward);
}

}  // namespace
