// What objects cost while nothing happens to them: `ratio` is a frame with 10,000 still ones to an empty
// frame.
#include <benchmark/benchmark.h>

#include "bench/ThreadTime.h"
#include "engine/object/Object.h"
#include "engine/object/Runtime.h"
#include "engine/object/Scene.h"

namespace Brastel {

namespace {

struct Still final : Component {
    int value = 0;
};

double SecondsOfAFrame(Runtime& runtime) {
    constexpr int FRAMES = 100000;
    for (int n = 0; n < 100; ++n) runtime.RunFrame(FIXED_STEP);
    double start = ThreadSeconds();
    for (int n = 0; n < FRAMES; ++n) runtime.RunFrame(FIXED_STEP);
    return (ThreadSeconds() - start) / FRAMES;
}

void StillObjects(benchmark::State& state) {
    Runtime runtime;
    Scene& scene = runtime.AddScene("bench");
    double empty = SecondsOfAFrame(runtime);
    for (int n = 0; n < 10000; ++n) scene.Add()->Add<Still>();
    double full = SecondsOfAFrame(runtime);
    for (auto _ : state) runtime.RunFrame(FIXED_STEP);
    state.counters["ratio"] = full / empty;
}
BENCHMARK(StillObjects);

}

}
