// A career by finger: battles aside, all that a player can come to own, and what starting over
// leaves of it.
#include "engine/ui/Canvas.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/foundation/ui/LoadingScene.h"
#include "game/profile/OfferOccasion.h"
#include "game/profile/ResetData.h"
#include "game/progression/InformationControler.h"
#include "game/progression/LevelReward.h"
#include "game/progression/LevelTrack.h"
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
  void Buy(const std::string& key) {
    Touch({key});
    CloseCards();
  }

  void TakeGiftsOfLevels(int last) {
    Show(kInformation);
    LevelTrack& track = *InformationControler::_instence->LevelRewardObj;
    for (int looks = 0; Player()._save_data._reward_level < last && looks < 4 * last; looks++) {
      for (const Ref<LevelReward>& gift : track.rewardIconList)
        if (gift->object->IsOn() && !gift->getReward->IsOn() && drive::Tap(gift->object))
          CloseCards();
      drive::Seconds(0.5f);
    }
  }
  void DigUpAndBuy(int gift) {
    Show(kMap);
    TouchTile(1001);
    for (int digs = 0; digs < 30 && !ShovolGiftManager::_instence->GetShovolGift(); digs++) {
      ASSERT_TRUE(drive::Tap("Dig"));
      drive::Seconds(3.5f);
      CloseCards();
    }
    ASSERT_TRUE(ShovolGiftManager::_instence->GetShovolGift());
    EXPECT_EQ(ShovolGiftManager::_instence->GetShovolGift()->id, gift);
    Touch({"MiningKey"});
    Buy("DugGift/Body/Buy");
  }
};

TEST_F(Career, EveryHeroAndVipAreReachedAndGivenBackOnceAfterStartingOver) {
  constexpr int kLevelOfTheLastHero = 30;
  OpenAfter(1006);
  CloseCards();
  for (int level = 1; level <= kLevelOfTheLastHero; level++)  // his battles
    Player().ChangeUserExp(ReadUserData::_instance->GetDataByLevel(level).Exp, false);
  TakeGiftsOfLevels(kLevelOfTheLastHero + 1);
  EXPECT_EQ(Heroes().GetUnlockRole(1).size(), 9u);

  Show(kShop);
  Buy("Pack1/Buy");
  Buy("Pack2/Buy");
  EXPECT_TRUE(Heroes().IsRoleUnLock(Role_Sniper));
  Touch({"TopBar/Gems"});
  Buy("Gems6/Buy");
  Touch({"TopBar/Gold"});
  for (int i = 0; i < 4; i++) Buy("Shovels2/Buy");
  DigUpAndBuy(3001);
  EXPECT_TRUE(Heroes().IsRoleUnLock(Role_Ninja));
  MoveClock(24h);
  StartGame();
  LoadingScene::_instance->GetHttpReuest();
  OpenMenu();
  DigUpAndBuy(4001);
  EXPECT_TRUE(Heroes().IsRoleUnLock(Role_Signalman));
  for (int offers = 0; offers < 3; offers++) {
    Player().ChangeUserExp(
        ReadUserData::_instance->GetDataByLevel(Player()._save_data._user_level).Exp, false);
    CloseCards();
  }
  for (int offers = 0; offers < 3; offers++) {
    Show(kMap);
    Touch({"HeroOffersKey"});
    Buy("OfferCard/Body/Buy");
  }
  EXPECT_EQ(Heroes().GetUnlockRole(1).size(), 14u);

  Show(kShop);
  Buy("BuyNoAds");
  Show(kInformation);
  Touch({"VipKey"});
  Buy("VipBuy");
  EXPECT_TRUE(Player().IsVIP());

  const int64_t owed = ResetData::GemsOf(ResetData::FindPurchases());
  Touch({"TopBar/Settings", "ResetKey", "Start", "ResetGo"});
  drive::Seconds(3);
  EXPECT_TRUE(Requests().quit);
  StartGame();
  EXPECT_FALSE(Player().IsVIP());
  EXPECT_EQ(Heroes().GetUnlockRole(1).size(), 1u);
  for (int start = 0; start < 2; start++) {
    Newcomer::Graduate();
    OpenMenu();
    EXPECT_TRUE(Player().IsVIP());
    EXPECT_TRUE(AdGiftDataManager::_instence->IsBuyAdGift());
    for (DataStruct::RoleType hero : {Role_Sniper, Role_Ninja, Role_Signalman})
      EXPECT_TRUE(Heroes().IsRoleUnLock(hero));
    EXPECT_EQ(Player().GetDiamondNumber(), owed);
    StartGame();
  }
}

// He pays for all that he sees.
TEST_F(Career, SixtyDaysOfBuyingEverythingAlwaysComeToRest) {
  const char* const shelf[] = {"Pack1/Buy", "Pack2/Buy", "Pack3/Buy", "Pack4/Buy", "Pack5/Buy"};
  const struct {
    const char *key, *buy;
  } offers[] = {{"SaleKey", "SaleCard/Body/Buy"},         {"CoinOffersKey", "OfferCard/Body/Buy"},
                {"DailyOffersKey", "OfferCard/Body/Buy"}, {"HeroOffersKey", "OfferCard/Body/Buy"},
                {"HelpOffersKey", "OfferCard/Body/Buy"},  {"MiningKey", "DugGift/Body/Buy"},
                {"HeroKey", "HeroBack/Body/Buy"}};
  std::map<std::string, int> bought;
  for (int day = 0; day < 60; day += 6) {
    SCOPED_TRACE(day);
    if (day > 0) {
      MoveClock(6 * 24h);
      trial::Quit();
      StartGame();
    }
    LoadingScene::_instance->GetHttpReuest();
    ShovolGiftManager::_instence->AddShovolGift();
    OpenAfter(1111);
    CloseCards();
    ASSERT_TRUE(Control().IsAtRest());
    for (int reason = occasion::GoldShort; reason <= occasion::GemsShort; reason++)
      for (int times = 0; times < 2; times++)
        Player().TriggerActivityWindows(reason, occasion::kNoItem);
    CloseCards();
    for (const auto& [key, buy] : offers)
      while (drive::IsShown(key)) {
        Touch({key});
        ASSERT_TRUE(drive::Tap(buy)) << key;
        bought[key]++;
        CloseCards();
      }
    Show(kShop);
    for (const char* key : shelf)
      if (drive::IsShown(key) && drive::Tap(key)) {
        bought[key]++;
        CloseCards();
      }
    if (drive::IsShown("BuyNoAds")) Buy("BuyNoAds");
  }
  for (const char* key : {"SaleKey", "CoinOffersKey", "DailyOffersKey", "HeroOffersKey",
                          "HelpOffersKey", "MiningKey", "Pack1/Buy", "Pack2/Buy", "Pack3/Buy"})
    EXPECT_GT(bought[key], 0) << key;
  EXPECT_GT(bought["Pack4/Buy"] + bought["Pack5/Buy"], 3) << "one each week";
}
}  // namespace
