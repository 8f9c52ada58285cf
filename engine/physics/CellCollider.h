// The tiles of a map as one thing: neighbouring cells grow together, so that nothing catches between them.
#pragma once

#include "engine/physics/Collider.h"

namespace Brastel {

class CellCollider final : public Collider {
    DESCRIBED_PRIVATELY(CellCollider)
public:
    // Cell (x, y) covers x..x+1 and y..y+1 of the object's space; its scale gives other sizes.
    void SetCells(std::vector<Vector2Int> value) { Change(cells, std::move(value)); }

private:
    void Build(ShapeBuilder& builder) const override;

    std::vector<Vector2Int> cells;
};
DESCRIBE_DERIVED(CellCollider, Collider, cells)

}
