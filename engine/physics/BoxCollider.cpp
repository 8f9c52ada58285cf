/*
 * Turns size and offset into the four corners of one convex piece, counter-clockwise as long as
 * both sizes are positive.
 */
#include "engine/physics/BoxCollider.h"

#include <array>

#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(BoxCollider)

void BoxCollider::Build(ShapeBuilder& builder) const {
    Vector2 half = size * 0.5f;
    std::array corners{
        offset - half, offset + Vector2{half.x, -half.y}, offset + half, offset + Vector2{-half.x, half.y}};
    builder.AddConvex(corners);
}
}
