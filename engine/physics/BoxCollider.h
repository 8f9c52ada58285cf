// A rectangle.
#pragma once

#include "engine/physics/Collider.h"

namespace Brastel {

class BoxCollider final : public Collider {
    DESCRIBED_PRIVATELY(BoxCollider)
public:
    void SetSize(Vector2 value) { Change(size, value); }
    void SetOffset(Vector2 value) { Change(offset, value); }

private:
    void Build(ShapeBuilder& builder) const override;

    // With size (2, 4) and offset (1, 0) the box spans x 0 to 2 and y -2 to 2.
    Vector2 size{1, 1}, offset;  // of its centre
};
DESCRIBE_DERIVED(BoxCollider, Collider, size, offset)

}
