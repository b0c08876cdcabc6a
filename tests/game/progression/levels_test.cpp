// The road of all levels on the player's page.
#include <set>

#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/progression/DeLevelUnit.h"
#include "game/progression/DeUnit.h"
#include "game/progression/InformationControler.h"
#include "tests/support/Menu.h"

namespace {

struct LevelRoad : MenuTest {
  void OpenAt(int level, float part = 0) {
    PlayerSaveData& player = Player()._save_data;
    player._user_level = level;
    const int need = ReadUserData::_instance->GetDataByLevel(level).Exp;
    player._user_exp = static_cast<int>(part * static_cast<float>(need));
    OpenMenu(kInformation);
    Touch({"AllLevels"});
  }
  static InformationControler& Page() { return *InformationControler::_instence; }
  static std::vector<int> Levels() {
    std::vector<int> levels;
    for (const Ref<DeLevelUnit>& row : Page().deUnitList) levels.push_back(row->level);
    return levels;
  }
  static const DeLevelUnit& Row(int level) {
    return **std::ranges::find(Page().deUnitList, level,
                               [](const auto& row) { return row->level; });
  }
};

TEST_F(LevelRoad, ItOpensAtThePlayersLevel) {
  struct Case {
    int level;
    float part;
    int first, next;  // the first row's level; the table's row that comes next from below
    float scroll;     // 1 top, 0 bottom
  };
  for (const Case& at : {Case{1, 0, 1, 4, 1}, Case{2, 0, 1, 5, .9971324f},
                         Case{9, .5f, 8, 12, .9720430f}, Case{150, 0, 149, 153, .5020347f},
                         Case{296, 0, 295, 299, .0136276f}, Case{298, 0, 295, 299, .0069371f},
                         Case{299, 0, 295, 299, .0035918f}, Case{300, 0, 295, 299, .0002466f}}) {
    SCOPED_TRACE(at.level);
    OpenAt(at.level, at.part);
    const int first = at.first;
    EXPECT_EQ(Levels(), std::vector({first, first + 1, first + 2, first + 3, first + 4}));
    EXPECT_EQ(Page().DeposIndex, at.next);
    EXPECT_NEAR(Page().barValue, at.scroll, 2e-6f);
    EXPECT_FALSE(drive::IsShown("RoadUp") || drive::IsShown("RoadDown"));
    const vec3 place = Row(first + 1).object->LocalPosition();
    EXPECT_NEAR(place.x, 207, .01f);
    EXPECT_NEAR(place.y, -458.6056f - 777.59546f * static_cast<float>(first), .05f);
  }
}

TEST_F(LevelRoad, AFingerComesPastEveryLevelAndBack) {
  OpenAt(1);
  const ScrollView& view = *Page().levels->view;
  for (const float way : {600.f, -600.f}) {
    std::set<int> seen;
    const float end = way > 0 ? 0 : 1;
    for (int i = 0; i < 400 && view.Part() != end; i++) {
      ui::Press({400, 560 - way / 2});
      for (int step = 1; step <= 60; step++) {
        if (step <= 6) ui::MoveTo({400, 560 - way / 2 + way * static_cast<float>(step) / 6});
        if (step == 6) ui::Release();
        drive::Frames(1);
        // What shows now is there, without a gap.
        for (const float depth : {0.f, 400.f, 800.f}) {
          const int index = std::clamp(Page().levels->RowAt(depth), 0, 298);
          ASSERT_TRUE(std::ranges::count(Levels(), index + 1)) << index;
          seen.insert(index + 1);
        }
      }
    }
    EXPECT_EQ(view.Part(), end);
    EXPECT_EQ(seen.size(), 299U);
    EXPECT_EQ(drive::IsShown("RoadUp"), way > 0);
  }
  Touch({"AllLevels"});
  OpenAt(40);
  drive::Drag({400, 700}, {400, 200});
  drive::Seconds(2);
  Touch({"RoadDown"});
  EXPECT_EQ(Levels().front(), 39);
  EXPECT_FALSE(drive::IsShown("RoadDown"));
}

TEST_F(LevelRoad, GiftsTellHowFarThePlayerIs) {
  OpenAt(3, .3f);  // the medic at 25 %, gold at 50, a rulebook at the end
  const auto isReached = [](int level, size_t gift) {
    return Row(level).deUnitList[gift]->yellowLine->IsOn();
  };
  EXPECT_TRUE(isReached(2, 1));
  EXPECT_TRUE(isReached(3, 0));
  EXPECT_FALSE(isReached(3, 1));
  EXPECT_FALSE(isReached(4, 0));
  const auto medic = [] { return Row(3).deUnitList[0]->rewardName->Shown(); };
  const std::string name = medic();
  EXPECT_EQ(name, GetText("角色名", "角色2名称"));

  Touch({"TopBar/Settings", "ChangeButton", "Language7", "LanguagePanel/Confirm",
         "Settings/Body/Close"});
  EXPECT_EQ(medic(), GetText("角色名", "角色2名称"));
  EXPECT_NE(medic(), name);
}

TEST_F(LevelRoad, AHeroWhoCameAnotherWayIsNotLocked) {
  Heroes().UnlockRoleByType(DataStruct::RoleType::Role_Medic);
  OpenAt(2);
  const auto& medic = *static_cast<DeUnitModel*>(Row(3).deUnitList[0].get());
  EXPECT_FALSE(medic.yellowLine->IsOn());
  EXPECT_FALSE(medic.clockNode->IsOn());
}

TEST_F(LevelRoad, ItsButtonWorksAgainAfterAHastyLeave) {
  OpenAt(3);
  ASSERT_TRUE(drive::Tap("AllLevels"));
  drive::Seconds(0.2f);
  Touch({"Tab1", "Tab0", "AllLevels"});
  EXPECT_TRUE(drive::IsShown("LevelRoad"));
}

TEST_F(LevelRoad, ItClosesWhileItStillMoves) {
  OpenAt(3);
  for (const char* button : {"AllLevels", "Tab1"}) {
    drive::Drag({400, 300}, {400, 900});
    Touch({button});
    EXPECT_FALSE(drive::IsShown("LevelRoad"));
    EXPECT_FALSE(Page().is_showDetailedLayer);
    Touch({"Tab0", "AllLevels"});
    EXPECT_TRUE(drive::IsShown("LevelRoad"));
    EXPECT_EQ(Levels().front(), 2);
  }
}

}  // namespace
