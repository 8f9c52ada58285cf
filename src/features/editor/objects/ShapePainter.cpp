/*
 * Turns stamps and eraser squares into polygon clipping on the outlines that objects keep in their
 * PATHS property. Both strokes start in the space of the active parent: FindNear asks the running
 * game for candidates by a box, then Merge or Cut carries the outline into the space of a
 * candidate and decides there. Outlines are stored in the object's own space, so whatever comes
 * from the parent or from another shape has to be mapped first. Changed outlines go through
 * Reshape, new objects through the tree's Create.
 */
#include "src/features/editor/objects/ShapePainter.h"

#include <algorithm>
#include <cmath>

#include "engine/geometry/ClipperUtils.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/graphics/GameMeshCreator.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

// --- Outlines ---------------------------------------------------------------------------------------------

namespace {

constexpr int SLOPE_SEGMENTS = 16;
// Stamps join what they touch; the eraser leaves alone what it only touches.
constexpr float PAINT_REACH = 0.05f, ERASE_REACH = -0.0005f;

Path Mapped(const Path& path, const Matrix& matrix) {
    Path mapped;
    for (Vector2 point : path) mapped.push_back(matrix.Point(point));
    return mapped;
}

Paths Mapped(const Paths& paths, const Matrix& matrix) {
    Paths mapped;
    for (const Path& path : paths) mapped.push_back(Mapped(path, matrix));
    return mapped;
}

// Outer contours, each followed by what is in it.
void CollectRings(const PolyPathD& tree, PathsD& rings) {
    for (const PolyPathD& child : tree.children) {
        rings.push_back(child.polygon);
        CollectRings(child, rings);
    }
}

PathsD RingsOf(const PolyTreeD& tree) {
    // The root of a clipping tree has no polygon of its own, so collecting starts with its
    // children.
    PathsD rings;
    CollectRings(tree, rings);
    return rings;
}

// Whether two outlines hang together. One that meets itself in a corner may count as two parts, alone as well
// as with more. What can't be clipped has none.
bool IsJoined(const PolyTreeD& joined, const PathsD& one, const PathsD& other) {
    // Counts outermost contours only. Two single squares that lie apart give 2 parts, and 2 < 1 +
    // 1 fails; if they overlap, 1 part is left. A shape that counts as 2 and is hit in one of them
    // gives 2 < 2 + 1, so it still joins.
    auto count = [](const PathsD& rings) { return ClipperUtils::Union(rings).children.size(); };
    const size_t parts = joined.children.size();
    return parts == 1 || (parts > 1 && parts < count(one) + count(other));
}

// Without the points that clipping leaves on straight edges: else every cell that is painted adds some.
Path WithoutMidpoints(const Path& ring) {
    auto isBetween = [](Vector2 a, Vector2 point, Vector2 b) {
        // The cross product is measured against the length of the first step, so the limit is
        // roughly a distance from the line. The dot product keeps spikes: (0,0), (1,0), (2,0)
        // loses its middle point, while in (0,0), (1,0), (0.5,0) the path turns back and the point
        // stays.
        const double x1 = point.x - a.x, y1 = point.y - a.y, x2 = b.x - point.x, y2 = b.y - point.y;
        return std::abs(x1 * y2 - y1 * x2) < 1e-6 * (std::abs(x1) + std::abs(y1)) && x1 * x2 + y1 * y2 >= 0;
    };
    Path corners;
    for (size_t n = 0; n < ring.size(); ++n) {
        // Compared with the last corner kept, not with a point just dropped, so that slight bends
        // add up instead of vanishing one by one.
        const Vector2 previous = corners.empty() ? ring.back() : corners.back();
        if (!isBetween(previous, ring[n], ring[(n + 1) % ring.size()])) corners.push_back(ring[n]);
    }
    // A ring that would shrink below a triangle is handed back as it was.
    return corners.size() < 3 ? ring : corners;
}

// The same rings in one order, each from its lowest point on.
PathsD Ordered(PathsD rings) {
    auto isLess = [](const PointD& a, const PointD& b) { return a.x != b.x ? a.x < b.x : a.y < b.y; };
    // Lowest by x, then by y: (1,0), (1,1), (0,0) becomes (0,0), (1,0), (1,1). Rotating keeps the
    // direction, so rings that run opposite ways remain different.
    for (PathD& ring : rings) std::rotate(ring.begin(), std::ranges::min_element(ring, isLess), ring.end());
    std::ranges::sort(rings, [&](const PathD& a, const PathD& b) {
        return std::ranges::lexicographical_compare(a, b, isLess);
    });
    return rings;
}

bool IsInvertible(const Matrix& matrix) {
    // A scale of 0 gives determinant 0, and broken numbers give one that isn't finite; neither
    // leaves a way back from the parent's space.
    const float determinant = matrix.Determinant();
    return std::isfinite(determinant) && determinant != 0;
}

void SetPaths(RavuObjectData& object, Paths paths) {
    for (Path& path : paths) path = WithoutMidpoints(path);
    // A new list is made instead of changing the old one, so whoever still holds that keeps the
    // former outline.
    object.properties.Set(PATHS, RavuPropertyValue::VectorLists(std::make_shared<Paths>(std::move(paths))));
}

}

Path ShapePainter::GetStamp(const RavuPrefab& prefab, int32_t placeSize) {
    ShapePlacement place;
    // With a scale of 1, a scaledOffset of 0.5 and a place size of 3 the stamp gets scale 3 and
    // moves by 1.5, so this offset grows with the place while the plain one stays fixed.
    place.scale = prefab.usePlaceSize ? prefab.scale * float(placeSize) : prefab.scale;
    place.offset = prefab.offset + place.scale * prefab.scaledOffset;
    place.rotation = prefab.rotation;
    Path stamp;
    switch (prefab.meshType) {
        using enum RavuPrefabMeshType;
        case SQUARE:
            GameMeshCreator::CreateSquarePolygon(place, 1, 1, stamp);
            break;
        case RIGHT_TRIANGLE:
            GameMeshCreator::CreateRightTrianglePolygon(place, stamp);
            break;
        case SLOPE:
            GameMeshCreator::CreateSlopePolygon(place, SLOPE_SEGMENTS, stamp);
            break;
        case SLOPE_IN:
            GameMeshCreator::CreateSlopeInPolygon(place, SLOPE_SEGMENTS, stamp);
            break;
        case SLOPE_OUT:
            GameMeshCreator::CreateSlopeOutPolygon(place, SLOPE_SEGMENTS, stamp);
            break;
        default:
            throw ArgumentError("template " + std::to_string(prefab.id) + " has no outline to paint with");
    }
    MathUtils::EnsureCounterClockwise(stamp);
    return stamp;
}

// --- What is there ----------------------------------------------------------------------------------------

// A shape in the level, with the way from its own space to that of the parent.
struct ShapePainter::Shape {
    // The record that the running object holds, not a copy: Merge writes the grown outline into
    // it.
    std::shared_ptr<RavuObjectData> data;
    Matrix matrix;
    PathsD rings;  // empty: it has no outline
};

// What the outline reaches, in drawing order: the last one is in front.
std::vector<int32_t> ShapePainter::FindNear(
    const ObjectParent& parent, const Path& outline, float reach,
    const std::vector<int32_t>* onlyPrefabIds) const {
    // Without a transform nothing is near: a stamp then becomes a new object, and the eraser does
    // nothing.
    const Object* space = editor.tree->TransformOf(parent);
    if (!space) return {};
    // The box is upright in the world, so a turned outline also finds objects that it misses;
    // Merge and Cut sort those out. The reach is added to the half size: a box 1 wide asks with
    // 0.55 when painting and with 0.4995 when erasing.
    Bounds box;
    for (Vector2 point : outline) box.Add(Vector3(ObjectTree::ToWorld(*space, point)));
    const Vector2 extents = box.Size().XY() * 0.5f + Vector2(reach, reach);
    OrderedSet<int32_t> hits;
    for (const QueryResult& hit : editor.game->BoxQuery(
             box.Center().XY(), extents, parent.GroupId(), parent.layer->id, onlyPrefabIds)) {
        hits.Add(hit.objectRef->id);
    }
    std::vector<int32_t> found;
    if (hits.IsEmpty()) return found;
    // The order is that of the parent's list, not that of the query, and hits that aren't in this
    // list drop out.
    std::ranges::copy_if(parent.Ids(), std::back_inserter(found), [&](int32_t id) { return hits.Has(id); });
    return found;
}

std::optional<ShapePainter::Shape> ShapePainter::FindShape(int32_t objectId) const {
    const RavuObjectRef* running = editor.tree->FindRunning(objectId);
    if (!running) return {};
    Shape shape{running->objectData, running->transform->LocalMatrix(), {}};
    if (!IsInvertible(shape.matrix)) return {};  // squeezed to nothing
    // An object without paths is still returned, with empty rings. Merge passes over it, Cut
    // deletes it whole.
    if (const VectorListsPtr paths = shape.data->GetVectorListsProperty(PATHS, nullptr)) {
        shape.rings = ClipperUtils::ToPaths(*paths);
    }
    return shape;
}

// --- Painting ---------------------------------------------------------------------------------------------

void ShapePainter::CreateShape(const std::shared_ptr<const RavuPrefab>& prefab, Vector2 localPos) {
    // Comes first, so that a template without an outline raises its error before the level is
    // touched.
    const Path stamp = GetStamp(*prefab, editor.PlaceSize);
    const auto parent = editor.tree->FindActiveParent();
    if (!parent || !localPos.IsFinite()) return;
    Path placed = stamp;
    for (Vector2& point : placed) point = point + localPos;

    // Templates of one type paint into each other's shapes; the shape that grows keeps its own
    // prefabId.
    std::vector<int32_t> sameKind;
    for (const auto& [id, other] : GetLevelCatalogue().ravuPrefabs) {
        if (other->info->type == prefab->info->type) sameKind.push_back(id);
    }
    const std::vector<int32_t> near = FindNear(*parent, placed, PAINT_REACH, &sameKind);
    // The first shape that the stamp touches takes it, and only those after it can be absorbed, as
    // those before it have just refused. With 4, 7, 9 near and 4 untouched, 7 grows and may
    // swallow 9.
    for (size_t n = 0; n < near.size(); ++n) {
        if (Merge(near[n], std::span(near).subspan(n + 1), placed)) return;
    }
    AddShape(*parent, *prefab, stamp, localPos);
}

// Grows the shape by the outline and by those of the others that now hang together with it. False when the
// outline doesn't touch it.
bool ShapePainter::Merge(int32_t objectId, std::span<const int32_t> others, const Path& outline) {
    const auto shape = FindShape(objectId);
    if (!shape || shape->rings.empty()) return false;
    // Everything is clipped in the space of the shape that stays, so its position, scale and
    // rotation needn't change.
    const Matrix toShape = shape->matrix.Inverse();
    const PathsD added{ClipperUtils::ToPath(Mapped(outline, toShape))};
    PolyTreeD grown = ClipperUtils::Union(shape->rings, added);
    if (!IsJoined(grown, shape->rings, added)) return false;

    std::vector<int32_t> absorbed;
    // Each one is tested against what has grown so far, so it can also join through another that
    // was taken in before it. The level stays as it is until all the clipping is done.
    for (int32_t otherId : others) {
        const auto other = FindShape(otherId);
        if (!other || other->rings.empty()) continue;
        const PathsD here = RingsOf(grown);
        const PathsD there =
            ClipperUtils::ToPaths(Mapped(ClipperUtils::FromPaths(other->rings), toShape * other->matrix));
        PolyTreeD joined = ClipperUtils::Union(here, there);
        if (!IsJoined(joined, here, there)) continue;
        grown = std::move(joined);
        absorbed.push_back(otherId);
    }
    if (!absorbed.empty()) editor.tree->Delete(absorbed);
    Reshape(*shape->data, ClipperUtils::FromPaths(RingsOf(grown)));
    return true;
}

void ShapePainter::Reshape(RavuObjectData& object, Paths paths) {
    editor.tree->Edit(object, [&] {
        SetPaths(object, std::move(paths));
        editor.tree->ShowAnew(object);
    });
}

void ShapePainter::AddShape(
    const ObjectParent& parent, const RavuPrefab& prefab, const Path& stamp, Vector2 localPos) {
    auto object = std::make_shared<RavuObjectData>();
    object->id = editor.tree->GetNextObjectId();
    object->prefabId = prefab.id;
    object->pos = localPos;
    object->scale = {1, 1};
    object->layerId = parent.layer->id;
    object->parentId = parent.GroupId();
    // The stamp goes in unshifted because pos already holds the place; the shifted copy in
    // CreateShape serves only to find and join neighbours.
    SetPaths(*object, {stamp});
    editor.tree->Create(parent, {object}, {object->id});
}

// --- Erasing ----------------------------------------------------------------------------------------------

void ShapePainter::Erase(Vector2 localPos) {
    const auto parent = editor.tree->FindActiveParent();
    if (!parent || !localPos.IsFinite()) return;
    const float size = float(editor.PlaceSize);
    Path eraser;
    GameMeshCreator::CreateSquarePolygon({localPos, {size, size}}, 1, 1, eraser);
    MathUtils::EnsureCounterClockwise(eraser);
    std::vector<int32_t> near = FindNear(*parent, eraser, ERASE_REACH, nullptr);
    // Front to back: any_of stops at the first object for which Cut returns true, and one that the
    // eraser's square misses lets the next have its turn.
    std::ranges::reverse(near);
    std::ranges::any_of(near, [&](int32_t id) { return Cut(*parent, id, eraser); });  // one each time
    editor.creation->PlaySound();
}

// False when nothing of the object is under the eraser.
bool ShapePainter::Cut(const ObjectParent& parent, int32_t objectId, const Path& eraser) {
    const auto object = editor.tree->Find(objectId);
    const auto shape = object && IsShape(editor.tree->TypeOf(*object)) ? FindShape(objectId) : std::nullopt;
    // What has no outline to cut disappears as a whole: other kinds of objects, shapes without
    // paths and those squeezed to nothing.
    if (!shape || shape->rings.empty()) {
        editor.tree->Delete({objectId});
        return true;
    }
    const PathD there = ClipperUtils::ToPath(Mapped(eraser, shape->matrix.Inverse()));
    const PolyTreeD rest = ClipperUtils::Difference(shape->rings, {there});
    // Clipping rounds: what was untouched is the same as after a cut with nothing.
    if (Ordered(RingsOf(rest)) == Ordered(RingsOf(ClipperUtils::Union(shape->rings)))) return false;

    std::vector<Paths> pieces = ClipperUtils::FlattenToPaths(rest);
    if (pieces.empty()) {
        editor.tree->Delete({objectId});
        return true;
    }
    // The first piece stays with the object, which keeps its id, links and children. A strip that
    // is cut through in the middle leaves one half here and makes one new object of the other.
    Reshape(*object, std::move(pieces.front()));
    ObjectDataList split;
    std::vector<int32_t> ids;
    for (size_t n = 1; n < pieces.size(); ++n) {
        // Copied with position, scale and rotation, so the paths of the piece still fit its space.
        // The id, the tag, the template link and the children belong to the first piece and must
        // not appear twice.
        auto piece = std::make_shared<RavuObjectData>(*object);
        piece->id = editor.tree->GetNextObjectId();
        piece->tag = {};
        piece->userPrefabId = piece->userPrefabObjectId = 0;
        piece->childrenIds.clear();
        SetPaths(*piece, std::move(pieces[n]));
        ids.push_back(piece->id);
        split.push_back(std::move(piece));
    }
    if (!split.empty()) editor.tree->Create(parent, split, ids);
    return true;
}

}
