// What the ground floor costs: references, and thousands of waiting routines.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <random>

#include "engine/object/World.h"

// One count for each thread, so it needs no lock and other threads do not disturb it.
static thread_local int64_t allocations = 0;

// Replaces the global operator for the whole program. The deletes below must be replaced with it,
// because memory from malloc has to go back through free.
[[gnu::noinline]] void* operator new(size_t size) {
  allocations++;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

struct Thing : Component {
  int value = 1;
  Routine Wait() {
    while (true) {
      co_await Seconds(0.1f);
      value++;
    }
  }
};
REGISTER(Thing, Component)

constexpr int kThings = 100'000;

// Clears the world first, so pointers from an earlier call must not be used again. The fixed
// shuffle gives both pointer measures the same order, one that does not follow the order of
// creation.
std::vector<Thing*> Things() {
  World::Reset();
  std::vector<Thing*> things;
  SceneObject* parent = World::New("things");
  for (int i = 0; i < kThings; i++) things.push_back(World::New("t", parent)->Add<Thing>());
  std::shuffle(things.begin(), things.end(), std::mt19937(1));  // as a game meets them
  return things;
}

void PlainPointers(benchmark::State& state) {
  const std::vector<Thing*> things = Things();
  for (auto _ : state) {
    int64_t sum = 0;
    for (Thing* thing : things) sum += thing->value;
    benchmark::DoNotOptimize(sum);
  }
}

// The same sum as with plain pointers, so the difference between the two is the price of a Ref.
// The refs are built before the clock runs.
void Refs(benchmark::State& state) {
  const std::vector<Thing*> things = Things();
  const std::vector<Ref<Thing>> refs(things.begin(), things.end());
  for (auto _ : state) {
    int64_t sum = 0;
    for (const Ref<Thing>& thing : refs) sum += thing->value;
    benchmark::DoNotOptimize(sum);
  }
}

// 10,000 routines with waits of 0.1 s: the cost of one frame.
void WaitingRoutines(benchmark::State& state) {
  World::Reset();
  for (int i = 0; i < 10'000; i++) {
    auto* thing = World::New("t")->Add<Thing>();
    thing->StartRoutine(&Thing::Wait);
    // Steps at 0, 1700, 3400 and on to 8500 split the routines into seven groups that wake at
    // different times.
    if (i % 1700 == 0) World::Step();  // not all in the same frame
  }
  for (int i = 0; i < 100; i++) World::Step();  // the queues have their size
  const int64_t before = allocations;
  for (auto _ : state) World::Step();
  // The growth during the loop, divided by the number of frames.
  state.counters["allocations a frame"] =
      benchmark::Counter(allocations - before, benchmark::Counter::kAvgIterations);
}

BENCHMARK(PlainPointers)->Unit(benchmark::kMicrosecond);
BENCHMARK(Refs)->Unit(benchmark::kMicrosecond);
BENCHMARK(WaitingRoutines)->Unit(benchmark::kMicrosecond);

}  // namespace
