// The shop tab by finger: what gems buy, the packs that follow each other, the gifts of a day.
#include "engine/platform/Build.h"
#include "engine/platform/WallClock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Letters.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/menus/LayerControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/TaskDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/GetNewRole.h"
#include "game/services/SdkHolder.h"
#include "game/services/SdkId.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/BackGift.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/ShopDataManage.h"
#include "game/store/shop/ShopControler.h"
#include "tests/support/Menu.h"

using namespace std::chrono_literals;

namespace {
// A shop tab opened at nine in the morning on a clock that moves only by MoveClock, so waits can
// be checked to the second. The clock and the finished stages are set before the packs and the
// day's goods are prepared, and the menu opens last, on what they left. PackAt tells which pack
// stands in the middle, and TakeGift clears what a purchase puts on the screen before a test goes
// on.
struct ShopTab : MenuTest {
  ShopTab() {
    StopClock(DateOf(2026, 3, 5, 9));
    Player()._save_data._past_stage_list = {1001, 1002, 1003};
    GiftPackageDataManager::_instence->Init();
    ShopDataManage::_instance->UpdateByDay();
    OpenMenu(kShop);
  }

  static GiftPackageDataManager& Packs() { return *GiftPackageDataManager::_instence; }
  static int64_t Gems() { return Player().GetDiamondNumber(); }
  static bool IsBadgeOn() {
    // The badge is read after two frames, so that it can follow a change just made to the clock or
    // the goods.
    drive::Frames(2);
    return LayerControler::_instence->_redPointList[kShop]->object->IsOn();
  }
  static void Scroll(float part) {
    ShopControler::_instence->SetLayerValue(part);
    drive::Seconds(0.4f);
  }
  // Where the pack's card stands, from the middle of the screen; far: not shown.
  static float PackAt(int pack) {
    const std::string name = "Pack" + std::to_string(pack);
    // A card centred at x = 360 gives 0. The 9999 lies far from any tolerance, so a hidden pack
    // can't pass for a centred one.
    return drive::IsShown(name) ? RectOf(*drive::At(name)).Middle().x - 360 : 9999;
  }
  void TakeGift() {  // and whoever introduces himself before it
    drive::Seconds(1.5f);
    // If the gift isn't up yet, a newcomer stands before it, and a click on his mask sends him
    // off.
    if (!drive::IsShown("GiftOk")) GetNewRole::_instence->maskButton->Click();
    drive::Seconds(2);
    Touch({"GiftOk"});
    // Playing seconds doesn't move the stopped clock, so it is pushed by hand as well.
    MoveClock(5s);
    drive::Seconds(2);
  }
};

TEST_F(ShopTab, GemsBuyTheRestAndTooFewBuyNothing) {
  const struct {
    const char* name;
    int price;
    // A plain function pointer, so the lambdas below may capture nothing.
    int64_t (*held)();
    int more;
  } goods[] = {{"Gold1", 10, [] { return Player().GetGoldNumber(); }, 1000},
               {"Gold3", 800, [] { return Player().GetGoldNumber(); }, 100000},
               {"Shovels2", 180, [] { return Player().GetShovelNumber(); }, 10},
               {"Guides1", 50, [] { return Player().GetTacticalGuideNumber(); }, 1}};
  Touch({"TopBar/Gold"});
  for (const auto& [name, price, held, more] : goods) {
    SCOPED_TRACE(name);
    const std::string button = std::string(name) + "/Buy", notice = std::string(name) + "/Shortage";
    // Leaves one gem too few whatever was held before: for Gold1 with 50 gems the change is 10 - 1
    // - 50 = -41, which leaves 9.
    Player().ChangeDiamond(price - 1 - Gems(), true, true);
    const int64_t before = held();
    ASSERT_TRUE(drive::Tap(button));
    drive::Seconds(0.4f);
    EXPECT_TRUE(drive::IsShown(notice));
    // The notice must go by itself, and before the second tap, which has to succeed.
    drive::Seconds(1);
    EXPECT_FALSE(drive::IsShown(notice));
    EXPECT_EQ(held(), before);
    Player().ChangeDiamond(1, true, true);  // exactly enough
    ASSERT_TRUE(drive::Tap(button));
    EXPECT_EQ(held(), before + more);
    EXPECT_EQ(Gems(), 0);
    drive::Seconds(2);
  }
}

TEST_F(ShopTab, EachPackMakesRoomForTheNext) {
  // Each purchase has to bring the next number to the middle, or the following round finds no card
  // to buy there.
  for (int pack = 1; pack <= 4; pack++) {
    SCOPED_TRACE(pack);
    EXPECT_NEAR(PackAt(pack), 0, 1);
    Touch({"Pack" + std::to_string(pack) + "/Buy"});
    TakeGift();
  }
  EXPECT_FALSE(drive::IsShown("PackSection"));  // until the next week
  EXPECT_FALSE(drive::IsShown("ShopLeaves"));
  // A week later the badge must already be on before anyone opens the tab again.
  MoveClock(7 * 24h);
  EXPECT_TRUE(IsBadgeOn());
  WaitForNewDay();
  Touch({"Tab4"});
  drive::Seconds(1.5f);
  EXPECT_TRUE(drive::IsShown("PackSection"));
}

TEST_F(ShopTab, WhoPaysWhileThePacksTimeEndsGetsThatPack) {
  std::function<void(bool)> answer;
  // The reply is held back so that the pack's day can run out between the tap and the payment.
  Services().askToBuy = [&](const std::string& product, const std::string&, auto reply) {
    EXPECT_EQ(product, "9");
    answer = reply;
  };
  const int64_t gems = Gems();
  Touch({"Pack1/Buy"});
  // One second past the first pack's 24 hours, so the second has taken its place while the first
  // is still being paid for.
  MoveClock(24h + 1s);
  drive::Seconds(2);
  EXPECT_NEAR(PackAt(2), 0, 1);
  answer(true);
  drive::Seconds(0.5f);
  EXPECT_EQ(Gems(), gems + 60);
  TakeGift();
  // The late payment belongs to product 9 alone: the second pack stays in the middle and can still
  // be bought.
  EXPECT_NEAR(PackAt(2), 0, 1);
  EXPECT_TRUE(drive::At("Pack2/Buy")->Get<Button>()->interactable);
  EXPECT_FALSE(IsCovered());
}

TEST_F(ShopTab, WhatCameByACodeIsNoLongerForSale) {
  // Product 9 is what Pack1 sells, so after the code's gift is taken Pack2 must be in the middle,
  // as if the first had been bought here.
  BackGift::ShowThisLayer(List<int>{9, 22}, BackGift::FromCode);
  drive::Seconds(1);
  Touch({"OwedTake", "TakenOk"});
  drive::Seconds(1);
  EXPECT_NEAR(PackAt(2), 0, 1);
  EXPECT_FALSE(drive::IsShown("NoAdSection"));
}

TEST_F(ShopTab, APackThatComesWhileHeIsElsewhereStaysNewUntilHeLooks) {
  // The player leaves the tab first; a pack that changed before his eyes would not show whether
  // opening the tab clears the mark.
  Touch({"Tab2"});
  MoveClock(24h + 1s);
  WaitForNewDay();
  EXPECT_TRUE(Packs().GetShowGift()->is_showRedPoint);
  Touch({"Tab4"});
  EXPECT_NEAR(PackAt(2), 0, 1);
  EXPECT_FALSE(Packs().GetShowGift()->is_showRedPoint);
}

TEST_F(ShopTab, TheWeeklyPacksTakeTurnsAtTheirHour) {
  // Saved packs count from 0 and cards from 1, so marking 0 to 2 as bought leaves Pack4 next.
  for (int pack : {0, 1, 2}) Packs()._save_data[pack].is_buy = true;
  Packs().RefreshInit();
  MoveClock(1h);
  Touch({"Tab2", "Tab4"});
  drive::Seconds(1);
  EXPECT_NEAR(PackAt(4), 0, 1);
  // One of its 24 hours has gone. Another 23 hours and a second bring the change to Pack5.
  EXPECT_EQ(drive::TextAt("Pack4/Card/Time"), "Time left 23:00:00");
  MoveClock(23h + 1s);
  drive::Seconds(1);
  EXPECT_NEAR(PackAt(5), 0, 1);
  EXPECT_GT(PackAt(4), 9000);
}

TEST_F(ShopTab, TheEndOfAdsLeavesTheShelfAndLeadsToTheMap) {
  Scroll(0.9f);
  Touch({"BuyNoAds"});
  drive::Seconds(1);
  EXPECT_EQ(LayerControler::_instence->lastButtonIndex, kMap);
  // The purchase led to the map, so the shop has to be opened again to see that the section is
  // gone.
  Touch({"Tab4"});
  EXPECT_FALSE(drive::IsShown("NoAdSection"));
  EXPECT_FALSE(drive::IsShown("ShopLeaves"));
}

TEST_F(ShopTab, TheEndOfAdsTakesTheVideosSignOffTheButtons) {
  // A chest and a taken daily gift put video signs on both tabs. The count of at least 3 below
  // proves that there was something to remove.
  Chests().AddChestByID(3001);
  Scroll(0.5f);
  Touch({"Daily1"});
  drive::Seconds(2);
  // Goes through both tabs and counts the texts that begin with the video icon, each adding 1.
  const auto signs = [this] {
    int seen = 0;
    for (const char* tab : {"Tab3", "Tab4"}) {
      Touch({tab});
      drive::Seconds(1);
      for (const Text* text : World::All<Text>())
        seen += text->text.starts_with(letters::Icon("video"));
    }
    return seen;
  };
  EXPECT_GE(signs(), 3);
  AdGiftDataManager::_instence->BuyGift();
  EXPECT_EQ(signs(), 0);
}

TEST_F(ShopTab, TheDaysGiftsComeOneAfterTheOtherAndAnewAfterMidnight) {
  Scroll(0.5f);
  const auto taken = [] { return ShopDataManage::_instance->_save_data._receive_number; };
  const auto isReady = [](int gift) {
    return drive::At("Daily" + std::to_string(gift))->Get<Button>()->interactable;
  };
  // The wait after gift n is waits[n - 1]. Nothing follows the fourth, so the loop breaks before
  // it would read a fourth entry.
  const std::chrono::minutes waits[] = {10min, 30min, 60min};
  EXPECT_TRUE(IsBadgeOn());
  for (int gift = 1; gift <= 4; gift++) {
    SCOPED_TRACE(gift);
    const std::string name = "Daily" + std::to_string(gift);
    EXPECT_TRUE(isReady(gift));
    EXPECT_FALSE(drive::IsShown("DailyVideo"));
    ASSERT_TRUE(drive::Tap(name));
    drive::At(name)->Get<Button>()->Click();  // a double tap
    // The second click came at once and must not take another gift or count twice.
    EXPECT_EQ(taken(), gift);
    drive::Seconds(2);
    if (gift == 4) break;
    EXPECT_FALSE(IsBadgeOn());
    EXPECT_FALSE(isReady(gift + 1));
    // Stops one second short: after the first gift 9 min 59 s pass, the label reads 00:01, and one
    // more second opens the next gift.
    MoveClock(waits[gift - 1] - 1s);
    drive::Seconds(1.1f);
    EXPECT_EQ(drive::TextAt("Daily" + std::to_string(gift + 1) + "/Left/Time"), "00:01");
    MoveClock(1s);
    drive::Seconds(1.1f);
  }
  EXPECT_FALSE(IsBadgeOn());
  EXPECT_FALSE(drive::IsShown("DailyVideo"));
  EXPECT_EQ(Player()._save_data.Day_Reward, 4);
  std::string left = drive::TextAt("DailyTime");
  std::erase(left, ' ');
  // The label has words before the time, so only its end is compared, without spaces and without
  // the first character of the remaining time.
  EXPECT_TRUE(left.ends_with(TaskDataManage::_instance->GetRemainingTime().substr(1))) << left;

  MoveClock(24h);
  StartGame();
  drive::Seconds(1);
  OpenMenu(kShop);
  EXPECT_EQ(taken(), 0);
  EXPECT_TRUE(isReady(1));
  // Sets the clock a day before the gifts were taken. A wait reckoned from those times would last
  // more than a day.
  MoveClock(-48h);
  drive::Seconds(1.1f);
  EXPECT_TRUE(isReady(1)) << "a clock set back makes nobody wait for days";
}

TEST_F(ShopTab, AVideoShortensTheWait) {
  Scroll(0.5f);
  Touch({"Daily1"});
  EXPECT_EQ(drive::TextAt("GiftSooner"), "-10m");
  // Skips the second gift in the save. The ten minutes from the first still run, and once they are
  // over the third can be taken.
  ShopDataManage::_instance->_save_data._receive_number = 2;
  MoveClock(10min);
  drive::Seconds(1.1f);
  Touch({"Daily3"});
  EXPECT_EQ(drive::TextAt("GiftSooner"), "-30m");
  // The unwatched video must shorten nothing. The two watched ones take 30 minutes each off the
  // 60, so the fourth gift opens though the clock never moved.
  for (const bool watched : {false, true, true}) {
    Services().adWatched = watched;
    ASSERT_TRUE(drive::Tap("DailyVideo"));
    drive::Seconds(4.5f);
    EXPECT_FALSE(IsCovered());
  }
  EXPECT_TRUE(drive::At("Daily4")->Get<Button>()->interactable);
  EXPECT_FALSE(drive::IsShown("DailyVideo"));
}

TEST_F(ShopTab, SomeStoresSellNeitherPacksNorGems) {
  Build::Set("system", "android");
  for (const char* channel : {"Taptap", "_default_"}) {
    SdkId::Channel = channel;
    // Leaving and coming back opens the shop anew under the channel just set; the second channel
    // shows that the shelf returns.
    Touch({"Tab2", "Tab4"});
    EXPECT_EQ(drive::IsShown("GemShelf"), std::string(channel) != "Taptap");
  }
}
}  // namespace
