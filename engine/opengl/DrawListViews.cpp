// What cameras see of the list: triangles are built here and go to the graphics side.
#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/draw/BatchPlan.h"
#include "engine/opengl/Graphics.h"
#include "engine/renderers/DrawList.h"
#include "engine/renderers/Renderer.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/SortingGroup.h"

namespace Brastel {

namespace {

constexpr uint32_t DIRTY_BLOCK = 64;  // vertices
// A view's index is its bit in 32-bit masks such as `seen`, so this can't grow without wider
// masks.
constexpr int MOST_VIEWS = 32;
constexpr int64_t FORGOTTEN_AFTER = 60;  // frames; unused views stop being updated
// How far a view reaches beyond its camera on each side, in shares of the camera's size.
constexpr float VIEW_MARGIN = 0.25f;

// Makes keys that compare as plain unsigned numbers. Flipping the sign bit puts -1 (0x7FFFFFFF)
// before 0 (0x80000000). The depth is negated, so that greater z comes first and is drawn below;
// negative floats then get all their bits inverted, positive ones just the sign: z 1 gives
// 0x407FFFFF, z -1 gives 0xBF800000. A NaN lands beside zero, and the number settles ties.
std::pair<uint64_t, uint64_t> KeyPart(SortingLayer layer, int32_t order, float depth, uint32_t number) {
    auto ordered = [](int32_t value) { return uint32_t(value) ^ 0x80000000u; };
    uint32_t back = std::bit_cast<uint32_t>(depth == depth ? -depth : 0.0f);
    back ^= back >> 31 ? 0xFFFFFFFFu : 0x80000000u;
    return {uint64_t(ordered(layer.place)) << 32 | ordered(order), uint64_t(back) << 32 | number};
}

}

struct DrawList::VertexBuffer {
    VertexBuffer() { glGenBuffers(1, &name); }
    ~VertexBuffer() {
        if (graphics == GraphicsNumber()) glDeleteBuffers(1, &name);
    }

    uint32_t name = 0;
    size_t size = 0;  // vertices
    int graphics = GraphicsNumber();
};

struct DrawList::CachedView {
    explicit CachedView(uint32_t vertexBuffer) : array(vertexBuffer) {}

    const void* viewer = nullptr;
    int64_t lastFrame = 0;
    Rect area;
    RenderLayers layers;
    bool valid = false;
    BatchPlan plan;
    std::vector<uint32_t> indices;
    VertexArray array;
};

// --- Every frame ------------------------------------------------------------------------------------------

bool DrawList::Place(Piece& piece, SortKey& key) {
    const Renderer& renderer = *piece.renderer;
    const Object& object = renderer.GetObject();
    const Matrix& matrix = object.WorldMatrix();  // from here on the renderer hears of moves again
    Bounds bounds = renderer.PieceBounds(piece.number);
    if (!renderer.IsInWorldSpace()) bounds = Transformed(bounds, matrix);
    piece.min = bounds.min.XY();
    piece.max = bounds.max.XY();
    piece.hidden = bounds.empty || !piece.min.IsFinite() || !piece.max.IsFinite();
    piece.renderLayer = uint8_t(object.RenderLayer());

    uint32_t motion = 0;
    bool isElsewhere = false;
    const SortingGroup* groups[2] = {};
    if (!nodes.empty()) {
        for (const Object* o = &object; o; o = o->Parent()) {
            auto node = nodes.find(o);
            if (node == nodes.end() || !(node->second.owner == o)) continue;
            if (!motion) motion = node->second.motion;
            if (const SmoothMotion* m = motions[node->second.motion]; m && m->IsElsewhere())
                isElsewhere = true;
            piece.hidden |= node->second.interface;
            if (!node->second.group) continue;
            // The outermost groups count; what lies deeper sorts within them.
            if (groups[0]) groups[1] = groups[0];
            // With group A in B in C the walk meets A first and ends with C and B here; A is
            // dropped.
            groups[0] = node->second.group;
        }
    }
    piece.motion = renderer.IsInWorldSpace() ? 0 : motion;
    if (isElsewhere && piece.motion) {  // anywhere on the screen
        piece.min = {-1e9f, -1e9f};
        piece.max = {1e9f, 1e9f};
    }

    // The outer group comes first, then the inner one, then the renderer itself, so a group's
    // renderers stay together among the others. Without groups the renderer's own part moves to
    // the front and competes directly with those of the groups; parts that aren't needed stay
    // zero.
    SortKey now{};
    size_t part = 0;
    for (const SortingGroup* group : groups) {
        if (!group) continue;
        now.parts[part++] = KeyPart(
            group->sortingLayer, group->order, group->GetObject().WorldMatrix().origin.z, group->number);
    }
    now.parts[part] = KeyPart(renderer.sortingLayer, renderer.order, matrix.origin.z, renderer.number);
    if (now == key) return false;
    key = now;
    return true;
}

bool DrawList::IsIn(const Piece& piece, const CachedView& view) const {
    return !piece.hidden && view.layers.Has(piece.renderLayer) && piece.max.x >= view.area.x &&
           piece.max.y >= view.area.y && piece.min.x <= view.area.x + view.area.width &&
           piece.min.y <= view.area.y + view.area.height;
}

// Rebuilds the piece's triangles in the shared arrays and returns whether the state or the indices
// that views took from it are out of date. New vertices in the old place don't count: Upload sends
// them to the one buffer that all views share.
bool DrawList::Build(Piece& piece) {
    piece.stale = false;
    const Renderer& renderer = *piece.renderer;
    geometry.Clear();
    geometry.SetMatrix(renderer.IsInWorldSpace() ? Matrix{} : renderer.GetObject().WorldMatrix());
    renderer.BuildPiece(geometry, piece.number);

    bool taken = piece.state != geometry.state;
    piece.state = geometry.state;
    piece.detail = geometry.Detail(0);

    // Keeps a range where it is while the new count fits its room, even if it shrinks. Otherwise
    // the old stretch is freed before a new one is taken, and storage that is too small grows by
    // at least half: an end of 1000 with 900 stored makes 1350.
    auto fit = [](Range& range, size_t count, Stretches& space, auto& storage) {
        bool moved = count > range.room;
        if (moved) {
            space.Free(range.first, range.room);
            range.room = Stretches::RoomFor(uint32_t(count));
            range.first = space.Take(range.room);
            if (space.End() > storage.size())
                storage.resize(std::max<size_t>(space.End(), storage.size() * 3 / 2));
        }
        range.count = uint32_t(count);
        return moved;
    };
    taken |= fit(piece.vertices, geometry.vertices.size(), vertexSpace, vertices);
    for (uint32_t n = 0; n < piece.vertices.count; ++n) {
        Vertex& vertex = vertices[piece.vertices.first + n];
        vertex = geometry.vertices[n];
        vertex.motion = piece.motion;
    }
    // The maximum keeps an empty piece at the start of the array from wrapping below zero. With
    // first 100 and count 30 the last vertex is 129, so blocks 1 and 2 are marked.
    uint32_t lastBlock = (piece.vertices.first + std::max(piece.vertices.count, 1u) - 1) / DIRTY_BLOCK;
    if (lastBlock >= dirty.size()) dirty.resize(vertices.size() / DIRTY_BLOCK + 1);
    for (uint32_t block = piece.vertices.first / DIRTY_BLOCK; block <= lastBlock; ++block)
        dirty[block] = true;

    // Must come before `fit`, which overwrites the count.
    taken |= piece.indices.count != geometry.indices.size();
    taken |= fit(piece.indices, geometry.indices.size(), indexSpace, indices);
    for (uint32_t n = 0; n < piece.indices.count; ++n) {
        // The piece counts its vertices from 0, the shared array doesn't: index 2 of a piece that
        // starts at 100 is stored as 102. So moved vertices change the indices too.
        uint32_t index = geometry.indices[n] + piece.vertices.first;
        uint32_t& stored = indices[piece.indices.first + n];
        taken |= stored != index;
        stored = index;
    }
    return taken;
}

void DrawList::RefreshPiece(uint32_t index) {
    Piece& piece = pieces[index];
    piece.changed = false;
    if (!piece.renderer) return;
    // Stays set when no valid view sees the piece; Fill then builds it once one does.
    piece.stale = true;
    if (Place(piece, keys[index]) && !piece.unsorted) {
        piece.unsorted = true;
        unsorted.push_back(index);
    }
    uint32_t seen = 0;
    for (size_t n = 0; n < views.size(); ++n) {
        if (views[n]->valid && IsIn(piece, *views[n])) seen |= 1u << n;
    }
    bool taken = seen && Build(piece);
    for (size_t n = 0; n < views.size(); ++n) {
        // `was` is from the last Fill of that view, `seen` from now: with views 5 and seen 1 the
        // piece has left view 2, whose indices still contain it.
        bool was = piece.views >> n & 1, is = seen >> n & 1;
        // Where blendings are mixed, places decide what may be drawn together.
        if (was != is || (is && (taken || !views[n]->plan.HasOneState()))) views[n]->valid = false;
    }
}

void DrawList::Sort() {
    if (unsorted.empty()) return;
    auto isBefore = [this](uint32_t a, uint32_t b) { return keys[a] < keys[b]; };
    orderScratch.clear();
    // Pieces with unchanged keys are still in order, so only the others are sorted and then merged
    // in. The flags are read here and may be cleared only afterwards.
    for (uint32_t index : order) {
        if (pieces[index].renderer && !pieces[index].unsorted) orderScratch.push_back(index);
    }
    for (uint32_t index : unsorted) pieces[index].unsorted = false;
    std::erase_if(unsorted, [this](uint32_t index) { return !pieces[index].renderer; });
    std::sort(unsorted.begin(), unsorted.end(), isBefore);
    order.resize(orderScratch.size() + unsorted.size());
    std::merge(
        orderScratch.begin(), orderScratch.end(), unsorted.begin(), unsorted.end(), order.begin(), isBefore);
    unsorted.clear();
    for (auto& view : views) view->valid = false;
}

void DrawList::StartAnew() {
    bool reopened = graphics != GraphicsNumber();
    if (reopened) {
        graphics = GraphicsNumber();
        views.clear();
        vertexBuffer = std::make_shared<VertexBuffer>();
    }
    textureMoves = Graphics::Current()->pages.Moves();
    for (Piece& piece : pieces) {
        piece.stale = true;
        // The bits stood for views that have just been dropped.
        if (reopened) piece.views = 0;
    }
    for (auto& view : views) view->valid = false;
}

void DrawList::Refresh() {
    ++frame;
    for (size_t n = 0; n < views.size(); ++n) {
        // A view last used in frame 40 loses its validity in frame 100; pieces that it alone saw
        // are then no longer built on each change.
        if (outdatedViews >> n & 1 || frame - views[n]->lastFrame >= FORGOTTEN_AFTER) views[n]->valid = false;
    }
    outdatedViews = 0;
    if (graphics != GraphicsNumber() || textureMoves != Graphics::Current()->pages.Moves()) StartAnew();
    // Building may mark further ones.
    for (size_t n = 0; n < changed.size(); ++n) RefreshPiece(changed[n]);
    changed.clear();
    Sort();

    if (motions.size() == 1) return;
    motionMatrices.resize(motions.size());
    for (size_t n = 1; n < motions.size(); ++n) {
        motionMatrices[n] = motions[n] ? motions[n]->Shift() : Matrix{};
    }
    Graphics::Current()->WriteMotions(motionMatrices);
}

// --- Views ------------------------------------------------------------------------------------------------

void DrawList::Fill(CachedView& view, int bit, float pixelsPerUnit) {
    view.plan.Begin(view.area);
    uint32_t mark = 1u << bit;
    for (uint32_t index : order) {
        Piece& piece = pieces[index];
        if (!piece.renderer) continue;
        if (!IsIn(piece, view)) {
            piece.views &= ~mark;
            continue;
        }
        piece.views |= mark;
        // RefreshPiece and StartAnew leave pieces stale only while no valid view shows them, so no
        // other view holds indices that this could outdate, and the result can be ignored.
        if (piece.stale) Build(piece);
        BatchState state = piece.state;
        // Changes only the copy, as another view may show the same piece at another scale.
        if (state.program == 1 && piece.detail > SMALL_PICTURE * pixelsPerUnit) state.program = 2;
        view.plan.Add(state, piece.min, piece.max, piece.indices.first, piece.indices.count);
    }
    view.plan.Finish(indices, view.indices);
    view.array.WriteIndices(view.indices);
    view.valid = true;
}

DrawList::View DrawList::Look(const void* viewer, Rect box, RenderLayers layers, float pixelsPerUnit) {
    auto found = std::ranges::find(views, viewer, [](const auto& view) { return view->viewer; });
    if (found == views.end()) {
        if (views.size() < MOST_VIEWS) {
            views.push_back(std::make_shared<CachedView>(vertexBuffer->name));
            found = views.end() - 1;
        } else {
            // The view that was unused for longest makes room. Its bit in the pieces still tells
            // of the former viewer until Fill rewrites it.
            found = std::ranges::min_element(views, {}, [](const auto& view) { return view->lastFrame; });
        }
        (*found)->viewer = viewer;
        (*found)->valid = false;
    }
    CachedView& view = **found;
    view.lastFrame = frame;
    const Rect& area = view.area;
    // The margin lets a camera move without a new Fill: a box 10 wide gets an area 15 wide, good
    // for 2.5 either way. Zooming in to a width of 5 or less fills anew, since 15 < 5 * 3 fails;
    // otherwise the view would keep far more than it shows.
    bool covers = box.x >= area.x && box.y >= area.y && box.x + box.width <= area.x + area.width &&
                  box.y + box.height <= area.y + area.height && area.width < box.width * 3;
    if (!view.valid || !covers || !(view.layers == layers)) {
        float x = box.width * VIEW_MARGIN, y = box.height * VIEW_MARGIN;
        view.area = {box.x - x, box.y - y, box.width + 2 * x, box.height + 2 * y};
        view.layers = layers;
        Fill(view, int(found - views.begin()), pixelsPerUnit);
    }
    // Comes after Fill, which may have built pieces and enlarged the vertices.
    Upload();
    return {view.array, view.plan.Batches()};
}

void DrawList::Upload() {
    glBindVertexArray(0);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer->name);
    if (vertices.size() > vertexBuffer->size) {
        vertexBuffer->size = vertices.size();
        glBufferData(
            GL_ARRAY_BUFFER, GLsizeiptr(vertexBuffer->size * sizeof(Vertex)), vertices.data(),
            GL_DYNAMIC_DRAW);
        std::fill(dirty.begin(), dirty.end(), false);
        return;
    }
    // Neighbouring blocks go together.
    for (size_t block = 0; block < dirty.size(); ++block) {
        if (!dirty[block]) continue;
        size_t first = block;
        // Ends at the first unmarked block, which the outer loop may skip. Blocks 2 and 3 send
        // vertices 128 to 255 in one call.
        for (; block < dirty.size() && dirty[block]; ++block) dirty[block] = false;
        size_t from = first * DIRTY_BLOCK, to = std::min(block * DIRTY_BLOCK, vertices.size());
        glBufferSubData(
            GL_ARRAY_BUFFER, GLintptr(from * sizeof(Vertex)), GLsizeiptr((to - from) * sizeof(Vertex)),
            &vertices[from]);
    }
}

}
