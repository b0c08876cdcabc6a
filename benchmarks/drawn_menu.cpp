// A frame of each menu screen as the player sees it: 540 x 960, with what moves on it. Goal: 55 a
// second.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>
#include <vector>

#include "benchmarks/Screen.h"
#include "engine/play/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "game/profile/PlayerConfig.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/OpenChestLayer.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"
#include "game/store/gifts/PackagePopup.h"

namespace {

void OpenMenu() {
  trial::NewPlayer(LogLevel::Off);
  trial::Start();
  PlayerDataManage& player = *PlayerDataManage::_instance;
  player.SetNavalGuideStep(4), player.SetIsClickTwoFight(true), player.SetUnlockOneRole(true),
      player.SetChapterGuide(4);
  player.SetRoleSelectionGuide(2);
  for (int stage = 1001; stage <= 1006; stage++) player.AddPastStage(stage);
  for (int hero : {2, 5})
    RolesDataManage::_instance->UnlockRoleByType(static_cast<DataStruct::RoleType>(hero));
  for (int chest : {1001, 2001, 3001, 3002, 3011, 3021, 3031, 4001})
    ChestDataManage::_instance->AddChestByID(chest);
  PlayerConfig::_instance->SetIsOpenVipLayer(true);  // he has seen today's offer
  drive::Load("MainUIScene");
  if (drive::Until([] { return PackagePopup::instance->IsOpen(); }, 4))  // reminds of the offers
    PackagePopup::instance->CloseLayer();
  drive::Seconds(2);
}

void DrawnMenu(benchmark::State& state, const char* tap, const char* then) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  OpenMenu();
  Newcomer::TouchTile(1007);
  for (const char* control : {tap, then}) {
    if (*control && !drive::Tap(control)) return state.SkipWithError("the screen does not open");
    drive::Seconds(1.5f);
  }
  screen->MeasureFrames(state);
  World::Reset();
}
void DrawnTitle(benchmark::State& state) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  trial::NewPlayer(LogLevel::Off);
  drive::Load("Loding");
  drive::Seconds(3.5f);
  screen->MeasureFrames(state);
  World::Reset();
}
BENCHMARK(DrawnTitle)->Apply(AsFrames);

BENCHMARK_CAPTURE(DrawnMenu, map, "", "")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnMenu, heroes, "TabBar/Tabs/Tab1", "")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnMenu, hero, "TabBar/Tabs/Tab1", "HeroPack(Clone)")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnMenu, squad, "BeginButton", "")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnMenu, headquarters, "TabBar/Tabs/Tab0", "")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnMenu, chests, "TabBar/Tabs/Tab3", "")->Apply(AsFrames);

// The player's page and the shop while their lists run up and down under a finger.
void DrawnList(benchmark::State& state, const char* tab, const char* list) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  OpenMenu();
  drive::Tap("TabBar/Tabs/Tab0");
  drive::Seconds(1);
  drive::Tap(tab);
  drive::Seconds(1.5f);
  ScrollView& view = *drive::At(list)->Get<ScrollView>();
  auto frame = [&, i = 0]() mutable {
    view.SetPart(0.5f + 0.5f * std::cos(static_cast<float>(i++) / 100));
    World::Step(), screen->Draw();
  };
  for (int i = 0; i < 630; i++) frame();
  for (auto _ : state) frame();
  World::Reset();
}
BENCHMARK_CAPTURE(DrawnList, tasks, "TasksTab", "TaskScroll")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnList, shop, "TabBar/Tabs/Tab4", "ShopScroll")->Apply(AsFrames);
BENCHMARK_CAPTURE(DrawnList, awards, "AwardsTab", "AwardPanel")->Apply(AsFrames);

// The slowest frame of a reveal, from the chest's fall to its last page. Each frame counts as fast
// as it ever was, so that a busy machine does not matter.
void SlowestOfReveal(benchmark::State& state, DataStruct::ChestType kind, int found) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  OpenMenu();
  drive::Tap("TabBar/Tabs/Tab3");
  drive::Seconds(1);
  for (int level = 0; level < 2; level++) RolesDataManage::_instance->UnlockEqByID(5201);
  OpenChestLayer& reveal = *OpenChestLayer::_instence;
  std::vector<double> fastest(400, 1e9);
  for (auto _ : state) {
    if (kind == DataStruct::ChestType::CHEST_PIECE)
      reveal.OpenThisLayer({1, 2, 4, 5, 6, 7, 8, 9, 12}, found);
    else
      reveal.OpenthisLayer(kind, found, 0, 0, false, false);
    int ready = 0;
    for (double& frame : fastest) {
      if (reveal.BgButton->interactable && ++ready % 20 == 0)
        reveal.BgButton->clicked(reveal.BgButton->object);
      const auto start = std::chrono::steady_clock::now();
      World::Step(), screen->Draw();
      const std::chrono::duration<double, std::milli> took =
          std::chrono::steady_clock::now() - start;
      frame = std::min(frame, took.count());
    }
  }
  state.counters["slowest_ms"] = *std::ranges::max_element(fastest);
  World::Reset();
}
BENCHMARK_CAPTURE(SlowestOfReveal, gold, DataStruct::ChestType::CHEST_GOlD, 800)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(8);
BENCHMARK_CAPTURE(SlowestOfReveal, gems, DataStruct::ChestType::CHEST_DIAMOND, 20)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(8);
BENCHMARK_CAPTURE(SlowestOfReveal, cards, DataStruct::ChestType::CHEST_PIECE, 3031)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(8);
BENCHMARK_CAPTURE(SlowestOfReveal, equipment, DataStruct::ChestType::ROLE_EQ, 5201)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(8);

// The game's own thread alone: how busy other programs are does not count.
double ProcessorMilliseconds() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return 1e3 * static_cast<double>(now.tv_sec) + 1e-6 * static_cast<double>(now.tv_nsec);
}

// The road of all levels under a quick finger: rows with their heroes come in all the time.
void DrawnLevels(benchmark::State& state) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  OpenMenu();
  PlayerDataManage::_instance->_save_data._user_level = 2;
  for (const char* control : {"TabBar/Tabs/Tab0", "AllLevels"})
    drive::Tap(control), drive::Seconds(1.5f);
  SceneObject* rows = World::Find("LevelRows");
  double refill = 0;
  auto frame = [&, way = 60.f, number = 0]() mutable {
    if (++number % 300 == 0) way = -way;  // past the last hero, and up again
    rows->Move({0, way, 0});
    const double start = ProcessorMilliseconds();
    World::Step();
    refill = std::max(refill, ProcessorMilliseconds() - start);
    screen->Draw();
  };
  for (int i = 0; i < 600; i++) frame();  // pictures and meshes are made
  refill = 0;
  for (auto _ : state) frame();
  state.counters["slowest_step_ms"] = refill;
  World::Reset();
}
BENCHMARK(DrawnLevels)->Apply(AsFrames)->Iterations(600);

}  // namespace
