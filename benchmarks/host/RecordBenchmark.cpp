#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "host/Record.h"

namespace {

// A list of players as the game server sends it, about a megabyte long.
const Record& players() {
    static const Record all = [] {
        Record list;
        for (int i = 1; i <= 4000; ++i) {
            Record cues = Record::list({12001001 + i, 12001002, 12001003});
            list.append(
                Record::table({{"uid", 100000 + i},
                               {"nickname", "球手 " + std::to_string(i)},
                               {"headIcon", "res://main/head/head_" + std::to_string(i % 40) + ".png"},
                               {"rate", 0.5 + i / 8000.0},
                               {"online", i % 3 == 0},
                               {"cues", cues},
                               {"money", Record::table({{"chip", i * 1000}, {"gem", i}, {"ticket", 0}})},
                               {"sign", "Nine balls are for the morning, eight for the night."}}));
        }
        return Record::table({{"cmd", "response"}, {"seqid", 7}, {"data", list}});
    }();
    return all;
}

void measure(benchmark::State& state, const std::string& text, auto read) {
    for (auto _ : state) benchmark::DoNotOptimize(read(text));
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * text.size()));
}

void record_1mb(benchmark::State& state) {
    measure(state, writeRecord(players()), [](auto& text) { return readRecord(text); });
}

void json_1mb(benchmark::State& state) {
    measure(state, writeJson(players()), [](auto& text) { return readJson(text); });
}

void json_1mb_nlohmann(benchmark::State& state) {
    measure(state, writeJson(players()), [](auto& text) { return nlohmann::json::parse(text); });
}

BENCHMARK(record_1mb)->Name("host/record_1mb")->Unit(benchmark::kMillisecond);
BENCHMARK(json_1mb)->Name("host/json_1mb")->Unit(benchmark::kMillisecond);
BENCHMARK(json_1mb_nlohmann)->Name("host/json_1mb_nlohmann")->Unit(benchmark::kMillisecond);

} // namespace
