// One frame of rules with N enemies: everyone walks, keeps off the others, looks for a hero and
// sets out for him every 0.1 s and strikes by a clip with events, while five heroes run about,
// search and shoot.
#include <benchmark/benchmark.h>

#include <random>

#include "engine/animation/Animator.h"
#include "engine/content/Load.h"
#include "engine/navigation/Agent.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"

namespace {

// Search picks the prey and Seek walks to it. Both wait 0.1 s between rounds, so a new target
// reaches the agent a little late. The whole horde shares one count of blows.
struct BenchmarkZombie : Component {
  static inline int blows = 0;
  Ref<SceneObject> prey;
  OPERATIONS(AnimationResponseState, ClimbsOut, SphereHit, ShakeCamera, PlayAudio)

  void AnimationResponseState(int state) {
    if (state < 0) Get<Animator>()->Play("Attack");
  }
  void SphereHit() { blows++; }
  void ClimbsOut() {}
  void ShakeCamera() {}
  void PlayAudio(std::string) {}
  void Started() override {
    StartRoutine(&BenchmarkZombie::Search);
    StartRoutine(&BenchmarkZombie::Seek);
  }
  Routine Search() {
    Physics::Found near;
    while (true) {
      Physics::Sphere(object->Position(), 20, {"Player", "DefenseTower"}, near);
      // The square of the search radius, so that no root is needed. A hero 12 units away gives 144
      // and is taken; one at 15 then gives 225 and is passed over. If nobody is nearer than 20,
      // the old prey stays.
      float best = 400;
      for (SceneObject* hero : near) {
        const vec3 apart = hero->Position() - object->Position();
        if (glm::dot(apart, apart) >= best) continue;
        best = glm::dot(apart, apart);
        prey = hero;
      }
      co_await Seconds(0.1f);
    }
  }
  Routine Seek() {
    while (true) {
      // With no prey he falls back on a tagged player at any distance, so zombies far from the
      // squad get a destination too.
      if (!prey) prey = World::FirstWithTag("Player");
      if (prey) Get<Agent>()->SetDestination(prey->Position());
      co_await Seconds(0.1f);
    }
  }
};
REGISTER(BenchmarkZombie, Component)

struct BenchmarkBullet : Component {
  // Where the shot starts and returns to after a hit or 30 units, so the number of bullets stays
  // the same. Started reads it, so the object needs its place by then.
  vec3 from{0};
  void Started() override { from = object->Position(); }
  void TriggerEnter(SceneObject& other) override {
    if (other.HasTag("Monster")) object->SetPosition(from);
  }
  void Update() override {
    object->Move(object->Forward() * (60 * Time::delta));
    if (glm::length(object->Position() - from) > 30) object->SetPosition(from);
  }
};
REGISTER(BenchmarkBullet, Component)

struct BenchmarkHero : Component {
  float angle = 0;
  void Update() override {
    angle += Time::delta * 0.3f;
    // The step is the gap to a point circling at radius 26, times the frame's time: he closes in
    // gradually and trails behind it.
    Get<CharacterCapsule>()->Move(
        (vec3(std::cos(angle), 0, std::sin(angle)) * 26.0f - object->Position()) * Time::delta);
    Physics::Found near;
    // The result is dropped, since only the cost of the search counts. The heroes share the frame
    // number, so they all search in the same frame.
    if (Time::frame % 27 == 0)
      Physics::Sphere(object->Position(), 20, {"Monster", "MonsterBoss"}, near);
  }
};
REGISTER(BenchmarkHero, Component)

SceneObject* New(const char* name, vec3 at, const char* tag, int layer) {
  SceneObject* object = World::New(name);
  object->SetPosition(at);
  object->SetTag(tag);
  object->SetLayer(layer);
  return object;
}

void BattleFrame(benchmark::State& state) {
  // The fixed seed repeats the same places and speeds in each run.
  std::mt19937 random(7);
  std::uniform_real_distribution<float> place(-60, 60), speed(3, 9);
  New("ground", {0, -0.5f, 0}, "Untagged", Layer::Grounds)->Add<BoxCollider>()->size = {128, 1,
                                                                                        128};
  for (int x = -3; x <= 3; ++x)
    for (int z = -3; z <= 3; ++z)
      New("house", {x * 18, 4, z * 18 + 9}, "Untagged", Layer::TransparentObj)
          ->Add<BoxCollider>()
          ->size = {8, 8, 8};
  for (int i = 0; i < 5; ++i) {
    SceneObject* hero = New("hero", {26, 1, i}, "Player", Layer::Player);
    hero->Add<CharacterCapsule>();
    // At radius 26, 0.05 rad sets neighbours about 1.3 units apart.
    hero->Add<BenchmarkHero>()->angle = i * 0.05f;
  }
  for (int i = 0; i < 40; ++i) {
    SceneObject* bullet = New("bullet", {26, 1, 0}, "Untagged", Layer::Default);
    // 40 steps of 9 degrees make a full circle of shots.
    bullet->SetEuler({0, i * 9.0f, 0});
    bullet->Add<SphereCollider>()->swept = true;
    bullet->Add<BenchmarkBullet>();
  }
  SceneObject* monsters = World::New("Monster");
  for (int i = 0; i < state.range(0); ++i) {
    SceneObject* zombie =
        New("zombie", {place(random), 0, place(random)}, "Monster", Layer::Monster);
    zombie->SetParent(monsters);
    CapsuleCollider& body = *zombie->Add<CapsuleCollider>();
    body.trigger = true;
    body.center = {0, 1, 0};
    Agent& agent = *zombie->Add<Agent>();
    agent.speed = speed(random);
    agent.stoppingDistance = 2;
    zombie->Add<BenchmarkZombie>();
    zombie->Add<Animator>()->SetGraph(Load<AnimatorGraph>("Animator/Elite"));
  }
  for (int i = 0; i < 20; ++i) World::Step();
  // The count is static and outlives World::Reset, so blows from the warm-up or an earlier run
  // must be cleared here.
  BenchmarkZombie::blows = 0;
  for (auto _ : state) World::Step();
  state.counters["blows"] = BenchmarkZombie::blows;
  World::Reset();
}
BENCHMARK(BattleFrame)
    ->Arg(100)
    ->Arg(1000)
    ->Arg(3000)
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(1100);

}  // namespace
