/*
 * Each step is coded in two parts, the input and the game state, which callers must read in the
 * order they were written. The game state begins with its clock, followed in versions that had
 * them by the wishes for the presentation, and then the entities. Neither their number nor their
 * kinds are stored: both come from the base state, whose entities are matched by index. The
 * version decides which fields are present.
 */
#include "src/shared/replay/GameSerializer.h"

#include "src/shared/replay/EntitySerializer.h"

namespace Brastel::GameSerializer {

namespace {

template <class Fields>
void CodeTouch(Fields& fields, StateOf<Fields, GameInputTouch>& touch) {
    fields.Plain(touch.state);
    // A touch that isn't there takes only its state. When reading, its positions stay as the Reset
    // in CodeInput left them.
    if (touch.state == GameInputTouchState::NONE) return;
    fields.Plain(touch.position);
    fields.Plain(touch.worldPosition);
}

template <class Fields>
void CodeInput(Fields fields, StateOf<Fields, GameInputState>& input) {
    fields.Plain(input.jump);
    if (fields.version >= 6) fields.Plain(input.direction, -1, 1);
    if constexpr (Fields::READS) {
        // Done before the version check, since the same input is filled step after step and
        // touches from the last one would otherwise remain in streams that have none.
        input.touch.Reset();
        input.secondaryTouch.Reset();
    }
    if (fields.version < 14) return;
    CodeTouch(fields, input.touch);
    CodeTouch(fields, input.secondaryTouch);
}

template <class Fields>
void CodeClock(Fields& fields, StateOf<Fields, GameState>& state, const GameState& base) {
    fields.Delta(state.time, base.time);
    fields.Delta(state.logicState, base.logicState);
    fields.Delta(state.logicStateDuration, base.logicStateDuration);
}

// What scripts have asked of the presentation.
void ReadPresentation(FieldReader& fields, GameState& state, const GameState& base) {
    // Only for reading, as these fields are not part of the versions that can be written. All must
    // be read, in this order, to arrive at the entities.
    GameStateReader& reader = fields.reader;
    state.soundId = reader.ReadDeltaString(base.soundId);
    state.musicId = reader.ReadDeltaString(base.musicId);
    fields.Plain(state.cinematic);
    fields.Delta(state.panCameraToEntityId, base.panCameraToEntityId);
    fields.Delta(state.panCameraDuration, base.panCameraDuration);
    state.gameText = reader.ReadDeltaString(base.gameText);
    fields.Delta(state.gameTextDuration, base.gameTextDuration);
    fields.Plain(state.inputEnabled);
    if (fields.version >= 11) fields.Delta(state.gravity, base.gravity);
}

}

void Serialize(GameStateWriter& writer, const GameInputState& inputState, int32_t version) {
    CodeInput(FieldWriter{writer, version}, inputState);
}

void Deserialize(GameStateReader& reader, GameInputState& inputState, int32_t version) {
    CodeInput(FieldReader{reader, version}, inputState);
}

void Serialize(GameStateWriter& writer, const GameState& state, const GameState& baseState, int32_t version) {
    FieldWriter fields{writer, version};
    CodeClock(fields, state, baseState);
    // The count isn't in the stream, so a reader would expect as many entities as the base has. By
    // now the clock is already written, and a caller that catches the error must discard the
    // output.
    if (state.entityStates.size() != baseState.entityStates.size()) {
        throw ArgumentError("The state has other entities than its base");
    }
    for (size_t n = 0; n < state.entityStates.size(); ++n) {
        const EntityState &entity = *state.entityStates[n], &base = *baseState.entityStates[n];
        const EntityCodec& codec = EntityCodec::Of(base);
        // Guards the unchecked casts inside the codec, and keeps the reader, which picks its codec
        // from the base alone, from misreading the entry.
        if (typeid(entity) != *codec.type) throw ArgumentError("The state has other entities than its base");
        codec.write(fields, entity, base);
    }
}

void Deserialize(GameStateReader& reader, GameState& state, const GameState& baseState, int32_t version) {
    FieldReader fields{reader, version};
    CodeClock(fields, state, baseState);
    if (version >= 6 && version <= GameState::LAST_FULL_VERSION) ReadPresentation(fields, state, baseState);
    // Keeps the states that are there for reuse. New places are null until the loop fills them.
    state.entityStates.resize(baseState.entityStates.size());
    for (size_t n = 0; n < state.entityStates.size(); ++n) {
        std::unique_ptr<EntityState>& entity = state.entityStates[n];
        const EntityState& base = *baseState.entityStates[n];
        const EntityCodec& codec = EntityCodec::Of(base);
        // A snapshot may have held another replay before.
        const EntityState* earlier = entity.get();
        // A state of the right kind is filled again without a new allocation. It is replaced only
        // if the place is empty or holds another kind, which the codec's cast could not bear.
        if (!earlier || typeid(*earlier) != *codec.type) entity = codec.make();
        codec.read(fields, *entity, base);
    }
}

}
