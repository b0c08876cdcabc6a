// The start of the game waits for this: all 21 tables and the texts of one language. At most 150
// ms.
#include <benchmark/benchmark.h>

#include "game/selfplay/ScopedTables.h"

static void TablesAndTexts(benchmark::State& state) {
  for (auto _ : state) ScopedTables tables;
}
BENCHMARK(TablesAndTexts)->Unit(benchmark::kMillisecond);
