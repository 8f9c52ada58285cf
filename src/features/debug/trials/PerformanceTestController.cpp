/*
 * Builds one drawing trial at a time and times it: first the making of its objects, then the
 * average frame while they are on screen. SetUp maps the chosen type to a layout (Scatter or
 * Arrange) and to a maker that clones one of the source objects. The makers go through Copy, which
 * records each clone in objects, and ClearTest empties that list before the next trial.
 * MeasureFrames is a routine spread over many frames, so whatever replaces or removes the objects
 * by hand stops the running routines first. With -all, RunAll awaits one measurement after another
 * and then quits.
 */
#include "src/features/debug/trials/PerformanceTestController.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <map>
#include <numeric>

#include "engine/base/Hsv.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/data/NumberText.h"
#include "engine/object/Runtime.h"
#include "engine/platform/Application.h"
#include "engine/renderers/MeshRenderer.h"
#include "engine/renderers/SpriteRenderer.h"
#include "src/shared/game/Game.h"
#include "src/shared/graphics/GameMeshCreator.h"
#include "src/shared/graphics/GameSprite.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(PerformanceTestController)

namespace {

constexpr const char* SHAPES[] = {"square", "circle", "triangle"};
constexpr int SHAPE_COUNT = int(std::size(SHAPES)),
              TEST_COUNT = int(ENUM_ENTRIES<PerformanceTestType>.size());
constexpr float SPACING = 0.75f, RANGE = 100, SMALLEST = 0.5f, LARGEST = 4;
constexpr int MEASURED_FRAMES = 30;

// A steady clock doesn't jump when the system time is set. Its zero point is arbitrary, so the
// results mean something only as differences.
double SecondsNow() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

Color RandomColor() { return ToColor({Random::Float(0, 1), Random::Float(0, 1), Random::Float(0, 1)}); }

// The upper bound has to be exclusive: with three shapes the index may be 0, 1 or 2, and 3 would
// read past the array.
const char* RandomShape() { return SHAPES[Random::Int(0, SHAPE_COUNT)]; }

std::shared_ptr<const Sprite> ShapeSprite(const char* name) {
    return Content::Current().Get<Sprite>(GameSprite::GetAddress("shapes_decoration", name));
}

}

void PerformanceTestController::OnStart() {
    if (Application::HasArgument("-all")) {
        Run(RunAll());
    } else {
        UpdateTest();
    }
}

// --- Choosing ---------------------------------------------------------------------------------------------

std::string PerformanceTestController::Title() const { return StringUtils::NicifySlug(EnumName(type)); }

// Adding TEST_COUNT before the remainder keeps a step back from going negative: from 0 by -1 with
// 16 types it gives 15, and from 15 by 1 it gives 0. The objects of the former trial stay until
// the update is asked for.
void PerformanceTestController::Step(int by) {
    type = PerformanceTestType((int(type) + by + TEST_COUNT) % TEST_COUNT);
    ReadyForUpdate();
}

// The label of the time is hidden because it belongs to the trial set up before, not to the one
// whose title now shows.
void PerformanceTestController::ReadyForUpdate() {
    titleLabel->SetText(Title());
    timeLabel->object->SetActive(false);
    updateButton->SetActive(true);
}

void PerformanceTestController::OnClickClear() {
    // A measurement still waiting for frames would otherwise go on and log the frame time of an
    // emptied scene.
    StopRoutines();
    ClearTest();
    ReadyForUpdate();
}

void PerformanceTestController::ClearTest() {
    for (const Ref<Object>& made : objects) made->Destroy();
    objects.clear();
    cameraMovementHandler->ResetCamera();
    // This comes after the objects are destroyed, so that content which they alone used can go
    // too.
    Content::Current().ReleaseUnused();
}

void PerformanceTestController::UpdateTest() {
    // Without this, an earlier measurement would keep counting frames that draw the new trial, and
    // log them under the old name.
    StopRoutines();
    Run(MeasureFrames());
}

// Sets up the trial, and then looks at the frames that draw it. Another one may be chosen meanwhile.
Routine PerformanceTestController::MeasureFrames() {
    ClearTest();
    // The clock starts after ClearTest, so destroying the former objects isn't counted as setup.
    const double start = SecondsNow();
    SetUp(type);
    const std::string setup = "Setup: " + FormatNumber(SecondsNow() - start, "0.##");
    // The text is put together before the first wait. Step changes the type without stopping this
    // routine, and the log line must still name the trial that was measured.
    const std::string made = Title() + ": " + std::to_string(objects.size()) + " objects, " + setup + " s";
    titleLabel->SetText(Title());
    timeLabel->object->SetActive(true);
    timeLabel->SetText(setup);
    updateButton->SetActive(false);

    co_await NextFrame();  // the first one also builds what is drawn
    co_await NextFrame();
    const double firstFrame = SecondsNow();
    for (int frame = 0; frame < MEASURED_FRAMES; ++frame) co_await NextFrame();
    // The two frames before firstFrame are left out. If the 30 measured ones take 0.5 s, this
    // gives 0.5 * 1000 / 30, or about 16.7 ms.
    const double frameMillis = (SecondsNow() - firstFrame) * 1000 / MEASURED_FRAMES;
    Log::Info(made + ", frame " + FormatNumber(frameMillis, "0.0") + " ms");
}

Routine PerformanceTestController::RunAll() {
    for (int test = 0; test < TEST_COUNT; ++test) {
        type = PerformanceTestType(test);
        Routine measure = MeasureFrames();
        // Waiting for the whole measurement keeps trials from overlapping, and lets the last one
        // write its log line before the application quits.
        co_await std::move(measure);
    }
    Application::Current().Quit();
}

// --- The trials -------------------------------------------------------------------------------------------

void PerformanceTestController::SetUp(PerformanceTestType test) {
    using enum PerformanceTestType;
    using enum PerformanceTestSortType;
    const Make sprite = [this] { return MakeSprite(spriteSource); };
    const Make subObject = [this] { return MakeSprite(subObjectSource); };
    const Make newShader = [this] { return MakeSprite(newShaderSource); };
    const Make shape = [this] { return MakeShape(); };
    const Make spriteEntity = [this] { return MakeSpriteEntity(); };
    const Make mesh = [this] { return MakeMesh(); };
    // The entries capture the makers above by reference, which holds because the chosen one runs
    // before this method returns. A new type needs an entry here, or at() throws.
    const std::map<PerformanceTestType, std::function<void()>> TEST_FUNCTIONS{
        {SPRITE_1, [&] { Copy(spriteSource)->Get<SpriteRenderer>()->SetColor(RandomColor()); }},
        {SPRITE_1000, [&] { Scatter(1000, sprite); }},
        {SPRITE_100000, [&] { Scatter(largeAmount, sprite); }},
        {SPRITE_SHAPES_100000, [&] { Scatter(largeAmount, shape); }},
        {SPRITE_ENTITIES_100000, [&] { Scatter(largeAmount, spriteEntity); }},
        {GRID_RANDOM, [&] { Arrange(NONE, false, sprite); }},
        {GRID_ORDERED, [&] { Arrange(ORDER_IN_LAYER, false, sprite); }},
        {GRID_RANDOM_SHAPES, [&] { Arrange(NONE, false, shape); }},
        {GRID_ORDERED_SHAPES, [&] { Arrange(ORDER_IN_LAYER, false, shape); }},
        {GRID_ORDERED_SUB_GAME_OBJECT, [&] { Arrange(ORDER_IN_LAYER, false, subObject); }},
        {GRID_ORDERED_NEW_SHADER, [&] { Arrange(ORDER_IN_LAYER, false, newShader); }},
        {GRID_ORDERED_NEW_SHADER_Z_POS, [&] { Arrange(Z_POS, false, newShader); }},
        {GRID_ORDERED_MESH, [&] { Arrange(ORDER_IN_LAYER, false, mesh); }},
        {GRID_ORDERED_MESH_Z_POS, [&] { Arrange(Z_POS, false, mesh); }},
        {GRID_SHUFFLE_ORDERED_MESH, [&] { Arrange(ORDER_IN_LAYER, true, mesh); }},
        {GRID_SHUFFLE_ORDERED_MESH_Z_POS, [&] { Arrange(Z_POS, true, mesh); }}};
    TEST_FUNCTIONS.at(test)();
}

// Positions fall in a square of 200 by 200 units, so 100000 objects come to about 2.5 centres per
// square unit and overlap heavily. Depth is 0 and the order in the layer stays that of the source.
void PerformanceTestController::Scatter(int count, const Make& make) {
    for (int n = 0; n < count; ++n) {
        Object& made = *make();
        made.SetPosition(Vector3(Random::Float(-RANGE, RANGE), Random::Float(-RANGE, RANGE), 0));
        made.SetLocalScale(Vector3(Random::Float(SMALLEST, LARGEST), Random::Float(SMALLEST, LARGEST), 1));
        made.SetAngle(Random::Float(0, 360));
    }
}

// Lays objects out in a square grid, where the cell number decides both the place and the order or
// depth. Shuffling changes just the sequence in which cells are filled, so the picture is the same
// but creation order no longer agrees with drawing order.
void PerformanceTestController::Arrange(PerformanceTestSortType sortType, bool isShuffled, const Make& make) {
    // The root is cut to a whole number: 100000 gives a side of 316 and so 99856 objects. An
    // amount of 0 still gives one cell.
    const int side = std::max(1, int(std::sqrt(float(largeAmount))));
    std::vector<int32_t> cells(size_t(side) * size_t(side));
    std::iota(cells.begin(), cells.end(), 0);
    if (isShuffled) cells = Random::Shuffled(std::move(cells));
    // Centres the grid roughly on the origin. With a side of 316 the corner is -118.5, and cell
    // 317, in column 1 of row 1, lies at -117.75 on both axes.
    const float corner = -float(side) * SPACING / 2;
    for (const int32_t cell : cells) {
        Object& made = *make();
        const float depth = sortType == PerformanceTestSortType::Z_POS ? Game::GetZPos(cell) : 0;
        made.SetPosition(
            Vector3(corner + SPACING * float(cell % side), corner + SPACING * float(cell / side), depth));
        if (sortType != PerformanceTestSortType::ORDER_IN_LAYER) continue;
        std::vector<Renderer*> renderers;
        made.CollectInTree(renderers);
        // An object may hold several renderers in its tree, and all of them take the number of its
        // cell.
        for (Renderer* renderer : renderers) renderer->SetOrder(cell);
    }
}

// Clones a source under the common parent and switches the clone on, whatever the state of the
// source. The entry in objects is what lets ClearTest destroy it and the log count it.
Object* PerformanceTestController::Copy(const Ref<Object>& source) {
    Object* made = source->Clone(*parentTransform);
    made->SetActive(true);
    objects.push_back(made);
    return made;
}

Object* PerformanceTestController::MakeSprite(const Ref<Object>& source) {
    Object* made = Copy(source);
    // The search covers the tree, so the same maker serves sources whose renderer sits on a child.
    auto& renderer = *made->GetInTree<SpriteRenderer>();
    renderer.SetSprite(ShapeSprite(RandomShape()));
    renderer.SetColor(RandomColor());
    return made;
}

Object* PerformanceTestController::MakeShape() {
    const Ref<Object>* sources[] = {&squareShapeSource, &circleShapeSource, &triangleShapeSource};
    // The index runs up to SHAPE_COUNT, so this array needs as many sources as SHAPES has names.
    return Copy(*sources[Random::Int(0, SHAPE_COUNT)]);
}

Object* PerformanceTestController::MakeSpriteEntity() {
    Object* made = Copy(spriteEntitySource);
    auto& sprite = *made->GetInTree<GameSprite>();
    sprite.Initialize("shapes_decoration", RandomShape());
    sprite.spriteRenderer->SetColor(RandomColor());
    return made;
}

Object* PerformanceTestController::MakeMesh() {
    Object* made = Copy(meshSource);
    Mesh& mesh = made->Get<MeshRenderer>()->GetOrMakeMesh();
    // The colour goes into the mesh as it is built, where the sprite makers set it on the
    // renderer.
    const Color color = RandomColor();
    switch (Random::Int(0, SHAPE_COUNT)) {
        case 0:
            GameMeshCreator::CreateSquareMesh(color, {}, 1, 1, {}, mesh);
            break;
        case 1:
            GameMeshCreator::CreateCircleMesh(color, {}, 0.5f, 0.5f, 16, 360, {}, mesh);
            break;
        default:
            GameMeshCreator::CreateTriangleMesh(color, {}, {}, mesh);
    }
    return made;
}

}
