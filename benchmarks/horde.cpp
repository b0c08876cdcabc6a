// A whole frame of a street battle without a window: the squad shoots, N zombies of four kinds hunt
// it, get hurt, are knocked back and never die.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/play/Driver.h"
#include "engine/time/Chance.h"
#include "game/battle/MonsterManage.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/CommonMonsterBase.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"

namespace {

constexpr int64_t kForEver = int64_t(1) << 50;
constexpr int kSquad = 5;

void OpenStreet() {
  SetLogLevel(LogLevel::Off);
  UsePrivateFolder(std::filesystem::temp_directory_path() / ("horde-" + std::to_string(getpid())));
  Chance::Seed(7);
  World::Reset();
  for (const char* lasting : {"Prefab/LoadJsonData", "UIPrefab/Loading", "UIPrefab/Waiting"}) World::Instantiate(LoadTemplate(lasting));
  for (SceneObject* root : World::Roots()) root->Keep();
  drive::Frames(60);
  PlayerDataManage::_instance->SetNavalGuideStep(5);
  PlayerDataManage::_instance->_play_stage_id = 1001;
  drive::Load("Scene_city_01");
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

void StreetBattle(benchmark::State& state) {
  OpenStreet();
  FillSquad();
  for (const auto& soldier : SoldierMgr::_instance->_soldiers) {
    RoleController& hero = *soldier->Get<RoleController>();
    hero._role_hp = hero._role_max_hp = kForEver;
  }
  for (int i = 0; i < state.range(0); i++) {
    const SceneObject* kind = LoadTemplate("Prefab/Monster/Monster_100" + std::to_string(1 + i % 4));
    SceneObject* made = World::Instantiate(kind, Chance::Pick(MonsterManage::_instance->_monster_create_point), kNoTurn, World::Find("Monster"));
    CommonMonsterBase& zombie = *made->Get<CommonMonsterBase>();
    zombie.SetMonsterData(1001 + i % 4);
    zombie.ActivationMonster();
    zombie._hp = zombie._max_hp = kForEver;
    MonsterManage::_instance->_monster_life_number++;
  }
  drive::Seconds(8);  // they are out and upon the squad
  for (auto _ : state) World::Step();
  state.counters["heroes"] = SoldierMgr::_instance->HandleOnGetSoldierCount();
  int hurt = 0;
  for (const CommonMonsterBase* zombie : World::All<CommonMonsterBase>()) hurt += zombie->_hp < zombie->_max_hp;
  state.counters["hurt"] = hurt;  // a battle, not a parade
  World::Reset();
}
BENCHMARK(StreetBattle)->Arg(100)->Arg(500)->Unit(benchmark::kMillisecond)->Iterations(1100);

}  // namespace
