#include "engine/physics/EdgeCollider.h"

#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(EdgeCollider)

void EdgeCollider::Build(ShapeBuilder& builder) const {
    if (solid && builder.IsMoved() && !IsTrigger()) {
        if (solid->empty()) return;
        if (!isCut) shape = ConvexShape::Cut(*solid);
        isCut = true;
        builder.AddShape(shape);
    } else if (!points.empty()) {
        builder.AddEdge(points, FixtureRole::LOOP);
    }
}
}
