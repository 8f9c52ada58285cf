// What recording adds to a step, and what reading a frame of a ghost takes. Neither may ask for memory.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "src/shared/replay/Replay.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

namespace {

struct Recording {
    Recording() {
        Runs::Start(game);
        game.SaveState(base, Replay::VERSION);
        replay.StartRecord(Replay::VERSION);
        for (int n = 0; n <= 600; ++n) {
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

}

}
