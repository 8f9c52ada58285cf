/*
 * Draws a set of whole cells and slopes as one mass with rounded outer corners and a border line.
 * The setters only store values and mark a change; Build does the work. It takes the outlines from
 * cells and slopes, keeps them until SetShape empties them, finds the corners to round, and cuts
 * those out of their cells. The remaining cells are merged into rectangles, and slopes are drawn
 * as they are. The relief of a theme comes next, and the border last, along the same outlines.
 */
#include "src/shared/looks/TileGround.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/draw/Geometry.h"
#include "engine/geometry/CellShape.h"
#include "engine/geometry/ClipperUtils.h"
#include "src/shared/looks/GameTextureAnimator.h"
#include "src/shared/looks/GameTextures.h"
#include "src/shared/looks/GroundRelief.h"

namespace Brastel {

REGISTER_COMPONENT(TileGround)

namespace {

constexpr int CORNER_SEGMENTS = 5;

// A corner of an outline whose inside lies to the left.
struct Corner {
    // Both have length one, so neighbouring points of a path must differ: equal ones would divide
    // by zero.
    Vector2 place, in, out;  // the directions that lead to it and away from it

    Corner(const Path& path, size_t index) {
        // Adding the size before taking one away keeps the unsigned index from wrapping: in a path
        // of 4, index 0 leads to 3.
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
        // The sum of both left normals, scaled so that each side moves by exactly the distance. On
        // a straight line the normals add up to 2 and the divisor is 2. At a right angle with
        // directions (1, 0) and (0, 1), a distance of 0.1 moves the point by (-0.1, 0.1).
        Vector2 normals = Vector2(-in.y, in.x) + Vector2(-out.y, out.x);
        return place + normals * (distance / (1 + Dot(in, out)));
    }
};

// From a point before the corner to one behind it.
template <class Add>
void AddArc(Vector2 corner, Vector2 in, Vector2 out, float radius, Add&& add) {
    Vector2 start = corner - in * radius, end = corner + out * radius;
    for (int n = 0; n <= CORNER_SEGMENTS; ++n) {
        float t = float(n) / CORNER_SEGMENTS, rest = 1 - t;
        // A quadratic curve with the corner as its control point: it starts and ends exactly on
        // the two sides and touches them there, so the straight parts join without a kink. Five
        // segments make six points.
        add(start * (rest * rest) + corner * (2 * t * rest) + end * (t * t));
    }
}

Vector2 Stretched(Vector2 value, Vector2 factor) { return {value.x * factor.x, value.y * factor.y}; }

// Every triangle starts at point 0, so 4 points give (0, 1, 2) and (0, 2, 3). This fits convex
// shapes, or others that can be seen whole from their first point. Texture places come from the
// position itself, so the pattern runs on from one shape to the next.
void AddFan(Geometry& geometry, const Path& shape, Vector2 tiling) {
    std::vector<Vector3> places(shape.begin(), shape.end());
    Path texturePlaces(shape);
    for (Vector2& place : texturePlaces) place = Stretched(place, tiling);
    std::vector<int32_t> triangles;
    for (int32_t n = 2; n < int32_t(shape.size()); ++n) triangles.insert(triangles.end(), {0, n - 1, n});
    geometry.AddMesh(places, {}, texturePlaces, triangles);
}

Paths OutlinesOf(const std::vector<Vector2Int>& cells, const Paths& slopes) {
    Paths outlines = CellShape::Outlines(cells);
    if (slopes.empty()) return outlines;
    Paths joined;
    // The union removes the sides that slopes share with cells; otherwise the border would be
    // drawn through the middle of the mass.
    PolyTreeD tree = ClipperUtils::Union(ClipperUtils::ToPaths(outlines), ClipperUtils::ToPaths(slopes));
    for (Paths& polygon : ClipperUtils::FlattenToPaths(tree)) {
        std::ranges::move(polygon, std::back_inserter(joined));
    }
    return joined;
}

}

void TileGround::SetShape(std::vector<Vector2Int> wholeCells, Paths slopeOutlines) {
    cells = std::move(wholeCells);
    slopes = std::move(slopeOutlines);
    // Build takes empty outlines as a sign to work them out again. Without this it would draw the
    // border of the former shape.
    outlines.clear();
    bounds = {};
    for (Vector2Int cell : cells) {
        bounds.Add(Vector3(float(cell.x), float(cell.y), 0));
        bounds.Add(Vector3(float(cell.x + 1), float(cell.y + 1), 0));
    }
    for (const Path& slope : slopes) {
        for (Vector2 point : slope) bounds.Add(Vector3(point));
    }
    MarkChanged();
}

void TileGround::OnStart() {
    constexpr float FRAMES_A_SECOND = 12;
    if (pattern == 0) return;
    const auto& pictures = GetDefaultPatternTextures(pattern);
    if (pictures.empty()) return;
    SetColorTexture(pictures.front());
    if (pictures.size() > 1) {
        object->GetOrAdd<GameTextureAnimator>()->Initialize(this, pictures, FRAMES_A_SECOND);
    }
}

void TileGround::SetBorderColor(Color value) {
    if (borderColor == value) return;
    borderColor = value;
    MarkChanged();
}

void TileGround::SetTheme(std::string_view value) {
    if (theme == value) return;
    theme = value;
    MarkChanged();
}

void TileGround::Build(Geometry& geometry) const {
    if (outlines.empty()) outlines = OutlinesOf(cells, slopes);

    // The mass. Cells at outer corners lose them; all others lie together in large rectangles.
    const GroundTheme* look = GroundTheme::Find(theme);
    const Vector2 tiling = look ? GroundTheme::STRATA_TILING : patternTiling;
    Paint paint = MakePaint(look ? look->strata.get() : nullptr);
    // Doubling makes up for the halved brightness of the strata: a texture value of 0.5 leaves the
    // colour as it is, and brighter ones lighten it.
    if (look) paint.color = Color(paint.color.r * 2, paint.color.g * 2, paint.color.b * 2, paint.color.a);
    geometry.SetPaint(paint);
    std::map<std::pair<int, int>, std::vector<Corner>> cut;
    for (const Path& path : outlines) {
        for (size_t n = 0; n < path.size(); ++n) {
            Corner corner(path, n);
            if (!corner.IsRound() || cornerRadius <= 0) continue;
            // Half a step back and half a step onward leads to the middle of the cell that owns
            // the corner: from (4, 2) with directions (1, 0) and (0, 1) to (3.5, 2.5), which is
            // cell (3, 2). Rounding down, not towards zero, keeps this right for negative cells.
            Vector2 inside = corner.place + (corner.out - corner.in) * 0.5f;
            cut[{int(std::floor(inside.x)), int(std::floor(inside.y))}].push_back(corner);
        }
    }
    std::vector<Vector2Int> whole;
    for (Vector2Int cell : cells) {
        auto found = cut.find({cell.x, cell.y});
        if (found == cut.end()) {
            whole.push_back(cell);
            continue;
        }
        Path shape;
        Vector2 place{float(cell.x), float(cell.y)};
        // Counterclockwise like the outline, so that the points of an arc follow on from the side
        // before it.
        for (Vector2 side : {Vector2(0, 0), Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
            // Closer than 0.1 counts as the same place, as the outlines may have gone through a
            // union and its rounding.
            auto isThere = [&](const Corner& c) { return (c.place - place - side).LengthSquared() < 0.01f; };
            auto corner = std::ranges::find_if(found->second, isThere);
            if (corner == found->second.end()) {
                shape.push_back(place + side);
            } else {
                AddArc(place + side, corner->in, corner->out, cornerRadius,
                       [&](Vector2 p) { shape.push_back(p); });
            }
        }
        AddFan(geometry, shape, tiling);
    }
    for (Rect rectangle : CellShape::Rectangles(whole)) {
        Vector2 corner = Stretched(rectangle.Min(), tiling), size = Stretched(rectangle.Size(), tiling);
        geometry.AddQuad(rectangle, {corner.x, corner.y, size.x, size.y});
    }
    for (const Path& slope : slopes) AddFan(geometry, slope, tiling);
    if (look) DrawGroundRelief(geometry, outlines, *look);

    // The edge
    paint.texture = nullptr;
    paint.color = borderColor;
    geometry.SetPaint(paint);
    std::vector<LinePoint> line;
    for (const Path& path : outlines) {
        line.clear();
        auto add = [&](Vector2 place) { line.push_back({place, borderWidth}); };
        for (size_t n = 0; n < path.size(); ++n) {
            Corner corner(path, n);
            Vector2 inside = corner.Inside(borderWidth / 2);
            // The middle line lies half a border further in, so its radius is smaller by as much:
            // 0.3 and a width of 0.15 give 0.225. Both curves then begin level with each other. A
            // radius too small for the border leaves a sharp corner.
            float radius = cornerRadius - borderWidth / 2;
            if (corner.IsRound() && radius > 0) {
                AddArc(inside, corner.in, corner.out, radius, add);
            } else {
                add(inside);
            }
        }
        geometry.AddLine(line, true, true);
    }
}

}
