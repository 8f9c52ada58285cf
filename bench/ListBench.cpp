// A list of a thousand runs: how long it takes to open, and a frame of scrolling through it beside one at
// rest.

#include <benchmark/benchmark.h>

#include <numeric>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/controls/ScrollView.h"
#include "engine/object/Runtime.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Theme.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/LongList.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {
namespace {

// Fills a long list with a thousand numbered rows and times opening it and scrolling through it.
// RunsStage builds the canvas, the list and one row carrying this component, LongList hands
// numbers to the rows, and Frame() lets the engine show the result. A row looks up its labels by
// name without checking, so the template has to contain all three names.
struct BenchRow : Component, IPoolItem<int> {
    void Initialize(const int& number) override {
        object->FindInTree("displayNameLabel")->Get<Label>()->SetText("Player " + std::to_string(number));
        object->FindInTree("timeLabel")->Get<Label>()->SetText(std::to_string(number) + ".377");
        object->FindInTree("skinView")->Get<SkinView>()->Initialize(number % 2 ? "fox" : "frog");
    }
};
DESCRIBE(BenchRow)

struct RunsStage {
    // Members are made in this order, and each needs those before it: the canvas needs the runtime
    // and the list needs the canvas.
    Window* window = OffScreenWindow();
    Runtime runtime;
    Canvas* canvas = runtime.AddScene("bench").Add("canvas")->Add<Canvas>();
    Object* root = MakeList(*canvas->object);
    // Round brackets make a thousand elements, where braces would make one with the value 1000.
    std::vector<int> numbers = std::vector<int>(1000);

    static Object* MakeList(Object& parent) {
        Theme::Load(*Content::Current().Get<std::string>("theme"));  // views name its colours
        return Content::Current().Get<Template>("widgets/long_list")->Instantiate(parent);
    }
    RunsStage() {
        std::iota(numbers.begin(), numbers.end(), 1);
        Rectangle::Of(*root)->SetInsets({200, 50, 200, 50});
        Object& rows = *root->FindInTree("rows");
        Content::Current().Get<Template>("rows/run_row")->Instantiate(rows)->Add<BenchRow>();
        // Called by hand after the row is in place, so the window finds it among its children.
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

// By so many units a frame.
void ScrollAThousandRuns(benchmark::State& state) {
    RunsStage stage;
    LongList<BenchRow, int> list(*stage.root);
    list.Set(stage.numbers);
    // The opening is over before the timed loop, which leaves just the scrolling.
    stage.Frame();
    auto& view = *stage.root->Get<ScrollView>();
    float offset = 0;
    for (auto _ : state) {
        // Goes back to the top after passing 60000, which at 40 a frame takes 1501 frames. With 0
        // it stays at the top.
        offset = offset > 60000 ? 0 : offset + float(state.range(0));
        view.SetOffset({0, offset});
        stage.Frame();
    }
}
// 0 is the list at rest, to compare with 40 units a frame.
BENCHMARK(ScrollAThousandRuns)->Arg(0)->Arg(40)->Unit(benchmark::kMicrosecond);

}
}
