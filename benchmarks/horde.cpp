// A whole frame of a street battle without a window: the squad shoots, N zombies of four kinds hunt
// it, get hurt, are knocked back and never die.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "benchmarks/Screen.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/play/Driver.h"
#include "engine/time/Chance.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/airdrops/ElectronShock.h"
#include "game/battle/airdrops/IncendiaryBomb.h"
#include "game/battle/airdrops/Turret.h"
#include "game/battle/airdrops/WarpingPoint.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/monsters/MonsterBase.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/selfplay/Trial.h"

namespace {

constexpr int64_t kForEver = int64_t(1) << 50;
constexpr int kSquad = 5;

using DataStruct::RoleType;

void OpenStreet(const char* scene, const std::vector<RoleType>& heroes = {}) {
  trial::NewPlayer(LogLevel::Off);
  Chance::Seed(7);
  trial::StartForBattles();
  for (const RoleType type : heroes) {
    RolesDataManage::_instance->UnlockRoleByType(type);
    RolesDataManage::_instance->UnlockEqByID(static_cast<int>(type) * 1000 + 201);  // his skill
  }
  trial::Enter({.scene = scene});
  drive::Until([] { return SoldierMgr::_instance->_captain && MonsterManage::_instance; }, 3);
  drive::Frames(5);
  MonsterManage::_instance->StopAllRoutines();
}

void FillSquad() {
  SoldierMgr& squad = *SoldierMgr::_instance;
  for (int tries = 0; tries < 20 && squad.HandleOnGetSoldierCount() < kSquad; tries++) {
    squad.InitLandRoleByPoint(squad._captain->object->Position());
    drive::Seconds(4);
  }
}

CommonMonsterBase& SendZombie(int kind) {
  const SceneObject* toy = LoadTemplate("Prefab/Monster/Monster_" + std::to_string(kind));
  SceneObject* made =
      World::Instantiate(toy, Chance::Pick(MonsterManage::_instance->_monster_create_point),
                         kNoTurn, World::Find("Monster"));
  CommonMonsterBase& zombie = *made->Get<CommonMonsterBase>();
  zombie.SetMonsterData(kind);
  zombie.ActivationMonster();
  MonsterManage::_instance->_monster_life_number++;
  return zombie;
}

// Nobody dies, the captain's squad or the zombies that are upon it.
void HoldOut(int zombies) {
  for (const auto& soldier : SoldierMgr::_instance->_soldiers) {
    RoleController& hero = *soldier->Get<RoleController>();
    hero._role_hp = hero._role_max_hp = kForEver;
  }
  for (int i = 0; i < zombies; i++) {
    CommonMonsterBase& zombie = SendZombie(1001 + i % 4);
    zombie._hp = zombie._max_hp = kForEver;
  }
  drive::Seconds(8);  // they are out and upon the squad
}

void BeginBattle(int zombies, const char* scene = "Scene_city_01") {
  OpenStreet(scene);
  FillSquad();
  HoldOut(zombies);
}

void StreetBattle(benchmark::State& state) {
  BeginBattle(static_cast<int>(state.range(0)));
  for (auto _ : state) World::Step();
  state.counters["heroes"] = SoldierMgr::_instance->HandleOnGetSoldierCount();
  int hurt = 0;
  for (const CommonMonsterBase* zombie : World::All<CommonMonsterBase>())
    hurt += zombie->_hp < zombie->_max_hp;
  state.counters["hurt"] = hurt;  // a battle, not a parade
  World::Reset();
}
BENCHMARK(StreetBattle)->Arg(100)->Arg(500)->Unit(benchmark::kMillisecond)->Iterations(1100);

// The same with a boss among them, who uses all its skills: one measure for each boss.
void BossBattle(benchmark::State& state) {
  BeginBattle(100);
  for (const auto& [id, row] : ReadMonsterTable::_Instance->AllMonsterDataDic) {
    if (row.Type != DataStruct::MonsterType::Boss || row.Key != state.range(0)) continue;
    const SceneObject* sent = MonsterManage::_instance->CreateMonsterByID(id);
    const auto boss = sent->Get<MonsterBase>();
    boss->TotleHp = kForEver;
    boss->CurrentHp = kForEver / 4;
    break;
  }
  drive::Seconds(8);
  for (auto _ : state) World::Step();
  World::Reset();
}
BENCHMARK(BossBattle)
    ->ArgName("boss")
    ->ArgsProduct({{1, 2, 3, 7, 9, 15, 24, 301, 302, 303, 304, 305, 306, 307, 308, 309, 3091}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1650);

// All machines of the airdrops at once; whoever they kill is replaced. The shocker makes a horde
// cheap, so it is measured without it as well.
void AllMachinesOut(benchmark::State& state) {
  BeginBattle(static_cast<int>(state.range(0)));
  DataStruct::AirdropStruct forEver;
  for (const int number : {10, 1000, 20}) forEver._number_list.Add(number);
  const auto build = [](const char* machine, float x) {
    return World::Instantiate(LoadTemplate(std::string("Prefab/Airdrop/") + machine),
                              vec3(x, 0, 8));
  };
  build("Turret", 0)->Get<Turret>()->SetData(forEver);
  build("Lure", 12)->Get<WarpingPoint>()->SetWarpingData(forEver);
  build("FireRain", 4)->Get<IncendiaryBomb>()->SetData(forEver);
  forEver._number_list[0] = 1000;
  if (state.range(1)) build("Shocker", -12)->Get<ElectronShock>()->SetData(forEver);
  drive::Seconds(3);
  for (auto _ : state) {
    World::Step();
    state.PauseTiming();
    while (MonsterManage::_instance->monster_life_number() < state.range(0)) SendZombie(1001);
    state.ResumeTiming();
  }
  World::Reset();
}
BENCHMARK(AllMachinesOut)
    ->ArgNames({"zombies", "shocker"})
    ->ArgsProduct({{100, 500}, {0, 1}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1100);

// The street battle with its picture and its display, at the size that a machine without a graphics
// card shows.
void DrawnStreetBattle(benchmark::State& state, const char* scene) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  BeginBattle(100, scene);
  screen->MeasureFrames(state);
  World::Reset();
}
BENCHMARK_CAPTURE(DrawnStreetBattle, city, "Scene_city_01")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnStreetBattle, forest, "Scene_forest_01")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnStreetBattle, desert, "Scene_desert_01")->Apply(AsFrames);

// The same with the gunner and four others, whose skills come as soon as they may.
void DrawnSkills(benchmark::State& state, const std::vector<RoleType>& heroes) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  OpenStreet("Scene_city_01", heroes);
  HoldOut(100);
  screen->MeasureFrames(state);
  state.counters["heroes"] = SoldierMgr::_instance->HandleOnGetSoldierCount();
  World::Reset();
}
BENCHMARK_CAPTURE(DrawnSkills, wild,
                  {RoleType::Role_Rocketeer, RoleType::Role_Shotgun, RoleType::Role_Engineer,
                   RoleType::Role_Cook})
    ->Apply(AsFrames)
    ->Iterations(300);
BENCHMARK_CAPTURE(DrawnSkills, grand,
                  {RoleType::Role_Sniper, RoleType::Role_Signalman, RoleType::Role_Medic,
                   RoleType::Role_Player})
    ->Apply(AsFrames)
    ->Iterations(300);

// Ten minutes in which a hundred zombies are always about and die by the thousand: what the game
// holds in memory after the first minute, and how much more at the end.
void TenMinutesOfBattle(benchmark::State& state) {
  const auto megabytes = [] { return static_cast<double>(mallinfo2().uordblks) / 1e6; };
  const auto fight = [](int seconds) {
    for (int i = 0; i < seconds; i++) {
      while (MonsterManage::_instance->monster_life_number() < 100)
        SendZombie(Chance::Int(1001, 1005));
      drive::Seconds(1);
    }
  };
  for (auto _ : state) {
    BeginBattle(0);
    fight(60);
    const double before = megabytes();
    fight(540);
    state.counters["MB"] = before;
    state.counters["MB more"] = megabytes() - before;
    state.counters["killed"] = StageDataManage::_instance->GetAllKillNumber();
    World::Reset();
  }
}
BENCHMARK(TenMinutesOfBattle)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
