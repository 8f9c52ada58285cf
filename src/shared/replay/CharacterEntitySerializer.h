// The character's state as differences from another one. Replays hold one for each step, and races send them
// between players.
#pragma once

#include "src/shared/game/entities/CharacterState.h"
#include "src/shared/replay/StateFields.h"

namespace Brastel::CharacterEntitySerializer {

void Serialize(
    GameStateWriter& writer, const CharacterEntityState& state, const CharacterEntityState& baseState,
    int32_t version);
void Deserialize(
    GameStateReader& reader, CharacterEntityState& state, const CharacterEntityState& baseState,
    int32_t version);

// What follows the transform.
template <class Fields>
void CodeFields(
    Fields& fields, StateOf<Fields, CharacterEntityState>& state, const CharacterEntityState& base);

}
