// An object level makes ten thousand objects from templates while the player waits.
#include <benchmark/benchmark.h>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/object/Runtime.h"
#include "tests/engine/TemporaryContent.h"

namespace Brastel {

namespace {

// DESCRIBE lists these fields by name, and PAD writes the same names as attributes, such as
// width="2".
struct BenchPicture : Component {
    float width = 1, height = 1;
    std::string layer = "Objects";
    std::vector<float> values;
};
DESCRIBE(BenchPicture, width, height, layer, values)

struct BenchPad : Component {
    // Named like the ids of the two child objects in PAD, which sets neither of them as an
    // attribute.
    Ref<BenchPicture> foot, pad;
    float impulse = 32;
    void OnCreate() override {}
};
DESCRIBE(BenchPad, foot, pad, impulse)

REGISTER_COMPONENT(BenchPicture)
REGISTER_COMPONENT(BenchPad)

constexpr const char* PAD = R"xml(<Object>
    <BenchPad impulse="20"/>
    <Object id="foot" position="0 -0.4"><BenchPicture width="2"/></Object>
    <Object id="pad"><BenchPicture height="0.5"/></Object>
</Object>)xml";

void InstantiateSmallTemplate(benchmark::State& state) {
    TemporaryContent files;
    files.AddFile("template", "pad.xml", PAD);
    Runtime runtime;
    Scene& scene = runtime.AddScene("bench");
    // Fetched once and held for the whole run, so that the loop measures copies of the template
    // and not the reading of it.
    auto pad = Content::Current().Get<Template>("pad");
    constexpr int COUNT = 10000;
    for (auto _ : state) {
        Object* level = scene.Add("level");
        for (int n = 0; n < COUNT; ++n) pad->Instantiate(*level);
        // The clock stands still while the level is destroyed and a frame runs, so that only
        // Instantiate and the making of the empty level count.
        state.PauseTiming();
        level->Destroy();
        runtime.RunFrame(0.01);
        state.ResumeTiming();
    }
    // An item is one copy of the template, which is three objects: the root, foot and pad.
    state.SetItemsProcessed(state.iterations() * COUNT);
}
BENCHMARK(InstantiateSmallTemplate)->Unit(benchmark::kMillisecond);

void ReadSmallTemplate(benchmark::State& state) {
    TemporaryContent files;
    files.AddFile("template", "pad.xml", PAD);
    Runtime runtime;
    for (auto _ : state) {
        // The result is dropped at once. Held in a variable, the template would still be in use
        // when ReleaseUnused runs, and the next round would not read it again.
        Content::Current().Get<Template>("pad");
        Content::Current().ReleaseUnused();
    }
}
BENCHMARK(ReadSmallTemplate)->Unit(benchmark::kMicrosecond);

// What every start of the program waits for.
void ReadIndexOfAllContent(benchmark::State& state) {
    for (auto _ : state) {
        // Made anew in each round, so its construction and its end are both part of the measured
        // time.
        Runtime runtime;
        Content::Current();
    }
}
BENCHMARK(ReadIndexOfAllContent)->Unit(benchmark::kMicrosecond);

}

}
