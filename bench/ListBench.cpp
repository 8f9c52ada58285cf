// A list of a thousand runs: how long it takes to open, and a frame of scrolling through it.

#include <benchmark/benchmark.h>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/object/Runtime.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/ScrollView.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/LongList.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {
namespace {

struct BenchRow : Component, IPoolItem<int> {
    void Initialize(const int& number) override {
        object->FindInTree("displayNameLabel")->Get<Label>()->SetText("Player " + std::to_string(number));
        object->FindInTree("timeLabel")->Get<Label>()->SetText(std::to_string(number) + ".377");
        object->FindInTree("skinView")->Get<SkinView>()->Initialize(number % 2 ? "fox" : "frog");
    }
};
DESCRIBE(BenchRow)

struct RunsStage {
    Window* window = OffScreenWindow();
    Runtime runtime;
    Canvas* canvas = runtime.AddScene("bench").Add("canvas")->Add<Canvas>();
    Object* root = Content::Current().Get<Template>("widgets/long_list")->Instantiate(*canvas->object);
    std::vector<int> numbers = std::vector<int>(1000, 7);

    RunsStage() {
        Rectangle::Of(*root)->SetInsets({200, 50, 200, 50});
        Object& rows = *root->FindInTree("rows");
        Content::Current().Get<Template>("rows/run_row")->Instantiate(rows)->Add<BenchRow>();
        rows.Get<RowWindow>()->OnCreate();
    }
    void Frame() { runtime.RunFrame(1 / 60.0); }
};

void OpenAThousandRuns(benchmark::State& state) {
    RunsStage stage;
    LongList<BenchRow, int> list(*stage.root);
    for (auto _ : state) {
        list.Set(stage.numbers);
        stage.Frame();
    }
}
BENCHMARK(OpenAThousandRuns)->Unit(benchmark::kMicrosecond);

void ScrollAThousandRuns(benchmark::State& state) {
    RunsStage stage;
    LongList<BenchRow, int> list(*stage.root);
    list.Set(stage.numbers);
    stage.Frame();
    auto& view = *stage.root->Get<ScrollView>();
    float offset = 0;
    for (auto _ : state) {
        offset = offset > 60000 ? 0 : offset + 40;
        view.SetOffset({0, offset});
        stage.Frame();
    }
}
BENCHMARK(ScrollAThousandRuns)->Unit(benchmark::kMicrosecond);

}
}
