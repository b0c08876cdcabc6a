// A frame of a whole map as the player sees it: 540 x 960, a squad of five, a hundred of the dead.
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <random>

#include "engine/animation/ClipPlayer.h"
#include "engine/play/Driver.h"
#include "engine/render/Camera.h"
#include "engine/render/Figure.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"

namespace {

void NewFigure(const char* model, vec3 at, float turn, const char* clips) {
  SceneObject* object = World::New(model);
  object->SetPosition(at);
  object->SetEuler({0, turn, 0});
  auto* figure = object->Add<Figure>();
  figure->model = model;
  figure->clips = clips;
}

void DrawnBattle(benchmark::State& state, const char* scene) {
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 0);
  // Made once and shared by the three scenes; a failure is remembered too, and each of them is
  // then skipped.
  static const auto context = gpu::Context::Offscreen();
  if (!context) return state.SkipWithError("no OpenGL");
  const gpu::Canvas canvas(540, 960);
  drive::Load(scene);
  // The same seed for each scene, so all three get the same crowd and differ only in the map.
  std::mt19937 random(7);
  std::uniform_real_distribution<float> x(-11, 11), z(-16, 30), turn(0, 360);
  // The divisions pack the squad near the origin, x within 2.75 and z from -2 to 3.75, while the
  // dead spread over the full ranges.
  for (const char* hero : {"gunner", "medic", "sniper", "cook", "wizard"}) NewFigure(hero, {x(random) / 4, 0, z(random) / 8}, 0, "run shoot");
  const char* const dead[] = {"zombie", "zombie_hood", "zombie_worker", "zombie_runner", "zombie_bomb", "zombie_spring", "zombie_door", "zombie_china"};
  for (int i = 0; i < 100; i++) NewFigure(dead[i % 8], {x(random), 0, z(random)}, turn(random), "walk");
  SceneObject* middle = World::New("Middle");
  World::First<CameraRig>()->Watch(middle);
  float angle = 0;
  const auto frame = [&] {
    angle += .01f;
    // The watched point goes round at radius 6, one turn in about 628 frames, so the view is not
    // measured from a single spot.
    middle->SetPosition(vec3(std::cos(angle), 0, std::sin(angle)) * 6.f);
    World::Step();
    canvas.Bind();
    DrawWorld({540, 960});
    // Waits until the drawing is done; otherwise a frame could end with its work still queued and
    // look too cheap.
    glFinish();
  };
  frame();  // paints the ground
  for (auto _ : state) frame();
  World::Reset();
}
BENCHMARK_CAPTURE(DrawnBattle, city, "Scene_city_01")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(DrawnBattle, forest, "Scene_forest_01")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(DrawnBattle, desert, "Scene_desert_01")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
