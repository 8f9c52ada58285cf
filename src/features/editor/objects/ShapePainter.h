// Painting and erasing free outlines: ground, ice, zones, areas.
//
// A stamp grows the shape of its kind that it touches instead of leaving another one, and joins shapes that
// it connects. The eraser cuts a square out of what lies in front; a shape that falls apart becomes several.
#pragma once

#include <memory>
#include <optional>
#include <span>

#include "engine/geometry/Path.h"

namespace Brastel {

class RavuEditorScreen;
struct ObjectParent;
struct RavuObjectData;
struct RavuPrefab;

class ShapePainter {
public:
    explicit ShapePainter(RavuEditorScreen& editor) : editor(editor) {}

    // Places and records are those of ObjectCreation.h.
    void CreateShape(const std::shared_ptr<const RavuPrefab>& prefab, Vector2 localPos);
    void Erase(Vector2 localPos);

    // The outline that a template paints, around its place. ArgumentError for one that has none.
    static Path GetStamp(const RavuPrefab& prefab, int32_t placeSize);

private:
    struct Shape;

    std::vector<int32_t> FindNear(
        const ObjectParent& parent, const Path& outline, float reach,
        const std::vector<int32_t>* onlyPrefabIds) const;
    std::optional<Shape> FindShape(int32_t objectId) const;
    bool Merge(int32_t objectId, std::span<const int32_t> others, const Path& outline);
    void Reshape(RavuObjectData& object, Paths paths);
    void AddShape(const ObjectParent& parent, const RavuPrefab& prefab, const Path& stamp, Vector2 localPos);
    bool Cut(const ObjectParent& parent, int32_t objectId, const Path& eraser);

    RavuEditorScreen& editor;
};

}
