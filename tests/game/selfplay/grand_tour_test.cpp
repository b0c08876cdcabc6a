// The war by finger, in each edition: every mode and every boss, reached over the map by somebody
// who has come that far, fought and left again. How he gets there is in newcomer_test.cpp, every
// screen and popup in texts_fit_test.cpp.
#include <algorithm>
#include <map>
#include <set>

#include "engine/play/Driver.h"
#include "engine/time/Tween.h"
#include "game/battle/Mode.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/EnemyStats.h"
#include "game/monsters/MonsterBase.h"
#include "tests/support/Board.h"

namespace {

using DataStruct::MonsterType;

constexpr int kFirstHardStreet = 20001;
// The streets of the tour: one for each boss, and an escape.
constexpr int kStreets[] = {1011, 1105, 1112,  1213,  1314,  1415,  1515,  1615,  1715,
                            1815, 1915, 11014, 11015, 11115, 11215, 11313, 11331, 20004};

const DataStruct::MosterBaseAttribute& EnemyOf(int row) {
  return ReadMonsterTable::_Instance->GetDataByID(row);
}

std::set<int> BossesOfStreet(int stage) {  // rows of the enemies' table
  std::set<int> bosses;
  for (const List<int>& wave : ReadStageStaticData::_instance->GetDataByID(stage)._boss_list)
    for (const int row : wave)
      if (row && EnemyOf(row).Type == MonsterType::Boss) bosses.insert(row);
  return bosses;
}

class GrandTour : public BoardTest, public testing::WithParamInterface<std::tuple<bool, int>> {
 protected:
  void SetUp() override {
    if (!std::get<bool>(GetParam())) return;
    UseChineseEdition();
    StartGame();
  }

  // With heroes for whom nothing is left to buy.
  void ComeAsFarAs(int stage) {
    for (RolesDataSave& hero : Heroes()._save_data)
      for (const DataStruct::RolesStruct& row : ReadRolesData::_instance->RolesDataList)
        if (row.Type == hero._role_type && row.LevelState == DataStruct::Role_UP_Type::MAX_Level)
          hero._role_rank = row.Rank, hero._role_level = row.Level;
    int last = 0;
    for (const auto& [id, chapter] : ReadChapterData::_instance->ChapterDataList)
      for (const int street : chapter._stage_list) {
        if (street == stage) OpenAfter(last);
        if (IsStreet(ReadStageStaticData::_instance->GetDataByID(street).Play_Type)) last = street;
      }
    CloseCards();
    SceneObject* helper = World::New("Helper");
    helper->Keep();
    CountTo(helper, 0, 1, 1e6f, [this](float) { HelpTheSquad(); }).Unscaled();
  }

  // Nobody falls, and a boss lives long enough to show what it can.
  void HelpTheSquad() {
    constexpr int64_t kShotsForABoss = 250;
    if (!SoldierMgr::_instance || !MonsterManage::_instance) return;
    int64_t attack = 1'000'000'000'000;
    const BattleStrength strength = BattleStrength::Now();
    for (const int boss : BossesOfStreet(Player()._play_stage_id)) {
      const EnemyStats stats =
          Scale(EnemyOf(boss).HP, EnemyOf(boss).Attack, strength, EnemyScaling::Boss);
      attack = std::min(attack, stats.hp / kShotsForABoss + 1);
    }
    // Also those who still wait: they fire as soon as they have joined.
    for (RoleController* hero : World::All<RoleController>()) {
      hero->_role_hp = hero->_role_max_hp;
      if (hero->_role_base) hero->_role_base->_role_data.Attack = attack;
    }
    for (const SceneObject* enemy : World::AllWithTag("MonsterBoss"))
      if (const auto boss = enemy->Get<MonsterBase>();
          boss && !boss->_is_death && boss->baseAttribute.Type == MonsterType::Boss)
        met_[boss->baseAttribute.Key] += Time::delta;
  }

  std::map<int, float> met_;  // bosses by key: seconds of their lives
};

TEST_P(GrandTour, WinsTheStreetAndMeetsItsBosses) {
  constexpr float kFight = 2;  // seconds
  const int stage = std::get<int>(GetParam());
  ComeAsFarAs(stage);
  if (stage >= kFirstHardStreet) Touch({"HardButton"});
  TouchTile(stage);
  const int won = PassedStages().Count();
  EXPECT_TRUE(Newcomer().PlayUntil(won + 1));
  EXPECT_TRUE(PassedStages().Contains(stage));
  for (const int boss : BossesOfStreet(stage)) {
    const float life = met_[EnemyOf(boss).Key];
    EXPECT_GT(life, kFight) << "boss " << EnemyOf(boss).Key
                            << (life > 0 ? fmt::format(" died after {:.2f} s", life)
                                         : " never came");
  }
}

// Runs that need no street: reached by their own buttons, fought for a while and brought to an end.
struct Outing {
  const char* name;
  std::vector<std::string> buttons;
  int after = 1314, tile = 0;
};
const Outing kRuns[] = {{"Survival", {"Survive", "SurvivalFight"}, 1006, 10001},
                        {"Epic", {"EpicButton", "EpicPage/Body/Page/Fight"}},
                        {"Tower", {"GuardButton", "GuardFight"}}};

class GrandTourRuns : public GrandTour {};

TEST_P(GrandTourRuns, AreFoughtAndSettled) {
  constexpr float kWhile = 60;  // seconds
  const Outing& run = kRuns[std::get<int>(GetParam())];
  ComeAsFarAs(run.after);
  if (run.tile) TouchTile(run.tile);
  Touch(run.buttons);
  ASSERT_TRUE(drive::Until(IsInBattle, 20));
  drive::Until(Newcomer::Steer, kWhile);
  drive::Stick(0, 0);
  if (!Newcomer::IsOver()) Touch({"StopButton", "SettleButton"});
  EXPECT_TRUE(Newcomer().GoHome());
}

TEST_F(BoardTest, TheGrandTourPassesEveryBoss) {
  std::set<int> met, all;
  for (const int street : kStreets)
    for (const int boss : BossesOfStreet(street)) met.insert(EnemyOf(boss).Key);
  for (const auto& [id, row] : ReadMonsterTable::_Instance->AllMonsterDataDic)
    if (row.Type == MonsterType::Boss) all.insert(row.Key);
  EXPECT_EQ(met, all);
}

std::string NameOfRun(const testing::TestParamInfo<std::tuple<bool, int>>& leg) {
  return (std::get<bool>(leg.param) ? "Chinese" : "International") +
         std::string(kRuns[std::get<int>(leg.param)].name);
}
INSTANTIATE_TEST_SUITE_P(, GrandTourRuns,
                         testing::Combine(testing::Bool(),
                                          testing::Range(0, static_cast<int>(std::size(kRuns)))),
                         NameOfRun);

std::string NameOfLeg(const testing::TestParamInfo<std::tuple<bool, int>>& leg) {
  return (std::get<bool>(leg.param) ? "Chinese" : "International") +
         std::to_string(std::get<int>(leg.param));
}
INSTANTIATE_TEST_SUITE_P(, GrandTour,
                         testing::Combine(testing::Bool(), testing::ValuesIn(kStreets)), NameOfLeg);

}  // namespace
