// A megabyte from the backend, from text to records and back.
#include <benchmark/benchmark.h>

#include "engine/data/JsonBinding.h"

namespace Brastel {

// Measures parsing, decoding into records and encoding on the same made-up list of 2,600 runs.
// Answer() writes the list with ToJson(), so the text has the form that FromJson() reads back.
// Decoding parses anew in each round, so its time includes that of parsing, while encoding gets
// its records before the clock starts.
DESCRIBED_ENUM(BenchKind, RACE, TEAM_RACE, PRACTICE)

struct BenchRun {
    std::string id, levelId, authorDisplayName;
    int32_t version = 0, position = 0, stars = 0, trophies = 0;
    int64_t time = 0;
    std::vector<int64_t> lapTimes;
    BenchKind kind{};
    DateTime date;
    bool locked = false;
    float score = 0;
    OrderedMap<std::string, int32_t> badges;
};
// Names each field of BenchRun, so all of them take part in both directions.
DESCRIBE(
    BenchRun, id, levelId, authorDisplayName, version, position, stars, trophies, time, lapTimes, kind, date,
    locked, score, badges)

static std::string Answer() {
    std::vector<BenchRun> runs;
    for (int32_t n = 0; n < 2600; ++n) {
        // Adding to a number of twelve digits keeps its length, so each id has the 36 characters
        // of a usual GUID.
        BenchRun run{
            "5f0c1d7e-0d7a-4a39-8d16-" + std::to_string(100000000000 + n),
            "d2719a3c-1111-4b5e-9a7a-" + std::to_string(200000000000 + n),
            "Player number " + std::to_string(n)};
        run.time = 60000 + n;
        // The three laps add up to the run's time: 20000 + 21000 + 19000 + n.
        run.lapTimes = {20000, 21000, 19000 + n};
        run.kind = BenchKind(n % 3);
        run.date = UNIX_EPOCH + TimeSpan::FromSeconds(1.7e9 + n);
        // Sevenths seldom end, so most scores have many digits to write and read, such as
        // 0.142857.
        run.score = float(n) / 7;
        run.badges = {{"gold", n}, {"silver", 3}};
        runs.push_back(run);
    }
    return ToJson(runs).ToString();
}

static void ParseMegabyte(benchmark::State& state) {
    std::string text = Answer();
    for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(text));
    state.counters["bytes"] = double(text.size());
}
BENCHMARK(ParseMegabyte)->Unit(benchmark::kMillisecond);

static void DecodeMegabyte(benchmark::State& state) {
    std::string text = Answer();
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<std::vector<BenchRun>>(Json::Parse(text)));
}
BENCHMARK(DecodeMegabyte)->Unit(benchmark::kMillisecond);

static void EncodeMegabyte(benchmark::State& state) {
    auto runs = FromJson<std::vector<BenchRun>>(Json::Parse(Answer()));
    for (auto _ : state) benchmark::DoNotOptimize(ToJson(runs).ToString());
}
BENCHMARK(EncodeMegabyte)->Unit(benchmark::kMillisecond);

}
