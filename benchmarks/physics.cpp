// What a crowd costs the collision world in one frame of 1/55 s: everyone moved, a step with
// contacts, and everyone asked for a target every 0.1 s.
#include <benchmark/benchmark.h>

#include <random>

#include "engine/physics/Contacts.h"

namespace {

constexpr uint8_t kMonster = 11, kPlayer = 14;

// The order of adding is a rule: zombies first, then 5 characters, 60 swept bodies and 200 solid
// ones. The frame loop finds them by index; with 100 zombies the characters are 100 to 104.
struct Battle {
  explicit Battle(int zombies) : contacts(world) {
    // The side grows with the root of the number, so the crowd is equally dense at each size: 12
    // units for 100 zombies, about 66 for 3000.
    const float side = std::sqrt(static_cast<float>(zombies)) * 1.2f;
    std::uniform_real_distribution<float> place(-side / 2, side / 2);
    for (int i = 0; i < zombies; ++i)
      Add({place(random), 1, place(random)}, {.layer = kMonster, .tag = 2});
    for (int i = 0; i < 5; ++i)
      Add({2.0f * i - 4, 1, 0}, {.layer = kPlayer, .tag = 1, .solid = true, .character = true});
    for (int i = 0; i < 60; ++i)
      Add({place(random), 1, place(random)}, {.swept = true, .listens = true});
    for (int i = 0; i < 200; ++i) Add({side / 2 + 10, 1, 2.0f * i}, {.layer = 9, .solid = true});
  }
  void Add(glm::vec3 at, Body body) {
    places.push_back(at);
    body.number = static_cast<uint32_t>(places.size());
    // A made-up address, distinct and not null, that serves only as an identity. It must not be
    // dereferenced.
    body.owner = reinterpret_cast<SceneObject*>(places.size() << 4);
    // A capsule 2 units tall that stands on the ground when its centre is at height 1.
    body.volume = {at, glm::mat3(1), {0, 0.5f, 0}, 0.5f};
    ids.push_back(world.Add(body));
  }
  // Must stay above contacts, which is constructed from it.
  CollisionWorld world;
  Contacts contacts;
  std::mt19937 random{7};
  std::vector<glm::vec3> places;
  std::vector<BodyId> ids;
};

void CollisionFrame(benchmark::State& state) {
  const int zombies = static_cast<int>(state.range(0));
  Battle battle(zombies);
  std::vector<SceneObject*> found;
  size_t told = 0;
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    // The 65 are the characters and swept bodies; the 200 solid ones stay put.
    for (int i = 0; i < zombies + 65; ++i) {
      // The direction turns by 0.01 rad a frame, so a zombie with steps of 0.1 walks a circle of
      // radius 10 and does not drift away.
      battle.places[i] += glm::vec3(std::sin(frame * 0.01f + i), 0, std::cos(frame * 0.01f + i)) *
                          (i < zombies ? 0.1f : 0.8f);
      battle.world.Move(battle.ids[i], {battle.places[i], glm::mat3(1), {0, 0.5f, 0}, 0.5f});
    }
    battle.contacts.Step([&](Contact, SceneObject&, SceneObject&) { ++told; });
    for (int i = frame * 2 % 11; i < zombies; i += 11)  // every 5.5 frames each
      battle.world.Touching(Volume::Sphere(battle.places[i], 20), {~0u, 1 << 1}, found);
    for (int i = 0; i < 2 && frame % 10 == 0; ++i)
      battle.world.Touching(Volume::Sphere(battle.places[zombies + i], 20), {}, found);
  }
  benchmark::DoNotOptimize(told);
}
BENCHMARK(CollisionFrame)->Arg(100)->Arg(1000)->Arg(3000)->Unit(benchmark::kMicrosecond);

// Nothing moves here and no contacts are stepped, so the query alone is timed.
void SphereQueryOnAllLayers(benchmark::State& state) {
  Battle battle(static_cast<int>(state.range(0)));
  std::vector<SceneObject*> found;
  for (auto _ : state) battle.world.Touching(Volume::Sphere({0, 1, 0}, 20), {}, found);
  state.counters["found"] = static_cast<double>(found.size());
}
BENCHMARK(SphereQueryOnAllLayers)->Arg(100)->Arg(1000)->Arg(3000)->Unit(benchmark::kMicrosecond);

}  // namespace
