/*
 * Passes its points on as one line of the role LOOP; without points it has no shape.
 */
#include "engine/physics/EdgeCollider.h"

#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(EdgeCollider)

void EdgeCollider::Build(ShapeBuilder& builder) const {
    if (!points.empty()) builder.AddEdge(points, FixtureRole::LOOP);
}
}
