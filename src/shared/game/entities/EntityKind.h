// What every kind of entity needs besides its rules: snapshots of its own record, and parts that scale on
// their own.
#pragma once

#include "src/shared/game/entities/Entity.h"

namespace Brastel {

// `Record` derives from EntityState. What it adds is copied by the kind itself.
template <class Record>
class EntityKind : public Entity {
public:
    std::unique_ptr<EntityState> MakeState() const override { return std::make_unique<Record>(); }
};

// Lets a part keep its size inside an entity of this scale. An optional part may be null.
inline void CancelScale(const Ref<Object>& part, Vector2 scale) {
    auto inverse = [](float side) { return side == 0 ? 0 : 1 / side; };
    if (part) part->SetLocalScale(Vector3(inverse(scale.x), inverse(scale.y), 1));
}

}
