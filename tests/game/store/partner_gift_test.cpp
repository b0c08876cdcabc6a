// The partner's gift, by finger: who may take it, who is sent to sign in, and that it comes once.
#include "game/profile/PlayerDataManage.h"
#include "game/services/LocalPeer.h"
#include "tests/support/Menu.h"

namespace {

struct PartnerGift : MenuTest {
  static void Partner(const char* status) {
    UseLocalPeer({{"queryGiftInfo", std::string(R"({"giftStatus":)") + status + "}"}});
  }
  static int64_t Gems() { return Player().GetDiamondNumber(); }
};

TEST_F(PartnerGift, IsTakenOnceAndNeverShownAgain) {
  Partner("1");
  OpenMenu();
  const int64_t before = Gems();
  Touch({"PartnerButton"});
  ASSERT_TRUE(drive::Tap("PartnerTake"));
  ASSERT_TRUE(drive::Tap("PartnerTake")) << "before the first answer";
  drive::Seconds(3);
  EXPECT_EQ(Gems(), before + 500);
  for (int start = 0; start < 2; start++) {
    EXPECT_FALSE(drive::IsShown("PartnerButton"));
    StartGame();
    OpenMenu();
  }
}

TEST_F(PartnerGift, ComesAlsoToWhoHasGoneIntoABattle) {
  Partner("1");
  OpenMenu();
  const int64_t before = Gems();
  Touch({"PartnerButton"});
  trial::Choose({.stage = 1005});
  UseWebPeer([](const WebRequest& request) {
    if (request.body.find("GET_GIFT") != std::string::npos) World::LoadScene("Scene_city_01");
    return WebReply{200, "", R"({"code":200,"data":{"giftStatus":1}})"};
  });
  ASSERT_TRUE(drive::Tap("PartnerTake"));
  drive::Seconds(1);
  EXPECT_FALSE(IsInMenu());
  EXPECT_EQ(Gems(), before + 500);
}

TEST_F(PartnerGift, WhoHasNotSignedInIsSentToThePage) {
  Partner("0");
  OpenMenu();
  const int64_t before = Gems();
  Touch({"PartnerButton"});
  ASSERT_TRUE(drive::Tap("PartnerTake") && drive::Tap("PartnerGift/Body/Close"));
  drive::Seconds(1);
  EXPECT_TRUE(Requests().addresses.empty()) << "he no longer wants it";
  Touch({"PartnerButton"});
  ASSERT_TRUE(drive::Tap("PartnerTake") && drive::Tap("PartnerTake"));
  drive::Seconds(1);
  ASSERT_EQ(Requests().addresses.size(), 1u);
  EXPECT_TRUE(Requests().addresses[0].starts_with("https://example.com/box-squad/friends?gameId="));
  EXPECT_EQ(Gems(), before);
  EXPECT_TRUE(drive::IsShown("PartnerGift/Body"));
}

TEST_F(PartnerGift, APartnerWhoIsSilentTakesNothingAway) {
  for (const char* status : {"null", "\"soon\""}) {
    Partner(status);
    StartGame();
    OpenMenu();
    Player().SaveData(false);
  }
  UseWebPeer([](const WebRequest&) { return WebReply{0, "no network", ""}; });
  StartGame();
  OpenMenu();
  EXPECT_FALSE(drive::IsShown("PartnerButton"));
  Player().SaveData(false);
  Partner("1");
  StartGame();
  OpenMenu();
  EXPECT_TRUE(drive::IsShown("PartnerButton"));
  Partner("2");
  StartGame();
  OpenMenu();
  EXPECT_FALSE(drive::IsShown("PartnerButton")) << "delivered already";
}

}  // namespace
