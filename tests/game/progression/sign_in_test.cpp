// Seven days with a gift each, by finger, in the edition that has them.
#include "engine/ui/Button.h"
#include "game/menus/popups/Notices.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/SevenDaySignManager.h"
#include "game/progression/SevenDaySignPop.h"
#include "game/rewards/ChestDataManage.h"
#include "tests/support/Menu.h"

namespace {
using namespace std::chrono_literals;

struct SignIn : MenuTest {
  SignIn() {
    seesOffers = true;
    UseChineseEdition();
    for (int stage : {1001, 1002, 1003}) Player().AddPastStage(stage);
  }
  static SevenDaySignPop& Card() { return *SevenDaySignPop::_instence; }
  static int Ticks() {
    int ticks = 0;
    for (int day = 1; day <= 7; day++) ticks += drive::IsShown(fmt::format("SignDay{}/Taken", day));
    return ticks;
  }
  static bool IsToday(int day) { return drive::IsShown(fmt::format("SignDay{}/Light", day)); }
};

TEST_F(SignIn, SevenDaysBringSevenGiftsAndThenTheFirstAgain) {
  const char* shown[] = {"10K", "50", "600", "1", "5", "1", "5"};
  const auto& player = Player();
  const int64_t gold = player.GetGoldNumber();
  for (int day = 1; day <= 7; day++) {
    StartGame();
    OpenMenu();  // and the card comes by itself
    drive::Seconds(1);
    EXPECT_EQ(Ticks(), day - 1);
    EXPECT_TRUE(IsToday(day));
    EXPECT_FALSE(drive::IsShown("SignCard/Body/Close"));
    ASSERT_TRUE(drive::Tap("SignNow"));
    EXPECT_EQ(Ticks(), day) << "before the card goes";
    drive::At("SignNow")->Get<Button>()->Click();  // a double tap
    drive::Seconds(1);
    EXPECT_FALSE(ICloudPop::_instence->IsOpen());
    EXPECT_EQ(drive::TextAt("GiftThing1/Amount"), shown[day - 1]);
    Touch({"GiftOk"});
    drive::Seconds(1);
    Touch({"OffersCard/Body/Close"});  // next of what comes by itself
    EXPECT_FALSE(drive::IsShown("SignBadge"));
    EXPECT_FALSE(Card().OpenThisLayer()) << "twice on day " << day;
    Touch({"SignButton"});
    EXPECT_EQ(Ticks(), day);
    EXPECT_FALSE(drive::At("SignNow")->Get<Button>()->interactable);
    Touch({"SignCard/Body/Close"});
    MoveClock(36h);  // days without a visit do not count
    drive::Seconds(1.1f);
    EXPECT_TRUE(drive::IsShown("SignBadge")) << "the menu is still open";
  }
  EXPECT_EQ(Player().GetGoldNumber(), gold + 10000);
  EXPECT_EQ(Player().GetDiamondNumber(), 50);
  EXPECT_EQ(Player().GetShovelNumber(), 5);
  EXPECT_EQ(Player().GetTacticalGuideNumber(), 5);
  ASSERT_EQ(ChestDataManage::_instance->_save_data.Count(), 2);
  EXPECT_EQ(ChestDataManage::_instance->_save_data[0]._chest_id, 3031);
  EXPECT_EQ(ChestDataManage::_instance->_save_data[1]._chest_id, 4003);
  ASSERT_TRUE(drive::Until([] { return drive::IsShown("SignNow"); }, 10)) << "by itself";
  EXPECT_EQ(Ticks(), 0);
  EXPECT_TRUE(IsToday(1));
}

// Only the day and its month count.
TEST_F(SignIn, ANewDayIsToldByTheCalendar) {
  SevenDaySignManager& visits = *SevenDaySignManager::_instence;
  StopClock(DateOf(2026, 3, 31, 23, 59));
  visits.Sign();
  EXPECT_TRUE(visits.DayIsSign());
  MoveClock(2min);
  EXPECT_FALSE(visits.DayIsSign()) << "after midnight, in April";
  StopClock(DateOf(2026, 5, 31, 12));
  EXPECT_FALSE(visits.DayIsSign()) << "the 31st of another month";
  StopClock(DateOf(2027, 3, 31, 12));
  EXPECT_TRUE(visits.DayIsSign()) << "a year later";
}

TEST_F(SignIn, AnUnreadableDateIsNoVisitToday) {
  SevenDaySignManager::_instence->Sign();
  SevenDaySignManager::_instence->_save_data.lastSignTime = "the day before yesterday";
  SevenDaySignManager::_instence->SaveData(false);
  StartGame();
  OpenMenu();
  drive::Seconds(1);
  EXPECT_TRUE(IsToday(2));
}

TEST_F(SignIn, OthersNeverSeeIt) {
  Player()._save_data._past_stage_list = {1001, 1002};
  OpenMenu();
  EXPECT_FALSE(drive::IsShown("SignButton"));
  EXPECT_FALSE(Card().OpenThisLayer()) << "too early";
  Build::Reset();
  Player().AddPastStage(1003);
  OpenMenu();
  EXPECT_FALSE(drive::IsShown("SignButton"));
  EXPECT_FALSE(Card().OpenThisLayer()) << "another edition";
}

}  // namespace
