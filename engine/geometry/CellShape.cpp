/*
 * Turns a set of grid cells, each one unit wide, into shapes: Outlines walks round the borders,
 * Rectangles covers the cells with blocks. Both start from Sorted, which drops duplicates and
 * cells too far out. The order it makes, by row and then by column, is what their binary searches
 * and runs rely on, so all of them must compare with IsBefore.
 */
#include "engine/geometry/CellShape.h"

#include <algorithm>
#include <array>
#include <iterator>

namespace Brastel::CellShape {

namespace {

bool IsBefore(Vector2Int a, Vector2Int b) { return a.y != b.y ? a.y < b.y : a.x < b.x; }

// Beyond this, floats no longer tell neighbours apart.
constexpr int FARTHEST = 1 << 23;

// Row by row, each once.
std::vector<Vector2Int> Sorted(std::span<const Vector2Int> cells) {
    std::vector<Vector2Int> sorted;
    std::ranges::copy_if(cells, std::back_inserter(sorted), [](Vector2Int cell) {
        return cell.x > -FARTHEST && cell.x < FARTHEST && cell.y > -FARTHEST && cell.y < FARTHEST;
    });
    std::ranges::sort(sorted, IsBefore);
    sorted.erase(std::unique(sorted.begin(), sorted.end()), sorted.end());
    return sorted;
}

// Counter-clockwise: right, up, left, down.
constexpr std::array<Vector2Int, 4> STEPS{{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}};

// One edge of a cell, from `start` one unit along STEPS[direction], with the cell on its left.
// `used` is set once an outline has taken it.
struct Side {
    Vector2Int start;
    int direction;
    bool used = false;
};

}

// Collects the sides that have no cell beyond them and joins them end to start into closed paths.
// Outer borders run counter-clockwise and holes clockwise, as the cells stay on the left. A single
// cell at (0, 0) gives (0, 0), (1, 0), (1, 1), (0, 1).
Paths Outlines(std::span<const Vector2Int> cells) {
    std::vector<Vector2Int> sorted = Sorted(cells);
    std::vector<Side> sides;
    for (Vector2Int cell : sorted) {
        // The side at the bottom runs right and has its neighbour below; the others follow round the cell.
        Vector2Int corner = cell;
        for (int direction = 0; direction < 4; ++direction) {
            // The neighbour across a side lies one step clockwise from its direction: for
            // direction 0, STEPS[3] is the cell below. If it is there, the side is inside the
            // shape and is left out.
            Vector2Int neighbour = cell + STEPS[(direction + 3) % 4];
            if (!std::ranges::binary_search(sorted, neighbour, IsBefore))
                sides.push_back({corner, direction});
            corner = corner + STEPS[direction];
        }
    }
    // Sorted by start, so that the walk finds the sides that begin at a corner by binary search.
    std::ranges::stable_sort(sides, IsBefore, &Side::start);

    Paths outlines;
    for (Side& first : sides) {
        if (first.used) continue;
        Path outline;
        int lastDirection = -1;
        for (Side* side = &first; side && !side->used;) {
            side->used = true;
            // Only turns become points; a straight run of several sides adds just its first.
            if (side->direction != lastDirection) {
                outline.emplace_back(static_cast<float>(side->start.x), static_cast<float>(side->start.y));
            }
            lastDirection = side->direction;
            // Where two ways go on, the left one stays at the same cell.
            const Vector2Int corner = side->start + STEPS[side->direction];
            const auto next = std::ranges::lower_bound(sides, corner, IsBefore, &Side::start);
            side = nullptr;
            // Left, then straight on, then right. Cells (0, 0) and (1, 1) share just the corner
            // (1, 1): coming up the right side of the first, the left turn follows its top, so
            // that each cell gets an outline of its own.
            for (int turn : {1, 0, 3}) {
                for (auto candidate = next; candidate != sides.end() && candidate->start == corner;
                     ++candidate) {
                    if (!side && candidate->direction == (lastDirection + turn) % 4) side = &*candidate;
                }
            }
        }
        // The walk may have begun in the middle of a side.
        if (lastDirection == first.direction) outline.erase(outline.begin());
        outlines.push_back(std::move(outline));
    }
    return outlines;
}

// Cuts each row into runs of adjacent cells. A run that has the same x and width as one in the row
// directly below makes that block higher; another one starts a new block. Cells (0, 0), (1, 0),
// (0, 1), (1, 1) and (0, 2) give a block of 2 x 2 and one of 1 x 1 above it. The blocks don't
// overlap, but they need not be the fewest possible.
std::vector<Rect> Rectangles(std::span<const Vector2Int> cells) {
    struct Block {
        int x, width, y, height;
    };
    std::vector<Block> blocks;
    std::vector<size_t> below, row;  // blocks that reach up to the row before, and to this one
    std::vector<Vector2Int> sorted = Sorted(cells);
    int rowY = 0;
    for (size_t n = 0; n < sorted.size();) {
        Vector2Int start = sorted[n];
        int width = 0;
        while (n < sorted.size() && sorted[n] == start + Vector2Int{width, 0}) ++n, ++width;
        // A new row begins. The finished one becomes `below` only if it is directly underneath;
        // after a gap nothing can be continued. The empty `row` covers the very first run,
        // whatever its y.
        if (start.y != rowY || row.empty()) {
            below = start.y == rowY + 1 ? std::move(row) : std::vector<size_t>();
            row.clear();
            rowY = start.y;
        }
        auto same = std::ranges::find_if(
            below, [&](size_t block) { return blocks[block].x == start.x && blocks[block].width == width; });
        if (same != below.end()) {
            ++blocks[*same].height;
            // The block stays available to the next row, by index, because `blocks` may move in
            // memory as it grows.
            row.push_back(*same);
        } else {
            row.push_back(blocks.size());
            blocks.push_back({start.x, width, start.y, 1});
        }
    }
    std::vector<Rect> rectangles;
    for (const Block& block : blocks) {
        rectangles.push_back(
            {static_cast<float>(block.x), static_cast<float>(block.y), static_cast<float>(block.width),
             static_cast<float>(block.height)});
    }
    return rectangles;
}

}
