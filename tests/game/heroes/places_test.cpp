// Where followers stand: each in a place of his own, whatever stands round their captain.
#include <fmt/format.h>

#include <map>

#include "engine/navigation/Agent.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/World.h"
#include "engine/play/Driver.h"
#include "engine/time/Chance.h"
#include "game/battle/MonsterManage.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "tests/support/Profile.h"

using DataStruct::RoleType;

namespace {

struct Ground {
  const char* name;
  trial::Battle battle;
  friend void PrintTo(const Ground& ground, std::ostream* out) { *out << ground.name; }
};

class Places : public ProfileTest, public testing::WithParamInterface<Ground> {
 protected:
  static constexpr int kLargestSquad = 8;

  void SetUp() override { trial::StartForBattles(); }

  // Of any heroes, some of them merged once or twice.
  static void BringSquad() {
    SoldierMgr& squad = *SoldierMgr::_instance;
    while (squad._soldiers.size() < 2 ||
           Chance::Int(0, kLargestSquad) > std::ssize(squad._soldiers))
      squad.InitRoleByType(RoleType::Role_MachineGun);
    squad.ChangeFormation(FormationType::Surround);
    drive::Frames(2);
    for (RoleController* hero : SoldierMgr::Squad())
      for (int merges = Chance::Int(0, 3); merges > 0; merges--) hero->RoleSynthesis();
  }
  static void PutSquad(vec3 place, float degrees) {
    for (RoleController* hero : SoldierMgr::Squad()) hero->object->SetPosition(place);
    SoldierMgr::_instance->_captain->object->SetRotation(AngleAxis(degrees, kUp));
  }
};

TEST_P(Places, EachHasHisOwnWhereverTheCaptainStops) {
  constexpr float kBody = 1;  // a hero's width, at his own size
  for (int squads = 0; squads < 4; squads++) {
    trial::Enter(GetParam().battle);
    ASSERT_TRUE(drive::Until(
        [] { return MonsterManage::_instance && SoldierMgr::_instance->_captain; }, 5));
    MonsterManage::_instance->StopAllRoutines();
    BringSquad();
    const std::vector<vec3> corners = Navigation::Vertices();
    vec3 corner;
    for (int stops = 0; stops < 24; stops++) {
      if (stops % 2) {  // he turns round, and everybody changes sides
        SoldierMgr::_instance->_captain->object->Turn(kUp, 180);
      } else {
        corner = Chance::Pick(corners);  // the mesh has one wherever something stands
        PutSquad(corner, Chance::Float(0, 360));
      }
      drive::Seconds(3);
      const auto heroes = SoldierMgr::Squad();
      for (const RoleController* hero : heroes) {
        const std::string who =
            fmt::format("{} of {} at {:.1f} {:.1f}", hero->Get<Soldier>()->_index, heroes.size(),
                        corner.x, corner.z);
        if (hero != heroes[0])
          EXPECT_LT(glm::distance(hero->object->Position(), hero->Get<Soldier>()->_targetPosition),
                    .5f)
              << who << " does not get there";
        for (const RoleController* other : heroes) {
          if (other == hero) break;
          EXPECT_GT(glm::distance(hero->object->Position(), other->object->Position()),
                    kBody * (hero->object->Scale().x + other->object->Scale().x))
              << who << " stands in " << other->Get<Soldier>()->_index;
        }
      }
    }
  }
}

// He runs anywhere, through every gap, with all the heroes that there are. Meanwhile some are
// stunned or pulled.
TEST_P(Places, FollowersRunOnInSoftTurnsWhateverHappens) {
  constexpr int kMostHeroes = 9, kFrames = 55 * 60;
  constexpr float kRuns = 2, kSharp = .7f, kBehind = 8, kSticks = 3;
  Chance::Seed(static_cast<uint64_t>(Setting("SEED", 7)));
  trial::Enter(GetParam().battle);
  ASSERT_TRUE(
      drive::Until([] { return MonsterManage::_instance && SoldierMgr::_instance->_captain; }, 5));
  MonsterManage::_instance->StopAllRoutines();
  SoldierMgr& squad = *SoldierMgr::_instance;
  while (squad._soldiers.size() < kMostHeroes) squad.InitRoleByType(RoleType::Role_MachineGun);
  squad.ChangeFormation(FormationType::Surround);
  drive::Seconds(1);
  SceneObject& captain = *squad._captain->object;
  SceneObject* guide = World::New("Guide");
  guide->SetPosition(captain.Position());
  auto* way = guide->Add<Agent>();
  way->radius = 0;

  struct Run {
    vec3 place{0}, pace{0}, from{0};
    double since = 0;  // has not got away from there
  };
  std::map<const RoleController*, Run> runs;
  const std::vector<vec3> corners = Navigation::Vertices();
  int sharpTurns = 0, running = 0;
  for (int frame = 0; frame < kFrames; frame++) {
    if (frame % 100 == 0) {
      way->SetDestination(Chance::Pick(corners));
      way->speed = Chance::Pick(std::vector{0.f, 4.f, 10.5f, 10.5f});
    }
    drive::Frames(1);
    captain.SetPosition(guide->Position());
    if (way->Velocity() != vec3(0)) captain.SetForward(way->Velocity());
    const auto heroes = SoldierMgr::Squad();
    RoleController& any = *heroes[static_cast<size_t>(Chance::Int(1, kMostHeroes))];
    if (Chance::Int(0, 200) == 0) any.VertigoState(nullptr, 1);
    if (Chance::Int(0, 300) == 0) any.MoveToPointByTime(captain.Position(), .5f);
    if (Chance::Int(0, 200) == 0) squad.ChangeFormation(FormationType::Surround);
    for (const RoleController* hero : heroes) {
      if (hero == heroes[0]) continue;
      Run& run = runs[hero];
      const vec3 here = hero->object->Position(), pace = (here - run.place) / Time::delta;
      const bool isFree = hero->_continuous_speed_scale > 0 && !hero->_move_role_state;
      if (isFree && glm::length(pace) > kRuns && glm::length(run.pace) > kRuns) {
        running++;
        sharpTurns += glm::dot(Normalized(pace), Normalized(run.pace)) < kSharp;
      }
      if (!isFree || glm::distance(here, hero->Get<Soldier>()->_targetPosition) < kBehind ||
          glm::distance(here, run.from) > kBehind / 2)
        run.from = here, run.since = Time::now;
      EXPECT_LT(Time::now - run.since, kSticks) << here.x << " " << here.z;
      run.place = here;
      run.pace = pace;
    }
  }
  EXPECT_LT(sharpTurns, running / 55 / 4) << "in " << running / 55 << " seconds";
}

INSTANTIATE_TEST_SUITE_P(
    On, Places,
    testing::Values(Ground{"street", {.stage = 1005, .scene = "Scene_city_02"}},
                    Ground{"forest", {.stage = 1005, .scene = "Scene_forest_03"}},
                    Ground{"escape", {.stage = 1010, .scene = "Scene_city_escape"}},
                    Ground{"tower", {.stage = 1401, .mode = DataStruct::PlayType::DEFENSE}}),
    [](const auto& ground) { return std::string(ground.param.name); });

}  // namespace
