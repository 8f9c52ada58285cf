// The shape of a set of cells of a grid, without seams between neighbours.
#pragma once

#include <span>
#include <vector>

#include "engine/base/Rect.h"
#include "engine/geometry/Path.h"

namespace Brastel {

// Cell (x, y) covers x..x+1 and y..y+1. Repeated cells count once.
namespace CellShape {

// The edges of the area, with its inside to the left and corners only where they turn. Cells that touch only
// at a corner keep apart.
Paths Outlines(std::span<const Vector2Int> cells);

// Rectangles that together cover the cells once.
std::vector<Rect> Rectangles(std::span<const Vector2Int> cells);

}
}
