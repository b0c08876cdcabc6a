// What a battle's picture costs: a street, 100 zombies of ten kinds, a squad, at the size that a
// machine without a graphics card shows. 14 ms on eight free cores is the aim.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/content/Blueprint.h"
#include "engine/object/World.h"
#include "engine/render/Figure.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"

namespace {

void Stand(const char* model, const char* clip, vec3 at, float turn) {
  SceneObject* object = World::New(model);
  object->SetPosition(at);
  object->SetEuler({0, turn, 0});
  object->Add<Figure>()->model = model;
  object->Add<ClipPlayer>()->Play(clip);
}

void BattlePicture(benchmark::State& state) {
  static const auto context = gpu::Context::Offscreen();  // textures and meshes live as long as it does
  if (!context) return state.SkipWithError("no OpenGL");
  World::Reset();
  BuildScene("Scene_city_01");
  const char* dead[] = {"zombie",        "zombie_hood",   "zombie_worker", "zombie_runner",  "zombie_bomb",
                        "zombie_spring", "zombie_door",   "zombie_china",  "zombie_spitter", "zombie_chest"};
  for (int i = 0; i < 100; i++)
    Stand(dead[i % 10], i % 3 ? "Walk" : "Run", {i % 10 * 1.7f - 7.6f, 0, i / 10 * 3.4f - 12.f}, i * 37.f);
  const char* squad[] = {"gunner", "medic", "cook", "wizard", "rocketeer"};
  for (int i = 0; i < 5; i++) Stand(squad[i], "Run", {i * 1.9f - 3.8f, 0, -15}, 0);

  const gpu::Canvas canvas(540, 960);
  canvas.Bind();
  DrawWorld({540, 960});  // paints the ground, loads the meshes
  for (auto _ : state) {
    World::Step();
    canvas.Bind();
    DrawWorld({540, 960});
    glFinish();
  }
  World::Reset();
}
BENCHMARK(BattlePicture)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
