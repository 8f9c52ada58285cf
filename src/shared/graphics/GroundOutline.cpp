/*
 * Fills the ground in pieces: cells that own a rounded corner become small fans, the other cells
 * merge into rectangles, and slopes are added as they are. Texture places are positions times the
 * tiling, so the pattern runs on from piece to piece.
 */
#include "src/shared/graphics/GroundOutline.h"

#include <cmath>
#include <map>

namespace Brastel::GroundOutline {

void AddMass(
    Geometry& geometry, const std::vector<Vector2Int>& cells, const Paths& slopes, const Paths& outlines,
    float cornerRadius, Vector2 tiling) {
    std::map<std::pair<int, int>, std::vector<Corner>> cut;
    for (const Path& path : outlines) {
        for (size_t n = 0; n < path.size(); ++n) {
            Corner corner(path, n);
            if (!corner.IsRound() || cornerRadius <= 0) continue;
            // Half a step back and half a step on lands in the middle of the cell that owns the
            // corner: at (1, 0), coming along x and leaving along y, this is (0.5, 0.5), so cell
            // (0, 0).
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
        // Counter-clockwise like the outline, so an arc from the way in to the way out fits
        // between its neighbours.
        for (Vector2 side : {Vector2(0, 0), Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
            auto isThere = [&](const Corner& c) { return (c.place - place - side).LengthSquared() < 0.01f; };
            auto corner = std::ranges::find_if(found->second, isThere);
            if (corner == found->second.end()) {
                shape.push_back(place + side);
            } else {
                AddArc(place + side, corner->in, corner->out, cornerRadius, [&](Vector2 p) {
                    shape.push_back(p);
                });
            }
        }
        AddFan(geometry, shape, tiling);
    }
    for (Rect rectangle : CellShape::Rectangles(whole)) {
        Vector2 corner = Stretched(rectangle.Min(), tiling), size = Stretched(rectangle.Size(), tiling);
        geometry.AddQuad(rectangle, {corner.x, corner.y, size.x, size.y});
    }
    for (const Path& slope : slopes) AddFan(geometry, slope, tiling);
}

}
