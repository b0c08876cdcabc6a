/*
 * Times the drawing of one interface page on an offscreen canvas; a first draw outside the loop
 * keeps one-time work out of the result.
 */
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/render/Gpu.h"
#include "engine/ui/Canvas.h"

namespace {

// A whole tab with nine hero cards, drawn at half and at full size.
void DrawHeroTab(benchmark::State& state) {
  static const auto context = gpu::Context::Offscreen();
  if (!context) return state.SkipWithError("no graphics");
  World::Reset();
  World::Instantiate(LoadTemplate("Gallery/heroes"));
  // The argument is a percentage of each side: 75 gives 540 x 960. Multiplying first keeps the
  // integer division exact.
  const glm::ivec2 pixels = glm::ivec2(720, 1280) * int(state.range(0)) / 100;
  const gpu::Canvas canvas(pixels.x, pixels.y);
  canvas.Bind();
  ui::Draw(pixels);
  for (auto _ : state) {
    ui::Draw(pixels);
    glFinish();
  }
  World::Reset();
}
BENCHMARK(DrawHeroTab)->Arg(75)->Arg(100)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

}  // namespace
