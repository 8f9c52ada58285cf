// A circle. An uneven scale leaves it round: the longer axis gives its radius.
#pragma once

#include "engine/physics/Collider.h"

namespace Brastel {

class CircleCollider final : public Collider {
    DESCRIBED_PRIVATELY(CircleCollider)
public:
    void SetRadius(float value) { Change(radius, value); }
    void SetOffset(Vector2 value) { Change(offset, value); }

private:
    void Build(ShapeBuilder& builder) const override;

    float radius = 0.5f;
    Vector2 offset;  // of its centre
};
DESCRIBE_DERIVED(CircleCollider, Collider, radius, offset)

}
