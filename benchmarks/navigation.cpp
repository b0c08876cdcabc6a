// One frame of walkers on a street map that chase five heroes; the heroes run about.
#include <benchmark/benchmark.h>

#include <random>

#include "engine/navigation/Crowd.h"

namespace {

// Takes half sizes: a half height of 1 at centre -1 makes a floor whose top lies at 0.
Volume Box(glm::vec3 centre, glm::vec3 half) { return {centre, glm::mat3(1), half, 0}; }

// The seed is fixed, so both measures work on the same map.
std::vector<Volume> Streets() {  // blocks of houses, cars and lamps on 128 x 128 units
  std::vector<Volume> obstacles;
  std::mt19937 random(3);
  std::uniform_real_distribution<float> place(-62, 62);
  for (int x = -3; x <= 3; ++x)
    for (int z = -3; z <= 3; ++z) obstacles.push_back(Box({x * 18, 4, z * 18 + 9}, {4, 4, 4}));
  for (int i = 0; i < 40; ++i)
    obstacles.push_back(Box({place(random), 1, place(random)}, {1, 1, 2.2f}));
  for (int i = 0; i < 40; ++i)
    obstacles.push_back({{place(random), 2, place(random)}, glm::mat3(1), {0, 2, 0}, 0.2f});
  return obstacles;
}

void BakeStreets(benchmark::State& state) {
  const auto streets = Streets();
  for (auto _ : state)
    benchmark::DoNotOptimize(WalkableMesh::Bake({Box({0, -1, 0}, {64, 1, 64})}, streets, ""));
}
BENCHMARK(BakeStreets)->Unit(benchmark::kMillisecond);

void CrowdFrame(benchmark::State& state) {
  const auto mesh = WalkableMesh::Bake({Box({0, -1, 0}, {64, 1, 64})}, Streets(), "");
  std::mt19937 random(7);
  std::uniform_real_distribution<float> place(-60, 60), speed(3, 9);
  std::vector<Walker> crowd(state.range(0));
  std::vector<Walker*> walkers;
  for (Walker& walker : crowd) {
    walker.position = {place(random), 0, place(random)};
    walker.speed = speed(random);
    walker.stoppingDistance = 1.5f;
    // These pointers hold because the crowd has its full size from the start and does not grow.
    walkers.push_back(&walker);
  }
  Crowd steps;
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    glm::vec3 heroes[5];
    // 0.005 rad a frame at radius 30 is 0.15 units, or about 8 units a second at 55 frames.
    for (int h = 0; h < 5; ++h)  // round the blocks in the middle
      heroes[h] = glm::vec3(std::cos(frame * 0.005f + h * 0.1f) * 30, 0,
                            std::sin(frame * 0.005f + h * 0.1f) * 30);
    // Spreads the path requests: the first index runs 2, 4, 6, 8, 10, 1, 3 and so on, so each
    // walker asks once in 11 frames and no frame bears them all. A walker keeps the same hero, as
    // his index does not change.
    for (size_t i = frame * 2 % 11; i < crowd.size(); i += 11) crowd[i].GoTo(*mesh, heroes[i % 5]);
    steps.Step(*mesh, walkers, 1 / 55.0f);
  }
}
BENCHMARK(CrowdFrame)->Arg(100)->Arg(1000)->Arg(3000)->Unit(benchmark::kMicrosecond);

}  // namespace
