#include <benchmark/benchmark.h>

#include <random>

#include "physics/Rack.h"
#include "session/famousLevel.h"

namespace {

using namespace famousLevel;

// A whole level of the fame challenge: 30 shots at the largest rack, by somebody who misses a lot.
void verdict(benchmark::State& state) {
    constexpr int shots = 30;
    std::mt19937 random(7);
    const Start start{tableOf(pool::shuffledRack(15, [&] { return double(random()) / random.max(); })),
                      FamousRules({}), 14, shots};
    auto cueOf = [](const std::string&) { return std::optional(FamousCue()); };

    std::vector<Turn> turns;
    while (turns.size() < shots) {
        std::optional<tableMessages::Pair> place;
        if (const auto sofar = play(start, turns, cueOf); sofar->score.isFreeBall) place = {-29491, 0};
        const int aim = int(random() % 40000) - 20000;
        turns.push_back({"10401001", pool::Shot{.force = 30000, .aimy = aim}, place});
        if (const auto played = play(start, turns, cueOf); !played || played->isCleared) turns.pop_back();
    }
    for (auto _ : state) benchmark::DoNotOptimize(play(start, turns, cueOf));
}
BENCHMARK(verdict)->Name("famous/verdict")->Unit(benchmark::kMillisecond);

} // namespace
