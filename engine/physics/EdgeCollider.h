// A closed line, solid from both sides, with nothing inside. Two of them never touch each other.
//
// A line that moves gets past fast bodies, which are then caught inside. So one that bounds something solid
// can say so.
#pragma once

#include <algorithm>
#include <optional>
#include <span>

#include "engine/geometry/ConvexShape.h"
#include "engine/physics/Collider.h"

namespace Brastel {

class EdgeCollider final : public Collider {
    DESCRIBED_PRIVATELY(EdgeCollider)
public:
    // Whether the first point is repeated at the end makes no difference.
    const Path& Points() const { return points; }
    void SetPoints(std::span<const Vector2> value) {
        if (std::ranges::equal(value, points)) return;
        points.assign(value.begin(), value.end());
        Reshape();
    }
    // What takes the place of the line once it moves: nothing where another collider holds it already.
    void SetSolid(std::optional<Paths> value) {
        if (value == solid) return;
        solid = std::move(value);
        isCut = false;
        Reshape();
    }

private:
    void Build(ShapeBuilder& builder) const override;

    Path points;
    std::optional<Paths> solid;
    mutable ConvexShape shape;  // the solid cut up, when first needed
    mutable bool isCut = false;
};
DESCRIBE_DERIVED(EdgeCollider, Collider, points)

}
