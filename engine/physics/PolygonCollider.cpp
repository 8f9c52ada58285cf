#include "engine/physics/PolygonCollider.h"

#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(PolygonCollider)

void PolygonCollider::Build(ShapeBuilder& builder) const {
    if (paths.empty()) return;
    if (!isCut) shape = ConvexShape::Cut(paths, finest);
    isCut = true;
    builder.AddShape(shape);
}
}
