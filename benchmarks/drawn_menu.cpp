// A frame of each menu screen as the player sees it: 540 x 960, with what moves on it. Goal: 55 a
// second.
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/platform/Files.h"
#include "engine/play/Driver.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"
#include "game/profile/PlayerDataManage.h"
#include "game/profile/RolesDataManage.h"

namespace {

void DrawnMenu(benchmark::State& state, const char* tap, const char* then) {
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 0);
  static const auto context = gpu::Context::Offscreen();
  if (!context) return state.SkipWithError("no OpenGL");
  const gpu::Canvas canvas(540, 960);
  UsePrivateFolder("/tmp/box-squad-benchmark");
  drive::Load("Loding");
  drive::Seconds(1);
  PlayerDataManage& player = *PlayerDataManage::_instance;
  player.SetNavalGuideStep(4), player.SetIsClickTwoFight(true), player.SetUnlockOneRole(true),
      player.SetChapterGuide(4);
  player.SetRoleSelectionGuide(2);
  for (int stage = 1001; stage <= 1006; stage++) player.AddPastStage(stage);
  for (int hero : {2, 5})
    RolesDataManage::_instance->UnlockRoleByType(static_cast<DataStruct::RoleType>(hero));
  drive::Load("MainUIScene");
  drive::Seconds(2);
  for (const char* control : {tap, then}) {
    if (*control && !drive::Tap(control)) return state.SkipWithError("the screen does not open");
    drive::Seconds(1.5f);
  }
  const auto frame = [&] {
    World::Step();
    canvas.Bind();
    DrawFrame({540, 960});
    glFinish();
  };
  for (int i = 0; i < 20; i++) frame();
  for (auto _ : state) frame();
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
BENCHMARK_CAPTURE(DrawnMenu, squad, "FightKey/Key", "")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(DrawnMenu, headquarters, "TabBar/Tabs/Tab0", "")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

}  // namespace
