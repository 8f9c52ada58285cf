// All enabled renderers of a runtime, sorted, with their triangles ready on the graphics side.
//
// What stands still costs nothing: triangles stay where they are until their renderer changes, and a camera
// goes on with the same list of indices until something comes into its view, leaves it or changes places in
// the order. Views reach a little farther than their cameras, so that following something is free too.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/base/Matrix.h"
#include "engine/base/Rect.h"
#include "engine/draw/Geometry.h"
#include "engine/draw/Layers.h"
#include "engine/object/Ref.h"

namespace Brastel {

class Camera;
class Object;
class Renderer;
class SmoothMotion;
class SortingGroup;
class VertexArray;

// The box around the corners of a turned box.
Bounds Transformed(const Bounds& local, const Matrix& matrix);
// Grows with every renderer and group that is made: the last thing that sorting looks at.
uint32_t NextDrawNumber();

// Hands out stretches of a long array, and takes them back for others of a like length.
class Stretches {
public:
    static uint32_t RoomFor(uint32_t count);  // what a stretch for so many really holds
    uint32_t Take(uint32_t room);
    void Free(uint32_t first, uint32_t room);
    uint32_t End() const { return end; }

private:
    std::array<std::vector<uint32_t>, 64> free;  // by length
    uint32_t end = 0;
};

class DrawList {
public:
    static constexpr size_t MOST_MOTIONS = 1024;

    DrawList();
    ~DrawList();

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    void AddPieces(Renderer& renderer, int from, int to);
    void MarkChanged(Renderer& renderer);
    void MarkPieceChanged(Renderer& renderer, int piece);

    void Add(Camera& camera) { cameras.push_back(&camera); }
    void Remove(Camera& camera) { std::erase(cameras, &camera); }
    std::span<Camera* const> Cameras();  // those that are enabled, in their order

    // What holds for everything below an object.
    void SetGroup(const Object& root, SortingGroup* group);
    void SetMotion(const Object& root, SmoothMotion* motion);
    void SetPartOfInterface(const Object& root, bool value);
    void MarkTreeChanged(const Object& root);

    // Before the first view of a frame, or when something may have changed since.
    void Refresh();
    struct View {
        const VertexArray& array;
        std::span<const Batch> batches;
    };
    // What lies on the layers inside the box. `viewer` is any address that stays the same for the same
    // camera.
    View Look(const void* viewer, Rect box, RenderLayers layers, float pixelsPerUnit);

private:
    struct Range {
        uint32_t first = 0, room = 0, count = 0;
    };
    struct Piece {
        Renderer* renderer = nullptr;  // null: free
        int32_t number = 0;
        Vector2 min, max;
        Range vertices, indices;
        BatchState state;
        float detail = 0;    // pixels of the texture for each unit
        uint32_t views = 0;  // a bit for each view that shows it
        uint32_t motion = 0;
        uint8_t renderLayer = 0;
        bool hidden = false;    // no camera sees it: empty, or a part of the interface
        bool stale = true;      // its triangles are old
        bool changed = false;   // listed in `changed`
        bool unsorted = false;  // listed in `unsorted`
    };
    // Compared part by part: one for each group around a renderer, from outside, then its own.
    struct SortKey {
        std::array<std::pair<uint64_t, uint64_t>, 3> parts;
        auto operator<=>(const SortKey&) const = default;
    };
    struct Node {
        Ref<Object> owner;
        SortingGroup* group = nullptr;
        uint32_t motion = 0;
        bool interface = false;
        bool IsEmpty() const { return !group && !motion && !interface; }
    };
    struct CachedView;
    struct VertexBuffer;

    Node& NodeOf(const Object& root);
    void FinishNode(const Object& root);
    int32_t PieceOf(const Renderer& renderer, int piece) const;
    void FreePiece(int32_t index);
    void RefreshPiece(uint32_t index);
    bool Place(Piece& piece, SortKey& key);  // true: the key is another one
    bool IsIn(const Piece& piece, const CachedView& view) const;
    bool Build(Piece& piece);  // true: views have to take its indices again
    void Sort();
    void Fill(CachedView& view, int bit, float pixelsPerUnit);
    void StartAnew();
    void Upload();

    std::vector<Piece> pieces;
    std::vector<SortKey> keys;  // of the pieces
    std::vector<int32_t> freePieces;
    std::vector<uint32_t> changed, unsorted, order, orderScratch;
    std::vector<Camera*> cameras;
    std::unordered_map<const Object*, Node> nodes;
    std::vector<SmoothMotion*> motions;  // row 0 is null
    std::vector<Matrix> motionMatrices;
    std::vector<std::shared_ptr<CachedView>> views;
    uint32_t outdatedViews = 0;  // a bit for each: something is gone that it shows

    Geometry geometry;  // scratch
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    Stretches vertexSpace, indexSpace;
    std::vector<bool> dirty;  // blocks of vertices that the graphics side doesn't have yet
    std::shared_ptr<VertexBuffer> vertexBuffer;
    int graphics = 0, textureMoves = 0;
    int64_t frame = 0;
};

}
