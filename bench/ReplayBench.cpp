// What recording adds to a step, and what reading a frame of a ghost takes: neither may ask for memory. Then
// how soon a jump in a long replay shows, and how long it takes to check a run.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "src/shared/replay/ReplayValidator.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

namespace {

struct Recording {
    explicit Recording(int steps = 600) {
        Runs::Start(game);
        game.SaveState(base, Replay::VERSION);
        replay.StartRecord(Replay::VERSION);
        for (int n = 0; n <= steps; ++n) {
            replay.RecordFrame(n / 60.0, base);
            Runs::Step(game);
        }
    }
    Runtime runtime;
    Game& game = Runs::Load(runtime, Runs::MakeTileLevel());
    Replay replay{game};
    GameState base;
};

void BM_RecordFrame(benchmark::State& state) {
    Recording recording;
    const auto frames = double(recording.replay.Size) / 601;
    int64_t before = CountAllAllocations(), recorded = 0;
    for (auto _ : state) {
        recording.replay.RecordFrame(10, recording.base);
        if (++recorded % 5000) continue;
        state.PauseTiming();
        recording.replay.Reset();
        recording.replay.StartRecord(Replay::VERSION);
        state.ResumeTiming();
    }
    state.counters["allocations"] = double(CountAllAllocations() - before);
    state.counters["bytes"] = frames;
}
BENCHMARK(BM_RecordFrame);

void BM_ReadFrame(benchmark::State& state) {
    Recording recording;
    auto file = std::make_shared<Bytes>(recording.replay.EndRecord());
    recording.replay.Open("memory", file);
    ReplaySnapshot snapshot;
    recording.replay.ReadFrame(snapshot, recording.base);
    int64_t before = CountAllAllocations();
    for (auto _ : state) {
        if (recording.replay.IsEnded()) recording.replay.Seek(0);
        recording.replay.ReadFrame(snapshot, recording.base);
    }
    state.counters["allocations"] = double(CountAllAllocations() - before);
}
BENCHMARK(BM_ReadFrame);

// Forth and back in ten minutes, as a finger on the progress bar does it.
void BM_Seek(benchmark::State& state) {
    constexpr int STEPS = 36000;
    Recording recording(STEPS);
    recording.replay.Open("memory", std::make_shared<Bytes>(recording.replay.EndRecord()));
    ReplaySnapshot snapshot;
    double share = 0.9;
    for (auto _ : state) {
        recording.replay.Seek(recording.replay.Duration * share);
        recording.replay.ReadFrame(snapshot, recording.base);
        share = share > 0.5 ? share - 0.4 : share + 0.4;
    }
}
BENCHMARK(BM_Seek)->Unit(benchmark::kMillisecond);

void BM_ValidateMinute(benchmark::State& state) {
    constexpr int STEPS = 3600;
    Recording recording(STEPS);
    auto file = std::make_shared<Bytes>(recording.replay.EndRecord());
    for (auto _ : state) {
        benchmark::DoNotOptimize(ReplayValidator::Validate(recording.game.levelData, "memory", file, 0));
    }
}
BENCHMARK(BM_ValidateMinute)->Unit(benchmark::kMillisecond);

}

}
