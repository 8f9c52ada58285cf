// What a frame of a busy level costs the program, apart from what the graphics side does with it. `calls` are
// draw calls a frame.
#include <benchmark/benchmark.h>

#include "bench/ThreadTime.h"
#include "engine/draw/Display.h"
#include "engine/renderers/DrawList.h"
#include "tests/shared/game/Runs.h"
#include "tests/shared/game/ShownGame.h"

namespace Brastel {

namespace {

void BM_Frame(benchmark::State& state, std::shared_ptr<LevelData> (*makeLevel)()) {
    if (!OffScreenWindow()) return state.SkipWithError("there are no graphics");
    Display::SetSize({1920, 1080});
    {
        Runtime runtime;
        ShownGame shown(runtime, Runs::Load(runtime, makeLevel()));
        shown.Play(1);
        state.counters["calls"] = shown.painter->Counts().drawCalls;
        state.counters["vertices"] = shown.painter->Counts().vertices;

        // All of a frame but the calls themselves: the camera is off, and what it would see is gathered here.
        Camera& camera = *shown.game.camera;
        camera.SetEnabled(false);
        DrawList& list = runtime.Service<DrawList>();
        for (auto _ : state) {
            double start = ThreadSeconds();
            shown.Frame();
            list.Refresh();
            Bounds view = camera.View();
            Rect place{view.min.x, view.min.y, view.Size().x, view.Size().y};
            benchmark::DoNotOptimize(list.Look(&camera, place, camera.layers, 30));
            state.SetIterationTime(ThreadSeconds() - start);
        }
    }
    Display::SetSize({1280, 720});
}
BENCHMARK_CAPTURE(BM_Frame, tiles, Runs::MakeTileLevel)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_Frame, objects, Runs::MakeObjectLevel)->UseManualTime()->Unit(benchmark::kMillisecond);

}

}
