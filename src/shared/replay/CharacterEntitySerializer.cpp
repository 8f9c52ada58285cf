/*
 * One list of fields serves both directions: CodeFields writes when it is given a FieldWriter and
 * fills the state when it is given a FieldReader. The order of its calls is the order of the
 * values in the stream, so both sides stay in step only while they pass through the same branches
 * for the same version. Serialize and Deserialize code the transform first and then this list. The
 * helpers above it hold the fields whose layout has changed, and turn old values into today's form
 * while reading.
 */
#include "src/shared/replay/CharacterEntitySerializer.h"

#include "src/shared/replay/EntitySerializer.h"

namespace Brastel::CharacterEntitySerializer {

namespace {

// Until version 11 these went from 0 to 7.
template <class Fields>
void CodeCounter(Fields& fields, StateOf<Fields, Sequence>& counter, const Sequence& base) {
    // The test has to be made at compile time, since only the FieldReader has a reader and a state
    // that may be changed.
    if constexpr (Fields::READS) {
        if (fields.version <= 11) {
            int32_t value = fields.reader.ReadDeltaBits(counter.MinValue, 7, base.Value);
            // The old range is wider than a shorter counter allows, so the value is wrapped into
            // it: in a counter from 0 to 3, a stored 6 becomes 6 % 4 = 2. A value taken over from
            // the base passes through the same step.
            counter.Value = counter.MinValue + value % (counter.MaxValue - counter.MinValue + 1);
            return;
        }
    }
    fields.Delta(counter, base);
}

// Fans used to blow in four directions only.
template <class Fields>
void CodeFan(Fields& fields, StateOf<Fields, CharacterEntityState>& state, const CharacterEntityState& base) {
    fields.Plain(state.onFan);
    // The step is part of the format. Up to version 4 an angle is a multiple of 90 degrees, from
    // version 5 on it is kept to one degree, and reading with the other step would misplace all
    // that follows.
    fields.Angle(state.fanRotation, base.fanRotation, fields.version <= 4 ? 90.0f : 1.0f);
    fields.Plain(state.usingFan);
    fields.Plain(state.fanLocked);
}

// Dashes used to go to the left and right only.
template <class Fields>
void CodeDash(
    Fields& fields, StateOf<Fields, CharacterEntityState>& state, const CharacterEntityState& base) {
    fields.Plain(state.onDasher);
    if constexpr (Fields::READS) {
        if (fields.version <= 4) {
            // Stored as -1, 0 or 1. Only 1 means to the right, at 0 degrees; both others become
            // 180.
            int32_t side = 0;
            fields.Plain(side, -1, 1);
            state.dasherRotation = side == 1 ? 0 : 180;
            fields.Plain(state.dashLocked);
            // Old streams have no rotation for the dash itself, so it comes from the direction the
            // character faces. CodeFields must therefore have read the direction before it calls
            // this.
            state.dashRotation = state.direction == 1 ? 0 : 180;
            return;
        }
    }
    fields.Angle(state.dasherRotation, base.dasherRotation, 1);
    fields.Plain(state.dashLocked);
    fields.Angle(state.dashRotation, base.dashRotation, 1);
}

template <class Fields>
void CodeFloatingZone(Fields& fields, StateOf<Fields, CharacterEntityState>& state) {
    if constexpr (Fields::READS) {
        if (fields.version <= 4) {
            // Nothing is stored for these in old versions. They are cleared because the state may
            // still hold values from an earlier read.
            state.inFloatingZone = state.canJumpOutFloatingZone = state.goingUpInFloatingZone = false;
            return;
        }
    }
    fields.Plain(state.inFloatingZone);
    fields.Plain(state.canJumpOutFloatingZone);
    fields.Plain(state.goingUpInFloatingZone);
}

template <class Fields>
void CodeBooster(
    Fields& fields, StateOf<Fields, CharacterEntityState>& state, const CharacterEntityState& base) {
    if constexpr (Fields::READS) {
        if (fields.version <= 10) {
            int32_t side = 0;
            fields.Plain(side, -1, 1);
            // The old side becomes a vector along the x axis: -1 gives (-1, 0), and 0 gives the
            // zero vector.
            state.boosterDirection = {float(side), 0};
            return;
        }
    }
    fields.Delta(state.boosterDirection, base.boosterDirection);
}

}

template <class Fields>
void CodeFields(
    Fields& fields, StateOf<Fields, CharacterEntityState>& state, const CharacterEntityState& base) {
    const int32_t version = fields.version;
    // Takes effect only when reading versions before 8, whose position stands here, ahead of all
    // other fields.
    CodeOldPosition(fields, state, base);
    // The count sets the range of the coded value, so old streams need the 3 they were written
    // with, however many states there are today.
    fields.Delta(state.logicState, base.logicState, version <= 5 ? 3 : EnumCount<CharacterLogicState>());
    fields.Delta(state.logicStateDuration, base.logicStateDuration);
    fields.Sign(state.direction);
    fields.Plain(state.overwriteTransform);
    fields.Delta(state.velocity, base.velocity);
    fields.Plain(state.jumpLocked);
    fields.Plain(state.canCancelJump);
    CodeCounter(fields, state.jumpCounter, base.jumpCounter);
    CodeCounter(fields, state.bumperCounter, base.bumperCounter);
    // A version check stands exactly where its field joined the stream. Moving one, or adding a
    // field without one, would shift everything behind it in older streams.
    if (version >= 12) fields.Delta(state.switcherCounter, base.switcherCounter);
    fields.Plain(state.onGround);
    fields.Delta(state.groundNormal, base.groundNormal);
    if (version >= 7) fields.Delta(state.groundFriction, base.groundFriction);
    fields.Delta(state.noGroundTimer, base.noGroundTimer);
    fields.Plain(state.hasContact);
    fields.Angle(state.spriteRotation, base.spriteRotation, 0.1f);
    fields.Plain(state.onGrabber);
    CodeBooster(fields, state, base);
    fields.Plain(state.hooked);
    fields.Delta(state.hookAnchor, base.hookAnchor);
    fields.Delta(state.hookLength, base.hookLength);
    fields.Plain(state.onDoubleJumper);
    if (version >= 12) fields.Delta(state.doubleJumperCounter, base.doubleJumperCounter);
    fields.Plain(state.doubleJumperLocked);
    fields.Delta(state.laps, 0, 63, base.laps);
    if (version <= 10) {
        int32_t retired = 0;
        // The field is gone from the state, but its place in the stream is not. It is read and
        // dropped so that the fan's fields behind it are found; when writing, a 0 against a base
        // of 0 goes out.
        fields.Delta(retired, 0, 7, 0);
    }
    CodeFan(fields, state, base);
    CodeDash(fields, state, base);
    fields.Delta(state.dashDuration, base.dashDuration);
    fields.Delta(state.antiGravityFactor, base.antiGravityFactor);
    CodeFloatingZone(fields, state);
    if (version >= 6) fields.Delta(state.invulnerableToUnitsTimer, base.invulnerableToUnitsTimer);
    if (version >= 8) fields.Delta(state.checkpointEntityId, base.checkpointEntityId);
    if (version >= 9) fields.Delta(state.clearTrailCounter, base.clearTrailCounter);
    if (version >= 11) fields.Delta(state.gravityPortalCounter, base.gravityPortalCounter);
    if (version >= 15) {
        fields.Plain(state.onSlingshot);
        fields.Delta(state.slingshotAnchor, base.slingshotAnchor);
        fields.Plain(state.usingSlingshot);
    }
}

// Other sources see only the declaration in the header. These two lines create the versions for
// writing and reading that the entity codecs link against.
template void CodeFields<FieldWriter>(FieldWriter&, const CharacterEntityState&, const CharacterEntityState&);
template void CodeFields<FieldReader>(FieldReader&, CharacterEntityState&, const CharacterEntityState&);

void Serialize(
    GameStateWriter& writer, const CharacterEntityState& state, const CharacterEntityState& baseState,
    int32_t version) {
    // The transform goes first, as it does for every entity coded with a transform, and CodeFields
    // counts on that.
    FieldWriter fields{writer, version};
    CodeTransform(fields, state, baseState);
    CodeFields(fields, state, baseState);
}

void Deserialize(
    GameStateReader& reader, CharacterEntityState& state, const CharacterEntityState& baseState,
    int32_t version) {
    FieldReader fields{reader, version};
    // Must come before CodeFields: for versions before 8 it sets hasTransform to false, and
    // CodeOldPosition then sets it to true again along with the position.
    CodeTransform(fields, state, baseState);
    CodeFields(fields, state, baseState);
}

}
