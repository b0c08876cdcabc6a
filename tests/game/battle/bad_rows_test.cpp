// A stage whose row names what does not exist: the log says so, and it can be left and won.
#include "engine/platform/Log.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/selfplay/Newcomer.h"
#include "tests/support/Battle.h"
#include "tests/support/ExpectError.h"

namespace {

using Row = DataStruct::StageStaticStruct;
constexpr int kStreet = 1002, kEscape = 1105;

struct Damage {
  const char* name;
  int stage;
  void (*apply)(Row&);
  std::vector<const char*> logged;
};

void PrintTo(const Damage& damage, std::ostream* out) { *out << damage.name; }

const Damage kDamages[] = {
    {"UnknownZombie", kStreet, [](Row& row) { row._monster_list[0] = {4711}; }, {"4711"}},
    {"EliteAmongZombies",
     kStreet,
     [](Row& row) { row._monster_list[1] = {13001}; },
     {"13001", "names none"}},
    {"UnknownBoss",
     kStreet,
     [](Row& row) {
       row._time_list[0]._boss_number = 1;
       row._boss_list = {{4711}};
     },
     {"4711", "names none"}},
    {"NoKinds", kStreet, [](Row& row) { row._monster_list = {{0}}; }, {"names none"}},
    {"UnknownScene",
     kStreet,
     [](Row& row) { row.Play_Scene = DataStruct::PlayScene(19); },
     {"no scene 19"}},
    {"RowOfZeros", kStreet, [](Row& row) { row = {}; }, {"play type 0", "has no row"}},
    {"EscapeInAnUnknownScene",
     kEscape,
     [](Row& row) { row.Play_Scene = DataStruct::PlayScene(109); },
     {"no scene 109", "play type 2", "names none"}},
    {"UnknownStart",
     kEscape,
     [](Row& row) { row.Start_Index = "Nowhere"; },
     {"Nowhere", "no place where the squad starts"}},
    {"UnknownExit", kEscape, [](Row& row) { row.End_Index = "Nowhere"; }, {"Nowhere"}},
    {"UnknownZone", kEscape, [](Row& row) { row._normal_point_list = {99}; }, {"no point 99"}}};

struct BadRow : BattleTest, testing::WithParamInterface<Damage> {
  void Begin(const Row& row) {
    Enter(GetParam().stage, UIDatamManager::GetScenesName(row.Play_Scene));
    drive::Frames(30);  // the heroes have their numbers
    trial::ProtectSquad();
    for (RoleController* hero : SoldierMgr::Squad()) hero->_role_base->_role_data.Attack *= 100;
  }
};

TEST_P(BadRow, IsLoggedAndCanBeLeftAndWon) {
  Newcomer::Graduate();
  Row& row = ReadStageStaticData::_instance->StageDataList.At(GetParam().stage);
  row.HP_Multiple = row.Attack_Multiple = .1;  // whatever the balance says
  GetParam().apply(row);
  for (const char* part : GetParam().logged) ExpectError(part);
  Begin(row);
  EXPECT_TRUE(Newcomer::Fight(300));
  EXPECT_TRUE(Newcomer().GoHome());

  Begin(row);
  if (Newcomer::IsOver()) return;  // nobody came at all
  const auto whatCovers = [] { return ui::WhyNotTappable(*drive::At("StopButton")); };
  ASSERT_TRUE(drive::Until([&] { return !Newcomer::Steer() && whatCovers().empty(); }, 20))
      << whatCovers();
  EXPECT_TRUE(drive::Tap("StopButton"));
  drive::Seconds(1);
  EXPECT_TRUE(drive::Tap("MenuButton"));
  EXPECT_TRUE(drive::Until(IsInMenu, 5));
}

INSTANTIATE_TEST_SUITE_P(, BadRow, testing::ValuesIn(kDamages), testing::PrintToStringParamName());

}  // namespace
