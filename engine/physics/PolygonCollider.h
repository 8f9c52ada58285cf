// An area with any outline: hollow corners, holes, islands.
#pragma once

#include "engine/geometry/ConvexShape.h"
#include "engine/physics/Collider.h"

namespace Brastel {

class PolygonCollider final : public Collider {
    DESCRIBED_PRIVATELY(PolygonCollider)
public:
    // Read by the even-odd rule. The paths of a sprite's physics shape go in as they are. What moves among
    // many others needs no finer corners than are seen: each is watched beside each piece of the others.
    void SetPaths(const Paths& value, float finestCorner = 0) {
        if (value == paths && finestCorner == finest) return;
        paths = value;
        finest = finestCorner;
        isCut = false;
        Reshape();
    }

private:
    void Build(ShapeBuilder& builder) const override;

    Paths paths;
    float finest = 0;
    mutable ConvexShape shape;  // the paths cut up, when first needed
    mutable bool isCut = false;
};
DESCRIBE_DERIVED(PolygonCollider, Collider, paths)

}
