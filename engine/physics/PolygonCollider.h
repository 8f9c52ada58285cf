// An area with any outline: hollow corners, holes, islands.
#pragma once

#include "engine/data/OrderedMap.h"
#include "engine/geometry/ConvexShape.h"
#include "engine/physics/Collider.h"

namespace Brastel {

class PolygonCollider final : public Collider {
    DESCRIBED_PRIVATELY(PolygonCollider)
public:
    // Read by the even-odd rule. The paths of a sprite's physics shape go in as they are. What moves among
    // many others needs no finer corners than are seen, whatever its scale: each is watched beside each piece
    // of the others.
    void SetPaths(const Paths& value, float finestCorner = 0) {
        if (value == paths && finestCorner == finest) return;
        paths = value;
        finest = finestCorner;
        shapes.Clear();
        Reshape();
    }

private:
    void Build(ShapeBuilder& builder) const override;

    Paths paths;
    float finest = 0;  // in units of the world
    // The paths cut up, when first needed: by the power of 2 next to their scale, if fine corners are left
    // out.
    mutable OrderedMap<int, ConvexShape> shapes;
};
DESCRIBE_DERIVED(PolygonCollider, Collider, paths)

}
