/*
 * Cuts polygon paths into convex pieces, keeps one cut for each power of two in scale, and hands
 * the builder the fitting one.
 */
#include "engine/physics/PolygonCollider.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(PolygonCollider)

void PolygonCollider::Build(ShapeBuilder& builder) const {
    if (paths.empty()) return;
    constexpr float ROOT_OF_2 = 1.4142135f;
    // Scales from about 0.71 to 1.41 give 0 and share a cut.
    const int size = finest > 0 ? std::clamp(std::ilogb(builder.Scale() * ROOT_OF_2), -10, 20) : 0;
    if (!shapes.Has(size)) shapes.Set(size, ConvexShape::Cut(paths, std::ldexp(finest, -size)));
    builder.AddShape(shapes.At(size));
}
}
