/*
 * Keeps the books on what is to be drawn. Renderers enter as numbered pieces whose indices stay
 * put while they are in use and go to later pieces once freed. Groups, motions and interface marks
 * hang on nodes, one for each root object, and a change to a node marks the whole tree below it.
 * Changes only list the pieces they touch, in `changed` or `unsorted`, and flags keep a piece from
 * being listed twice.
 */
#include "engine/renderers/DrawList.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/renderers/Camera.h"
#include "engine/renderers/Renderer.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/SortingGroup.h"

namespace Brastel {

Bounds Transformed(const Bounds& local, const Matrix& m) {
    if (local.empty) return local;
    // Only the centre is moved; each side then gathers what the turned half axes reach along it. A
    // flat box with half sizes 1 and 1, turned by 45 degrees, gets 0.707 + 0.707 = 1.414 both
    // ways.
    Vector3 half = local.Size() * 0.5f, center = m.Point(local.Center());
    auto reach = [&](float x, float y, float z) {
        return std::abs(x) * half.x + std::abs(y) * half.y + std::abs(z) * half.z;
    };
    Vector3 side{
        reach(m.xAxis.x, m.yAxis.x, m.zAxis.x), reach(m.xAxis.y, m.yAxis.y, m.zAxis.y),
        reach(m.xAxis.z, m.yAxis.z, m.zAxis.z)};
    return {center - side, center + side};
}

// --- Stretches --------------------------------------------------------------------------------------------

namespace {

// Lengths go 1, 2, 3, 4, 6, 8, 12, 16, 24 ...: little is wasted, and what is given back soon fits again.
int StretchKind(uint32_t count) {
    if (count <= 2) return count <= 1 ? 0 : 1;
    int power = std::bit_width(count - 1) - 1;  // count lies in (2^power, 2^(power+1)]
    // For 5, power is 2 and 5 is not above 3 << 1 = 6, so kind 4 with length 6; 7 is above it and
    // gets kind 5 with length 8.
    return power * 2 + (count > 3u << (power - 1) ? 1 : 0);
}
uint32_t StretchLength(int kind) {
    if (kind < 2) return uint32_t(kind) + 1;
    return kind % 2 ? 2u << (kind / 2) : 3u << (kind / 2 - 1);
}

}

uint32_t Stretches::RoomFor(uint32_t count) { return StretchLength(StretchKind(count)); }

// The room has to come from RoomFor. Stretches of one kind stand in for each other, so a shorter
// one given back would later be handed out as if it had the full length.
uint32_t Stretches::Take(uint32_t room) {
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
    // Room 0 belongs to a piece that never got a stretch, so there is nothing to give back.
    if (room > 0) free[size_t(StretchKind(room))].push_back(first);
}

// --- Members ----------------------------------------------------------------------------------------------

DrawList::DrawList() : motions(1), motionMatrices(1) {}
DrawList::~DrawList() = default;

int32_t DrawList::PieceOf(const Renderer& renderer, int piece) const {
    // Piece 0 is held in the renderer itself, so one with a single piece needs no vector; piece 3
    // stands at place 2 of `morePieces`.
    return piece == 0 ? renderer.firstPiece : (*renderer.morePieces)[size_t(piece) - 1];
}

void DrawList::Add(Renderer& renderer) {
    renderer.list = this;
    AddPieces(renderer, 0, renderer.pieceCount);
}

void DrawList::AddPieces(Renderer& renderer, int from, int to) {
    // Indices are appended in the order of their numbers, so `from` has to be the count of pieces
    // that the renderer already has here.
    for (int number = from; number < to; ++number) {
        int32_t index;
        if (freePieces.empty()) {
            index = int32_t(pieces.size());
            pieces.emplace_back();
            // `keys` runs beside `pieces` under the same index, so both have to grow together.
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
        // A reused piece may still be listed from its former life.
        if (!piece.unsorted) unsorted.push_back(uint32_t(index));
        piece.unsorted = true;
        // This looks the index up through the renderer, so it has to be stored there first.
        MarkPieceChanged(renderer, number);
    }
}

void DrawList::FreePiece(int32_t index) {
    Piece& piece = pieces[size_t(index)];
    vertexSpace.Free(piece.vertices.first, piece.vertices.room);
    indexSpace.Free(piece.indices.first, piece.indices.room);
    // What is listed stays listed, and is found free or taken anew when its turn comes.
    bool wasChanged = piece.changed, wasUnsorted = piece.unsorted;
    // Views that show the piece have to be noted before the reset wipes its bits.
    outdatedViews |= piece.views;
    piece = {};
    piece.changed = wasChanged;
    piece.unsorted = wasUnsorted;
    freePieces.push_back(index);
}

void DrawList::Remove(Renderer& renderer) {
    // The indices are read from the renderer, so its pieces go before its own fields are cleared.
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
    if (piece.changed) return;
    piece.changed = true;
    changed.push_back(uint32_t(index));
}

void DrawList::MarkTreeChanged(const Object& root) {
    std::vector<Renderer*> found;
    root.CollectInTree(found, true);
    for (Renderer* renderer : found) {
        // Renderers without a list have no pieces to mark.
        if (renderer->list) MarkChanged(*renderer);
    }
}

std::span<Camera* const> DrawList::Cameras() {
    // `order` is a public field that can change unnoticed, so it is checked on each call. The
    // stable sort leaves cameras of equal order in their present sequence.
    if (!std::ranges::is_sorted(cameras, {}, &Camera::order)) {
        std::ranges::stable_sort(cameras, {}, &Camera::order);
    }
    return cameras;
}

DrawList::Node& DrawList::NodeOf(const Object& root) {
    // A missing node is made here with an empty owner, so the check below fills in new nodes and
    // replaces outdated ones alike.
    Node& node = nodes[&root];
    // Another object may have lived at the same address.
    if (!(node.owner == &root)) node = {const_cast<Object*>(&root)};
    return node;
}

void DrawList::FinishNode(const Object& root) {
    // A node that says nothing more is dropped; references to it are dead from here on.
    if (NodeOf(root).IsEmpty()) nodes.erase(&root);
    MarkTreeChanged(root);
}

void DrawList::SetGroup(const Object& root, SortingGroup* group) {
    NodeOf(root).group = group;
    FinishNode(root);
}

void DrawList::SetPartOfInterface(const Object& root, bool value) {
    // Nodes of destroyed objects would otherwise stay until their address is used again.
    std::erase_if(nodes, [](const auto& entry) { return entry.second.owner.IsDestroyed(); });
    NodeOf(root).interface = value;
    FinishNode(root);
}

void DrawList::SetMotion(const Object& root, SmoothMotion* motion) {
    // The row is the motion's place in `motions`; 0 means none, which is why the search for an
    // empty row starts at 1.
    uint32_t& row = NodeOf(root).motion;
    if (!motion) {
        if (row) motions[row] = nullptr;
        row = 0;
    } else if (!row) {
        auto empty = std::find(motions.begin() + 1, motions.end(), nullptr);
        // Beyond what the graphics side holds things just move in steps.
        if (empty != motions.end() || motions.size() < MOST_MOTIONS) {
            row = uint32_t(empty - motions.begin());
            // Without a gap the search ends at the end, and the row is one past the last, so the
            // table grows by one.
            if (row == motions.size()) motions.push_back(nullptr);
            motions[row] = motion;
        }
    }
    FinishNode(root);
}

}
