// VIP by finger: its card, what a new start gives back; goods that had not reached the player.
#include "engine/platform/Build.h"
#include "engine/platform/WallClock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/menus/LayerControler.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/PurchaseLedger.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/InformationControler.h"
#include "game/rewards/Reward.h"
#include "game/services/SdkHolder.h"
#include "game/store/AdGiftDataManager.h"
#include "game/store/BackGift.h"
#include "game/store/GiftPackageDataManager.h"
#include "game/store/ScoreManager.h"
#include "game/store/ShovolGiftManager.h"
#include "game/store/vip/VipControlor.h"
#include "tests/support/Menu.h"

using namespace std::chrono_literals;

namespace {
struct Vip : MenuTest {
  Vip() {
    StopClock(DateOf(2026, 3, 1, 9));
    for (int stage : {1001, 1002, 1003}) Player().AddPastStage(stage);
    Config()._save_data._vip_gold = 700;  // what his battles would have brought him as a VIP
    Config()._save_data._vip_exp = 60;
    Config().SaveData(false);
  }
  static PlayerConfig& Config() { return *PlayerConfig::_instance; }
  static int64_t Gold() { return Player().GetGoldNumber(); }
  static int64_t Gems() { return Player().GetDiamondNumber(); }
  static int Score() { return ScoreManager::_instance->GetMaxScore(); }
};

TEST_F(Vip, TheCardTellsWhatWasBankedAndIsNoOfferToItsOwner) {
  OpenMenu(kInformation);
  const int score = Score();
  Touch({"VipButton"});
  EXPECT_EQ(drive::TextAt("VipGold/Number"), "+700");
  ASSERT_TRUE(drive::Tap("VipBuy"));
  ASSERT_TRUE(drive::Until([] { return Player().IsVIP(); }, 1));
  drive::At("VipBuy")->Get<Button>()->Click();  // while the card closes
  EXPECT_FALSE(IsCovered());
  drive::Seconds(2);
  EXPECT_EQ(Score(), score + 160);
  EXPECT_FALSE(drive::IsShown("VipCard/Body"));
  Touch({"VipButton"});
  EXPECT_FALSE(drive::At("VipBuy")->Get<Button>()->interactable);
  EXPECT_FALSE(drive::IsShown("VipLevels"));
}

TEST_F(Vip, TheOfferCountsOnlyTheChestThatItPictures) {
  Player()._save_data._user_level = 38;
  Config()._save_data._vip_exp = 5000;  // three levels with two chests, one of them is 4003
  OpenMenu(kInformation);
  Touch({"VipButton"});
  EXPECT_EQ(drive::TextAt("VipLevelChests/Number"), "1");
}

TEST_F(Vip, TheOfferOpensByItselfOnceADay) {
  const auto opensAtAVisit = [&] {
    Touch({"Tab2", "Tab0"});
    const bool isOpen = drive::IsShown("VipCard/Body");
    if (isOpen) Touch({"VipCard/Body/Close"});
    return isOpen;
  };
  OpenMenu();
  EXPECT_FALSE(opensAtAVisit());
  MoveClock(24h);
  StartGame();
  OpenMenu();
  EXPECT_TRUE(opensAtAVisit());
  EXPECT_FALSE(opensAtAVisit());
  Config().SetIsOpenVipLayer(false);
  Config().ActivationVIP();
  EXPECT_FALSE(opensAtAVisit());
}

TEST_F(Vip, StartedOverEverythingComesBackOnce) {
  OpenMenu(kInformation);
  Touch({"VipButton", "VipBuy"});
  drive::Seconds(2);
  StartOver();
  drive::Seconds(2);
  EXPECT_TRUE(Requests().quit);
  StartGame();
  EXPECT_FALSE(Player().IsVIP());
  for (int start = 0; start < 2; start++) {
    Newcomer::Graduate();
    OpenMenu(kShop);
    EXPECT_TRUE(Player().IsVIP());
    EXPECT_FALSE(VipControlor::_instance->shopOffer->IsOn()) << "nobody is sold what he owns";
    EXPECT_EQ(Gems(), 0);  // VIP was all he had bought
    EXPECT_EQ(Score(), 100 + 160);
    StartGame();
  }
}

TEST_F(Vip, WhoStartsOverAgainIsOwedTheSameAgain) {
  Grant({RewardKind::Vip});
  AdGiftDataManager::_instence->BuyGift();
  GiftPackageDataManager::_instence->BuyGiftPackage(2);  // with the sniper
  ShovolGiftManager::_instence->BuyGift(3002);           // gems and chests alone
  const std::string owed = ToJson(ledger::FindPurchases());
  EXPECT_GT(ledger::FindPurchases().Diamond, 1000);
  for (int times = 0; times < 2; times++) {
    OpenMenu();
    CloseCards();
    StartOver();
    ADLoading::_instance->CloseADLoading();  // the store answers an earlier purchase
    Touch({"ResetGo"});
    StartGame();
    EXPECT_FALSE(Player().IsVIP());
    Newcomer::Graduate();
    OpenMenu();
    EXPECT_EQ(ToJson(ledger::FindPurchases()), owed);
  }
}

TEST_F(Vip, WhatAGameThatWasStartedOverOwesIsNotSoldBeforeItComes) {
  OpenMenu(kInformation);
  Touch({"VipButton", "VipBuy"});
  AdGiftDataManager::_instence->BuyGift();
  for (const std::vector<std::string>& way : {std::vector<std::string>{"VipSlide", "VipBuy"},
                                              {"BuyNoAds"},
                                              {"Tab0", "Tab4"},
                                              {"TopBar/Settings", "ResetButton"}}) {
    SCOPED_TRACE(way.front());
    OpenMenu();
    StartOver();
    StartGame();
    Newcomer::Graduate();
    Player().SetNavalGuideStep(2);
    Config().SetIsOpenVipLayer(false);  // he has not seen today's offer
    for (int stage : {1001, 1002}) Player().AddPastStage(stage);
    Services().askToBuy = [](const std::string& goods, const auto&, const auto&) {
      ADD_FAILURE() << "asked for " << goods;
    };
    OpenMenu(kShop);
    EXPECT_TRUE(!Player().IsVIP() && drive::IsShown("VipSlide") && drive::IsShown("BuyNoAds"));
    Touch(way);
    EXPECT_TRUE(Player().IsVIP());
    EXPECT_FALSE(drive::IsShown("VipSlide") || drive::IsShown("BuyNoAds"));
  }
}

TEST_F(Vip, AnOfferThatBringsItFliesItsBadgeHome) {
  Config()._save_data._vip_exp = 200;
  OpenMenu(kInformation);
  SceneObject* from = drive::At("VipButton");
  EXPECT_EQ(drive::TextAt("PlayerLevel"), "LV1");
  Grant({RewardKind::Vip});
  EXPECT_EQ(drive::TextAt("PlayerLevel"), "LV2");
  FlyHome({RewardKind::Vip}, from);
  drive::Seconds(0.5f);
  EXPECT_TRUE(drive::IsShown("FlyingBadge"));
  drive::Seconds(1);
  EXPECT_FALSE(drive::IsShown("FlyingBadge"));
  EXPECT_EQ(from->Get<Image>()->SpritePath(), "ui/button/yellow");
}

TEST_F(Vip, OwedGoodsJoinAndAreTakenOnce) {
  OpenMenu();
  BackGift& card = *BackGift::_instence;
  const int64_t gold = Gold(), gems = Gems();
  card.ShowThisLayer(List<int>{7, 8}, BackGift::Returned);
  drive::Seconds(1);
  EXPECT_FALSE(drive::IsShown("OwedTake"));
  card.ShowThisLayer(List<int>{1, 3}, BackGift::Returned);
  drive::Seconds(1);
  EXPECT_EQ(drive::TextAt("OwedThing1"), "X800");
  card.ShowThisLayer(List<int>{22}, BackGift::Returned);  // while it is open
  const char* const shown[] = {"X8K", "X850", "X2", ""};
  for (int i = 0; i < 4; i++)
    EXPECT_EQ(drive::TextAt("OwedThing" + std::to_string(i + 1) + "/Amount"), shown[i]);
  EXPECT_EQ(Gems(), gems);
  Touch({"OwedTake"});
  card.OnRecive();  // a double tap
  EXPECT_EQ(Gems(), gems + 850);
  EXPECT_EQ(Gold(), gold + 8000);
  drive::Seconds(0.5f);
  EXPECT_EQ(drive::TextAt("TakenThing1"), "8K");
  Touch({"TakenOk"});
  StartGame();
  OpenMenu();
  EXPECT_FALSE(drive::IsShown("OwedTake"));
}

TEST_F(Vip, OwedGoodsThatComeWhileTheirCardClosesOpenItAgain) {
  OpenMenu();
  const int64_t gems = Gems();
  BackGift::ShowThisLayer(List<int>{1}, BackGift::Returned);
  ASSERT_TRUE(drive::Until([] { return BackGift::_instence->IsOpen(); }, 1));
  ASSERT_TRUE(drive::Tap("OwedTake"));
  BackGift::ShowThisLayer(List<int>{2}, BackGift::Returned);
  CloseCards();
  EXPECT_EQ(Gems(), gems + 100 + 300);
}

TEST_F(Vip, ItsReturnIsToldOnceTheReminderHasGone) {
  KilledAfter([] {
    EnterMenu();
    SdkHolder::BuyProductId("20", nullptr);
  });
  seesOffers = true;
  OpenMenu();
  drive::Seconds(4);
  ASSERT_TRUE(drive::IsShown("OffersCard/Body"));
  EXPECT_FALSE(drive::IsShown("ServiceOk"));
  Touch({"OffersCard/Body/Close", "ServiceOk", "Tab0", "VipBackButton"});
  EXPECT_TRUE(Player().IsVIP());
}

TEST_F(Vip, TextBetweenStarsIsGolden) {
  const std::pair<const char*, const char*> cases[] = {{"a *b* c", "a <color=#F6BD4C>b</color> c"},
                                                       {"plain", "plain"}};
  for (const auto& [text, colored] : cases) EXPECT_EQ(VipControlor::ChangeDesColor(text), colored);
}

TEST_F(Vip, GiftsWithoutVideosAreSoldToWhoLacksThem) {
  OpenMenu(kInformation);
  PlayerSaveData& player = Player()._save_data;
  const struct {
    int level, unlocked;
    bool sellsOne, sellsAll;
  } cases[] = {{37, 20, true, true}, {20, 20, false, true}};
  EXPECT_FALSE(drive::IsShown("NoVideosButton"));  // both are everybody's from the start
  for (const auto& [level, unlocked, sellsOne, sellsAll] : cases) {
    player._reward_level = level;
    player._unlock_level = unlocked;
    InformationControler::_instence->SetInformationData(false);
    Touch({"NoVideosButton"});
    EXPECT_EQ(drive::At("FreeOneBuy")->Get<Button>()->interactable, sellsOne);
    EXPECT_EQ(drive::At("FreeAllBuy")->Get<Button>()->interactable, sellsAll);
    if (sellsOne) {
      Touch({"FreeOneBuy"});
      EXPECT_EQ(player._unlock_level, unlocked + 10);
    } else {
      Touch({"FreeAdCard/Body/Close"});
    }
  }
  Grant({RewardKind::NoAds});
  InformationControler::_instence->SetInformationData(false);
  EXPECT_FALSE(drive::IsShown("NoVideosButton")) << "he meets none";
}

TEST_F(Vip, DevelopersBuyAnyGift) {
  Build::Set("developer", true);
  StartGame();
  OpenMenu();
  for (int i = 0; i < 12; i++) {
    Touch({"TopBar/Settings", "GMGifts", "ListedGift" + std::to_string(i)});
    const std::string before = ToJson(Player()._save_data) + ToJson(Heroes()._save_data);
    Touch({"GiftListBuy"});
    EXPECT_NE(ToJson(Player()._save_data) + ToJson(Heroes()._save_data), before) << i;
    CloseCards();
  }
}
}  // namespace
