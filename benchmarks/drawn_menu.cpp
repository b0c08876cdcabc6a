// A frame of each menu screen as the player sees it: 540 x 960, with what moves on it. Goal: 55 a
// second.
#include <benchmark/benchmark.h>

#include <cmath>

#include "benchmarks/Screen.h"
#include "engine/play/Driver.h"
#include "engine/ui/Scroll.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"
#include "game/rewards/ChestDataManage.h"
#include "game/rewards/OpenChestLayer.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"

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
  drive::Load("MainUIScene");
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
BENCHMARK_CAPTURE(DrawnMenu, map, "", "")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(DrawnMenu, heroes, "TabBar/Tabs/Tab1", "")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(DrawnMenu, hero, "TabBar/Tabs/Tab1", "HeroPack(Clone)")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(DrawnMenu, squad, "BeginKey", "")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(DrawnMenu, headquarters, "TabBar/Tabs/Tab0", "")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(DrawnMenu, chests, "TabBar/Tabs/Tab3", "")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

// The player's page while its list runs up and down under a finger.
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
BENCHMARK_CAPTURE(DrawnList, tasks, "TasksTab", "TaskScroll")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(DrawnList, awards, "AwardsTab", "AwardPanel")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

// One chest after the other, each from its fall to the triple offer.
void DrawnChests(benchmark::State& state) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  OpenMenu();
  drive::Tap("TabBar/Tabs/Tab3");
  drive::Seconds(1);
  auto open = [frame = 0]() mutable {
    if (frame++ % 150 == 0)
      OpenChestLayer::_instence->OpenthisLayer(DataStruct::ChestType::CHEST_GOlD, 800, 0, 0, false,
                                               false);
  };
  for (int i = 0; i < 150; i++) open(), World::Step(), screen->Draw();
  for (auto _ : state) open(), World::Step(), screen->Draw();
  World::Reset();
}
BENCHMARK(DrawnChests)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
