#include <benchmark/benchmark.h>

#include "engine/audio/Mixer.h"

// One buffer of the sound device (11.6 ms) with music and so many shots, each a little off pitch.
static void MixOneBuffer(benchmark::State& state) {
  Sound shot;
  shot.most = 1000;
  const auto take = std::make_shared<Take>();
  take->clip = {1, std::vector<int16_t>(Samples::kRate, 100)};
  take->ready = true;
  Mixer mixer;
  for (int i = 0; i < state.range(0); ++i)
    mixer.Start(shot, take, {.loop = true, .pitch = 1 + i / 1000.f});
  std::vector<float> stereo(2 * 512);
  for (auto _ : state) mixer.Render(stereo.data(), 512);
}
BENCHMARK(MixOneBuffer)->Arg(10)->Arg(50)->Unit(benchmark::kMicrosecond);
