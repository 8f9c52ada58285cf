// How the states of entities are coded, kind by kind, as differences from their states at the start of the
// level. The character has files of its own.
#pragma once

#include <memory>
#include <typeinfo>

#include "src/shared/game/entities/EntityState.h"
#include "src/shared/replay/StateFields.h"

namespace Brastel {

// The part that every kind begins with: what can change of its transform.
template <class Fields>
void CodeTransform(Fields& fields, StateOf<Fields, EntityState>& state, const EntityState& base) {
    if constexpr (Fields::READS) {
        state.hasTransform = fields.version >= 8;
        if (!state.hasTransform) return;
    }
    if (!base.isStaticPos) fields.Delta(state.pos, base.pos);
    if (!base.isStaticScale) fields.Delta(state.scale, base.scale);
    if (!base.isStaticRotation) fields.Delta(state.rotation, base.rotation);
}

// Before version 8 only characters, saws and units had a place, each written by itself.
template <class Fields>
void CodeOldPosition(Fields& fields, StateOf<Fields, EntityState>& state, const EntityState& base) {
    if constexpr (Fields::READS) {
        if (fields.version >= 8) return;
        state.hasTransform = true;
        fields.Delta(state.pos, base.pos);
        state.scale = base.scale;
        state.rotation = base.rotation;
    }
}

// One kind of entity state. Both states of a call are of that kind.
struct EntityCodec {
    const std::type_info* type;
    std::unique_ptr<EntityState> (*make)();
    void (*write)(FieldWriter fields, const EntityState& state, const EntityState& base);
    void (*read)(FieldReader fields, EntityState& state, const EntityState& base);

    static const EntityCodec& Of(const EntityState& state);
};

}
