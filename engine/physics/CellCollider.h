// The tiles of a map as one thing: neighbouring cells grow together, so that nothing catches between them.
#pragma once

#include "engine/geometry/Path.h"
#include "engine/physics/Collider.h"

namespace Brastel {

class CellCollider final : public Collider {
    DESCRIBED_PRIVATELY(CellCollider)
public:
    // Cell (x, y) covers x..x+1 and y..y+1 of the object's space; its scale gives other sizes.
    void SetCells(std::vector<Vector2Int> value) { Change(cells, std::move(value)); }
    // What else belongs to it: slopes and other convex parts of cells, each lying between full cells without
    // overlapping them.
    void SetSlopes(Paths value) { Change(slopes, std::move(value)); }

private:
    void Build(ShapeBuilder& builder) const override;
    Paths Outlines() const;

    std::vector<Vector2Int> cells;
    Paths slopes;
};
DESCRIBE_DERIVED(CellCollider, Collider, cells, slopes)

}
