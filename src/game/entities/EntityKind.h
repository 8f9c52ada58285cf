// What every kind of entity needs besides its rules: snapshots of its own record.
#pragma once

#include "src/game/entities/Entity.h"

namespace Brastel {

// `Record` derives from EntityState. What it adds is copied by the kind itself.
template <class Record>
class EntityKind : public Entity {
public:
    std::unique_ptr<EntityState> MakeState() const override { return std::make_unique<Record>(); }
};

}
