// What the player waits for: the start of the game, another scene, a save.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "benchmarks/Screen.h"
#include "engine/platform/Files.h"
#include "engine/play/Driver.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/selfplay/Trial.h"

namespace {

void OpenGame() {
  trial::NewPlayer(LogLevel::Off);
  UseThrowAwayFolder(std::filesystem::temp_directory_path());  // the disk is part of the wait
  trial::Start();
  PlayerDataManage::_instance->SetNavalGuideStep(5);
}

// The profile of somebody who has won every street there is.
void SaveLargestRecord(benchmark::State& state) {
  OpenGame();
  PlayerDataManage& player = *PlayerDataManage::_instance;
  const auto& stages = ReadStageStaticData::_instance->StageDataList;
  for (int i = 0; i < stages.Count(); i++)
    player._save_data._past_stage_list.Add(stages.EntryAt(i).first);
  for (auto _ : state) player.SaveData(false);
  state.counters["bytes"] = static_cast<double>(player.GetData().size());
  World::Reset();
}
BENCHMARK(SaveLargestRecord)->Unit(benchmark::kMillisecond)->UseRealTime();

// From the last frame of one scene to the first picture of the next, there and back.
void ChangeScene(benchmark::State& state, const char* scene) {
  Screen* screen = Screen::Open(state);
  if (!screen) return;
  OpenGame();
  trial::Choose({1003});
  const auto enter = [&](const char* name) {
    drive::Load(name);
    screen->Draw();
  };
  const char* other = std::string_view(scene) == "MainUIScene" ? "Scene_city_04" : "MainUIScene";
  for (auto _ : state) {
    state.PauseTiming();
    enter(other);
    drive::Seconds(1);
    state.ResumeTiming();
    enter(scene);
  }
  World::Reset();
}
BENCHMARK_CAPTURE(ChangeScene, menu, "MainUIScene")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(5);
BENCHMARK_CAPTURE(ChangeScene, battle, "Scene_city_04")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(5);

}  // namespace
