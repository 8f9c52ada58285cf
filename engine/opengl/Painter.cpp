/*
 * Draws frames in three phases of the runtime: INPUT passes the window's size on to Display, DRAW
 * fills an off-screen target, and PRESENT shows that target in the window. In DRAW the cameras
 * come first and the target is resolved; then overlays and interface are collected as triangles in
 * one layer between Open and Close, and Close draws them over the resolved picture. The public
 * drawing calls reach that layer through Parts::Add, which applies the top of the state stack,
 * cuts to the clip and hands a batch to the plan; outside of Open and Close they add nothing.
 * Targets and buffers belong to one graphics number, and Prepare drops them when it changes.
 */
#include "engine/opengl/Painter.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/base/FixedMath.h"
#include "engine/base/Log.h"
#include "engine/draw/Display.h"
#include "engine/draw/VertexFlags.h"
#include "engine/object/Runtime.h"
#include "engine/opengl/Graphics.h"
#include "engine/opengl/Window.h"
#include "engine/renderers/Camera.h"
#include "engine/renderers/CameraShake.h"
#include "engine/renderers/DrawList.h"
#include "engine/renderers/Renderer.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/TransitionOverlay.h"

namespace Brastel {

BoxLook BoxLook::Plain(Color color, float radius) { return {color, std::nullopt, radius}; }
BoxLook BoxLook::Gradient(Color top, Color bottom, float radius) { return {top, bottom, radius}; }
BoxLook BoxLook::Soft(Color color, float radius, float softness) {
    BoxLook look = Plain(color, radius);
    look.softness = softness;
    return look;
}

namespace {

constexpr int BLUR_HALVES = 4;     // how often the picture is halved for the blur
constexpr int TARGETS_KEPT = 120;  // frames for which an unused picture waits for its next use

// The axes are the columns, so a positive angle turns the x axis towards the y axis: 90 degrees
// makes it (0, 1). The turn comes before the move to `origin`.
Matrix Turned(Vector2 origin, float degrees) {
    float turn = degrees * FixedMath::DEGREES_TO_RADIANS, sine = std::sin(turn), cosine = std::cos(turn);
    return {{cosine, sine}, {-sine, cosine}, {0, 0, 1}, Vector3(origin)};
}

std::array<Vector2, 4> CornersOf(Vector2 min, Vector2 max) {
    return {min, {max.x, min.y}, max, {min.x, max.y}};
}

// A share of 0 gives `a`, 1 gives `b`. Only place, texture coordinates and first colour are mixed;
// whatever else a vertex holds is taken from `a`. Equal colours skip the way through floats and
// back.
Vertex Between(const Vertex& a, const Vertex& b, float share) {
    Vertex mixed = a;
    auto mix = [share](float from, float to) { return from + (to - from) * share; };
    mixed.x = mix(a.x, b.x);
    mixed.y = mix(a.y, b.y);
    mixed.u = mix(a.u, b.u);
    mixed.v = mix(a.v, b.v);
    if (a.color != b.color) mixed.color = ToHalf(Lerp(FromHalf(a.color), FromHalf(b.color), share));
    return mixed;
}

// The interface while a frame of it is put together.
struct Layer {
    Geometry geometry;
    BatchPlan plan;
    // The indices in the order of drawing, which plan.Finish writes from those of `geometry` when
    // the layer is closed.
    std::vector<uint32_t> indices;
    bool isOpen = false;
};

// One entry of the stack that Push and Pop work on. The matrix leads from the caller's places to
// window pixels; the clip is already in window pixels and upright, whatever the matrix.
struct State {
    Matrix matrix;
    Vector2 clipMin, clipMax;
    float alpha = 1;
    Blending blending = Blending::ALPHA;
};

struct SpareTarget {
    std::unique_ptr<RenderTarget> target;
    // Equal to Parts::frame while the target is taken; any other value means it is free.
    int64_t lastFrame;
    int samples;
};

}

struct Painter::Parts {
    // The phase work keeps `this`, so a Parts has to stay at one address, which the unique_ptr in
    // Painter gives it.
    explicit Parts(Painter& painter) : painter(painter), list(Runtime::Current().Service<DrawList>()) {
        Runtime& runtime = Runtime::Current();
        runtime.AddPhaseWork(FramePhase::INPUT, [] {
            Window* window = Window::Current();
            if (window && !window->IsOffScreen()) Display::SetSize(window->PixelSize());
        });
        runtime.AddPhaseWork(FramePhase::DRAW, [this] { DrawFrame(); });
        runtime.AddPhaseWork(FramePhase::PRESENT, [this] { Present(); });
        // Current() reads the last state, so one has to exist even before the first Open.
        states.emplace_back();
    }

    // --- Targets
    bool Prepare();
    void WatchSpeed();
    RenderTarget& TakeTarget(Vector2Int size, int samples);

    // --- The world
    void DrawFrame();
    void DrawWorld(const Camera& camera, float aspect, Vector2Int corner, Vector2Int size);
    RenderTarget& Photograph(const Camera& camera, Vector2Int size);
    void Present();
    void RefreshBlur();

    // --- The interface
    State& Current() { return states.back(); }
    void Open(Vector2Int size);
    void Close();  // draws it into the target that is bound
    template <class Call>
    void Add(Call&& call);
    void Cut(size_t firstIndex);
    Paint PaintWith(Color color);
    void FillWith(Geometry& geometry, const RenderTarget& target, Vector2Int size);
    void AddBox(Geometry& geometry, Rect place, const BoxLook& look);
    void AddHole(
        const std::array<Vector2, 4>& corners, const Matrix& box, Vector2 size, float radius, Color color);
    void AddPicture(Rect place, const RenderTarget& target, Vector2Int size, float radius);

    Painter& painter;
    DrawList& list;
    // The graphics number for which the targets and the stream were made, compared before they are
    // used.
    int graphics = 0;
    // Counts drawn frames only: while the window is hidden it stands still, and spare targets
    // don't age.
    int64_t frame = 0;
    int samples = Graphics::SAMPLES;
    float frameTime = 0;  // in the middle
    std::unique_ptr<RenderTarget> screen;
    std::vector<SpareTarget> targets;
    std::unique_ptr<VertexArray> stream;
    Layer layer;
    std::vector<State> states;
    DrawCounts counts;
    std::vector<uint32_t> cutIndices;  // scratch
    std::vector<LinePoint> line;
    std::vector<Vector3> places;

    bool blur = true;
    float blurRate = 30;
    double blurTime = 0;   // when the picture was made
    double glassTime = 0;  // when it was last drawn
    // Each half the size of the one before, the first half the size of the screen. The first also
    // holds the finished blur.
    std::vector<std::unique_ptr<RenderTarget>> blurs;
};

Painter::Painter() : parts(std::make_unique<Parts>(*this)) {}
Painter::~Painter() = default;

bool Painter::CanDraw() const { return Graphics::Current() != nullptr; }
const DrawCounts& Painter::Counts() const { return parts->counts; }

// --- Targets ----------------------------------------------------------------------------------------------

bool Painter::Parts::Prepare() {
    if (!Graphics::Current()) return false;
    if (graphics != GraphicsNumber()) {
        graphics = GraphicsNumber();
        // These were made for the graphics before and are of no use to the new one. The screen
        // stays null here, and DrawFrame makes it at the size it needs.
        screen = nullptr;
        targets.clear();
        blurs.clear();
        stream = std::make_unique<VertexArray>();
    }
    return true;
}

// Smooth edges of the world are the first thing to go where drawing is slow, as without a graphics card.
void Painter::Parts::WatchSpeed() {
    Window* window = Window::Current();
    // With one sample there is nothing left to give up, so the watch ends there and smoothing does
    // not come back by itself.
    if (samples == 1 || !window || window->IsOffScreen()) return;
    // One and a half refreshes, but at least 22 ms: 25 ms at 60 Hz, 50 ms at 30 Hz, and 22 ms at
    // 144 Hz, where 1.5 refreshes would be only about 10 ms.
    float slow = std::max(1.5f / float(window->RefreshRate()), 1 / 45.0f);
    // A running mean that takes a hundredth of each new frame. The cap keeps a single long hitch,
    // such as loading, from counting for more than two slow frames. As the mean starts at 0, it
    // needs at least 69 frames to reach the limit.
    frameTime += (std::min(GetClock().unscaledDeltaTime, 2 * slow) - frameTime) * 0.01f;
    if (frameTime < slow) return;
    Log::Info("drawing is slow: edges in the world are no longer smoothed");
    samples = 1;
    // DrawFrame makes a new one with a single sample right after this.
    screen = nullptr;
}

// Hands out a target with at least `size` pixels that nobody else gets in this frame. The picture
// fills only its lower left part, so users must keep to `size`. The reference stays good when the
// list grows, since the list holds pointers.
RenderTarget& Painter::Parts::TakeTarget(Vector2Int size, int samples) {
    // Rounded up, so that what grows and shrinks finds one that is there.
    Vector2Int room{(size.x + 63) / 64 * 64, (size.y + 63) / 64 * 64};
    for (SpareTarget& spare : targets) {
        if (spare.lastFrame == frame || spare.samples != samples || !(spare.target->Size() == room)) continue;
        spare.lastFrame = frame;
        return *spare.target;
    }
    targets.push_back({std::make_unique<RenderTarget>(room, samples), frame, samples});
    return *targets.back().target;
}

// --- The world --------------------------------------------------------------------------------------------

void Painter::Parts::DrawWorld(const Camera& camera, float aspect, Vector2Int corner, Vector2Int size) {
    Graphics& gl = *Graphics::Current();
    gl.SetPart(corner, size);
    // Cleared before the check of the height, so a camera without a usable size still shows its
    // background.
    if (camera.clears) gl.Clear(camera.background);
    float half = camera.HalfHeight();
    // Written this way round, the test also catches a height that is not a number.
    if (!(half > 0) || !std::isfinite(half)) return;

    Matrix place = SmoothMotion::DrawnMatrix(camera.GetObject());
    ShakeOffset shake;
    if (auto* receiver = camera.Get<ShakeReceiver>(); receiver && receiver->IsEnabled())
        shake = receiver->Offset();
    Projection projection{place.origin.XY() + shake.way, {half * aspect, half}, camera.GetObject().Right()};
    if (shake.angle != 0) projection.right = Turned({}, shake.angle).Direction(projection.right);

    // Half the width and half the height of the view as arrows in the world. Their absolute parts
    // add up to the upright box around the turned view: 8 by 4.5 turned by 90 degrees reaches 4.5
    // sideways and 8 upwards.
    Vector2 right = projection.right * projection.halfSize.x;
    Vector2 up = Vector2(-projection.right.y, projection.right.x) * projection.halfSize.y;
    Vector2 reach{std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)};
    Vector2 min = projection.center - reach;
    // The last argument is the number of pixels for one unit of the world: 720 pixels for a half
    // height of 4.5 give 80.
    DrawList::View view = list.Look(
        &camera, {min.x, min.y, reach.x * 2, reach.y * 2}, camera.layers, float(size.y) / (2 * half));
    gl.Draw(view.array, view.batches, projection);
}

static void DrawOver(Painter& painter, const TransitionOverlay& overlay) {
    if (overlay.part == CoverPart::NONE || overlay.opacity <= 0) return;
    Rect view = overlay.View();
    painter.Push();
    // Keeps a cover that slides by its offset from showing outside of its own view.
    painter.Clip(view);
    Color faded = overlay.color.WithAlpha(overlay.color.a * overlay.opacity);
    if (overlay.part == CoverPart::FULL) {
        painter.DrawBox(
            {view.x + overlay.offset.x, view.y + overlay.offset.y, view.width, view.height},
            BoxLook::Plain(faded));
    } else {
        Vector2 hole = overlay.holeSize;
        bool round = overlay.part == CoverPart::CIRCLE;
        // A round hole gets half of its larger side as radius and is not turned. Once the hole has
        // shrunk to nothing, AddHole covers the whole view.
        painter.DrawCover(
            view, view.Center(), hole, round ? std::max(hole.x, hole.y) * 0.5f : 0,
            round ? 0 : overlay.holeAngle, faded);
    }
    painter.Pop();
}

// Nobody sees a minimised window.
static bool IsHidden(const Window* window) { return window && !window->IsOffScreen() && !window->IsShown(); }

// The order matters: the cameras need the refreshed list, the blur needs the resolved world, and
// the interface can be drawn only after its listeners have added everything.
void Painter::Parts::DrawFrame() {
    if (IsHidden(Window::Current()) || !Prepare()) return;
    Graphics& gl = *Graphics::Current();
    // This also frees every target taken in the frame before, as TakeTarget compares with this
    // number.
    ++frame;
    std::erase_if(
        targets, [this](const SpareTarget& spare) { return frame - spare.lastFrame > TARGETS_KEPT; });
    gl.counts = {};
    WatchSpeed();
    Vector2Int size = Display::Size();
    if (!screen || !(screen->Size() == size)) screen = std::make_unique<RenderTarget>(size, samples);

    list.Refresh();
    screen->Bind();
    gl.SetPart({0, 0}, size);
    // Shows wherever no camera's viewport reaches.
    gl.Clear(Color::Black());
    for (const Camera* camera : list.Cameras()) {
        Rect pixels = camera->ViewportInPixels();
        // Both edges are rounded, not the corner and the width, so neighbours share an edge. With
        // 101 pixels split at 50.5, the left view ends at 51 and the right one starts there,
        // without gap or overlap.
        Vector2Int corner{int(std::lround(pixels.x)), int(std::lround(pixels.y))};
        Vector2Int end{int(std::lround(pixels.x + pixels.width)), int(std::lround(pixels.y + pixels.height))};
        if (end.x <= corner.x || end.y <= corner.y) continue;
        DrawWorld(*camera, camera->Aspect(), corner, {end.x - corner.x, end.y - corner.y});
    }
    screen->Resolve();

    Open(size);
    // Added before the interface, so that transitions cover the world but lie behind the widgets.
    for (const TransitionOverlay* overlay : TransitionOverlay::Shown()) DrawOver(painter, *overlay);
    painter.onInterface.Raise(painter);
    // Bound only now, because DrawGlass and DrawCamera bind targets of their own while the
    // listeners run.
    screen->BindResolved();
    Close();
    counts = gl.counts;
}

void Painter::Parts::Present() {
    Window* window = Window::Current();
    // After a change of graphics the old screen must not be shown; the next drawn frame makes a
    // new one.
    if (!window || IsHidden(window) || !screen || graphics != GraphicsNumber()) return;
    screen->ShowInWindow(window->PixelSize());
    window->Present();
}

// Leaves its own target bound, so callers have to bind again before they draw elsewhere. The
// aspect comes from `size`, not from the camera's viewport.
RenderTarget& Painter::Parts::Photograph(const Camera& camera, Vector2Int size) {
    RenderTarget& target = TakeTarget(size, Graphics::SAMPLES);
    target.Bind();
    Graphics& gl = *Graphics::Current();
    // The whole target is cleared, not just `size`, since it may be larger and still hold an
    // earlier picture.
    gl.SetPart({0, 0}, target.Size());
    gl.Clear(Color::Clear());
    DrawWorld(camera, float(size.x) / float(size.y), {0, 0}, size);
    target.Resolve();
    return target;
}

Picture Painter::CaptureCamera(const Camera& camera, Vector2Int size) {
    if (!parts->Prepare() || size.x < 1 || size.y < 1) return {};
    // A capture may come outside of DrawFrame, so the list is brought up to date here.
    parts->list.Refresh();
    RenderTarget& target = parts->Photograph(camera, size);
    Bytes pixels = target.Read(size);
    // It is free again at once: many captures may come in one frame.
    auto spare =
        std::ranges::find(parts->targets, &target, [](const SpareTarget& s) { return s.target.get(); });
    // A number other than that of this frame marks the target as free. That is possible here
    // because the pixels have been read back already.
    --spare->lastFrame;
    return Texture(size, std::move(pixels)).Read();
}

// Gives null before the first drawn frame and after a change of graphics.
std::shared_ptr<Texture> Painter::CaptureScreen() const {
    if (!parts->screen || parts->graphics != GraphicsNumber()) return nullptr;
    Vector2Int size = parts->screen->Size();
    return std::make_shared<Texture>(size, parts->screen->Read(size));
}

// --- Blur -------------------------------------------------------------------------------------------------

void Painter::SetBlur(bool on) { parts->blur = on; }
void Painter::SetBlurRefreshRate(float perSecond) { parts->blurRate = perSecond; }

void Painter::Parts::RefreshBlur() {
    double now = GetClock().realTime;
    Vector2Int size = screen->Size(), largest{std::max(size.x / 2, 1), std::max(size.y / 2, 1)};
    bool fits = !blurs.empty() && blurs[0]->Size() == largest;
    // A panel that appears refreshes the blur at once, whatever the rate.
    bool wasShown = glassTime >= now - double(GetClock().unscaledDeltaTime) * 1.5;
    glassTime = now;
    // The test for 0 comes first and so guards the division. At a rate of 30 a picture serves for
    // 33 ms, about two frames at 60 a second.
    if (fits && wasShown && (blurRate <= 0 || now - blurTime < 1 / blurRate)) return;
    blurTime = now;
    if (!fits) {
        blurs.clear();
        for (int n = 1; n <= BLUR_HALVES; ++n) {
            // A screen of 1920 x 1080 gives 960 x 540, 480 x 270, 240 x 135 and 120 x 67. No side
            // falls below one pixel.
            Vector2Int part{std::max(size.x >> n, 1), std::max(size.y >> n, 1)};
            blurs.push_back(std::make_unique<RenderTarget>(part, 1));
        }
    }
    Graphics& gl = *Graphics::Current();
    // Until Close the screen holds only the world, so glass doesn't show panels that lie under it.
    const RenderTarget* source = screen.get();
    auto step = [&](const RenderTarget& target) {
        gl.Blur(source->Page(), source->Size(), target, 1);
        source = &target;
    };
    // Down through all sizes, then up again from the last but one to the first: seven passes, each
    // reading what the one before wrote. The result ends in blurs[0], where DrawGlass takes it.
    for (const auto& target : blurs) step(*target);
    for (size_t n = blurs.size() - 1; n-- > 0;) step(*blurs[n]);
}

bool Painter::DrawGlass(Rect place, float radius, Color veil) {
    if (!parts->blur) return false;
    // Answers true although nothing is drawn: the blur is on, so the caller needs no replacement.
    if (!parts->layer.isOpen) return true;
    parts->RefreshBlur();
    const RenderTarget& picture = *parts->blurs[0];
    parts->Add([&](Geometry& geometry) {
        Paint paint;
        paint.color.a = parts->Current().alpha;
        paint.tint = veil;
        geometry.SetPaint(paint);
        parts->FillWith(geometry, picture, picture.Size());
        geometry.sample.flags |= VertexFlags::BEHIND;
        parts->AddBox(geometry, place, BoxLook::Plain(Color::White(), radius));
    });
    return true;
}

// --- State of the interface -------------------------------------------------------------------------------

void Painter::Push() { parts->states.push_back(parts->Current()); }

void Painter::Pop() {
    // The lowest state stays, so one Pop too many does nothing.
    if (parts->states.size() > 1) parts->states.pop_back();
}

// `inner` is applied first and the matrix so far after it, so nested calls work from the inside
// out.
void Painter::Transform(const Matrix& inner) { parts->Current().matrix = parts->Current().matrix * inner; }
void Painter::Fade(float alpha) { parts->Current().alpha *= alpha; }
void Painter::SetBlending(Blending value) { parts->Current().blending = value; }

// Under a turned matrix this clips to the upright box around the turned place, which is larger
// than the place itself.
void Painter::Clip(Rect place) {
    State& state = parts->Current();
    // Starting from the opposite ends of the old clip keeps the new one from turning inside out.
    // With a clip from 0 to 100 and a place from 150 to 200, min stays 100 and the clip becomes
    // 100 to 100, which is empty.
    Vector2 min = state.clipMax, max = state.clipMin;
    for (Vector2 corner : CornersOf(place.Min(), place.Max())) {
        Vector2 at = state.matrix.Point(corner);
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    state.clipMin = {std::max(state.clipMin.x, min.x), std::max(state.clipMin.y, min.y)};
    state.clipMax = {std::min(state.clipMax.x, max.x), std::min(state.clipMax.y, max.y)};
}

// --- A frame ----------------------------------------------------------------------------------------------

void Painter::Parts::Open(Vector2Int size) {
    layer.isOpen = true;
    layer.geometry.Clear();
    const Vector2 extent{float(size.x), float(size.y)};
    layer.plan.Begin({0, 0, extent.x, extent.y});
    // A fresh stack for each frame, so a Push without its Pop doesn't reach into the next one.
    states = {State{.clipMin = {}, .clipMax = extent}};
}

void Painter::Parts::Close() {
    layer.isOpen = false;
    layer.plan.Finish(layer.geometry.indices, layer.indices);
    if (layer.indices.empty()) return;
    stream->WriteVertices(layer.geometry.vertices);
    stream->WriteIndices(layer.indices);
    Graphics& gl = *Graphics::Current();
    // Photograph may have left the part of a smaller picture in force.
    gl.SetPart({0, 0}, screen->Size());
    const Vector2 window{float(screen->Size().x), float(screen->Size().y)}, half = window * 0.5f;
    // Turns a window pixel into a fraction of the window: 960 of 1920 becomes 0.5.
    gl.screenFactor = {1 / window.x, 1 / window.y};
    gl.screenOffset = {};
    // Centre and half size are both half the window, which puts pixel (0, 0) in the lower left
    // corner.
    gl.Draw(*stream, layer.plan.Batches(), {half, half});
}

// --- Adding -----------------------------------------------------------------------------------------------

// Lets `call` write triangles, cuts them to the clip and puts them in their place among the others.
template <class Call>
void Painter::Parts::Add(Call&& call) {
    if (!layer.isOpen) return;
    Geometry& geometry = layer.geometry;
    size_t firstVertex = geometry.vertices.size(), firstIndex = geometry.indices.size();
    const State& state = Current();
    // Each call starts with a fresh state and ends as one piece in the plan, so `call` can't mix
    // two textures or blendings.
    geometry.state = {};
    geometry.SetMatrix(state.matrix);
    call(geometry);

    Vector2 min{INFINITY, INFINITY}, max{-INFINITY, -INFINITY};
    for (size_t n = firstVertex; n < geometry.vertices.size(); ++n) {
        const Vertex& vertex = geometry.vertices[n];
        min = {std::min(min.x, vertex.x), std::min(min.y, vertex.y)};
        max = {std::max(max.x, vertex.x), std::max(max.y, vertex.y)};
    }
    Vector2 clipMin = state.clipMin, clipMax = state.clipMax;
    // If `call` wrote nothing, the bounds are still infinite and this holds as well. The buffers
    // then go back to their length before the call.
    if (!(min.x < clipMax.x && min.y < clipMax.y && max.x > clipMin.x && max.y > clipMin.y)) {
        geometry.vertices.resize(firstVertex);
        geometry.indices.resize(firstIndex);
        return;
    }
    // Most things lie wholly inside the clip and skip the cut.
    if (min.x < clipMin.x || min.y < clipMin.y || max.x > clipMax.x || max.y > clipMax.y) Cut(firstIndex);
    if (geometry.state.program == 1 && geometry.Detail(firstIndex) > SMALL_PICTURE)
        geometry.state.program = 2;
    layer.plan.Add(
        geometry.state, min, max, uint32_t(firstIndex), uint32_t(geometry.indices.size() - firstIndex));
}

// Cuts the triangles from that index on to the clip.
void Painter::Parts::Cut(size_t firstIndex) {
    Geometry& geometry = layer.geometry;
    // The upper limits are stored negated, so that one formula serves all four sides: it gives the
    // distance to the side, positive inside. For a right limit of 100, x = 130 gives -130 + 100 =
    // -30.
    const float sides[4] = {
        Current().clipMin.x, Current().clipMin.y, -Current().clipMax.x, -Current().clipMax.y};
    auto inside = [&](const Vertex& vertex, int side) {
        float place = side % 2 ? vertex.y : vertex.x;
        return (side < 2 ? place : -place) - sides[side];
    };
    // Set aside first, because the cut triangles are written over the same stretch of indices.
    cutIndices.assign(geometry.indices.begin() + std::ptrdiff_t(firstIndex), geometry.indices.end());
    geometry.indices.resize(firstIndex);
    for (size_t n = 0; n < cutIndices.size(); n += 3) {
        // Each of the four sides adds at most one corner to a convex shape, so a triangle grows to
        // seven at most.
        std::array<Vertex, 8> shape, cut;
        size_t count = 3;
        bool whole = true;
        for (size_t corner = 0; corner < 3; ++corner) {
            shape[corner] = geometry.vertices[cutIndices[n + corner]];
            for (int side = 0; side < 4; ++side) whole &= inside(shape[corner], side) >= 0;
        }
        // Such a triangle keeps its indices and goes on sharing vertices with its neighbours.
        if (whole) {
            for (size_t corner = 0; corner < 3; ++corner) geometry.indices.push_back(cutIndices[n + corner]);
            continue;
        }
        // Cuts the shape by one side after the other, each working on what the last one left. A
        // corner inside is kept, and an edge that crosses adds the crossing point.
        for (int side = 0; side < 4 && count > 0; ++side) {
            size_t kept = 0;
            for (size_t corner = 0; corner < count; ++corner) {
                const Vertex &from = shape[corner], &to = shape[(corner + 1) % count];
                float a = inside(from, side), b = inside(to, side);
                if (a >= 0) cut[kept++] = from;
                // The signs differ here, so a - b is not zero. An edge from x = 70 to 130 at a
                // limit of 100 has a = 30 and b = -30, which puts the cut at a share of 0.5.
                if ((a >= 0) != (b >= 0)) cut[kept++] = Between(from, to, a / (a - b));
            }
            shape = cut;
            count = kept;
        }
        auto first = uint32_t(geometry.vertices.size());
        for (size_t corner = 0; corner < count; ++corner) geometry.vertices.push_back(shape[corner]);
        // The rest is convex and becomes a fan around its first corner: five corners give three
        // triangles, fewer than three give none.
        for (uint32_t corner = 2; corner < count; ++corner) {
            geometry.indices.insert(geometry.indices.end(), {first, first + corner - 1, first + corner});
        }
    }
}

Paint Painter::Parts::PaintWith(Color color) {
    Paint paint;
    paint.color = color.WithAlpha(color.a * Current().alpha);
    paint.blending = Current().blending;
    return paint;
}

// The picture of a target in place of a texture.
void Painter::Parts::FillWith(Geometry& geometry, const RenderTarget& target, Vector2Int size) {
    // Both callers do this after SetPaint, so that these values stand.
    geometry.state.page = target.Page();
    geometry.state.program = 1;
    // In pixels, and `size` may be less than the target: a picture of 100 x 30 lies in a target of
    // 128 x 64.
    geometry.sample.area = {0, 0, uint16_t(size.x), uint16_t(size.y)};
    geometry.sample.layer = 0;
    geometry.sample.flags |= VertexFlags::TEXTURE;
}

// A box in the paint in force; of the look its shape and the lower colour.
void Painter::Parts::AddBox(Geometry& geometry, Rect place, const BoxLook& look) {
    if (!(place.width > 0) || !(place.height > 0)) return;
    // Window pixels for one unit of the matrix, measured along its x axis.
    float unit = Current().matrix.xAxis.XY().Length();
    // The quad is larger than the box, so that the outer half of a soft edge, or one pixel of a
    // crisp one, has room. At two pixels a unit the crisp margin is 0.5.
    float margin = std::max(look.softness * 0.5f, unit > 0 ? 1 / unit : 0);
    // A box of 200 x 40 with a radius of 50 gets 20, which makes a pill.
    float radius = std::min(look.radius, std::min(place.width, place.height) * 0.5f);
    // One number holds either edge: negative for softness, positive for a border. A soft box
    // therefore has no border.
    float edge = look.softness > 0 ? -look.softness : look.borderWidth;
    geometry.sample.shape = {place.width * 0.5f, place.height * 0.5f, radius, edge};
    geometry.sample.flags |= VertexFlags::BOX;
    // The coordinates grow with the quad, so 0 to 1 still spans the box itself: a margin of 1 on a
    // width of 100 runs from -0.01 to 1.01.
    float x = margin / place.width, y = margin / place.height;
    geometry.AddQuad(
        {place.x - margin, place.y - margin, place.width + 2 * margin, place.height + 2 * margin},
        {-x, -y, 1 + 2 * x, 1 + 2 * y});
    if (!look.bottomColor) return;
    HalfColor bottom = ToHalf(look.bottomColor->WithAlpha(look.bottomColor->a * Current().alpha));
    // Relies on AddQuad having just added four vertices with the two lower ones first.
    for (size_t corner = 4; corner > 2; --corner)
        geometry.vertices[geometry.vertices.size() - corner].color = bottom;
}

void Painter::DrawBox(Rect place, const BoxLook& look) {
    parts->Add([&](Geometry& geometry) {
        Paint paint = parts->PaintWith(look.color);
        // The border's colour travels in the paint's second colour and fades with the rest.
        paint.gradientColor = look.borderColor.WithAlpha(look.borderColor.a * parts->Current().alpha);
        if (look.picture) {
            paint.texture = look.picture->texture.get();
            paint.part = look.picture->area;
        }
        geometry.SetPaint(paint);
        parts->AddBox(geometry, place, look);
    });
}

// Everything between the corners but a box, whose matrix leads from its middle to the window.
void Painter::Parts::AddHole(
    const std::array<Vector2, 4>& corners, const Matrix& box, Vector2 size, float radius, Color color) {
    Add([&](Geometry& geometry) {
        // The corners are window pixels already, so the matrix that Add has set must not be
        // applied again.
        geometry.SetMatrix({});
        geometry.SetPaint(PaintWith(color));
        // Without a size there is no hole, and the plain quad covers everything. It also keeps the
        // divisions below from meeting a zero.
        bool open = size.x > 0 && size.y > 0;
        if (open) {
            geometry.sample.shape = {
                size.x * 0.5f, size.y * 0.5f, std::min(radius, std::min(size.x, size.y) * 0.5f), 0};
            geometry.sample.flags |= VertexFlags::BOX | VertexFlags::HOLE;
        }
        geometry.AddQuad(corners, {});
        if (!open) return;
        Matrix toBox = box.Inverse();
        // Gives each corner its place relative to the hole, where 0 to 1 is inside: for a width of
        // 200, a corner 300 to the left of the middle gets -1. This happens before Add cuts, so
        // new corners get matching coordinates.
        for (size_t n = geometry.vertices.size() - 4; n < geometry.vertices.size(); ++n) {
            Vertex& vertex = geometry.vertices[n];
            Vector2 at = toBox.Point(Vector2(vertex.x, vertex.y));
            vertex.u = at.x / size.x + 0.5f;
            vertex.v = at.y / size.y + 0.5f;
        }
    });
}

void Painter::DrawCover(
    Rect place, Vector2 center, Vector2 holeSize, float radius, float angle, Color color) {
    const Matrix& matrix = parts->Current().matrix;
    auto corners = CornersOf(place.Min(), place.Max());
    for (Vector2& corner : corners) corner = matrix.Point(corner);
    parts->AddHole(corners, matrix * Turned(center, angle), holeSize, radius, color);
}

void Painter::DrawSprite(Rect place, const Sprite& sprite, Color color) {
    parts->Add([&](Geometry& geometry) {
        Paint paint = parts->PaintWith(color);
        paint.texture = sprite.texture.get();
        paint.part = sprite.area;
        geometry.SetPaint(paint);
        geometry.sample.flags &=
            uint16_t(~VertexFlags::REPEAT);  // else each edge shows some of the opposite one
        geometry.AddQuad(place);
    });
}

void Painter::DrawSliced(Rect place, const Sprite& sprite, Color color, float scale) {
    parts->Add([&](Geometry& geometry) {
        Paint paint = parts->PaintWith(color);
        paint.texture = sprite.texture.get();
        paint.part = sprite.area;
        geometry.SetPaint(paint);
        const SpriteBorder& b = sprite.border;
        Vector2 pixels = sprite.area.Size();
        // The same borders twice, from left round to top: in places, with `scale`, and as
        // fractions of the sprite. A border of 8 pixels in a sprite of 64 at scale 2 is 16 wide
        // and 0.125 of the picture.
        geometry.AddSliced(
            place, {b.left * scale, b.bottom * scale, b.right * scale, b.top * scale}, {0, 0, 1, 1},
            {b.left / pixels.x, b.bottom / pixels.y, b.right / pixels.x, b.top / pixels.y});
    });
}

void Painter::DrawTexture(Rect place, const Texture& texture, Color color, Rect part) {
    parts->Add([&](Geometry& geometry) {
        Paint paint = parts->PaintWith(color);
        paint.texture = &texture;
        geometry.SetPaint(paint);
        // `part` goes into the coordinates of the quad and not into the paint.
        geometry.AddQuad(place, part);
    });
}

void Painter::DrawGlyphs(std::span<const Glyph> glyphs, const Texture& atlas, Vector2 offset, Color color) {
    parts->Add([&](Geometry& geometry) {
        Paint paint = parts->PaintWith(color);
        paint.texture = &atlas;
        geometry.SetPaint(paint);
        geometry.AddGlyphs(glyphs, offset);
    });
}

void Painter::DrawLine(std::span<const Vector2> points, float width, Color color, bool closed) {
    parts->Add([&](Geometry& geometry) {
        // The extra width is one window pixel in units of the matrix: at two pixels a unit, a
        // width of 3 becomes 3.5.
        float unit = parts->Current().matrix.xAxis.XY().Length();
        parts->line.clear();
        // The outer pixel of each side is half covered.
        for (Vector2 point : points) parts->line.push_back({point, width + (unit > 0 ? 1 / unit : 0)});
        geometry.SetPaint(parts->PaintWith(color));
        geometry.sample.flags |= VertexFlags::THIN;
        geometry.AddLine(parts->line, closed, true);
    });
}

void Painter::DrawRenderer(const Renderer& renderer) {
    parts->Add([&](Geometry& geometry) {
        size_t first = geometry.vertices.size();
        // Replaces the matrix in force, so Transform has no effect on where a renderer appears;
        // clip and fade still apply. Vertices in world space need no matrix.
        geometry.SetMatrix(renderer.IsInWorldSpace() ? Matrix{} : renderer.GetObject().WorldMatrix());
        renderer.Build(geometry);
        float alpha = parts->Current().alpha;
        if (alpha == 1) return;
        // Build chooses its own colours, so the fade is multiplied in afterwards, into both
        // colours of each new vertex.
        for (size_t n = first; n < geometry.vertices.size(); ++n) {
            for (HalfColor* color : {&geometry.vertices[n].color, &geometry.vertices[n].second}) {
                (*color)[3] = ToHalf(FromHalf((*color)[3]) * alpha);
            }
        }
    });
}

void Painter::Parts::AddPicture(Rect place, const RenderTarget& target, Vector2Int size, float radius) {
    Add([&](Geometry& geometry) {
        geometry.SetPaint(PaintWith(Color::White()));
        FillWith(geometry, target, size);
        if (radius > 0) return AddBox(geometry, place, BoxLook::Plain(Color::White(), radius));
        geometry.AddQuad(place);
    });
}

void Painter::DrawCamera(const Camera& camera, Rect place, float radius) {
    if (!parts->layer.isOpen || !(place.width > 0) || !(place.height > 0)) return;
    const Matrix& matrix = parts->Current().matrix;
    // At least one pixel, and no more than 4096 however far the matrix enlarges the place.
    auto pixels = [](float length) { return std::clamp(int(std::lround(length)), 1, 4096); };
    Vector2Int size{
        pixels(place.width * matrix.xAxis.XY().Length()), pixels(place.height * matrix.yAxis.XY().Length())};
    // The camera is drawn now, but its picture is read only in Close. It therefore keeps its
    // target for the rest of the frame, and each further call takes another one.
    parts->AddPicture(place, parts->Photograph(camera, size), size, radius);
}

void Painter::SetPartOfInterface(const Object& root, bool value) {
    parts->list.SetPartOfInterface(root, value);
}

}
