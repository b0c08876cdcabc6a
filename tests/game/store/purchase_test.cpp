// What every purchase and every video have in common, in the running menu.
#include "game/store/Purchase.h"

#include "engine/ui/Text.h"
#include "game/foundation/ui/Countdown.h"
#include "game/profile/PlayerDataManage.h"
#include "game/services/ServiceCards.h"
#include "tests/support/Menu.h"

using namespace std::chrono_literals;

namespace {
// Each test gets an open menu and a shop component that stands as owner of the purchases, videos
// and countdown events it starts. The member initialisers run before the constructor body, so the
// shop exists before the menu opens. Only a delivery through Press raises paid.
struct Purchases : MenuTest {
  Purchases() { OpenMenu(); }

  int paid = 0;
  Component* shop = World::New("Counter")->Add<Countdown>();

  void Press() {
    Buy(shop, "9", [this] { paid++; });
  }
};

TEST_F(Purchases, ASilentStoreLetsThePlayerGoAndDeliversOnceHoweverOftenHePressed) {
  // The hook keeps each reply instead of calling it, so the test decides when the store speaks.
  std::vector<std::function<void(bool)>> answers;
  Services().askToBuy = [&](const std::string&, const std::string&, auto reply) {
    answers.push_back(reply);
  };
  for (const bool onAnotherScreen : {false, true}) {
    SCOPED_TRACE(onAnotherScreen);
    paid = 0;
    Press();
    drive::Seconds(5);
    EXPECT_TRUE(IsCovered());
    // Jumping the unscaled clock a minute ends the wait without playing it; the four seconds after
    // it let the cover go.
    Time::unscaledNow += 60;
    drive::Seconds(4);
    EXPECT_FALSE(IsCovered());
    if (onAnotherScreen) {
      // In the second round the first press has lost its owner by the time its answer comes.
      World::Destroy(shop->object);
      shop = World::New("Counter")->Add<Countdown>();
    }
    Press();
    drive::Seconds(1);
    EXPECT_TRUE(IsCovered());
    // Both presses are answered yes, yet paid must be 1. The exchange also empties the list for
    // the next round.
    for (const auto& answer : std::exchange(answers, {})) answer(true);
    drive::Seconds(1);
    EXPECT_FALSE(IsCovered());
    EXPECT_EQ(paid, 1);
  }
}

TEST_F(Purchases, WhoeverIsGoneBeforeTheAnswerIsOwedTheGoods) {
  drive::Seconds(3);                       // the menu has asked what is owed
  Services().askToBuy = [](auto&&...) {};  // another purchase goes on
  Buy(shop, "10", [] {});
  drive::Seconds(1);
  Time::unscaledNow += 60;
  drive::Seconds(4);
  Services().askToBuy = nullptr;
  const int64_t gems = Player().GetDiamondNumber();
  Press();
  // No frame runs between the press and this, so the owner is gone before its callback could
  // count. The 60 gems come through the owed goods instead.
  World::Destroy(shop->object);
  drive::Seconds(1);
  EXPECT_FALSE(IsCovered());
  EXPECT_EQ(paid, 0);
  Touch({"OwedTake"});
  EXPECT_EQ(Player().GetDiamondNumber(), gems + 60);
}

TEST_F(Purchases, AVideoPaysWhenItWasWatchedAndSaysWhenNot) {
  int watched = 0, failed = 0;
  for (const bool toItsEnd : {true, false}) {
    Services().adWatched = toItsEnd;
    WatchAd(
        shop, "Daily Gift", [&] { watched++; }, [&] { failed++; });
    drive::Seconds(1);
    EXPECT_EQ(drive::IsShown("Failed/Card/Up"), !toItsEnd);
  }
  EXPECT_EQ(watched, 1);
  EXPECT_EQ(failed, 1);
}

TEST_F(Purchases, AVideoPaysForItselfAfterOneThatNeverBegan) {
  std::string paidFor;
  std::function<void(bool)> end;
  Services().showAd = [&](const std::string&, auto answer) { end = answer; };
  WatchAd(shop, "Daily Gift", [&] { paidFor += "the first"; });
  drive::Seconds(1);
  Time::unscaledNow += 60;
  drive::Seconds(4);
  // This still answers the first video, whose callback must stay silent: paidFor would otherwise
  // begin with "the first".
  end(true);  // he has read that it failed, and may be in another battle
  drive::Seconds(1);
  Services().showAd = nullptr;
  WatchAd(shop, "Daily Gift", [&] { paidFor += "the second"; });
  drive::Seconds(1);
  EXPECT_EQ(paidFor, "the second");
  EXPECT_FALSE(IsCovered());
}

TEST_F(Purchases, AVideoThatHeLeavesOpenForLongStillPays) {
  ShowServicesInWindow();
  int watched = 0;
  WatchAd(shop, "Daily Gift", [&] { watched++; });
  // Longer than the minute that the other tests jump to end a wait.
  drive::Seconds(65);
  EXPECT_TRUE(drive::Tap("Ad/Done"));
  drive::Seconds(1);
  EXPECT_EQ(watched, 1);
}

TEST_F(Purchases, ACountdownShowsTheSecondsLeftAndEndsOnce) {
  Text& text = *World::New("Clock")->Add<Text>();
  int ends = 0;
  // 3661 seconds are 1 h, 1 min and 1 s; taking off 61 leaves a full hour.
  CountDown(text, UtcNow() + 3661s).ended.Add(shop, [&] { ends++; });
  EXPECT_EQ(text.text, "01:01:01");
  MoveClock(61s);
  drive::Frames(1);
  EXPECT_EQ(text.text, "01:00:00");
  // An hour past the end: the text stops at zero, and three more frames must not raise ended
  // again.
  MoveClock(2h);
  drive::Frames(3);
  EXPECT_EQ(text.text, "00:00:00");
  EXPECT_EQ(ends, 1);
}
}  // namespace
