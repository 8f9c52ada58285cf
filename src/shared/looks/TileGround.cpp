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

// From a point before the corner to one behind it.
template <class Add>
void AddArc(Vector2 corner, Vector2 in, Vector2 out, float radius, Add&& add) {
    Vector2 start = corner - in * radius, end = corner + out * radius;
    for (int n = 0; n <= CORNER_SEGMENTS; ++n) {
        float t = float(n) / CORNER_SEGMENTS, rest = 1 - t;
        add(start * (rest * rest) + corner * (2 * t * rest) + end * (t * t));
    }
}

Vector2 Stretched(Vector2 value, Vector2 factor) { return {value.x * factor.x, value.y * factor.y}; }

// The part of a side, in fractions of its length.
struct Stretch {
    float start = 0, end = 1;
    bool IsEmpty() const { return end <= start; }
};

// As far as what lies to its left is in the area.
Stretch StretchInside(Vector2 from, Vector2 to, const Rect& area) {
    const Vector2 way = to - from;
    const Vector2 start = from + Vector2(-way.y, way.x) * (0.01f / way.Length());
    Stretch stretch;
    auto cut = [&](float place, float step, float low, float high) {
        if (step == 0) {
            if (place < low || place > high) stretch.end = -1;
            return;
        }
        const float a = (low - place) / step, b = (high - place) / step;
        stretch.start = std::max(stretch.start, std::min(a, b));
        stretch.end = std::min(stretch.end, std::max(a, b));
    };
    cut(start.x, way.x, area.x, area.x + area.width);
    cut(start.y, way.y, area.y, area.y + area.height);
    return stretch;
}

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
    PolyTreeD tree = ClipperUtils::Union(ClipperUtils::ToPaths(outlines), ClipperUtils::ToPaths(slopes));
    for (Paths& polygon : ClipperUtils::FlattenToPaths(tree)) {
        std::ranges::move(polygon, std::back_inserter(joined));
    }
    return joined;
}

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

<<<<<<< HEAD
bool IsWholeCell(const Sprite& tile) {
    if (tile.outlines.empty()) return tile.Size() == Vector2(1, 1);
    return tile.outlines.size() == 1 && tile.outlines.front().size() == 4 &&
           std::ranges::all_of(tile.outlines.front(),
                               [](Vector2 p) { return std::abs(p.x) == 0.5f && std::abs(p.y) == 0.5f; });
}

// What one block shows: its tiles, and the outlines of these and of the tiles around them, which say where the
// edge runs on.
struct TileGround::Part {
    Rect area;
    std::vector<Vector2Int> cells;  // whole ones in the block
    Paths slopes;                   // all others
    Paths outlines;

    bool Has(Vector2 point) const {
        return point.x >= area.x && point.x < area.x + area.width && point.y >= area.y &&
               point.y < area.y + area.height;
    }
};

void TileGround::BuildPiece(Geometry& geometry, int piece) const {
    if (!HasPiece(piece)) return;
    const Vector2Int first = PieceCorner(piece);
    Part part{.area = {float(first.x), float(first.y), BLOCK_SIDE, BLOCK_SIDE}};
    std::vector<Vector2Int> cells;
    Paths slopes;
    for (int y = first.y - 1; y <= first.y + BLOCK_SIDE; ++y) {
        for (int x = first.x - 1; x <= first.x + BLOCK_SIDE; ++x) {
            const Sprite* sprite = Tile({x, y});
            if (!sprite) continue;
            const Vector2 center{float(x) + 0.5f, float(y) + 0.5f};
            const bool isOwn = part.Has(center);
            if (IsWholeCell(*sprite)) {
                cells.push_back({x, y});
                if (isOwn) part.cells.push_back({x, y});
                continue;
            }
            for (Path outline : sprite->Outlines()) {
                for (Vector2& point : outline) point = point + center;
                if (isOwn) part.slopes.push_back(outline);
                slopes.push_back(std::move(outline));
            }
        }
    }
    if (part.cells.empty() && part.slopes.empty()) return;
    part.outlines = OutlinesOf(cells, slopes);
    AddMass(geometry, part);
    AddEdge(geometry, part);
}

// Cells at outer corners lose them; all others lie together in large rectangles.
void TileGround::AddMass(Geometry& geometry, const Part& part) const {
    geometry.SetPaint(MakePaint());
=======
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
    if (look) paint.color = Color(paint.color.r * 2, paint.color.g * 2, paint.color.b * 2, paint.color.a);
    geometry.SetPaint(paint);
>>>>>>> main
    std::map<std::pair<int, int>, std::vector<Corner>> cut;
    for (const Path& path : part.outlines) {
        for (size_t n = 0; n < path.size(); ++n) {
            Corner corner(path, n);
            if (!corner.IsRound() || cornerRadius <= 0) continue;
            Vector2 inside = corner.place + (corner.out - corner.in) * 0.5f;
            cut[{int(std::floor(inside.x)), int(std::floor(inside.y))}].push_back(corner);
        }
    }
    std::vector<Vector2Int> whole;
    for (Vector2Int cell : part.cells) {
        auto found = cut.find({cell.x, cell.y});
        if (found == cut.end()) {
            whole.push_back(cell);
            continue;
        }
        Path shape;
        Vector2 place{float(cell.x), float(cell.y)};
        for (Vector2 side : {Vector2(0, 0), Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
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
<<<<<<< HEAD
    for (const Path& slope : part.slopes) AddFan(geometry, slope, patternTiling);
}
=======
    for (const Path& slope : slopes) AddFan(geometry, slope, tiling);
    if (look) DrawGroundRelief(geometry, outlines, *look);
>>>>>>> main

// The outline as far as it belongs to tiles of the block, which lie to its left.
void TileGround::AddEdge(Geometry& geometry, const Part& part) const {
    Paint paint = MakePaint();
    paint.texture = nullptr;
    paint.color = borderColor;
    geometry.SetPaint(paint);

    std::vector<LinePoint> line;
    auto add = [&](Vector2 place) { line.push_back({place, borderWidth}); };
    auto endLine = [&](bool closed) {
        if (line.size() > 1) geometry.AddLine(line, closed, closed);
        line.clear();
    };
    for (const Path& path : part.outlines) {
        const size_t count = path.size();
        std::vector<Corner> corners;
        std::vector<Stretch> sides;  // from each corner to the next
        for (size_t n = 0; n < count; ++n) {
            corners.emplace_back(path, n);
            sides.push_back(StretchInside(path[n], path[(n + 1) % count], part.area));
        }
        // A line that comes from another block starts within a side, or where the corner before is not ours.
        auto isCut = [](const Stretch& side) { return side.start > 0 || side.end < 1; };
        const size_t start = size_t(std::ranges::find_if(sides, isCut) - sides.begin());
        auto addCorner = [&](const Corner& corner) {
            const Vector2 inside = corner.Inside(borderWidth / 2);
            const float radius = cornerRadius - borderWidth / 2;
            if (corner.IsRound() && radius > 0) {
                AddArc(inside, corner.in, corner.out, radius, add);
            } else {
                add(inside);
            }
        };
        if (start == count) {
            for (const Corner& corner : corners) addCorner(corner);
            endLine(true);
            continue;
        }
        for (size_t n = 1; n <= count; ++n) {
            const size_t side = (start + n) % count, next = (side + 1) % count;
            const Stretch& stretch = sides[side];
            if (stretch.IsEmpty()) continue;
            const Vector2 from = path[side], way = path[next] - from;
            const Vector2 inwards = Vector2(-way.y, way.x) * (borderWidth / 2 / way.Length());
            if (stretch.start > 0) {
                add(from + way * stretch.start + inwards);
            } else if (line.empty()) {
                add(corners[side].Inside(borderWidth / 2));
            }
            if (stretch.end < 1) {
                add(from + way * stretch.end + inwards);
                endLine(false);
                continue;
            }
            addCorner(corners[next]);
            if (sides[next].IsEmpty() || sides[next].start > 0) {
                // Another block goes on from an inner corner. This one draws the joint.
                add(line.back().place + corners[next].out * borderWidth);
                endLine(false);
            }
        }
        endLine(false);
    }
}

}
