// The tiles of a map as one thing: neighbouring cells grow together, so that nothing catches between them.
#pragma once

#include "engine/base/Rect.h"
#include "engine/geometry/Path.h"
#include "engine/physics/Collider.h"

namespace Brastel {

class CellCollider final : public Collider {
public:
    // Cell (x, y) covers x..x+1 and y..y+1 of the object's space; its scale gives other sizes.
    void SetCells(std::span<const Vector2Int> cells);

private:
    void Build(ShapeBuilder& builder) const override;

    // Solid cells are their outlines; a trigger is an area, made of rectangles.
    Paths outlines;
    std::vector<Rect> rectangles;
};
DESCRIBE_DERIVED(CellCollider, Collider)

}
