// The game in its real window: pictures a second, how many cores and how much work that takes, how
// much quality it costs, and memory. It needs a display, and each size a process of its own:
//   xvfb-run -s "-screen 0 3840x2400x24" taskset -c 0-3 build/benchmarks
//     --benchmark_filter=InWindow/3840
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <fstream>
#include <string>

#include "engine/object/World.h"
#include "engine/play/Program.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"
#include "game/menus/Activity.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"

namespace {

double Now(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

double Megabytes(const std::string& line) {  // of /proc/self/status
  std::ifstream status("/proc/self/status");
  for (std::string text; std::getline(status, text);)
    if (text.starts_with(line)) return std::stod(text.substr(line.size() + 1)) / 1000;
  return 0;
}

void Touch() {  // moves the mouse, so that the menu does not rest
  SDL_Event event{.motion = {.type = SDL_MOUSEMOTION, .x = 5, .y = 5}};
  SDL_PushEvent(&event);
}

void Play(benchmark::State& state, Program& program, const std::string& what, double seconds) {
  const double begun = Now(CLOCK_MONOTONIC), worked = Now(CLOCK_PROCESS_CPUTIME_ID);
  int pictures = 0;
  for (; Now(CLOCK_MONOTONIC) - begun < seconds; pictures++) {
    if (what == "menu") Touch();
    program.Frame();
  }
  const double passed = Now(CLOCK_MONOTONIC) - begun;
  const double work = Now(CLOCK_PROCESS_CPUTIME_ID) - worked;
  if (what.empty()) return;
  state.counters[what + " pictures/s"] = pictures / passed;
  state.counters[what + " cores"] = work / passed;
  state.counters[what + " ms a picture"] = work * 1000 / pictures;
  state.counters[what + " strain"] = pictureQuality.strain;
  state.counters[what + " MB"] = Megabytes("VmRSS:");
}

void InWindow(benchmark::State& state) {
  Program program("Box Squad", Program::Sight::Window);
  program.activity = ActivityOfGame;
  if (!program.IsInSight()) return state.SkipWithError("no display");
  gpu::Context& window = *gpu::Context::Current();
  window.Place({int(state.range(0)), int(state.range(1))}, window.Display());
  trial::NewPlayer(LogLevel::Off);
  for (auto _ : state) {
    World::LoadScene("Loding");
    do Play(state, program, "", 1);
    while (!PlayerDataManage::_instance);  // the logo waits for shaders
    Newcomer::Graduate();
    Play(state, program, "title", 6);
    Play(state, program, "", 3);
    Play(state, program, "menu", 15);
    Play(state, program, "", 8);
    Play(state, program, "untouched menu", 8);
    trial::Choose({1004});
    UIDatamManager::_instance->OpenLoad("Scene_desert_01");
    Play(state, program, "", 5);
    trial::ProtectSquad();
    Play(state, program, "battle", 15);
  }
  state.counters["most MB"] = Megabytes("VmHWM:");
}
BENCHMARK(InWindow)
    ->Args({540, 960})
    ->Args({1080, 1920})
    ->Args({3840, 2160})
    ->Unit(benchmark::kSecond)
    ->Iterations(1);

}  // namespace
