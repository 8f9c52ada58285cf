/*
 * Hands centre and radius to the builder as a single circle.
 */
#include "engine/physics/CircleCollider.h"

#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(CircleCollider)

void CircleCollider::Build(ShapeBuilder& builder) const { builder.AddCircle(offset, radius); }
}
