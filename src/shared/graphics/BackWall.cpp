/*
 * Draws a textured backdrop in the open cells that ground encloses from below and above. The
 * setters keep the cells and the theme and mark the renderer as changed; Build then does all the
 * work and keeps nothing of it. It lays the cells out in a CellGrid, which finds the rooms column
 * by column, adds shafts, drops what is too narrow and blurs the result sideways into a share of
 * wall for each cell. LookOf turns these shares into opacity and brightness at the corners of
 * cells, from which Build makes rectangles row by row.
 */
#include "src/shared/graphics/BackWall.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/draw/Geometry.h"
#include "src/shared/graphics/GroundRelief.h"

namespace Brastel {

REGISTER_COMPONENT(BackWall)

namespace {

constexpr int HIGHEST_ROOM = 16;     // cells; what is higher lies in the open
constexpr int WIDEST_SHAFT = 8;      // but for what leads from room to room
constexpr int THINNEST_CEILING = 3;  // a floating floor doesn't make a room
constexpr int FADE = 5;              // cells on each side of where a room ends
constexpr int NARROWEST_ROOM = 6;    // else the foot of a pillar over the ground would make one
constexpr float SHADE = 0.45f;       // how bright it is beside the ground
// Counts the whole rectangle around the level, so even two ground cells far apart can pass it.
// Build then draws nothing.
constexpr int64_t MOST_CELLS = 4000000;

// The level as a picture of cells with an empty edge around it.
class CellGrid {
public:
    explicit CellGrid(const std::vector<Vector2Int>& cells) {
        Vector2Int low = cells.front(), high = low;
        for (Vector2Int cell : cells) {
            low = {std::min(low.x, cell.x), std::min(low.y, cell.y)};
            high = {std::max(high.x, cell.x), std::max(high.y, cell.y)};
        }
        // Leaves FADE + 1 empty columns on each side and one empty row below and above, so that
        // the searches for neighbours stay inside the grid. Ground from x = 0 to 9 gives corner.x
        // = -6 and a width of 22.
        corner = {low.x - FADE - 1, low.y - 1};
        width = int64_t(high.x) - low.x + 2 * FADE + 3;
        height = int64_t(high.y) - low.y + 3;
        if (width * height > MOST_CELLS) return;
        isGround.resize(size_t(width * height));
        for (Vector2Int cell : cells) isGround[At(cell.x - corner.x, cell.y - corner.y)] = 1;
        FindRooms();
    }
    bool IsTooLarge() const { return isGround.empty(); }
    size_t At(int64_t x, int64_t y) const { return size_t(y * width + x); }

    Vector2Int corner;
    int64_t width = 0, height = 0;
    std::vector<uint8_t> isGround;
    std::vector<float> wall;  // how much of it shows in each cell

private:
    void FindRooms() {
        std::vector<uint8_t> isRoom(isGround.size()), isHigh(isGround.size());
        for (int64_t x = 0; x < width; ++x) {
            int64_t floor = -1;
            for (int64_t y = 0; y < height; ++y) {
                if (!isGround[At(x, y)]) continue;
                const bool isCeiling =
                    y + THINNEST_CEILING <= height && isGround[At(x, y + THINNEST_CEILING - 1)];
                if (floor >= 0 && isCeiling) {
                    // With the floor at 4, a ceiling at 21 leaves 16 open cells, which are a room;
                    // one at 22 leaves 17, which count just as high until AddShafts looks at them.
                    std::vector<uint8_t>& kind = y - floor - 1 <= HIGHEST_ROOM ? isRoom : isHigh;
                    for (int64_t open = floor + 1; open < y; ++open) kind[At(x, open)] = 1;
                }
                // Ground too thin for a ceiling still becomes the floor of what lies above it.
                floor = y;
            }
        }
        AddShafts(isRoom, isHigh);
        // What is narrow belongs to a room if it lies right above or below one.
        std::vector<uint8_t> isWide(isRoom.size());
        // Takes each unbroken run of room cells in a row as a whole: it is kept if it is long
        // enough, or if any cell in the same columns of the row `beside` has been kept.
        const auto widen = [&](int64_t y, int64_t beside) {
            for (int64_t x = 0, from = 0; x < width; from = ++x) {
                while (x < width && isRoom[At(x, y)]) ++x;
                const auto first = isWide.begin() + int64_t(At(from, beside)), last = first + (x - from);
                if (x - from >= NARROWEST_ROOM || std::find(first, last, 1) != last)
                    std::fill_n(isWide.begin() + int64_t(At(from, y)), x - from, 1);
            }
        };
        // Each pass reads the row it has just finished, so a narrow run is carried on through many
        // rows: first upwards, then downwards.
        for (int64_t y = 1; y < height; ++y) widen(y, y - 1);
        for (int64_t y = height - 2; y >= 0; --y) widen(y, y + 1);
        // The mean over some cells sideways, so that it fades. Ground ends it.
        wall.resize(isGround.size());
        for (int64_t y = 0; y < height; ++y) {
            for (int64_t x = FADE; x < width - FADE; ++x) {
                if (isGround[At(x, y)]) continue;
                int rooms = 0, open = 0;
                for (int step : {-1, 1}) {
                    // The cell itself is counted once, on the right side, so `open` is at least 1.
                    // With open space all around, the last cell of a room gets 6 / 11, the first
                    // one outside 5 / 11 and the fifth 1 / 11.
                    for (int n = step > 0 ? 0 : 1; n <= FADE; ++n) {
                        const size_t cell = At(x + n * step, y);
                        if (isGround[cell]) break;
                        ++open;
                        rooms += isWide[cell];
                    }
                }
                wall[At(x, y)] = float(rooms) / float(open);
            }
        }
    }

    // What is high and covered, and lies between rooms or within rock.
    void AddShafts(std::vector<uint8_t>& isRoom, const std::vector<uint8_t>& isHigh) const {
        const auto isWithin = [&](size_t cell) { return isGround[cell] || isRoom[cell]; };
        for (int64_t y = 0; y < height; ++y) {
            for (int64_t x = 1, from = 1; x < width; from = ++x) {
                while (x < width && isHigh[At(x, y)]) ++x;
                // A run that reaches the last column has no cell to its right to test.
                if (x == from || x - from > WIDEST_SHAFT || x == width) continue;
                if (isWithin(At(from - 1, y)) && isWithin(At(x, y)))
                    std::fill_n(isRoom.begin() + int64_t(At(from, y)), x - from, 1);
            }
        }
    }
};

// What a corner of cells has of the four around it.
struct CornerLook {
    float alpha = 0, light = 1;
    bool operator==(const CornerLook&) const = default;
};

// Corner (x, y) is the low corner of cell (x, y). Ground is left out of the mean, so the wall
// stays solid up to the rock instead of fading there, but any ground at the corner darkens it.
CornerLook LookOf(const CellGrid& grid, int64_t x, int64_t y) {
    float sum = 0;
    int open = 0;
    for (auto [dx, dy] : {std::pair(0, 0), std::pair(-1, 0), std::pair(0, -1), std::pair(-1, -1)}) {
        if (x + dx < 0 || y + dy < 0 || x + dx >= grid.width || y + dy >= grid.height) continue;
        const size_t cell = grid.At(x + dx, y + dy);
        if (grid.isGround[cell]) continue;
        ++open;
        sum += grid.wall[cell];
    }
    return {open > 0 ? sum / float(open) : 0, open == 4 ? 1 : SHADE};
}

}

void BackWall::SetShape(std::vector<Vector2Int> groundCells) {
    cells = std::move(groundCells);
    bounds = {};
    for (Vector2Int cell : cells) {
        bounds.Add(Vector3(float(cell.x), float(cell.y), 0));
        bounds.Add(Vector3(float(cell.x + 1), float(cell.y + 1), 0));
    }
    MarkChanged();
}

void BackWall::SetTheme(std::string_view value) {
    if (theme == value) return;
    theme = value;
    MarkChanged();
}

void BackWall::Build(Geometry& geometry) const {
    const GroundTheme* look = GroundTheme::Find(theme);
    // CellGrid reads the first cell, so the list must not be empty.
    if (!look || cells.empty()) return;
    const CellGrid grid(cells);
    if (grid.IsTooLarge()) return;
    Paint paint;
    paint.texture = look->wall.get();
    paint.color = look->wallColor;
    geometry.SetPaint(paint);

    std::vector<Vector3> places;
    std::vector<Color> colors;
    std::vector<Vector2> texturePlaces;
    std::vector<int32_t> triangles;
    const auto add = [&](int64_t x, int64_t y, CornerLook corner) {
        // Texture places come from level coordinates, so the pattern runs on across neighbouring
        // rectangles.
        const Vector2 place(float(grid.corner.x + x), float(grid.corner.y + y));
        places.emplace_back(place);
        colors.push_back({corner.light, corner.light, corner.light, corner.alpha});
        texturePlaces.push_back(place * GroundTheme::WALL_TILING);
    };
    for (int64_t y = 0; y < grid.height; ++y) {
        for (int64_t x = 0; x < grid.width;) {
            const int64_t from = x++;
            const size_t cell = grid.At(from, y);
            if (grid.isGround[cell] || grid.wall[cell] <= 0) continue;
            const std::array left{LookOf(grid, from, y), LookOf(grid, from, y + 1)};
            std::array right{LookOf(grid, x, y), LookOf(grid, x, y + 1)};
            // Cells that look alike become one long one.
            while (left == right && x < grid.width && !grid.isGround[grid.At(x, y)]) {
                const std::array next{LookOf(grid, x + 1, y), LookOf(grid, x + 1, y + 1)};
                if (next != right) break;
                ++x;
            }
            const auto first = int32_t(places.size());
            add(from, y, left[0]);
            add(x, y, right[0]);
            add(x, y + 1, right[1]);
            add(from, y + 1, left[1]);
            // The corners go around the rectangle, and both triangles share the diagonal from the
            // first to the third.
            triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        }
    }
    geometry.AddMesh(places, colors, texturePlaces, triangles);
}

}
