/*
 * EntityCodec::Of finds the codec for a state by its exact runtime type in a fixed table. A codec
 * holds plain function pointers for making, writing and reading one kind, so that callers need to
 * know only EntityState. Except for checkpoints, writing and reading both run through Code, which
 * handles the transform and then the CodeKind overload that fits the type. Which fields a kind has
 * in which version is decided in those overloads, once for both directions.
 */
#include "src/shared/replay/EntitySerializer.h"

#include <array>

#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/Displays.h"
#include "src/shared/game/entities/Hazards.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/replay/CharacterEntitySerializer.h"

namespace Brastel {

namespace {

// What a kind adds to the transform. The overload for the nearest type holds.
template <class Fields>
void CodeKind(Fields&, StateOf<Fields, EntityState>&, const EntityState&) {}

// Also taken by kinds that derive from ExtendedPadState and have no nearer overload.
template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, ExtendedPadState>& state, const ExtendedPadState& base) {
    // The duration left the stream with version 12. Older streams still carry it, so it must be
    // read there even if nobody wants it.
    if (fields.version <= 11) fields.Delta(state.extendedDuration, base.extendedDuration);
}

template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, SwitcherEntityState>& state, const SwitcherEntityState& base) {
    // Switchers had this field only from version 4 to 11. Outside that range there is nothing to
    // read, not even a bit that says it is unchanged.
    if (fields.version < 4 || fields.version > 11) return;
    fields.Delta(state.extendedDuration, base.extendedDuration);
}

template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, ButtonEntityState>& state, const ButtonEntityState&) {
    fields.Plain(state.activated);
}

template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, DoorEntityState>& state, const DoorEntityState&) {
    // The count travels as one plain byte, so it must lie between 0 and 255 to come back
    // unchanged. The local copy is needed because the state is const when writing.
    auto count = uint8_t(state.activationCount);
    fields.Plain(count);
    if constexpr (Fields::READS) state.activationCount = count;
}

template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, TriggerEntityState>& state, const TriggerEntityState& base) {
    // The stream holds a count since version 10 and a mere flag from 6 to 9. A count of 3 written
    // as a flag comes back as 1, and before version 6 nothing is stored at all.
    if (fields.version >= 10) {
        fields.Delta(state.activationCount, base.activationCount);
    } else if (fields.version >= 6) {
        bool activated = state.activationCount != 0;
        fields.Plain(activated);
        if constexpr (Fields::READS) state.activationCount = activated;
    }
}

template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, SawEntityState>& state, const SawEntityState& base) {
    CodeOldPosition(fields, state, base);
    // Must follow CodeOldPosition, which sets the rotation to that of the base and would overwrite
    // the one read here. Since version 8 the rotation belongs to the transform.
    if (fields.version < 8) fields.Delta(state.rotation, base.rotation);
    fields.Delta(state.direction, -1, 1, base.direction);
}

template <class Fields>
void CodeTint(Fields& fields, StateOf<Fields, TintState>& state, const TintState& base) {
    // The base decides, not the state: both sides have the same base, so a static color needs no
    // bit in the stream.
    if (!base.isStaticColor) fields.Delta(state.color, base.color);
}

template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, SpriteEntityState>& state, const SpriteEntityState& base) {
    // Before version 10 sprites had nothing beyond the transform, and reading a color there would
    // eat into the next entity.
    if (fields.version >= 10) CodeTint(fields, state, base);
}

template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, TextEntityState>& state, const TextEntityState& base) {
    CodeTint(fields, state, base);
}

template <class Fields>
void CodeKind(Fields& fields, StateOf<Fields, UnitEntityState>& state, const UnitEntityState& base) {
    CodeOldPosition(fields, state, base);
    fields.Sign(state.direction);
    if (fields.version <= 12) {
        // A vector that units no longer have. It is read into a local and dropped to reach the
        // fields behind it.
        Vector2 retired;
        fields.Delta(retired, Vector2());
    }
    fields.Angle(state.spriteRotation, base.spriteRotation, 0.1f);
    fields.Delta(state.health, base.health);
    fields.Plain(state.vulnerable);
    fields.Delta(state.slamCounter, base.slamCounter);
    fields.Plain(state.charging);
    if (fields.version >= 10) CodeTint(fields, state, base);
}

template <class Fields>
void CodeKind(
    Fields& fields, StateOf<Fields, CharacterEntityState>& state, const CharacterEntityState& base) {
    // Calls CodeFields and not Serialize or Deserialize, as Code has already handled the transform
    // and it would otherwise be coded twice.
    CharacterEntitySerializer::CodeFields(fields, state, base);
}

// The casts are not checked, so both states must really be of type State. GameSerializer compares
// the types before it calls a codec. The fields are taken by value to match the function pointers
// in EntityCodec.
template <class State, class Fields>
void Code(Fields fields, StateOf<Fields, EntityState>& state, const EntityState& base) {
    CodeTransform(fields, state, base);
    CodeKind(fields, static_cast<StateOf<Fields, State>&>(state), static_cast<const State&>(base));
}

template <class State>
std::unique_ptr<EntityState> Make() {
    return std::make_unique<State>();
}

template <class State>
EntityCodec CodecOf() {
    // Both directions come from the same template, which keeps their order of fields alike.
    return {&typeid(State), Make<State>, Code<State, FieldWriter>, Code<State, FieldReader>};
}

// Takes no room in the stream, not even for its transform.
EntityCodec SilentCodecOfCheckpoints() {
    // Checkpoints still need an entry: GameSerializer asks for a codec for each entity of the
    // base, and reading must be able to make a state in the checkpoint's place.
    return {
        &typeid(CheckpointEntityState), Make<CheckpointEntityState>,
        [](FieldWriter, const EntityState&, const EntityState&) {},
        [](FieldReader, EntityState&, const EntityState&) {}};
}

}

const EntityCodec& EntityCodec::Of(const EntityState& state) {
    // Built at the first call and kept until the program ends, so the references given out stay
    // valid. A new kind of entity needs an entry here.
    static const std::array CODECS{
        CodecOf<CharacterEntityState>(),     CodecOf<BumperEntityState>(),
        CodecOf<DoubleJumperEntityState>(),  CodecOf<SawEntityState>(),
        CodecOf<DasherEntityState>(),        CodecOf<EndFlagEntityState>(),
        CodecOf<SpikeEntityState>(),         CodecOf<SwitcherEntityState>(),
        CodecOf<GrabberEntityState>(),       CodecOf<BoosterEntityState>(),
        CodecOf<HookAnchorEntityState>(),    CodecOf<TriggerEntityState>(),
        CodecOf<FanEntityState>(),           CodecOf<SpriteEntityState>(),
        CodecOf<RevivePadEntityState>(),     CodecOf<UnitEntityState>(),
        CodecOf<ButtonEntityState>(),        CodecOf<DoorEntityState>(),
        CodecOf<PointEntityState>(),         CodecOf<TextEntityState>(),
        CodecOf<GravityPortalEntityState>(), SilentCodecOfCheckpoints(),
    };
    for (const EntityCodec& codec : CODECS) {
        // The types must be equal. A class derived from a listed one doesn't match its parent's
        // entry and ends in the error below.
        if (*codec.type == typeid(state)) return codec;
    }
    throw ArgumentError("No codec for a state of this kind");
}

}
