// A closed line, solid from both sides, with nothing inside. Two of them never touch each other.
#pragma once

#include <algorithm>
#include <span>

#include "engine/geometry/Path.h"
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

private:
    void Build(ShapeBuilder& builder) const override;

    Path points;
};
DESCRIBE_DERIVED(EdgeCollider, Collider, points)

}
