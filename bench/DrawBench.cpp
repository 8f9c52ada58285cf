// What drawing costs the program, apart from what the graphics side does with it.
//
// 10,000 sprites and shapes of 20 atlases and 3 blendings are in sight. `calls` are draw calls and
// `allocations` requests for memory, each a frame.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "bench/ThreadTime.h"
#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/renderers/Camera.h"
#include "engine/renderers/DrawList.h"
#include "engine/renderers/MeshRenderer.h"
#include "engine/renderers/SpriteRenderer.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {

namespace {

// Times the engine's drawing work: building the list of what is in sight, recolouring many
// sprites, making and removing a level, reading the screen back and painting widgets. Each
// benchmark has a Runtime of its own and is skipped where there is no window to draw to. Scenes
// are built before the timed loop, except where building is what is measured. These values are the
// argument of BuildFrame, from 0 to 3, and choose how much changes between two frames.
enum Moving { NOTHING, CAMERA, SOME, ALL };

void BuildFrame(benchmark::State& state) {
    if (!OffScreenWindow()) return state.SkipWithError("there are no graphics");

    Runtime runtime;
    Scene& scene = runtime.AddScene("bench");
    auto* camera = scene.Add()->Add<Camera>();
    std::vector<std::shared_ptr<const Sprite>> atlases;
    for (int n = 0; n < 20; ++n) atlases.push_back(Sprite::Whole(std::make_shared<Texture>(512, 512), 512));

    uint32_t chance = 1;
    auto random = [&](float size) {
        // A fixed seed and arithmetic that wraps at 32 bits give the same scene in every run. The
        // upper 24 bits, which a float holds exactly, become a fraction from 0 to just under 1,
        // then are centred: the first draw is 0.236, which for a size of 64 gives -16.9.
        chance = chance * 1664525u + 1013904223u;
        return (float(chance >> 8) / 16777216.0f - 0.5f) * size;
    };
    std::vector<Object*> objects;
    for (int n = 0; n < 10000; ++n) {
        Object* object = objects.emplace_back(scene.Add());
        // Places fill the view of 64 × 36 built below. Each object has a depth of its own, from
        // 500 down to about 490.
        object->SetPosition(Vector3(random(64), random(36), 500 - 0.001f * float(n)));
        Renderer* renderer;
        if (n % 2) {
            auto* sprite = object->Add<SpriteRenderer>();
            // Sprites have the odd numbers, so n is halved first to reach all 20 atlases: 1 takes
            // atlas 0, 3 takes atlas 1 and 41 takes atlas 0 again.
            sprite->SetSprite(atlases[size_t(n / 2) % 20]);
            renderer = sprite;
        } else {
            auto* mesh = object->Add<MeshRenderer>();
            // A square with a gable: two triangles fill the square and the third joins its upper
            // corners to the fifth point.
            Vector3 corners[] = {{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}, {0, 0.8f}};
            int32_t triangles[] = {0, 1, 2, 2, 3, 0, 2, 4, 3};
            mesh->GetOrMakeMesh().Set(corners, {}, {}, triangles);
            renderer = mesh;
        }
        // Blendings change after three objects, while sprites and shapes take turns, so neighbours
        // in depth often differ in kind, atlas or blending.
        renderer->SetMaterial(DrawMaterial::Plain(Blending(n / 3 % 3)));
    }

    Painter& painter = runtime.Service<Painter>();
    DrawList& list = runtime.Service<DrawList>();
    runtime.RunFrame(0);
    // Taken from one whole frame, because the timed part builds the list without painting it.
    int calls = painter.Counts().drawCalls;
    Rect view{-32, -18, 64, 36};
    auto build = [&](int frame) {
        float shift = frame % 2 ? 0.1f : 0;
        if (state.range(0) == CAMERA) view.x = -32 + shift;
        // ALL moves each object and SOME every hundredth, which makes 100 of them. Otherwise the
        // step is the full count and the loop below doesn't run.
        size_t step = state.range(0) == ALL ? 1 : state.range(0) == SOME ? 100 : objects.size();
        for (size_t n = 0; n + step <= objects.size() && step < objects.size(); n += step) {
            // Odd frames go right and even ones back left, so the objects stay about where they
            // were however long the benchmark runs.
            objects[n]->SetPosition(objects[n]->Position().XY() + Vector2(frame % 2 ? 0.1f : -0.1f, 0));
        }
        list.Refresh();
        benchmark::DoNotOptimize(list.Look(camera, view, camera->layers, 20));
    };
    int frame = 0;
    for (; frame < 100; ++frame) build(frame);  // drivers take their time to settle
    // Read after the settling frames, so what they ask for while lists grow isn't counted. `frame`
    // goes on from 100, which keeps the turns of left and right unbroken.
    int64_t before = CountAllocations();
    for (auto _ : state) build(frame++);
    state.counters["calls"] = calls;
    state.counters["allocations"] = double(CountAllocations() - before) / double(state.iterations());
}
BENCHMARK(BuildFrame)->ArgName("moving")->DenseRange(NOTHING, ALL)->Unit(benchmark::kMicrosecond);

// An editor's grid: 282 long thin sprites, recoloured and switched off and on as a whole in every frame.
void RecolorGrid(benchmark::State& state) {
    if (!OffScreenWindow()) return state.SkipWithError("there are no graphics");

    Runtime runtime;
    Scene& scene = runtime.AddScene("bench");
    auto* camera = scene.Add()->Add<Camera>();
    Object* grid = scene.Add("grid");
    auto dot = Sprite::Whole(Texture::White(), 1);
    std::vector<SpriteRenderer*> lines;
    for (int n = 0; n < 282; ++n) {
        auto* line = lines.emplace_back(Object::Make(*grid)->Add<SpriteRenderer>());
        line->SetSprite(dot);
        line->SetSize(n % 2 ? Vector2(141, 0.02f) : Vector2(0.02f, 141));
        line->object->SetLocalPosition(
            n % 2 ? Vector3(0, float(n / 2 - 70), 10) : Vector3(float(n / 2 - 70), 0, 10));
    }
    DrawList& list = runtime.Service<DrawList>();
    runtime.RunFrame(0);
    float alpha = 0;
    for (auto _ : state) {
        grid->SetActive(false);
        grid->SetActive(true);
        // The value differs from that of the frame before, so each SetColor() brings a real
        // change.
        alpha = alpha < 1 ? alpha + 0.01f : 0;
        for (SpriteRenderer* line : lines) line->SetColor(Color::White().WithAlpha(alpha));
        list.Refresh();
        benchmark::DoNotOptimize(list.Look(camera, {-32, -18, 64, 36}, camera->layers, 20));
    }
}
BENCHMARK(RecolorGrid)->Unit(benchmark::kMicrosecond);

// A large level comes into being: 100,000 sprites are made, drawn once and removed.
void MakeManySprites(benchmark::State& state) {
    if (!OffScreenWindow()) return state.SkipWithError("there are no graphics");

    Runtime runtime;
    Scene& scene = runtime.AddScene("bench");
    scene.Add()->Add<Camera>();
    runtime.Service<Painter>();
    auto dot = Sprite::Whole(Texture::White(), 1);
    for (auto _ : state) {
        Object* level = scene.Add("level");
        for (int n = 0; n < 100000; ++n) {
            auto* sprite = Object::Make(*level)->Add<SpriteRenderer>();
            sprite->SetSprite(dot);
            // A field of 400 columns and 250 rows: the first sprite is at (-200, -125) and the
            // last at (199, 124), with depths falling from 500 to about 400.
            sprite->object->SetLocalPosition(
                Vector3(float(n % 400 - 200), float(n / 400 - 125), 500 - 0.001f * float(n)));
        }
        runtime.RunFrame(0);
        level->Destroy();
        // The frame after Destroy() is timed too, so what a frame does about removed objects
        // belongs to the round that made them.
        runtime.RunFrame(0);
    }
}
BENCHMARK(MakeManySprites)->Unit(benchmark::kMillisecond);

// The shown picture as a thumbnail of 512 × 512, pixel by pixel as editors cut it out.
void SampleScreen(benchmark::State& state) {
    if (!OffScreenWindow()) return state.SkipWithError("there are no graphics");

    Runtime runtime;
    Painter& painter = runtime.Service<Painter>();
    runtime.RunFrame(0);
    Color sum;
    for (auto _ : state) {
        std::shared_ptr<Texture> screen = painter.CaptureScreen();
        for (int n = 0; n < 512 * 512; ++n) {
            // Half a pixel is added to hit the middle of each thumbnail pixel: number 513 is
            // column 1 of row 1 and reads at 1.5 / 512 both ways.
            sum = sum + screen->Sample({(float(n % 512) + 0.5f) / 512, (float(n / 512) + 0.5f) / 512});
        }
    }
    // Using the sum keeps the compiler from dropping the reads that went into it.
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(SampleScreen)->Unit(benchmark::kMillisecond);

// A full screen of widgets: 100 panels, each with a border, a picture and 40 letters.
void DrawInterface(benchmark::State& state) {
    if (!OffScreenWindow()) return state.SkipWithError("there are no graphics");

    Runtime runtime;
    Object* owner = runtime.AddScene("bench").Add();
    Painter& painter = runtime.Service<Painter>();
    Texture atlas(512, 512);
    std::vector<Glyph> text;
    // Letters 3 wide stand 3 apart, so 40 of them fill the 120 units of a panel.
    for (int n = 0; n < 40; ++n) text.push_back({{float(n) * 3, 0, 3, 6}, {0.1f, 0.1f, 0.05f, 0.1f}});
    auto picture = Sprite::Whole(Texture::White());

    BoxLook panel = BoxLook::Gradient({0.1f, 0, 0.2f, 0.8f}, {0, 0, 0.1f, 0.8f}, 12);
    panel.borderWidth = 1;
    double seconds = 0;
    int64_t allocations = 0;
    // The painter calls this within RunFrame(), so the work measures itself and leaves its results
    // in the two variables above, which must outlive the frames.
    painter.onInterface.Add(owner, [&](Painter& p) {
        int64_t before = CountAllocations();
        double start = ThreadSeconds();
        for (int n = 0; n < 100; ++n) {
            // Ten columns and ten rows cover 1280 × 720 with gaps of 8: panel 23 is in column 3 of
            // row 2, at (384, 144).
            Rect place{float(n % 10) * 128, float(n / 10) * 72, 120, 64};
            p.DrawBox(place, panel);
            p.DrawSprite({place.x + 5, place.y + 25, 30, 30}, *picture);
            p.DrawGlyphs(text, atlas, {place.x, place.y + 8});
        }
        seconds = ThreadSeconds() - start;
        allocations = CountAllocations() - before;
    });
    for (int n = 0; n < 3; ++n) runtime.RunFrame(0);
    for (auto _ : state) {
        runtime.RunFrame(0);
        // Reports the callback's own time, so the rest of the frame stays out of the result.
        state.SetIterationTime(seconds);
    }
    state.counters["calls"] = painter.Counts().drawCalls;
    state.counters["allocations"] = double(allocations);
}
BENCHMARK(DrawInterface)->UseManualTime()->Unit(benchmark::kMicrosecond);

}

}
