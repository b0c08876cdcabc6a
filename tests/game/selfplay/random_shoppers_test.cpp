// First evenings of people who buy whatever they see, at any moment, on machines that stutter. They
// play to the twelfth street by taps alone: whatever comes into a lesson, nobody is locked in.
//   EVENINGS=200 SEED=1 build/tests --gtest_filter='*RandomShoppers*'
#include "engine/platform/OutsideServices.h"
#include "engine/play/Driver.h"
#include "engine/time/Tween.h"
#include "game/menus/tutorial/MainLine.h"
#include "game/profile/PlayerDataManage.h"
#include "game/rewards/PublicSettlement.h"
#include "game/selfplay/Newcomer.h"
#include "game/services/LocalPeer.h"
#include "game/store/AdGiftDataManager.h"
#include "tests/support/TestMachine.h"

namespace {

// Buttons to all that the store sells, and to presents; the last one buys or takes it.
const std::vector<std::string> kNoAds = {"Tab4", "BuyNoAds"},
                               kDayGift = {"Tab2", "DayGiftButton", "DayGiftGet", "GiftOk"};
const std::vector<std::string> kPurchases[] = {kNoAds,
                                               {"Tab4", "Pack1/Buy"},
                                               {"Tab4", "Pack2/Buy"},
                                               {"Tab4", "Pack3/Buy"},
                                               {"Tab4", "Pack4/Buy"},
                                               {"Tab4", "Pack5/Buy"},
                                               {"Tab4", "Gems1/Buy"},
                                               {"Tab4", "Gold1/Buy"},
                                               {"Tab4", "Guides1/Buy"},
                                               {"Tab4", "Shovels1/Buy"},
                                               {"Tab0", "VipButton", "VipBuy"},
                                               {"Tab2", "SaleButton", "SaleCard/Body/Buy"},
                                               {"Tab2", "CoinOffersButton", "OfferCard/Body/Buy"},
                                               {"Tab2", "DailyOffersButton", "OfferCard/Body/Buy"},
                                               {"Tab2", "HeroOffersButton", "OfferCard/Body/Buy"},
                                               {"Tab2", "HelpOffersButton", "OfferCard/Body/Buy"},
                                               {"Tab2", "MiningButton", "DugGift/Body/Buy"},
                                               {"Tab2", "HeroButton", "HeroBack/Body/Buy"},
                                               kDayGift,
                                               {"Tab2", "NewsButton", "NewsRow", "NewsClaim"}};

struct RandomShoppers : TestMachine, testing::WithParamInterface<int> {
  void SetUp() override {
    Chance::Seed(GetParam());
    UseLocalPeer();
    Services().askToBuy = [this](const std::string&, const std::string&, auto reply) {
      orders.push_back(std::move(reply));
    };
    drive::stutter = [] {
      return Chance::Int(0, 15) == 0 ? Chance::Float(0, 0.3f) : Time::kFrame / Time::Speed();
    };
    frames = CountTo(nullptr, 0, 1, 1e6f, [this](float) { EachFrame(); }).Unscaled();
  }
  void TearDown() override {
    frames.Stop();
    drive::stutter = nullptr;
    World::Reset();
  }

  void EachFrame() {
    if (!orders.empty() && Chance::Int(0, 60) == 0) {
      const auto reply = std::exchange(orders.back(), nullptr);
      orders.pop_back();
      reply(true);
    }
    // Fights are tested elsewhere.
    if (IsInBattle() && !PublicSettlement::IsOver() && World::AllWithTag("Monster").size() > 3)
      PublicSettlement::_instance->SetData(GameSettlementState::Victory, PublicSettlement::AtOnce);
  }

  // As far as he gets: a lesson or a card may lie over the next button.
  static void Follow(const std::vector<std::string>& buttons) {
    for (const std::string& button : buttons) {
      if (!drive::IsShown(button)) return;
      drive::ScrollTo(*drive::At(button));
      if (!drive::Tap(button)) return;
      drive::Seconds(Chance::Float(0, 1.5f));
    }
  }
  // GO leads away from the map while the first shovels bring a lesson there. Most often they come
  // with the gift of a day, which NO ADS brings.
  static void Shop() {
    for (const char* reminder : {"OfferLine1/Go", "OfferLine2/Go"}) Follow({reminder});
    const bool isFree = Player().NavalGuideStep() == MainLine::OnYourOwn;
    if (isFree && !Player().NavalGuideShovel()) return Follow(OwnsNoAds() ? kDayGift : kNoAds);
    if (Chance::Int(0, 4) == 0) Follow(kPurchases[Chance::Int(0, std::size(kPurchases))]);
  }

  std::vector<std::function<void(bool)>> orders;  // the store has not answered yet
  TweenHandle frames;
};

TEST_P(RandomShoppers, AreNeverLockedIn) {
  const LogRecorder log(LogLevel::Warn);
  Newcomer player;
  player.stray = Shop;
  ASSERT_TRUE(player.PlayFirstEvening());
  ASSERT_TRUE(player.PlayUntil(12));
  for (const char* tab : {"Tab0", "Tab1", "Tab3", "Tab4", "Tab2"}) {
    EXPECT_TRUE(drive::Tap(tab)) << tab;
    drive::Seconds(1);
  }
  EXPECT_EQ(log.Count("lets go"), 0) << "a lesson pointed at what did not answer";
}

INSTANTIATE_TEST_SUITE_P(Evenings, RandomShoppers,
                         testing::Range(Setting("SEED", 1),
                                        Setting("SEED", 1) + Setting("EVENINGS", 2)),
                         testing::PrintToStringParamName());

}  // namespace
