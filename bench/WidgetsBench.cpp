// The interface at work: a long list that scrolls, and a label that changes in every frame.

#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/controls/Button.h"
#include "engine/controls/ScrollView.h"
#include "engine/draw/TextSprite.h"
#include "engine/object/Runtime.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {
namespace {

// Sets a field through the type's description, from text. The name has to be a described one, as
// the result of FindField is used at once.
template <class T>
void Set(T* component, std::string_view field, std::string_view text) {
    component->Type().FindField(field)->setText(*component, text);
}

// Members are made in the order they stand in: the canvas is added to a scene of the runtime, so
// it has to come after it.
struct Stage {
    Window* window = OffScreenWindow();
    Runtime runtime;
    Canvas* canvas = runtime.AddScene("bench").Add("canvas")->Add<Canvas>();

    // The Rectangle is added before T, so that it is there when T arrives.
    template <class T>
    T* Add(Object& parent) {
        Object* object = Object::Make(parent);
        object->Add<Rectangle>();
        return object->Add<T>();
    }
    void Frame() { runtime.RunFrame(1 / 60.0); }
};

// Eight objects a row: panel, picture, three labels with tags and pictures, a button with its own.
ScrollView* MakeList(Stage& stage, int count) {
    // Registered before any label is made, as the third text of each row names this sprite.
    SetTextSprite("coin", {Sprite::Missing(), 1});
    auto* view = stage.Add<ScrollView>(*stage.canvas->object);
    view->Area().SetInsets({100, 50, 100, 50});
    auto* content = stage.Add<StackGroup>(*view->object);
    Set(content, "expandWidth", "true");
    content->object->Add<SizeFitter>();
    Set(&content->Area(), "place", "top wide");
    // Points to an object, so it goes through setReference and not through text as the fields
    // above.
    view->Type().FindField("content")->setReference(*view, *content->object);
    for (int n = 0; n < count; ++n) {
        auto* row = stage.Add<StyledBox>(*content->object);
        row->SetStyle("row");
        row->Area().SetHeight(76);
        Set(row->object->Add<StackGroup>(), "vertical", "false");
        auto* picture = stage.Add<Image>(*row->object);
        picture->SetSprite(Sprite::Missing());
        picture->Area().SetWidth(48);
        for (const char* text :
             {"Player <color=#B194FF>{0}</color>", "<size=75%>Level</size> {0}",
              "<sprite name=\"coin\">{0}"}) {
            auto* label = stage.Add<Label>(*row->object);
            // The row's number n takes the place of {0}, so the labels differ from row to row.
            label->SetText(text, n);
            label->Area().SetFlex({1, 0});
        }
        auto* button = stage.Add<StyledBox>(*row->object);
        button->SetStyle("button");
        button->Area().SetWidth(120);
        button->object->Add<Button>();
        stage.Add<Label>(*button->object)->SetText("Race");
    }
    for (int n = 0; n < 3; ++n) stage.Frame();
    return view;
}

// Adds up how often each label below the tree has laid out its text. The sum alone says little;
// the caller takes the difference of two.
int CountLayouts(const Object& tree) {
    std::vector<Label*> labels;
    tree.CollectInTree(labels);
    int changes = 0;
    for (Label* label : labels) changes += label->Layout().Changes();
    return changes;
}

void ListOf500Rows(benchmark::State& state, bool scrolls) {
    Stage stage;
    ScrollView* view = MakeList(stage, 500);
    float place = 1;
    auto scroll = [&] {
        // Goes down from 1 by 0.0007 a frame and jumps back to 1 near the end, which makes about
        // 1,430 frames for one pass over the list.
        if (scrolls) view->SetVerticalPosition(place = place > 0.001f ? place - 0.0007f : 1);
    };
    // Once over all of it: every letter has been drawn, every buffer has its size.
    for (int n = 0; n < 1500; ++n) {
        // Steps through 0, 0.01 … 0.99. The first hundred rounds draw a frame at each of these
        // places; the other 1,400 only set the position.
        view->SetVerticalPosition(float(n % 100) / 100);
        if (n < 100) stage.Frame();
    }
    // Both counts are taken after the warm-up, so that first-time work stays out of the results.
    int layouts = CountLayouts(*view->object);
    int64_t allocations = CountAllocations();
    for (auto _ : state) {
        scroll();
        stage.Frame();
    }
    // Allocations are given per frame, while the texts below are the total of the whole run.
    state.counters["allocations"] = double(CountAllocations() - allocations) / double(state.iterations());
    state.counters["texts set anew"] = CountLayouts(*view->object) - layouts;
}
BENCHMARK_CAPTURE(ListOf500Rows, still, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ListOf500Rows, scrolling, true)->Unit(benchmark::kMicrosecond);

void ChangingLabel(benchmark::State& state) {
    Stage stage;
    auto* label = stage.Add<Label>(*stage.canvas->object);
    double speed = 0;
    auto show = [&] {
        // Each step of 0.1 changes the one decimal shown, so the text is a new one every time.
        // After about 99 it starts again at 0.
        label->SetText("{0:0.0} u/s", speed = speed < 99 ? speed + 0.1 : 0);
        // Asked for directly, as the measured loop runs no frame that would bring the layout up to
        // date.
        label->Area().UpdateLayout();
        label->Layout();
    };
    // A cycle of speeds has about 990 steps, so 2,000 rounds show every text about twice before
    // counting starts.
    for (int n = 0; n < 2000; ++n) {
        show();
        if (n < 100) stage.Frame();
    }
    int64_t allocations = CountAllAllocations();  // shaping is the work of a library
    for (auto _ : state) show();
    state.counters["allocations"] = double(CountAllAllocations() - allocations) / double(state.iterations());
}
BENCHMARK(ChangingLabel)->Unit(benchmark::kMicrosecond);

}
}
