// An area with any outline: hollow corners, holes, islands.
#pragma once

#include "engine/geometry/ConvexShape.h"
#include "engine/physics/Collider.h"

namespace Brastel {

class PolygonCollider final : public Collider {
    DESCRIBED_PRIVATELY(PolygonCollider)
public:
    // Read by the even-odd rule. The paths of a sprite's physics shape go in as they are.
    void SetPaths(const Paths& value) {
        if (value == paths) return;
        paths = value;
        isCut = false;
        Reshape();
    }

private:
    void Build(ShapeBuilder& builder) const override;

    Paths paths;
    mutable ConvexShape shape;  // the paths cut up, when first needed
    mutable bool isCut = false;
};
DESCRIBE_DERIVED(PolygonCollider, Collider, paths)

}
