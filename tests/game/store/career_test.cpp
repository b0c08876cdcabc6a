// Careers of those who pay for all that they see.
//   HEROES=14 SEED=2 build/tests --gtest_filter='Newcomers.*'
#include <map>
#include <set>

#include "engine/ui/Canvas.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/menus/heroes/RoleControl.h"
#include "game/menus/heroes/RoleIcon.h"
#include "game/menus/start/LoadingScene.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/PurchaseLedger.h"
#include "game/services/LocalPeer.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/ShovolGiftManager.h"
#include "tests/support/Board.h"

using namespace std::chrono_literals;
using enum DataStruct::RoleType;

namespace {
struct Career : BoardTest {
  Career() {
    UseLocalPeer();
    seesOffers = true;
    ItemLibraryManage::_instance->_save_data._is_shovel_Gift = false;
  }

  void Show(Tab tab) {
    CloseCards();
    Touch({"Tab" + std::to_string(tab)});
    CloseCards();
  }
  void Buy(const std::string& button) {
    Touch({button});
    CloseCards();
  }

  // Beside the map, then in the shop.
  void BuyEveryOffer() {
    const struct {
      const char *button, *buy;
    } offers[] = {
        {"SaleButton", "SaleCard/Body/Buy"},         {"CoinOffersButton", "OfferCard/Body/Buy"},
        {"DailyOffersButton", "OfferCard/Body/Buy"}, {"HeroOffersButton", "OfferCard/Body/Buy"},
        {"HelpOffersButton", "OfferCard/Body/Buy"},  {"MiningButton", "DugGift/Body/Buy"},
        {"HeroButton", "HeroBack/Body/Buy"}};
    Show(kMap);
    for (const auto& [button, buy] : offers)
      while (drive::IsShown(button)) {
        Touch({button});
        ASSERT_TRUE(drive::Tap(buy)) << button;
        bought[button]++;
        CloseCards();
      }
    Show(kShop);
    for (const char* button :
         {"Pack1/Buy", "Pack2/Buy", "Pack3/Buy", "Pack4/Buy", "Pack5/Buy", "BuyNoAds"})
      if (drive::IsShown(button)) {
        drive::ScrollTo(*drive::At(button));
        if (!drive::Tap(button)) continue;  // a pack on the next page
        bought[button]++;
        CloseCards();
      }
  }

  std::map<std::string, int> bought;
};

// ------------------------------------------------------------------------ from the first start on
// Nothing but his finger and the clock changes the profile.
struct Newcomers : Career {
  const Newcomer player;

  Newcomers() {
    ChangeMachine();
    Chance::Seed(Setting("SEED", 1));
    UseLocalPeer();
  }

  void StartAgain() {
    trial::Quit();
    ASSERT_TRUE(player.PlayFirstEvening());  // as far as it is still to be played
  }
  void FillPurse() {
    const std::pair<const char*, int> goods[] = {
        {"Gems6/Buy", 2}, {"Gold3/Buy", 10}, {"Guides2/Buy", 1}, {"Shovels2/Buy", 30}};
    Show(kShop);
    for (const auto& [button, times] : goods) {
      drive::ScrollTo(*drive::At(button));
      for (int i = 0; i < times; i++) Buy(button);
    }
  }
  void DigUpEverything() {
    Show(kMap);
    const auto& tiles = Tiles().mapItem_List;
    const auto site = std::ranges::find_if(tiles, [](const Ref<SceneObject>& tile) {
      return tile->Get<MapItem>()->is_clearance && !tile->Get<MapItem>()->is_supermap;
    });
    if (site == tiles.end()) return;  // a new chapter
    TouchTile((*site)->Get<MapItem>()->map_ID);
    while (Player().GetShovelNumber() >= 10) {
      ASSERT_TRUE(drive::Tap("Dig10"));
      drive::Seconds(3);
      CloseCards();
    }
  }
  void OpenChests() {
    Show(kChests);
    for (const char* button : {"AllGold", "AllGems", "AllCards"}) {
      drive::ScrollTo(*drive::At(button));
      for (bool isExplained = true; isExplained;) {
        ASSERT_TRUE(drive::Tap(button));
        drive::Seconds(0.5f);
        while (OpenChestLayer::_instence->IsOpen()) {
          CloseReveal();
          drive::Tap(button);
          drive::Seconds(0.5f);
        }
        isExplained = !CloseCards().empty();
      }
    }
  }
  void RaiseHeroes() {
    constexpr int kSteps = 20;  // of each
    Show(kHeroes);
    for (const Ref<RoleIcon>& pack : RoleControl::_instance->roleicon_list) {
      if (!Heroes().IsRoleUnLock(pack->roleType)) continue;
      drive::ScrollTo(*pack->object);
      ASSERT_TRUE(drive::Tap(pack->object));
      drive::Seconds(0.8f);
      for (int i = 0; i < kSteps && drive::IsShown("ButtonArrow"); i++) {
        drive::Tap(drive::IsShown("RankUp") ? "RankUp" : "LevelUp");
        drive::Seconds(0.1f);
        drive::Until([] { return !Control().NoTouch->IsOn(); }, 2);
      }
      Buy("HeroClose");
    }
  }
};

TEST_F(Newcomers, OwnEveryHeroAndVipAndGetBackOnceWhatTheyPaidFor) {
  constexpr int kStreetsWithLessons = 4, kStreetsOfAnEvening = 5;
  const size_t wanted = Setting("HEROES", 8);
  const auto won = [] { return static_cast<int>(PassedStages().size()); };
  const auto heroes = [] { return Heroes().GetUnlockRole(); };
  ASSERT_TRUE(player.PlayFirstEvening());
  ASSERT_TRUE(player.PlayUntil(kStreetsWithLessons));
  Show(kInformation);
  Touch({"VipButton"});
  Buy("VipBuy");
  EXPECT_TRUE(Player().IsVIP());
  Show(kMap);
  for (int evening = 1; heroes().size() < wanted && !HasFailure(); evening++) {
    ASSERT_LT(evening, 30);
    ASSERT_TRUE(player.PlayUntil(won()));  // a lesson may have waited
    BuyEveryOffer();
    FillPurse();
    DigUpEverything();
    OpenChests();
    RaiseHeroes();
    ASSERT_TRUE(player.PlayUntil(won() + kStreetsOfAnEvening));
    fmt::print("evening {}: {} streets, level {}, {} heroes\n", evening, won(),
               Player()._save_data._user_level, heroes().size());
    std::fflush(stdout);
    MoveClock(24h);
    StartAgain();
  }
  EXPECT_TRUE(AdGiftDataManager::_instence->IsBuyAdGift());

  std::set given{Role_MachineGun, Role_Shotgun};  // to everybody, on the first evening
  for (DataStruct::RoleType hero :
       {Role_Sniper, Role_Ninja, Role_Signalman, Role_Doc, Role_Magicboy})
    if (Heroes().IsRoleUnLock(hero)) given.insert(hero);
  const int64_t owed = ledger::GemsOf(ledger::FindPurchases());
  CloseCards();
  StartOver();
  drive::Seconds(3);
  EXPECT_TRUE(Requests().quit);
  StartAgain();
  EXPECT_FALSE(Player().IsVIP());
  EXPECT_EQ(heroes().size(), 2u);
  const int64_t earned = Player().GetDiamondNumber();
  for (int start = 0; start < 2; start++) {
    StartAgain();
    EXPECT_TRUE(Player().IsVIP());
    EXPECT_TRUE(AdGiftDataManager::_instence->IsBuyAdGift());
    const auto owned = heroes();
    EXPECT_EQ(std::set(owned.begin(), owned.end()), given);
    EXPECT_EQ(Player().GetDiamondNumber(), earned + owed);
  }
}

// -------------------------------------------------------------------------------------- two months
TEST_F(Career, SixtyDaysOfBuyingEverythingAlwaysComeToRest) {
  for (int day = 0; day < 60; day += 6) {
    SCOPED_TRACE(day);
    if (day > 0) {
      MoveClock(6 * 24h);
      trial::Quit();
      StartGame();
    }
    LoadingScene::_instance->GetHttpReuest();
    ShovolGiftManager::_instence->AddShovolGift();
    Player()._save_data._user_level = 11 + day / 2;  // heroes are on offer from level 11 on
    OpenAfter(1111);
    CloseCards();
    ASSERT_TRUE(Control().IsAtRest());
    for (int reason = occasion::GoldShort; reason <= occasion::GemsShort; reason++)
      for (int times = 0; times < 2; times++)
        Player().TriggerActivityWindows(reason, occasion::kNoItem);
    CloseCards();
    BuyEveryOffer();
  }
  for (const char* button :
       {"SaleButton", "CoinOffersButton", "DailyOffersButton", "HeroOffersButton",
        "HelpOffersButton", "MiningButton", "Pack1/Buy", "Pack2/Buy", "Pack3/Buy"})
    EXPECT_GT(bought[button], 0) << button;
  EXPECT_GT(bought["Pack4/Buy"] + bought["Pack5/Buy"], 3) << "one each week";
}
}  // namespace
