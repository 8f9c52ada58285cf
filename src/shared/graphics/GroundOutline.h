// How the ground of tile levels is outlined: its edge, rounded where it turns, and the mass inside of it.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/draw/Geometry.h"
#include "engine/geometry/CellShape.h"
#include "engine/geometry/ClipperUtils.h"

namespace Brastel::GroundOutline {

inline constexpr int CORNER_SEGMENTS = 5;

// A corner of an outline whose inside lies to the left.
struct Corner {
    Vector2 place, in, out;  // the directions that lead to it and away from it

    Corner(const Path& path, size_t index) {
        place = path[index];
        in = place - path[(index + path.size() - 1) % path.size()];
        out = path[(index + 1) % path.size()] - place;
        in = in / in.Length();
        out = out / out.Length();
    }
    // Only these are rounded: at slopes it would show, and acute tips would be much shorter than their tiles.
    bool IsRound() const { return Cross(in, out) > 0.99f; }
    // Where the line runs whose outer side lies on the outline.
    Vector2 Inside(float distance) const {
        Vector2 normals = Vector2(-in.y, in.x) + Vector2(-out.y, out.x);
        return place + normals * (distance / (1 + Dot(in, out)));
    }
};

// Whether a tile with this outline fills its cell.
inline bool IsWholeCell(const Path& outline) {
    return outline.size() == 4 && std::ranges::all_of(outline, [](Vector2 p) {
               return std::abs(p.x) == 0.5f && std::abs(p.y) == 0.5f;
           });
}

// From a point before the corner to one behind it.
template <class Add>
void AddArc(Vector2 corner, Vector2 in, Vector2 out, float radius, Add&& add) {
    Vector2 start = corner - in * radius, end = corner + out * radius;
    for (int n = 0; n <= CORNER_SEGMENTS; ++n) {
        float t = float(n) / CORNER_SEGMENTS, rest = 1 - t;
        add(start * (rest * rest) + corner * (2 * t * rest) + end * (t * t));
    }
}

inline Vector2 Stretched(Vector2 value, Vector2 factor) { return {value.x * factor.x, value.y * factor.y}; }

inline void AddFan(Geometry& geometry, const Path& shape, Vector2 tiling) {
    std::vector<Vector3> places(shape.begin(), shape.end());
    Path texturePlaces(shape);
    for (Vector2& place : texturePlaces) place = Stretched(place, tiling);
    std::vector<int32_t> triangles;
    for (int32_t n = 2; n < int32_t(shape.size()); ++n) triangles.insert(triangles.end(), {0, n - 1, n});
    geometry.AddMesh(places, {}, texturePlaces, triangles);
}

inline Paths OutlinesOf(const std::vector<Vector2Int>& cells, const Paths& slopes) {
    Paths outlines = CellShape::Outlines(cells);
    if (slopes.empty()) return outlines;
    Paths joined;
    PolyTreeD tree = ClipperUtils::Union(ClipperUtils::ToPaths(outlines), ClipperUtils::ToPaths(slopes));
    for (Paths& polygon : ClipperUtils::FlattenToPaths(tree)) {
        std::ranges::move(polygon, std::back_inserter(joined));
    }
    return joined;
}

// The inside. Cells at outer corners lose these; all others lie together in large rectangles.
void AddMass(
    Geometry& geometry, const std::vector<Vector2Int>& cells, const Paths& slopes, const Paths& outlines,
    float cornerRadius, Vector2 tiling);

}
