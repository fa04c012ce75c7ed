#include <benchmark/benchmark.h>

#include "physics/Ai.h"
#include "physics/Physics.h"
#include "physics/Rack.h"

namespace {

using namespace pool;

Physics racked() {
    Physics table;
    table.init(rack());
    return table;
}

const Shot fullForce{T_PHYSICS::HIT_MAX, ONE, 300};

// From the strike until all balls rest.
void fullBreak(benchmark::State& state) {
    for (auto _ : state) {
        Physics table = racked();
        table.hit(fullForce);
        while (table.update().moving) {
        }
        benchmark::DoNotOptimize(table);
    }
}

// One step in the middle of a break, when all balls roll.
void update(benchmark::State& state) {
    Physics table = racked();
    table.hit(fullForce);
    for (int i = 0; i < 40; ++i) table.update();
    for (auto _ : state) {
        Physics now = table;
        benchmark::DoNotOptimize(now.update());
    }
}

void sight(benchmark::State& state) {
    Physics table = racked();
    for (auto _ : state) benchmark::DoNotOptimize(table.sight(ONE, 3000));
}

void freeBall(benchmark::State& state) {
    Physics table = racked();
    for (auto _ : state) benchmark::DoNotOptimize(table.freeBall(-20000, 3000, 0));
}

// The most work: sixteen balls on the table, and all of them targets.
void ai(benchmark::State& state) {
    Targets all;
    for (int i = 1; i < Physics::ballCount; ++i) all.push_back(i);
    Physics table = racked();
    table.hit(fullForce);
    while (table.update().moving) {
    }
    table.freeBall(-28000, 0, 0);
    for (auto _ : state) benchmark::DoNotOptimize(doAI(table, all));
}

BENCHMARK(fullBreak)->Name("physics/break")->Unit(benchmark::kMillisecond);
BENCHMARK(update)->Name("physics/update")->Unit(benchmark::kMicrosecond);
BENCHMARK(sight)->Name("physics/sight");
BENCHMARK(freeBall)->Name("physics/free_ball");
BENCHMARK(ai)->Name("physics/ai")->Unit(benchmark::kMillisecond);

} // namespace
