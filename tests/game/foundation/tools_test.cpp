#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "game/foundation/saves/WriteReadDJsonData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/foundation/ui/ToolControler.h"
#include "game/menus/GM.h"
#include "game/services/StaticHelper.h"
#include "tests/support/ExpectError.h"
#include "tests/support/Profile.h"

namespace {
TEST(ToolControler, AmountsAreShortAndNeverCutBeforeTheirPoint) {
  const struct {
    float amount;
    int digits;
    const char* text;
  } cases[] = {{999, 5, "999"},     {1000, 5, "1000"},           {2022, 5, "2022"},
               {1500, 5, "1.5K"},   {999999, 5, "999.9K"},       {1234567, 5, "1.234M"},
               {2.5e9f, 5, "2.5B"}, {-5000, 5, "-5000"},         {-0.3f, 5, "0"},
               {0.5f, 5, "1"},      {1500, 3, "1.5K"},           {12345, 3, "12K"},
               {123456, 2, "123K"}, {1.23456e17f, 5, "123456T"}, {1.234567e15f, 5, "1234T"}};
  for (const auto& c : cases)
    EXPECT_EQ(ToolControler::UnitConversion(c.amount, c.digits), c.text) << c.amount;
  EXPECT_EQ(ToolControler::SecondToTimeStr(3661), "01:01:01");
  EXPECT_EQ(ToolControler::SecondToTimeStr(360000), "100:00:00");
}

class Tools : public TestMachine {
 protected:
  ~Tools() override { World::Reset(); }
};

TEST_F(Tools, APressEffectIsNeverDoubled) {
  SceneObject* object = World::New("Button");
  Button* button = object->Add<Button>();
  ToolControler::AddTriggersListener(object, true, false, false);
  ToolControler::AddButtonScaleAndLiget(button, ButtonDown::Scale, 1.2f, 1);
  ASSERT_EQ(object->GetAll<ButtonLight>().size(), 1u);
  EXPECT_EQ(object->Get<ButtonLight>()->_targetScale, 1.2f);
}

TEST_F(Tools, FlightsFollowTheirCurveAndEndExactly) {
  SceneObject* coin = World::New("Coin");
  bool landed = false;
  ToolControler::BesselMove(coin, {0, 0}, {0, 100}, {100, 0}, 0.5f, [&] { landed = true; });
  float highest = 0;
  for (int i = 0; i < 30; ++i) World::Step(), highest = std::max(highest, coin->LocalPosition().y);
  EXPECT_TRUE(landed);
  EXPECT_EQ(coin->LocalPosition(), vec3(100, 0, 0));
  EXPECT_NEAR(highest, 50, 1);
}

TEST_F(Tools, RepliesOfTheServiceBecomeRecordsOrNone) {
  ExpectError("is no listAnoncement", 2);
  const char* good =
      R"([{"anoncementid":"a1","title":"Hello","gameitems":[{"itemid":"7","iteminfo":"{\"goodId\":\"5\",\"goodType\":\"2\"}","num":3},
                          {"itemid":"8","iteminfo":"gold"}]}])";
  const auto reply = StaticHelper::UnSerialAnoncement(1, good);
  ASSERT_TRUE(reply);
  const Anoncement& first = reply->listAnoncement[0];
  EXPECT_EQ(first.gameitems[0].itemIdAndType.goodId, "5");
  EXPECT_EQ(first.gameitems[1].itemIdAndType.goodId, std::nullopt);
  EXPECT_FALSE(StaticHelper::UnSerialAnoncement(2, good));
  for (const char* bad : {"", "[]", "[{\"anoncementid\":", "{\"anoncementid\":1}"})
    EXPECT_FALSE(StaticHelper::UnSerialAnoncement(1, bad)) << bad;
  const auto offers = StaticHelper::UnSerialKestromActivities(1, R"([{"activityid":"x"}])");
  EXPECT_EQ(offers->listKestromActivity[0].originalprice, "10");
}

TEST_F(Tools, DeveloperSwitchesOutliveTheProgram) {
  World::New("LoadJsonData")->Add<WriteReadDJsonData>();
  SceneObject* panel = World::New("GM");
  panel->Add<GM>();
  World::Step();
  EXPECT_FALSE(std::filesystem::exists(PrivateFolder() / "GMDataManage.json"));
  GM::_instance->SetRoleInvincible(true);
  World::Destroy(panel);
  World::New("GM")->Add<GM>();
  World::Step();
  EXPECT_TRUE(GM::_instance->m_RoleInvincible());
  EXPECT_FALSE(GM::_instance->m_HideHitEffect());
}

TEST_F(ProfileTest, TheDeveloperPanelGrantsWhatItsButtonsName) {
  SceneObject* panel = World::New("GM");
  panel->Add<GM>();
  panel->Send("AddGoldAndDiamond");
  panel->Send("UnlockRoleByType", 3);
  panel->Send("AddAllActorEquipment");
  panel->Send("UnlockMap");
  StartGame();
  EXPECT_GE(Player().GetGoldNumber(), 100'000'000'000'000);
  EXPECT_TRUE(Heroes().IsRoleUnLock(static_cast<DataStruct::RoleType>(3)));
  EXPECT_EQ(Heroes().GetEqLevel(3101), 20);
  EXPECT_EQ(Player()._save_data._past_stage_list.size(),
            ReadStageStaticData::_instance->StageDataList.size());
}
}  // namespace
