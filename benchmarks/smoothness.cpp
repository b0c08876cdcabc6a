// What a player feels: the longest frame whenever something shows for the first time, painting the
// ground, and memory. Times are the processor's, of the game's own thread where it says so.
#include <fmt/format.h>
#include <malloc.h>

#include <ctime>
#include <fstream>
#include <thread>

#include "benchmarks/Screen.h"
#include "engine/platform/Files.h"
#include "engine/platform/Workers.h"
#include "engine/play/Between.h"
#include "engine/play/Driver.h"
#include "engine/play/Rehearsal.h"
#include "engine/render/Mesh.h"
#include "engine/render/Scenery.h"
#include "game/menus/UIDatamManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/selfplay/Newcomer.h"
#include "game/selfplay/Trial.h"

namespace {

double OwnTime() {  // of this thread, in milliseconds
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// Plays as the window does, in real time, and tells the longest frame.
double LongestFrame(Screen& screen, double seconds, const std::function<bool()>& done = {}) {
  using Clock = std::chrono::steady_clock;
  auto due = Clock::now();
  double longest = 0;
  for (double t = 0; t < seconds && !(done && done()); t += Time::kFrame) {
    const double begun = OwnTime();
    workers::patience = .01;
    Between::BeforeStep();
    const std::string scene = World::SceneName();
    World::Step();
    if (scene == World::SceneName()) screen.Draw();
    longest = std::max(longest, OwnTime() - begun);
    due += std::chrono::microseconds(18182);
    std::this_thread::sleep_until(due);
  }
  workers::patience.reset();
  return longest;
}

// With an empty cache, as on the first evening. Alone in its process, or others have filled it:
//   build/benchmarks --benchmark_filter=FirstShow
void FirstShow(benchmark::State& state) {
  UseThrowAwayFolder();
  const std::filesystem::path cache = MakeTemporaryFolder(PrivateFolder().native() + "-cache");
  setenv("MESA_SHADER_CACHE_DIR", cache.c_str(), 1);
  UseCacheFolder(cache);
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  trial::NewPlayer(LogLevel::Off);
  const auto in = [](const char* scene) { return [scene] { return World::SceneName() == scene; }; };
  for (auto _ : state) {
    BeginRehearsal();
    PrepareToDraw();
    World::LoadScene("Loding");
    LongestFrame(*screen, Time::kFrame);  // nothing was shown before
    state.counters["1 logo"] = LongestFrame(*screen, 1.2);
    Newcomer::Graduate();
    state.counters["2 title"] = LongestFrame(*screen, 15, in("MainUIScene"));
    state.counters["3 menu"] = LongestFrame(*screen, 3);
    drive::Tap("TabBar/Tabs/Tab1");
    state.counters["4 heroes"] = LongestFrame(*screen, 2);
    drive::Tap("TabBar/Tabs/Tab0");
    state.counters["5 headquarters"] = LongestFrame(*screen, 2);
    trial::Choose({1001});
    UIDatamManager::_instance->OpenLoad("Scene_desert_01");
    state.counters["6 loading"] = LongestFrame(*screen, 15, in("Scene_desert_01"));
    state.counters["7 battle opens"] = LongestFrame(*screen, 1);
    state.counters["8 battle"] = LongestFrame(*screen, 20);
  }
  World::Reset();
  workers::Stop();
  std::filesystem::remove_all(cache);
}
BENCHMARK(FirstShow)->Unit(benchmark::kSecond)->Iterations(1);

// The ground of every battle, from its recipe to its pixels.
void PaintGround(benchmark::State& state) {
  double worst = 0;
  std::string slowest;
  for (auto _ : state)
    for (const char* kind : {"city", "desert", "forest"})
      for (const char* number : {"01", "02", "03", "04", "escape", "tower"}) {
        const std::string scene = fmt::format("{}_{}", kind, number);
        const auto begun = std::chrono::steady_clock::now();
        benchmark::DoNotOptimize(Scenery::Load(scene).ground.rgba.data());
        const std::chrono::duration<double, std::milli> took =
            std::chrono::steady_clock::now() - begun;
        if (took.count() > worst) worst = took.count(), slowest = scene;
      }
  state.counters["worst ms"] = worst;
  state.SetLabel(slowest);
}
BENCHMARK(PaintGround)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(3);

// Triangles and light of the largest boss, seen close.
void MakeMesh(benchmark::State& state, const char* model, Detail detail) {
  const Model& made = Model::Get(model);
  for (auto _ : state) benchmark::DoNotOptimize(Mesh::Make(made, detail));
}
BENCHMARK_CAPTURE(MakeMesh, hero, "gunner", Detail::Close)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MakeMesh, boss, "boss_logger", Detail::Close)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MakeMesh, zombie, "zombie", Detail::Battle)->Unit(benchmark::kMillisecond);

}  // namespace
