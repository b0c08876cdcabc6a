// The chest tab: what a chest costs and what it gives.
#include "engine/play/Driver.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Scroll.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/rewards/ChestDataManage.h"
#include "game/selfplay/Newcomer.h"
#include "tests/support/Profile.h"

namespace {

struct ChestTab : ProfileTest {
  void SetUp() override {
    ProfileTest::SetUp();
    for (const char* lasting : {"UIPrefab/Loading", "UIPrefab/Waiting"})
      World::Instantiate(LoadTemplate(lasting));
    for (SceneObject* root : World::Roots()) root->Keep();
  }
  void Open(std::initializer_list<int> chests, int64_t gems) {
    Newcomer::Graduate();
    for (int chest : chests) ChestDataManage::_instance->AddChestByID(chest);
    Player().ChangeDiamond(gems - Player().GetDiamondNumber(), true, true);
    drive::Load("MainUIScene");
    drive::Seconds(2);
    EXPECT_TRUE(drive::Tap("TabBar/Tabs/Tab3"));
    drive::Seconds(1);
  }
  static size_t Held() { return ChestDataManage::_instance->_save_data.size(); }
  static void ShowCards() {
    drive::At("ChestScroll")->Get<ScrollView>()->SetPart(0);
    drive::Seconds(0.2f);
  }
};

TEST_F(ChestTab, GoldIsPaidOnceAndIsWhatTheRevealShows) {
  Open({1001}, 0);
  const int64_t gold = Player().GetGoldNumber();
  EXPECT_TRUE(drive::Tap("GoldChests/MoneyChest(Clone)/Open"));
  drive::Seconds(2);
  const int64_t paid = Player().GetGoldNumber() - gold;
  EXPECT_GE(paid, 500);
  EXPECT_LE(paid, 1500);
  EXPECT_EQ(drive::TextAt("RevealAmount"), "x" + AmountText(paid));
  EXPECT_EQ(Held(), 0u);
  EXPECT_TRUE(drive::Tap("ReceiveKey"));
  drive::Seconds(1);
  EXPECT_TRUE(drive::IsShown("NoGold"));
}

TEST_F(ChestTab, AChestThatCannotBePaidStaysClosed) {
  Open({3001, 4001}, 3);
  EXPECT_TRUE(drive::Tap("GearKey"));
  drive::Seconds(1);
  EXPECT_TRUE(drive::Tap("NoticeOk"));
  drive::Seconds(1);
  ShowCards();
  EXPECT_TRUE(drive::Tap("CardChests/CardChest(Clone)/Open"));
  drive::Seconds(1);
  EXPECT_EQ(Held(), 2u);
  EXPECT_EQ(Player().GetDiamondNumber(), 3);
}

TEST_F(ChestTab, GemsOpenACardChestNowAndTimeOpensItForNothing) {
  Open({3001, 3001}, 100);
  const int64_t price = ChestDataManage::_instance->GetReceiveDiamond(
      ChestDataManage::_instance->_save_data[0].once_id);
  EXPECT_GT(price, 0);
  const auto open = [] {
    ShowCards();
    EXPECT_TRUE(drive::Tap("CardChests/CardChest(Clone)/Open"));
    drive::Seconds(3);
    for (int i = 0; i < 20 && drive::IsShown("RevealBack"); i++)
      drive::Tap("RevealBack"), drive::Seconds(1);
  };
  open();
  EXPECT_EQ(Player().GetDiamondNumber(), 100 - price);
  StopClock(DateOf(2026, 3, 1, 22));
  open();
  EXPECT_EQ(Player().GetDiamondNumber(), 100 - price);
  EXPECT_EQ(Held(), 0u);
}

}  // namespace
