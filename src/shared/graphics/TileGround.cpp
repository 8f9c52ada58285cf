/*
 * Draws the ground of a tile level from whole cells and slopes: the mass, the relief of its theme,
 * and the border on top. Build works out the outlines when there are none and keeps them, so
 * setters that change their form clear them, while those for colours, theme and spikes only mark
 * the mesh as changed. For an endless level, Extension first pushes the outer sides outwards and
 * returns rectangles that fill the gained space.
 */
#include "src/shared/graphics/TileGround.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

#include "engine/draw/Geometry.h"
#include "engine/geometry/CellShape.h"
#include "src/shared/graphics/GameTextureAnimator.h"
#include "src/shared/graphics/GameTextures.h"
#include "src/shared/graphics/GroundOutline.h"
#include "src/shared/graphics/GroundRelief.h"

namespace Brastel {

using namespace GroundOutline;

namespace {

// Farther than anyone sees from within the level.
constexpr float BEYOND = 120;

// Moves those sides of the ground outwards on which the level ends, so that no edge shows there. A roof goes
// on upwards; what is only the highest hill, or a plain on which one runs, stays as it is: a roof covers all
// that lies on the ground. To the sides only what is wide or walled off goes on: elsewhere somebody would
// step on it, and fall.
class Extension {
public:
    Extension(
        Paths& outlines, const Bounds& level, bool isWide, std::span<const Vector2Int> cells,
        std::span<const Vector2Int> objects)
        : outlines(outlines), level(level) {
        // Lengths of outline that lie on the top, left and right side of the level, summed over
        // all paths, as a side may be broken into pieces.
        float roof = 0, leftWall = 0, rightWall = 0;
        bool hasRoom = false;  // below some ground, whose lower sides run to the right
        for (const Path& path : outlines) {
            for (size_t n = 0; n < path.size(); ++n) {
                const Vector2 a = path[n], b = path[(n + 1) % path.size()];
                if (IsAt(a.y, level.max.y) && IsAt(b.y, level.max.y)) roof += std::abs(a.x - b.x);
                if (IsAt(a.x, level.min.x) && IsAt(b.x, level.min.x)) leftWall += std::abs(a.y - b.y);
                if (IsAt(a.x, level.max.x) && IsAt(b.x, level.max.x)) rightWall += std::abs(a.y - b.y);
                hasRoom |= a.x < b.x && !(IsAt(a.y, level.min.y) && IsAt(b.y, level.min.y));
            }
        }
        // In a level 40 wide, more than 20 of the top must be ground. The walls below depend on
        // this, so it has to be worked out first.
        hasRoof = hasRoom && roof > level.Size().x / 2 && CoversAll(cells, objects);
        // The small allowance keeps rounding in the sum from failing a wall that fills the whole
        // height.
        const float height = level.Size().y - 0.01f;
        goesLeft = isWide || (hasRoof && leftWall > height);
        goesRight = isWide || (hasRoof && rightWall > height);
    }

    // Changes the caller's outlines in place and gives its rectangles away, so it is meant to run
    // once for each instance.
    std::vector<Rect> Apply() {
        for (Path& path : outlines) Move(path);
        return std::move(added);
    }

private:
    static bool IsAt(float value, float side) { return std::abs(value - side) < 0.01f; }

    // Whether no object lies on ground under the open sky, and what reaches the top has room below it: else
    // that is a hill between lower shelters.
    bool CoversAll(std::span<const Vector2Int> cells, std::span<const Vector2Int> objects) const {
        if (objects.empty()) return false;
        const int64_t lowest = std::ranges::min(objects, {}, &Vector2Int::y).y;
        struct Column {
            int64_t top, bottom, solid = 0;  // the highest cell, the lowest one or object, how many cells
        };
        std::map<int32_t, Column> columns;
        for (Vector2Int cell : cells) {
            // Starts the bottom at the lowest object, so a column that ends above that object
            // counts as having room below it. A column that exists already is left as it is by
            // try_emplace.
            Column& column = columns.try_emplace(cell.x, Column{cell.y, lowest}).first->second;
            column.top = std::max<int64_t>(column.top, cell.y);
            column.bottom = std::min<int64_t>(column.bottom, cell.y);
            ++column.solid;
        }
        bool covers = false;
        for (Vector2Int place : objects) {
            const auto column = columns.find(place.x);
            // An object over a column without whole cells decides nothing, but at least one must
            // have ground in its column.
            if (column == columns.end()) continue;
            if (place.y > column->second.top) return false;
            covers = true;
        }
        return covers && std::ranges::any_of(columns, [&](const auto& entry) {
                   const auto [top, bottom, solid] = entry.second;
                   // A column from 0 to 9 without gaps has 10 cells, while top - bottom is 9; with
                   // 9 cells or fewer there is a gap. The 1 is added because a cell's upper side
                   // lies one above its number.
                   return IsAt(float(top + 1), level.max.y) && solid <= top - bottom;
               });
    }

    // How far a point moves on each axis. The bottom always goes down, the other sides only if the
    // constructor allowed it; a corner of the level can move on both axes, and a point within it
    // gets zero.
    Vector2 WayOut(Vector2 point) const {
        return {
            goesLeft && IsAt(point.x, level.min.x)    ? -BEYOND
            : goesRight && IsAt(point.x, level.max.x) ? BEYOND
                                                      : 0,
            IsAt(point.y, level.min.y)              ? -BEYOND
            : hasRoof && IsAt(point.y, level.max.y) ? BEYOND
                                                    : 0};
    }

    void Move(Path& path) {
        Path moved;
        for (size_t n = 0; n < path.size(); ++n) {
            const Vector2 point = path[n], way = WayOut(point);
            // Adding the size before subtracting 1 keeps the unsigned index from wrapping below
            // zero at the first point.
            const Vector2 before = path[(n + path.size() - 1) % path.size()],
                          after = path[(n + 1) % path.size()];
            const auto isSlope = [&](Vector2 other) {
                return !IsAt(point.x, other.x) && !IsAt(point.y, other.y);
            };
            const bool isMoved = way.x != 0 || way.y != 0;
            // Where a slope meets the side, the old point stays in the path next to the moved one.
            // Otherwise the slope would be drawn out to the far point and change its angle.
            if (isMoved && isSlope(before)) moved.push_back(point);
            moved.push_back(point + way);
            if (isMoved && isSlope(after)) moved.push_back(point);
            // The square beyond a corner, which the strips along the two sides leave open: from
            // (0, 0) to (-120, -120).
            if (way.x != 0 && way.y != 0) Add(point, point + way);
            const Vector2 next = WayOut(after);
            // The strip beyond a side whose two ends move the same way. A left side from (0, 10)
            // to (0, 0) gives a rectangle at x -120, 120 wide and 10 high.
            if (way.x != 0 && way.x == next.x && IsAt(point.x, after.x))
                Add(point, after + Vector2{way.x, 0});
            if (way.y != 0 && way.y == next.y && IsAt(point.y, after.y))
                Add(point, after + Vector2{0, way.y});
        }
        // Replaced only now, as the loop reads neighbours from the unmoved path.
        path = std::move(moved);
    }

    void Add(Vector2 a, Vector2 b) {
        added.push_back({std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)});
    }

    Paths& outlines;
    Bounds level;
    bool hasRoof = false, goesLeft = false, goesRight = false;
    std::vector<Rect> added;
};

}

REGISTER_COMPONENT(TileGround)

void TileGround::SetShape(std::vector<Vector2Int> wholeCells, Paths slopeOutlines) {
    cells = std::move(wholeCells);
    slopes = std::move(slopeOutlines);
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

void TileGround::SetObjects(std::vector<Vector2Int> value) {
    objects = std::move(value);
    // The outlines depend on the objects too, since these help decide whether the ground has a
    // roof.
    outlines.clear();
    MarkChanged();
}

void TileGround::SetSpikes(std::vector<Vector2Int> value) {
    spiked = std::move(value);
    // By x, then y: the relief expects these cells sorted.
    std::ranges::sort(spiked, {}, [](Vector2Int cell) { return std::pair(cell.x, cell.y); });
    MarkChanged();
}

void TileGround::OnStart() {
    constexpr float FRAMES_A_SECOND = 12;
    if (pattern == 0) return;
    const auto& pictures = GetDefaultPatternTextures(pattern);
    if (pictures.empty()) return;
    SetColorTexture(pictures.front());
    // A single picture stays as set above and needs no animator.
    if (pictures.size() > 1) {
        object->GetOrAdd<GameTextureAnimator>()->Initialize(this, pictures, FRAMES_A_SECOND);
    }
}

void TileGround::SetBorderColor(Color value) {
    if (borderColor == value) return;
    borderColor = value;
    MarkChanged();
}

void TileGround::SetWide(bool value) {
    if (isWide == value) return;
    isWide = value;
    outlines.clear();
    MarkChanged();
}

void TileGround::SetTheme(std::string_view value) {
    if (theme == value) return;
    theme = value;
    MarkChanged();
}

Bounds TileGround::LocalBounds() const {
    if (!endless || bounds.empty) return bounds;
    // Grows on all four sides, even where the outline stays put, so the bounds may be larger than
    // what is drawn but cover each extension.
    const Vector3 more(BEYOND, BEYOND, 0);
    return Bounds(bounds.min - more, bounds.max + more);
}

void TileGround::Build(Geometry& geometry) const {
    if (outlines.empty()) {
        outlines = OutlinesOf(cells, slopes);
        beyond.clear();
        if (endless) beyond = Extension(outlines, bounds, isWide, cells, objects).Apply();
    }

    const GroundTheme* look = GroundTheme::Find(theme);
    const Texture* strata = look ? look->strata.get() : nullptr;
    const Vector2 tiling = strata ? GroundTheme::STRATA_TILING : patternTiling;
    Paint paint = MakePaint(strata);
    // The strata are half as bright as they should be, so the doubled colour makes up for it: 0.3
    // becomes 0.6, and a texel of 0.5 brings it back to 0.3.
    if (strata) paint.color = Color(paint.color.r * 2, paint.color.g * 2, paint.color.b * 2, paint.color.a);
    geometry.SetPaint(paint);
    AddMass(geometry, cells, slopes, outlines, cornerRadius, tiling);
    for (const Rect& part : beyond) {
        // Texture coordinates follow from the place with the same tiling as the mass, so that the
        // pattern runs on across the seam.
        const Vector2 corner = Stretched(part.Min(), tiling), size = Stretched(part.Size(), tiling);
        geometry.AddQuad(part, {corner.x, corner.y, size.x, size.y});
    }
    if (look) DrawGroundRelief(geometry, outlines, *look, borderColor, spiked);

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
            // The line's middle runs half its width inside the outline, which keeps the border
            // from spreading over the ground's edge.
            Vector2 inside = corner.Inside(borderWidth / 2);
            // The arc shrinks by the same half: a corner radius of 0.3 and a width of 0.1 give
            // 0.25. If nothing is left, the corner is a single point.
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
