#include "engine/physics/CellCollider.h"

#include <array>

#include "engine/geometry/CellShape.h"
#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(CellCollider)

void CellCollider::SetCells(std::span<const Vector2Int> cells) {
    outlines = CellShape::Outlines(cells);
    rectangles = CellShape::Rectangles(cells);
    Reshape();
}

void CellCollider::Build(ShapeBuilder& builder) const {
    if (IsTrigger()) {
        for (const Rect& r : rectangles) {
            std::array corners{r.Min(), Vector2{r.x + r.width, r.y}, r.Max(), Vector2{r.x, r.y + r.height}};
            builder.AddConvex(corners);
        }
    } else {
        for (const Path& outline : outlines) builder.AddEdge(outline, FixtureRole::OUTLINE);
    }
}
}
