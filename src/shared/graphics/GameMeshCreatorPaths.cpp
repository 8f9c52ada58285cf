// The part of GameMeshCreator that works on free paths.
#include <algorithm>

#include "engine/base/FixedMath.h"
#include "engine/geometry/ClipperUtils.h"
#include "engine/geometry/Triangulator.h"
#include "src/shared/graphics/GameMeshCreator.h"
#include "src/shared/graphics/ShapeMesh.h"

namespace Brastel {

namespace {

constexpr float QUARTER_TURN = 1.5707964f, FULL_TURN = 6.2831855f;

// The first fmod keeps the sign, so -90 degrees needs the added turn to become 270. The outer one
// brings angles that were positive already back below a full turn.
float WithinTurn(float radians) { return std::fmod(std::fmod(radians, FULL_TURN) + FULL_TURN, FULL_TURN); }

// Adds the arc that takes the place of a corner, or the corner itself.
void AddRoundedCorner(
    Vector2 before, Vector2 corner, Vector2 after, float cornerRadius, int resolution,
    bool includeReflexAngles, Path& path) {
    auto direction = [](Vector2 way, float length) { return length > 0.00001f ? way / length : Vector2(); };
    float lengthBefore = (before - corner).Length(), lengthAfter = (after - corner).Length();
    Vector2 toBefore = direction(before - corner, lengthBefore),
            toAfter = direction(after - corner, lengthAfter);

    // Below 0 at a convex corner of a path that runs counter-clockwise.
    float angle = FixedMath::Asin(std::clamp(Cross(toBefore, toAfter), -1.0f, 1.0f));
    bool isReflex = angle > 0;
    // Corners that go straight on, fold back or touch an edge of no length all measure about 0 and
    // stay sharp; a fold would also divide by a sine of 0 below. The negated comparison sends NaN
    // here too.
    if (!(std::abs(angle) >= 0.001f) || (isReflex && !includeReflexAngles)) {
        path.push_back(corner);
        return;
    }
    // The arcsine stops at 90 degrees, so the dot product tells wide corners apart: a convex
    // corner of 120 degrees measures -60 and becomes 120 here.
    if (Dot(toBefore, toAfter) < 0) angle = isReflex ? FixedMath::PI - angle : angle + FixedMath::PI;

    float sine = FixedMath::Sin(angle / 2), cosine = FixedMath::Cos(angle / 2);
    float distance = std::abs(cosine * cornerRadius / sine),
          radius = cornerRadius;  // from the corner to the arc
    float longest = std::min(lengthBefore / 2, lengthAfter / 2);
    // Half of the shorter edge is the limit, so arcs at both ends of an edge can't overlap. The
    // radius shrinks too, to keep the arc touching both edges: at a right angle between edges of
    // 1, a radius of 0.8 becomes 0.5.
    if (distance > longest) {
        distance = longest;
        radius = std::abs(longest * sine / cosine);
    }
    float side = isReflex ? -1.0f : 1.0f;
    float start = WithinTurn(FixedMath::Atan2(toBefore.y, toBefore.x) + side * QUARTER_TURN);
    float end = WithinTurn(FixedMath::Atan2(toAfter.y, toAfter.x) - side * QUARTER_TURN);
    // Convex corners sweep counter-clockwise, reflex ones clockwise. At the lower right corner of
    // a square the start is 270 degrees and the end 0, which becomes 360: a quarter turn forwards.
    if (end < start) end += FULL_TURN;
    if (isReflex) end -= FULL_TURN;
    Vector2 center = corner + toAfter * distance + Vector2{-toAfter.y, toAfter.x} * (side * radius);
    float step = (end - start) / static_cast<float>(resolution);
    for (int n = 0; n <= resolution; ++n) {
        Vector2 turned;
        FixedMath::SinCos(start + step * static_cast<float>(n), turned.y, turned.x);
        path.push_back(center + turned * radius);
    }
}

void AddPolygons(const PolyTreeD& tree, ShapeMesh& shape) {
    for (const FlatPolygon& polygon : ClipperUtils::Flatten(tree)) {
        int32_t first = static_cast<int32_t>(shape.vertices.size());
        for (size_t n = 0; n < polygon.coordinates.size(); n += 2) {
            shape.Add({polygon.coordinates[n], polygon.coordinates[n + 1]});
        }
        for (int32_t index : Triangulator::Triangulate(polygon.coordinates, polygon.holeIndices, 2)) {
            shape.triangles.push_back(first + index);
        }
    }
}

}

Paths GameMeshCreator::RoundCorners(
    const Paths& paths, float cornerRadius, int resolution, bool includeReflexAngles) {
    resolution = std::clamp(resolution, 1, 1024);
    Paths rounded;
    rounded.reserve(paths.size());
    for (const Path& path : paths) {
        Path& result = rounded.emplace_back();
        for (size_t n = 0; n < path.size(); ++n) {
            // Neighbours come from the untouched input, so a rounded corner doesn't shift the next
            // one.
            Vector2 before = path[(n + path.size() - 1) % path.size()], after = path[(n + 1) % path.size()];
            AddRoundedCorner(before, path[n], after, cornerRadius, resolution, includeReflexAngles, result);
        }
    }
    return rounded;
}

void GameMeshCreator::CreateMeshesFromPaths(
    const Paths& paths, Color color, Color borderColor, const ShapePlacement& placement,
    float borderThickness, const ShapeTexture& texture, Mesh& innerMesh, Mesh& borderMesh) {
    innerMesh.Clear();
    borderMesh.Clear();
    PathsD subject = ClipperUtils::ToPaths(paths);
    // Measured before the placement, so the border is scaled along with the figure. Once the
    // thickness uses up the figure nothing is left inside, and the border covers all of it.
    PathsD shrunk = ClipperUtils::Inflate(subject, -static_cast<double>(borderThickness));

    ShapeMesh& shape = ShapeMesh::Start();
    AddPolygons(ClipperUtils::Difference(subject, shrunk), shape);
    shape.Finish(borderColor, placement, {}, {0, 0, 1, 1}, borderMesh);

    // The same shape is filled again, so the border has to be finished before this.
    ShapeMesh::Start();
    AddPolygons(ClipperUtils::Union(shrunk), shape);
    Bounds bounds;
    for (Vector2 v : shape.vertices) bounds.Add(Vector3(v));
    shape.Finish(
        color, placement, texture, {bounds.min.x, bounds.min.y, bounds.Size().x, bounds.Size().y}, innerMesh);
}

}
