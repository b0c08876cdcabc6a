// Whole frames as a machine without a graphics card shows them: 540 x 960, everything on them.
#pragma once
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/object/World.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"

class Screen {
 public:
  static Screen* Open(benchmark::State& state) {  // none, and the measure is skipped: no OpenGL
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 0);
    static const auto context = gpu::Context::Offscreen();
    if (!context) return state.SkipWithError("no OpenGL"), nullptr;
    static Screen screen;
    return &screen;
  }
  void Draw() {
    canvas_.Bind();
    DrawFrame({540, 960});
    glFinish();
  }
  void MeasureFrames(benchmark::State& state) {
    for (int i = 0; i < 20; i++) World::Step(), Draw();  // pictures and meshes are made
    for (auto _ : state) World::Step(), Draw();
  }

 private:
  gpu::Canvas canvas_{540, 960};
};

// How frames are timed: all threads that draw count.
inline void AsFrames(benchmark::internal::Benchmark* measure) {
  measure->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
}
