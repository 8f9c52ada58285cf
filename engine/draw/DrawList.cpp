/*
 * Keeps the geometry of all renderers in shared vertex and index stores and rebuilds only pieces
 * that changed and are seen. Changes are merely listed when they happen. Refresh works the list
 * off, places and sorts the pieces, and marks the views whose indices no longer hold. Look then
 * gives a viewer its batches, refills the view only if needed, and uploads the changed vertices.
 * So Refresh has to run before the Looks of a frame, and both need the graphics to be open.
 */
#include "engine/draw/DrawList.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/draw/BatchPlan.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SmoothMotion.h"
#include "engine/draw/SortingGroup.h"

namespace Brastel {

namespace {

// Uploads go by whole blocks, so one changed vertex sends the 64 around it.
constexpr uint32_t DIRTY_BLOCK = 64;  // vertices
// A piece notes the views that show it as bits, and the masks for them have 32.
constexpr int MOST_VIEWS = 32;
constexpr int64_t FORGOTTEN_AFTER = 60;  // frames; unused views stop being updated
// How far a view reaches beyond its camera on each side, in shares of the camera's size.
constexpr float VIEW_MARGIN = 0.25f;

// Packs the values so that comparing plain unsigned numbers sorts by layer, then order, then depth
// from high to low, then number.
std::pair<uint64_t, uint64_t> KeyPart(SortingLayer layer, int32_t order, float depth, uint32_t number) {
    // Flipping the sign bit puts negative numbers first: -1 becomes 0x7FFFFFFF and 0 becomes
    // 0x80000000.
    auto ordered = [](int32_t value) { return uint32_t(value) ^ 0x80000000u; };
    // Negated so that a greater depth comes first. Only NaN differs from itself; it is replaced,
    // and so sorts next to depth 0.
    uint32_t back = std::bit_cast<uint32_t>(depth == depth ? -depth : 0.0f);
    // Makes the bits of a float sort like its value. Depth 2 gives 0x3FFFFFFF and depth 1 gives
    // 0x407FFFFF, so 2 is drawn first.
    back ^= back >> 31 ? 0xFFFFFFFFu : 0x80000000u;
    return {uint64_t(ordered(layer.place)) << 32 | ordered(order), uint64_t(back) << 32 | number};
}

}

// The indices of everything within an area around one viewer's box, kept over frames. Once `valid`
// is false they may point at vertices that have moved or gone, and Fill must run before they are
// drawn.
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

// The upright box around the transformed one. Each side adds up the absolute shares of all three
// axes: half sizes 2 and 1, turned by 90 degrees, reach 1 and 2.
Bounds Transformed(const Bounds& local, const Matrix& m) {
    if (local.empty) return local;
    Vector3 half = local.Size() * 0.5f, center = m.Point(local.Center());
    auto reach = [&](float x, float y, float z) {
        return std::abs(x) * half.x + std::abs(y) * half.y + std::abs(z) * half.z;
    };
    Vector3 side{reach(m.xAxis.x, m.yAxis.x, m.zAxis.x), reach(m.xAxis.y, m.yAxis.y, m.zAxis.y),
                 reach(m.xAxis.z, m.yAxis.z, m.zAxis.z)};
    return {center - side, center + side};
}

// --- Stretches --------------------------------------------------------------------------------------------

namespace {

// Lengths go 1, 2, 3, 4, 6, 8, 12, 16, 24 ...: little is wasted, and what is given back soon fits again.
int StretchKind(uint32_t count) {
    // Treated apart because the shift below would be negative for a count of 2.
    if (count <= 2) return count <= 1 ? 0 : 1;
    // For 5 the power is 2, and 5 is not above 6, so the kind is 4 with length 6. For 7 it is kind
    // 5 with length 8.
    int power = std::bit_width(count - 1) - 1;  // count lies in (2^power, 2^(power+1)]
    return power * 2 + (count > 3u << (power - 1) ? 1 : 0);
}
uint32_t StretchLength(int kind) {
    if (kind < 2) return uint32_t(kind) + 1;
    // Odd kinds are the powers of two, even ones lie halfway between them.
    return kind % 2 ? 2u << (kind / 2) : 3u << (kind / 2 - 1);
}

}

// Take and Free need a length that came from here. Another would be filed under a longer kind and
// later be used beyond its end.
uint32_t Stretches::RoomFor(uint32_t count) { return StretchLength(StretchKind(count)); }

uint32_t Stretches::Take(uint32_t room) {
    // Only a stretch of the same kind is reused; none is split or joined. Otherwise the end moves
    // on, and the caller has to enlarge its storage to End().
    auto& fitting = free[size_t(StretchKind(room))];
    uint32_t first = end;
    if (fitting.empty()) {
        end += room;
    } else {
        first = fitting.back();
        fitting.pop_back();
    }
    return first;
}

void Stretches::Free(uint32_t first, uint32_t room) {
    // A piece that never had geometry has no room and nothing to give back.
    if (room > 0) free[size_t(StretchKind(room))].push_back(first);
}

// --- Members ----------------------------------------------------------------------------------------------

DrawList::DrawList() : motions(1), motionMatrices(1) {}

DrawList::~DrawList() {
    // Buffer names belong to the graphics they were made in. After a reopening the same name could
    // be another buffer.
    if (graphics && graphics == GraphicsNumber()) glDeleteBuffers(1, &vertexBuffer);
}

// The first piece is kept in the renderer itself, so one with a single piece needs no vector.
int32_t DrawList::PieceOf(const Renderer& renderer, int piece) const {
    return piece == 0 ? renderer.firstPiece : (*renderer.morePieces)[size_t(piece) - 1];
}

void DrawList::Add(Renderer& renderer) {
    renderer.list = this;
    AddPieces(renderer, 0, renderer.pieceCount);
}

// Further pieces are appended to the renderer's vector, so their numbers must come in rising order
// without a gap, or PieceOf finds the wrong ones.
void DrawList::AddPieces(Renderer& renderer, int from, int to) {
    for (int number = from; number < to; ++number) {
        int32_t index;
        if (freePieces.empty()) {
            index = int32_t(pieces.size());
            // `pieces` and `keys` grow together, as one index serves both.
            pieces.emplace_back();
            keys.emplace_back();
        } else {
            index = freePieces.back();
            freePieces.pop_back();
        }
        Piece& piece = pieces[size_t(index)];
        piece.renderer = &renderer;
        piece.number = number;
        piece.stale = true;
        if (number == 0) {
            renderer.firstPiece = index;
        } else {
            if (!renderer.morePieces) renderer.morePieces = std::make_unique<std::vector<int32_t>>();
            renderer.morePieces->push_back(index);
        }
        // A reused piece may still be listed from its earlier life. Listed twice, it would be
        // drawn twice.
        if (!piece.unsorted) unsorted.push_back(uint32_t(index));
        piece.unsorted = true;
        MarkPieceChanged(renderer, number);
    }
}

// Gives the stretches back for others to use, so each view that shows the piece has to drop its
// indices.
void DrawList::FreePiece(int32_t index) {
    Piece& piece = pieces[size_t(index)];
    vertexSpace.Free(piece.vertices.first, piece.vertices.room);
    indexSpace.Free(piece.indices.first, piece.indices.room);
    // What is listed stays listed, and is found free or taken anew when its turn comes.
    bool wasChanged = piece.changed, wasUnsorted = piece.unsorted;
    for (size_t n = 0; n < views.size(); ++n) {
        if (piece.views >> n & 1) views[n]->valid = false;
    }
    piece = {};
    piece.changed = wasChanged;
    piece.unsorted = wasUnsorted;
    freePieces.push_back(index);
}

void DrawList::Remove(Renderer& renderer) {
    // Must come before the renderer forgets its indices, which PieceOf reads.
    for (int number = 0; number < renderer.pieceCount; ++number) FreePiece(PieceOf(renderer, number));
    renderer.list = nullptr;
    renderer.firstPiece = -1;
    renderer.morePieces = nullptr;
}

void DrawList::MarkChanged(Renderer& renderer) {
    for (int number = 0; number < renderer.pieceCount; ++number) MarkPieceChanged(renderer, number);
}

void DrawList::MarkPieceChanged(Renderer& renderer, int number) {
    int32_t index = PieceOf(renderer, number);
    Piece& piece = pieces[size_t(index)];
    // The flag keeps a piece from being listed more than once, however often it changes in a
    // frame.
    if (piece.changed) return;
    piece.changed = true;
    changed.push_back(uint32_t(index));
}

void DrawList::MarkTreeChanged(const Object& root) {
    std::vector<Renderer*> found;
    root.CollectInTree(found, true);
    for (Renderer* renderer : found) {
        if (renderer->list) MarkChanged(*renderer);
    }
}

std::span<Camera* const> DrawList::Cameras() {
    // Stable, so cameras of equal order keep their sequence.
    if (!std::ranges::is_sorted(cameras, {}, &Camera::order)) {
        std::ranges::stable_sort(cameras, {}, &Camera::order);
    }
    return cameras;
}

DrawList::Node& DrawList::NodeOf(const Object& root) {
    // Creates an empty node when there is none; FinishNode takes it away again if nothing was set.
    Node& node = nodes[&root];
    // Another object may have lived at the same address.
    if (!(node.owner == &root)) node = {const_cast<Object*>(&root)};
    return node;
}

void DrawList::FinishNode(const Object& root) {
    // While no object has a node, Place can skip its walk through the parents. The whole tree is
    // marked since everything below inherits what the node says.
    if (NodeOf(root).IsEmpty()) nodes.erase(&root);
    MarkTreeChanged(root);
}

void DrawList::SetGroup(const Object& root, SortingGroup* group) {
    NodeOf(root).group = group;
    FinishNode(root);
}

void DrawList::SetPartOfInterface(const Object& root, bool value) {
    std::erase_if(nodes, [](const auto& entry) { return entry.second.owner.IsDestroyed(); });
    NodeOf(root).interface = value;
    FinishNode(root);
}

void DrawList::SetMotion(const Object& root, SmoothMotion* motion) {
    uint32_t& row = NodeOf(root).motion;
    if (!motion) {
        // The row is emptied rather than erased, because vertices carry row numbers and those of
        // other motions must stay right. Row 0 means no motion and is never given away.
        if (row) motions[row] = nullptr;
        row = 0;
    } else if (!row) {
        auto empty = std::find(motions.begin() + 1, motions.end(), nullptr);
        // Beyond what the graphics side holds things just move in steps.
        if (empty != motions.end() || motions.size() < Graphics::MOST_MOTIONS) {
            // With no empty row the search ends at the size of the list, which is the number of
            // the row appended next.
            row = uint32_t(empty - motions.begin());
            if (row == motions.size()) motions.push_back(nullptr);
            motions[row] = motion;
        }
    }
    FinishNode(root);
}

// --- Every frame ------------------------------------------------------------------------------------------

bool DrawList::Place(Piece& piece, SortKey& key) {
    // Works out box, layer, motion and sort key anew, and returns whether the key changed, so that
    // only then the piece is sorted again.
    const Renderer& renderer = *piece.renderer;
    const Object& object = renderer.GetObject();
    const Matrix& matrix = object.WorldMatrix();  // from here on the renderer hears of moves again
    Bounds bounds = renderer.PieceBounds(piece.number);
    if (!renderer.IsInWorldSpace()) bounds = Transformed(bounds, matrix);
    piece.min = bounds.min.XY();
    piece.max = bounds.max.XY();
    // Boxes with infinite or NaN sides are hidden too, and so never reach the grid of a BatchPlan.
    piece.hidden = bounds.empty || !piece.min.IsFinite() || !piece.max.IsFinite();
    piece.renderLayer = uint8_t(object.RenderLayer());

    uint32_t motion = 0;
    bool isElsewhere = false;
    // For group A within B within C the walk upwards ends with C and B; A no longer counts.
    const SortingGroup* groups[2] = {};
    if (!nodes.empty()) {
        for (const Object* o = &object; o; o = o->Parent()) {
            auto node = nodes.find(o);
            if (node == nodes.end() || !(node->second.owner == o)) continue;
            // The nearest motion wins, whereas being elsewhere is taken over from any parent.
            if (!motion) motion = node->second.motion;
            if (const SmoothMotion* m = motions[node->second.motion]; m && m->IsElsewhere())
                isElsewhere = true;
            piece.hidden |= node->second.interface;
            if (!node->second.group) continue;
            // The outermost groups count; what lies deeper sorts within them.
            if (groups[0]) groups[1] = groups[0];
            groups[0] = node->second.group;
        }
    }
    // Geometry given in world space stays in row 0 and doesn't follow the motion.
    piece.motion = renderer.IsInWorldSpace() ? 0 : motion;
    if (isElsewhere && piece.motion) {  // anywhere on the screen
        // The motion draws it away from its own box. The huge one puts it into the view of every
        // area and lets it overlap everything, so its turn is kept.
        piece.min = {-1e9f, -1e9f};
        piece.max = {1e9f, 1e9f};
    }

    SortKey now{};
    size_t part = 0;
    // Filled from the outermost group inwards without gaps, so a renderer outside all groups
    // compares its own part with those of the groups beside it.
    for (const SortingGroup* group : groups) {
        if (!group) continue;
        now.parts[part++] = KeyPart(group->sortingLayer, group->order,
                                    group->GetObject().WorldMatrix().origin.z, group->number);
    }
    now.parts[part] = KeyPart(renderer.sortingLayer, renderer.order, matrix.origin.z, renderer.number);
    if (now == key) return false;
    key = now;
    return true;
}

// Boxes that only touch the area count as inside.
bool DrawList::IsIn(const Piece& piece, const CachedView& view) const {
    return !piece.hidden && view.layers.Has(piece.renderLayer) && piece.max.x >= view.area.x &&
           piece.max.y >= view.area.y && piece.min.x <= view.area.x + view.area.width &&
           piece.min.y <= view.area.y + view.area.height;
}

// Returns whether the views must take the indices anew. If only the contents of vertices changed,
// it says no, and the upload alone is enough.
bool DrawList::Build(Piece& piece) {
    piece.stale = false;
    const Renderer& renderer = *piece.renderer;
    geometry.Clear();
    geometry.SetMatrix(renderer.IsInWorldSpace() ? Matrix{} : renderer.GetObject().WorldMatrix());
    renderer.BuildPiece(geometry, piece.number);

    bool taken = piece.state != geometry.state;
    piece.state = geometry.state;
    piece.detail = geometry.Detail(0);

    // Room never shrinks: 5 vertices get room for 6, a sixth stays in place, and a seventh moves
    // them to a stretch of 8. Old contents aren't moved along, as the callers write everything
    // again.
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
    // Has to come before the indices, which build on where the vertices start.
    taken |= fit(piece.vertices, geometry.vertices.size(), vertexSpace, vertices);
    for (uint32_t n = 0; n < piece.vertices.count; ++n) {
        Vertex& vertex = vertices[piece.vertices.first + n];
        vertex = geometry.vertices[n];
        vertex.motion = piece.motion;
    }
    // From vertex 100 on, 30 vertices touch blocks 1 and 2. Counting at least 1 keeps an empty
    // piece from going below its start.
    uint32_t lastBlock = (piece.vertices.first + std::max(piece.vertices.count, 1u) - 1) / DIRTY_BLOCK;
    if (lastBlock >= dirty.size()) dirty.resize(vertices.size() / DIRTY_BLOCK + 1);
    for (uint32_t block = piece.vertices.first / DIRTY_BLOCK; block <= lastBlock; ++block)
        dirty[block] = true;

    // Compared before `fit` overwrites the old count.
    taken |= piece.indices.count != geometry.indices.size();
    taken |= fit(piece.indices, geometry.indices.size(), indexSpace, indices);
    for (uint32_t n = 0; n < piece.indices.count; ++n) {
        // The geometry counts its vertices from 0, the shared store from its own start. So
        // vertices that moved change every index, and the comparison below notices it.
        uint32_t index = geometry.indices[n] + piece.vertices.first;
        uint32_t& stored = indices[piece.indices.first + n];
        taken |= stored != index;
        stored = index;
    }
    return taken;
}

void DrawList::RefreshPiece(uint32_t index) {
    Piece& piece = pieces[index];
    // Cleared first, so that a change during the work lists the piece again for the same pass.
    piece.changed = false;
    if (!piece.renderer) return;
    // Stays set if nobody sees the piece; Fill builds it when it comes into view.
    piece.stale = true;
    if (Place(piece, keys[index]) && !piece.unsorted) {
        piece.unsorted = true;
        unsorted.push_back(index);
    }
    // Only valid views count, since the others are filled anew anyway and build what they need.
    uint32_t seen = 0;
    for (size_t n = 0; n < views.size(); ++n) {
        if (views[n]->valid && IsIn(piece, *views[n])) seen |= 1u << n;
    }
    bool taken = seen && Build(piece);
    for (size_t n = 0; n < views.size(); ++n) {
        // A view also loses its indices when the piece enters or leaves it.
        bool was = piece.views >> n & 1, is = seen >> n & 1;
        // Where blendings are mixed, places decide what may be drawn together.
        if (was != is || (is && (taken || !views[n]->plan.HasOneState()))) views[n]->valid = false;
    }
}

// Sorts only the pieces with new keys and merges them into the rest, which is still in order
// because each changed key got its piece listed here.
void DrawList::Sort() {
    if (unsorted.empty()) return;
    auto isBefore = [this](uint32_t a, uint32_t b) { return keys[a] < keys[b]; };
    orderScratch.clear();
    for (uint32_t index : order) {
        if (pieces[index].renderer && !pieces[index].unsorted) orderScratch.push_back(index);
    }
    // Only now, as the loop above needs the flags to leave these pieces out. Freed ones lose
    // theirs as well and can be listed again later.
    for (uint32_t index : unsorted) pieces[index].unsorted = false;
    std::erase_if(unsorted, [this](uint32_t index) { return !pieces[index].renderer; });
    std::sort(unsorted.begin(), unsorted.end(), isBefore);
    order.resize(orderScratch.size() + unsorted.size());
    std::merge(orderScratch.begin(), orderScratch.end(), unsorted.begin(), unsorted.end(), order.begin(),
               isBefore);
    unsorted.clear();
    for (auto& view : views) view->valid = false;
}

// Needed when the graphics were reopened, which costs the buffer and all views, or when textures
// moved, after which each piece has to be built again.
void DrawList::StartAnew() {
    bool reopened = graphics != GraphicsNumber();
    if (reopened) {
        graphics = GraphicsNumber();
        views.clear();
        glGenBuffers(1, &vertexBuffer);
        // Makes the next Upload create the storage and send everything.
        vertexBufferSize = 0;
    }
    textureMoves = Graphics::Current()->pages.Moves();
    for (Piece& piece : pieces) {
        piece.stale = true;
        // The bits number views that no longer exist.
        if (reopened) piece.views = 0;
    }
    for (auto& view : views) view->valid = false;
}

void DrawList::Refresh() {
    ++frame;
    // An unused view turns invalid, so pieces seen by it alone are no longer built. Its next Look
    // fills it again.
    for (auto& view : views) view->valid &= frame - view->lastFrame < FORGOTTEN_AFTER;
    if (graphics != GraphicsNumber() || textureMoves != Graphics::Current()->pages.Moves()) StartAnew();
    // Building may mark further ones.
    for (size_t n = 0; n < changed.size(); ++n) RefreshPiece(changed[n]);
    changed.clear();
    // After the loop, which has brought the keys up to date.
    Sort();

    // Row 0 alone means that there is no motion to write.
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
    // The bit is the view's index. It holds because views are reused or cleared together, never
    // taken out singly.
    uint32_t mark = 1u << bit;
    for (uint32_t index : order) {
        Piece& piece = pieces[index];
        // A freed piece stays in the order until the next sorting.
        if (!piece.renderer) continue;
        if (!IsIn(piece, view)) {
            piece.views &= ~mark;
            continue;
        }
        piece.views |= mark;
        // A valid view holds no stale piece, so building here can't upset the indices that another
        // one has copied.
        if (piece.stale) Build(piece);
        BatchState state = piece.state;
        // At 100 pixels for each unit, a detail of 150 is above 140 and takes program 2. The piece
        // keeps its own state, as other views may differ.
        if (state.program == 1 && piece.detail > SMALL_PICTURE * pixelsPerUnit) state.program = 2;
        view.plan.Add(state, piece.min, piece.max, piece.indices.first, piece.indices.count);
    }
    // After the loop, because building may still move and enlarge the indices it reads.
    view.plan.Finish(indices, view.indices);
    view.array.WriteIndices(view.indices);
    view.valid = true;
}

// The batches returned are a view into the cached plan and last only until that is filled again.
DrawList::View DrawList::Look(const void* viewer, Rect box, RenderLayers layers, float pixelsPerUnit) {
    auto found = std::ranges::find(views, viewer, [](const auto& view) { return view->viewer; });
    if (found == views.end()) {
        if (views.size() < MOST_VIEWS) {
            views.push_back(std::make_unique<CachedView>(vertexBuffer));
            found = views.end() - 1;
        } else {
            // With all views taken, the one unused for the longest time is given to the new
            // viewer.
            found = std::ranges::min_element(views, {}, [](const auto& view) { return view->lastFrame; });
        }
        (*found)->viewer = viewer;
        (*found)->valid = false;
    }
    CachedView& view = **found;
    view.lastFrame = frame;
    const Rect& area = view.area;
    // The area must hold the box without being far too large. A box 10 wide gets an area of 15;
    // narrowed to 5 it is filled anew, since 15 isn't less than 15.
    bool covers = box.x >= area.x && box.y >= area.y && box.x + box.width <= area.x + area.width &&
                  box.y + box.height <= area.y + area.height && area.width < box.width * 3;
    if (!view.valid || !covers || !(view.layers == layers)) {
        float x = box.width * VIEW_MARGIN, y = box.height * VIEW_MARGIN;
        view.area = {box.x - x, box.y - y, box.width + 2 * x, box.height + 2 * y};
        view.layers = layers;
        Fill(view, int(found - views.begin()), pixelsPerUnit);
    }
    // Also for a view that stayed valid, as vertices may have changed in place.
    Upload();
    return {view.array, view.plan.Batches()};
}

void DrawList::Upload() {
    glBindVertexArray(0);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    // The store has outgrown the buffer, so all of it is sent and no block is left to do.
    if (vertices.size() > vertexBufferSize) {
        vertexBufferSize = vertices.size();
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertexBufferSize * sizeof(Vertex)), vertices.data(),
                     GL_DYNAMIC_DRAW);
        std::fill(dirty.begin(), dirty.end(), false);
        return;
    }
    // Neighbouring blocks go together.
    for (size_t block = 0; block < dirty.size(); ++block) {
        if (!dirty[block]) continue;
        // With blocks 2 and 3 marked, the inner loop stops at 4, and vertices 128 to 255 go in one
        // call. The last block may reach beyond the store, hence the limit.
        size_t first = block;
        for (; block < dirty.size() && dirty[block]; ++block) dirty[block] = false;
        size_t from = first * DIRTY_BLOCK, to = std::min(block * DIRTY_BLOCK, vertices.size());
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(from * sizeof(Vertex)),
                        GLsizeiptr((to - from) * sizeof(Vertex)), &vertices[from]);
    }
}

}
