#include "engine/physics/CellCollider.h"

#include <array>

#include "engine/geometry/CellShape.h"
#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(CellCollider)

void CellCollider::Build(ShapeBuilder& builder) const {
    if (!IsTrigger()) {
        for (const Path& outline : CellShape::Outlines(cells)) builder.AddEdge(outline, FixtureRole::OUTLINE);
    }
    for (const Rect& r : CellShape::Rectangles(cells)) {
        std::array corners{r.Min(), Vector2{r.x + r.width, r.y}, r.Max(), Vector2{r.x, r.y + r.height}};
        builder.AddConvex(corners, IsTrigger() ? FixtureRole::WHOLE : FixtureRole::INSIDE);
    }
}

}
