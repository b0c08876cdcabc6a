// The card that shows what a gift has brought.
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/menus/UIDatamManager.h"
#include "game/rewards/GetNewRole.h"
#include "game/rewards/GiftPackageUnit.h"
#include "game/rewards/GiftRewaardPop.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Menu.h"

namespace {
struct GiftCard : MenuTest {
  using enum DataStruct::GiftType;
  GiftCard() { OpenMenu(); }

  static GiftRewaardPop& Card() { return *GiftRewaardPop::_instence; }
  static void Open(std::initializer_list<std::pair<DataStruct::GiftType, int64_t>> gifts) {
    DataStruct::GiftGoods list;
    for (const auto& [kind, amount] : gifts) list[kind] = {amount};
    Card().OpenThisLayer(list, true, 0);
    drive::Seconds(1.5f);
  }
};

TEST_F(GiftCard, ShowsEveryThingAndCallsBackOnce) {
  int called = 0, closed = 0;
  Card().closedCallback = [&] { called++; };
  Card().closed.Add(&Card(), [&] { closed++; });
  for (int round = 1; round <= 2; round++) {
    Open({{Gold, 8000}, {Dimond, 50}, {Chest3031, 1}, {Exp, 600}, {Role_Ninja_Fram, 10}});
    EXPECT_EQ(drive::TextAt("GiftThing1/Amount"), "8K");
    EXPECT_TRUE(drive::IsShown("GiftThing5"));
    EXPECT_FALSE(drive::IsShown("GiftThing6"));
    EXPECT_TRUE(drive::IsShown("GiftCard/Dim/Flowers"));
    EXPECT_TRUE(drive::Tap("GiftOk"));
    Card().ClseThisLayer();  // a double tap
    EXPECT_EQ(closed, round - 1);
    drive::Seconds(2);
    EXPECT_FALSE(drive::IsShown("GiftCard/Body"));
    EXPECT_EQ(closed, round);
  }
  EXPECT_EQ(called, 1);
}

TEST_F(GiftCard, ItsThingsKeepClearOfItsFrame) {
  constexpr float kMargin = 12;  // units; their outline lies in it
  const auto edges = [](const SceneObject& object) {
    const Rect& rect = *object.Get<Rect>();
    const float half = rect.size.x * object.WorldScale().x / 2;
    return std::pair(rect.Middle().x - half, rect.Middle().x + half);
  };
  for (int things = 1; things <= 6; things++) {
    DataStruct::GiftGoods list;
    for (int i = 0; i < things; i++)
      list[DataStruct::GiftType(int(Role_MachineGun_Fram) + i)] = {9};
    Card().OpenThisLayer(list, true, 0);
    drive::Seconds(2);
    const auto [left, right] = edges(*Card().grid->object->Parent());
    EXPECT_GT(edges(*drive::At("GiftThing1")).first, left + kMargin) << things;
    const std::string last = "GiftThing" + std::to_string(std::min(things, 4));
    EXPECT_LT(edges(*drive::At(last)).second, right - kMargin) << things;
    EXPECT_TRUE(drive::Tap("GiftOk"));
    drive::Seconds(2);
  }
}

TEST_F(GiftCard, EachNewHeroIntroducesHimselfFirst) {
  using enum DataStruct::RoleType;
  Open({{Gold, 100}, {SignalmanRole, 1}, {NinjaRole, 1}, {SniperRole, 1}});
  for (const auto hero : {Role_Sniper, Role_Signalman, Role_Ninja}) {
    EXPECT_EQ(drive::TextAt("NewHeroName"), UIDatamManager::GetRoleName(hero));
    EXPECT_FALSE(drive::IsShown("GiftCard/Body"));
    GetNewRole::_instence->maskButton->Click();
    drive::Seconds(1.5f);
  }
  EXPECT_TRUE(drive::IsShown("GiftThing4"));
  EXPECT_TRUE(drive::Tap("GiftOk"));
}

TEST_F(GiftCard, WhatHasNoPlaceIsLogged) {
  DataStruct::GiftGoods list;
  for (auto kind : {Gold, Dimond, Shovel, AdvanceBook, challangeMoney}) list[kind] = {1};
  for (const auto& [first, count] : {std::pair{Role_MachineGun_Fram, 12}, {Chest3001, 8}})
    for (int i = 0; i < count; i++) list[DataStruct::GiftType(static_cast<int>(first) + i)] = {1};
  ExpectError("GiftRewaardPop: 1 of 25 things are not shown");
  Card().OpenThisLayer(list, false, 0);
  drive::Seconds(1.5f);
  EXPECT_TRUE(drive::IsShown("GiftThing24"));
}

TEST_F(GiftCard, ACellShowsEachKindOfAPack) {
  const struct {
    DataStruct::GiftType kind;
    int64_t number;
    int id;
    bool isBack, isSmall;
    const char *picture, *text;
  } cases[] = {
      {Gold, 3000, 0, false, true, "UI/公用/icon-gold", "X3K"},
      {EquipBox, 2, 0, false, true, "UI/公用/宝箱/4003", "X2"},
      {PiceBox, 1, 3011, false, true, "UI/公用/宝箱/3011", "X1"},
      {NinjaRoleEqup1, 1, 11001, false, true, "UI/RoleEquipIcon/11001", "X1"},
      {SniperRole, 1, 0, false, true, "UI/RoleIcon/1/狙击手", "Sniper"},
      {SniperRole, 1, 0, false, false, "UI/RoleIcon/2/狙击手初级", "X1"},
      {NinjaRole, 1, 0, false, true, "UI/RoleIcon/1/忍者", "X1"},
      {NinjaRole, 1, 0, true, true, "UI/RoleIcon/1/忍者", "Ninja"},
      {Role_Fram, 10, 0, false, true, "UI/公用/未知角色碎片", "X10"},
      {Exp, 600, 0, false, true, "UI/公用/icon-exp", ""},
      {Exp, 600, 0, false, false, "UI/公用/icon-exp", "X600"},
      {NoAdImage, 1, 0, false, true, "UI/公用/去广告", ""},
      {NoAdReward, 1, 0, false, false, "UI/公用/每日礼包", ""},
  };
  SceneObject* made = World::Instantiate(LoadTemplate("parts/giftcell"), drive::At("GiftCard"));
  GiftPackageUnit& cell = *made->Get<GiftPackageUnit>();
  for (const auto& [kind, number, id, isBack, isSmall, picture, text] : cases) {
    cell.isSmall = isSmall;
    cell.SetData(kind, {number, id}, isBack);
    EXPECT_EQ(cell.picture->sprite, Load<Sprite>(picture)) << picture;
    EXPECT_EQ(cell.amount->text, text) << picture;
  }
}

}  // namespace
