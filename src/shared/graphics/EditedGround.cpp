/*
 * Draws a tile map block by block, as one filled mass with a border line along the inner side of
 * its edge. BuildPiece gathers the tiles of a block and a ring of neighbours, has them joined into
 * outlines, and passes the result on as a Part. AddMass fills the block's own tiles, and AddEdge
 * follows the same outlines but draws only the stretches that belong to these tiles. The
 * neighbours thus shape the edge without being drawn twice.
 */
#include "src/shared/graphics/EditedGround.h"

#include <algorithm>
#include <cmath>

#include "src/shared/graphics/GroundOutline.h"

namespace Brastel {

using namespace GroundOutline;

REGISTER_COMPONENT(EditedGround)

namespace {

// The part of a side, in fractions of its length.
struct Stretch {
    float start = 0, end = 1;
    bool IsEmpty() const { return end <= start; }
};

// As far as what lies to its left is in the area.
Stretch StretchInside(Vector2 from, Vector2 to, const Rect& area) {
    const Vector2 way = to - from;
    // A side on the border of two blocks must go to just one, so the test is made 0.01 to its
    // left. A side going up at x = 8 is tested at 7.99: inside an area from 0 to 8, outside one
    // from 8 to 16. A side without length would divide by zero.
    const Vector2 start = from + Vector2(-way.y, way.x) * (0.01f / way.Length());
    Stretch stretch;
    auto cut = [&](float place, float step, float low, float high) {
        // A side parallel to these limits never crosses them. If it is outside, the end of -1
        // makes it empty for good, as later cuts only lower the end.
        if (step == 0) {
            if (place < low || place > high) stretch.end = -1;
            return;
        }
        // From place 6 with step 4 and limits 0 and 8, a is -1.5 and b is 0.5: the first half
        // stays. A negative step swaps the two, hence min and max.
        const float a = (low - place) / step, b = (high - place) / step;
        stretch.start = std::max(stretch.start, std::min(a, b));
        stretch.end = std::min(stretch.end, std::max(a, b));
    };
    cut(start.x, way.x, area.x, area.x + area.width);
    cut(start.y, way.y, area.y, area.y + area.height);
    return stretch;
}

bool FillsCell(const Sprite& tile) {
    if (tile.outlines.empty()) return tile.Size() == Vector2(1, 1);
    return tile.outlines.size() == 1 && GroundOutline::IsWholeCell(tile.outlines.front());
}

}

void EditedGround::SetBorderColor(Color value) {
    if (borderColor == value) return;
    borderColor = value;
    MarkChanged();
}

// What one block shows: its tiles, and the outlines of these and of the tiles around them, which say where
// the edge runs on.
struct EditedGround::Part {
    Rect area;
    std::vector<Vector2Int> cells;  // whole ones in the block
    Paths slopes;                   // all others
    Paths outlines;

    // Half open, so that a point on a shared border belongs to one block only.
    bool Has(Vector2 point) const {
        return point.x >= area.x && point.x < area.x + area.width && point.y >= area.y &&
               point.y < area.y + area.height;
    }
};

void EditedGround::BuildPiece(Geometry& geometry, int piece) const {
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
            if (FillsCell(*sprite)) {
                cells.push_back({x, y});
                if (isOwn) part.cells.push_back({x, y});
                continue;
            }
            for (Path outline : sprite->Outlines()) {
                // Sprite outlines are relative to the middle of their cell.
                for (Vector2& point : outline) point = point + center;
                if (isOwn) part.slopes.push_back(outline);
                slopes.push_back(std::move(outline));
            }
        }
    }
    // Neighbours alone draw nothing here.
    if (part.cells.empty() && part.slopes.empty()) return;
    part.outlines = OutlinesOf(cells, slopes);
    AddMass(geometry, part);
    AddEdge(geometry, part);
}

void EditedGround::AddMass(Geometry& geometry, const Part& part) const {
    geometry.SetPaint(MakePaint());
    GroundOutline::AddMass(geometry, part.cells, part.slopes, part.outlines, cornerRadius, {1, 1});
}

// The outline as far as it belongs to tiles of the block, which lie to its left.
void EditedGround::AddEdge(Geometry& geometry, const Part& part) const {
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
        // With no side cut, the whole path is ours and becomes a closed line. Otherwise the walk
        // starts after the cut side and ends with it: for 4 sides and start 1 it takes 2, 3, 0, 1.
        const size_t start = size_t(std::ranges::find_if(sides, isCut) - sides.begin());
        auto addCorner = [&](const Corner& corner) {
            const Vector2 inside = corner.Inside(borderWidth / 2);
            // The line's middle runs half a width inside the outline, so its arc is smaller by as
            // much: 0.3 - 0.075 = 0.225.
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
                // Only for a new line; an open one got this corner from the side before.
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
        // Still open if the last side reaches its corner and the side after it, which was drawn
        // first, goes on from there.
        endLine(false);
    }
}

}
