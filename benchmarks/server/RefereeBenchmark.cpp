#include <benchmark/benchmark.h>

#include <random>

#include "physics/Ai.h"
#include "server/Referee.h"

namespace {

server::Referee newReferee() {
    return server::Referee(
        [random = std::mt19937(7)]() mutable { return std::uniform_real_distribution<>()(random); });
}

constexpr pool::Shot fullBreak{T_PHYSICS::HIT_MAX, ONE, 300};

// The longest shot there is, simulated and judged.
void verdict(benchmark::State& state) {
    const server::Referee racked = newReferee();
    for (auto _ : state) {
        server::Referee referee = racked;
        benchmark::DoNotOptimize(referee.play(fullBreak));
    }
}

// What the computer does with the table after a break.
void move(benchmark::State& state) {
    server::Referee referee = newReferee();
    referee.play(fullBreak);
    const pool::Targets targets = referee.targets(referee.turn());
    for (auto _ : state) benchmark::DoNotOptimize(pool::doAI(referee.table(), targets));
}

BENCHMARK(verdict)->Name("server/verdict")->Unit(benchmark::kMillisecond);
BENCHMARK(move)->Name("server/move")->Unit(benchmark::kMillisecond);

} // namespace
