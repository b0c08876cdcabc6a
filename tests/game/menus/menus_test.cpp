// The menu by taps alone: what each tile offers, what things cost, who may go along, where one can
// go.
#include "engine/platform/Log.h"
#include "engine/play/Driver.h"
#include "engine/time/Chance.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/menus/LayerControler.h"
#include "game/menus/UIDatamManager.h"
#include "game/menus/popups/Notices.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/AchievementManager.h"
#include "game/selfplay/Newcomer.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"
#include "game/stagemap/MapItem.h"
#include "tests/support/Menu.h"
#include "tests/support/TestMachine.h"

namespace {

using DataStruct::RoleType;

class Menu : public TestMachine {
 protected:
  void SetUp() override {
    Chance::Seed(7);
    trial::Start();
  }
  void TearDown() override { World::Reset(); }

  void Pass(int last) {
    for (int stage = 1001; stage <= last; stage++) Player().AddPastStage(stage);
  }
  void Open() { EnterMenu(); }
  void Touch(int stage) { Newcomer::TouchTile(stage); }
  void Tap(const char* control, float wait = 1) {
    ASSERT_TRUE(drive::Tap(control)) << control;
    drive::Seconds(wait);
  }
};

TEST_F(Menu, TallWindowsKeepClearOfTheirEdges) {
  Pass(1006);
  Newcomer::Graduate();
  const auto places = [this](vec2 window) {  // from the upper edge, then from the lower one
    ui::SetScreenSize(window);
    Open();
    std::vector<float> all;
    for (const char* top : {"TopBar/Star", "TopBar/Gold", "Chapters"})
      all.push_back(ui::ScreenSize().y - RectOf(*drive::At(top)).Middle().y);
    for (const char* bottom : {"FightButton/Button", "TabBar/Tabs/Tab2/Icon"})
      all.push_back(RectOf(*drive::At(bottom)).Middle().y);
    return all;
  };
  const std::vector<float> usual = places({720, 1280}), tall = places({720, 1560});
  ui::SetScreenSize({720, 1280});
  for (size_t i = 0; i < usual.size(); i++) EXPECT_NEAR(tall[i], usual[i] + 50, 0.1f) << i;
}

// The second wish comes while the first is still being carried out.
TEST_F(Menu, WhoChangesHisMindQuicklyGetsWhatHeAskedForLast) {
  Pass(1011);
  Newcomer::Graduate();
  Open();
  SystemTipsControl& tip = *SystemTipsControl::_instance;
  tip.OpenSysTeamTip(1);
  drive::Seconds(1);
  tip.CloseSysTeamTip();
  drive::Seconds(0.1f);
  tip.OpenSysTeamTip(2);
  drive::Seconds(1);
  EXPECT_TRUE(drive::IsShown("TipCard/Body") && drive::IsShown("TipCard/Dim"));

  ChapterControl::_instance->initMap(1002);
  drive::Seconds(0.1f);
  ChapterControl::_instance->initMap(1001);
  drive::Seconds(1);
  EXPECT_NE(MapGeneration::_instance->GetFristMap(1001), nullptr);
}

TEST_F(Menu, TheHardChaptersBeginWhenTheLastEasyBossIsBeaten) {
  for (int chapter = 1001; chapter <= 1014; chapter++)
    for (int stage : ReadChapterData::_instance->GetDataByID(chapter)._stage_list)
      if (stage != 11331) Player().AddPastStage(stage);
  for (RoleType hero : {RoleType::Role_Medic, RoleType::Role_Shotgun})
    Heroes().UnlockRoleByType(hero);
  Newcomer::Graduate();
  Open();
  Touch(11331);
  UIDatamManager::_instance->Last_Select_Map = UIDatamManager::_instance->Now_Select_Map;
  Player().AddPastStage(11331);
  Open();
  for (const char* button : {"BeginButton", "Dig"}) drive::Tap(button);  // the board is about to go
  drive::Seconds(9);                                                     // the mode presents itself
  EXPECT_EQ(ChapterControl::_instance->now_chapter_ID, 1015);
  EXPECT_EQ(UIDatamManager::_instance->Now_Select_Map->_chapter_id, 1015);
  Touch(20001);
  Tap("BeginButton");
  EXPECT_TRUE(drive::IsShown("SquadFight"));
}

TEST_F(Menu, EveryTabIsEnteredAndLeftAlsoInAHurry) {
  Pass(1004);
  Newcomer::Graduate();
  Open();
  const char* const screens[] = {"InformationTab", "HeroesTab", "MapScreen", "ChestsTab",
                                 "ShopTab"};
  const auto tapEarly = [this](const char* button) {  // it has just slid into the screen
    drive::Until([button] { return ui::WhyNotTappable(*drive::At(button)).empty(); }, 0.5f);
    Tap(button, 0.1f);
  };
  for (int tab : {0, 1, 2, 3, 4, 0, 2, 4, 1, 3, 0, 3, 1, 4, 2}) {
    Tap(("Tab" + std::to_string(tab)).c_str(), 0.2f);  // the slide takes longer
    if (tab == 1) tapEarly("HeroPack(Clone)");
    if (tab == 2) tapEarly("Chapters");
  }
  drive::Seconds(1);
  for (int i = 0; i < 5; i++)
    EXPECT_EQ(
        drive::IsShown(screens[i]) && std::abs(ui::ScreenPoint(*drive::At(screens[i])).x - 360) < 1,
        i == 2)
        << screens[i];
  EXPECT_TRUE(drive::IsShown("ChapterRoot"));
}

}  // namespace
