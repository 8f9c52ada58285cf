// The layouts of all versions, written down here field by field: recordings of any age must be read rightly.
#include <gtest/gtest.h>

#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/Displays.h"
#include "src/shared/game/entities/Hazards.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/replay/CharacterEntitySerializer.h"
#include "src/shared/replay/GameSerializer.h"
#include "tests/shared/Errors.h"

namespace Brastel {

// The tests write a stream by hand with the helpers below, let the serializer read it, and
// compare. The helpers must put out the same widths as the serializer, since the stream has no
// marks between fields.
class GameSerializerTest : public testing::Test {
protected:
    // Ends the stream with a check. A reader that took one field too many or too few then fails in
    // ReadCheck instead of going unnoticed.
    Bytes Written() {
        writer.WriteCheck();
        writer.Flush();
        return {buffer.begin(), buffer.begin() + int64_t(writer.GetLength())};
    }
    // Turns a state into bytes of version 15, so that two states can be compared in all the fields
    // this layout has. It clears the writer, so bytes needed later must have been taken out
    // before.
    Bytes Written(const CharacterEntityState& state, const CharacterEntityState& base) {
        writer.Clear();
        CharacterEntitySerializer::Serialize(writer, state, base, 15);
        return Written();
    }
    GameStateReader Reader(const Bytes& bytes) {
        GameStateReader reader(bytes);
        reader.SetLength(bytes.size());
        return reader;
    }

    // Values that differ from their base.
    void Delta(auto value) {
        // A cleared bit announces a value that differs from the base; a set bit would stand alone.
        // The type of the argument picks the overload and so the width: 2.5 takes 64 bits, 2.5f
        // takes 32.
        writer.Write(false);
        writer.Write(value);
    }
    // Each component has its own bit, so x can differ while y stays as in the base.
    void Delta(Vector2 value) {
        Delta(value.x);
        Delta(value.y);
    }
    void Delta(int32_t value, int32_t min, int32_t max) {
        writer.Write(false);
        writer.Write(value, min, max);
    }
    // The resolution decides the number of bits: 360 steps of 1 degree need 9, while 4 steps of 90
    // degrees need 3.
    void DeltaAngle(float angle, float resolution) {
        writer.Write(false);
        writer.Write(angle, 0, 360, resolution);
    }
    // Plain flags are written as they are, without a bit in front that compares them to the base.
    void Bits(std::initializer_list<bool> bits) {
        for (bool bit : bits) writer.Write(bit);
    }

    void WriteCharacter(const CharacterEntityState& s, int version);

    std::array<uint8_t, 4096> buffer{};
    GameStateWriter writer{buffer};
};

// Spells out the layout of versions 3 to 15 independently of the serializer. The order of the
// lines is the order in the stream, so a field that is new in some version stands where that
// version put it.
void GameSerializerTest::WriteCharacter(const CharacterEntityState& s, int version) {
    Delta(s.pos);
    if (version >= 8) Delta(s.rotation);
    // The fifth state came with version 6 and widened this field from 2 to 3 bits.
    Delta(int32_t(s.logicState), 0, version <= 5 ? 3 : 4);
    Delta(s.logicStateDuration);
    // Only 1 and -1 occur, so one bit is enough: set for 1, cleared for -1.
    writer.Write(s.direction == 1);
    writer.Write(s.overwriteTransform);
    Delta(s.velocity);
    Bits({s.jumpLocked, s.canCancelJump});
    // Up to version 11 the counters have 3 bits, from version 12 on 2 bits.
    const int32_t last = version <= 11 ? 7 : 3;
    Delta(s.jumpCounter.Value, 0, last);
    Delta(s.bumperCounter.Value, 0, last);
    if (version >= 12) Delta(s.switcherCounter.Value, 0, 3);
    writer.Write(s.onGround);
    Delta(s.groundNormal);
    if (version >= 7) Delta(s.groundFriction);
    Delta(s.noGroundTimer);
    writer.Write(s.hasContact);
    DeltaAngle(s.spriteRotation, 0.1f);
    writer.Write(s.onGrabber);
    if (version >= 11) {
        // From version 11 the direction is a vector compared by component; before that, only its x
        // was stored, as -1, 0 or 1.
        Delta(s.boosterDirection.x);
        writer.Write(true);  // as in the base
    } else {
        writer.Write(int32_t(s.boosterDirection.x), -1, 1);
    }
    writer.Write(s.hooked);
    Delta(s.hookAnchor);
    Delta(s.hookLength);
    writer.Write(s.onDoubleJumper);
    if (version >= 12) Delta(s.doubleJumperCounter.Value, 0, 3);
    writer.Write(s.doubleJumperLocked);
    Delta(s.laps, 0, 63);
    // Old streams hold a value here that the state has no field for. The reader has to step over
    // it, or all that follows would be shifted.
    if (version <= 10) Delta(5, 0, 7);
    writer.Write(s.onFan);
    DeltaAngle(s.fanRotation, version <= 4 ? 90 : 1);
    Bits({s.usingFan, s.fanLocked, s.onDasher});
    // Up to version 4 the dasher had just two directions: 1 for a rotation of 0, and -1 for the
    // opposite one.
    if (version <= 4) {
        writer.Write(s.dasherRotation == 0 ? 1 : -1, -1, 1);
    } else {
        DeltaAngle(s.dasherRotation, 1);
    }
    writer.Write(s.dashLocked);
    if (version >= 5) DeltaAngle(s.dashRotation, 1);
    Delta(s.dashDuration);
    Delta(s.antiGravityFactor);
    if (version >= 5) Bits({s.inFloatingZone, s.canJumpOutFloatingZone, s.goingUpInFloatingZone});
    if (version >= 6) Delta(s.invulnerableToUnitsTimer);
    if (version >= 8) Delta(s.checkpointEntityId);
    if (version >= 9) Delta(s.clearTrailCounter.Value, 0, 3);
    if (version >= 11) Delta(s.gravityPortalCounter.Value, 0, 3);
    if (version >= 15) {
        writer.Write(s.onSlingshot);
        Delta(s.slingshotAnchor);
        writer.Write(s.usingSlingshot);
    }
}

TEST_F(GameSerializerTest, ReadsTheCharacterOfEveryVersion) {
    CharacterEntityState base;
    // The layout above has no line for the scale, so the base marks it as static.
    base.isStaticScale = true;
    CharacterEntityState full = base;
    // What goes through Delta must differ from the base. Otherwise Serialize would write a single
    // bit for it, and the comparison of bytes at the end of the loop would fail.
    full.pos = {1, 2};
    full.rotation = 3;
    full.logicState = CharacterLogicState::WON;
    full.direction = -1;
    full.velocity = {4, 5};
    full.groundNormal = {-1, 1};
    full.spriteRotation = 90;
    full.boosterDirection = {1, 0};
    full.hookAnchor = {6, 7};
    full.laps = 63;
    // A multiple of 90, since the oldest versions store this angle in steps of 90 degrees.
    full.fanRotation = 270;
    // 180 is the one value besides 0 that the old two-way dasher direction can express.
    full.dasherRotation = full.dashRotation = 180;
    full.checkpointEntityId = 9;
    full.slingshotAnchor = {8, 9};
    for (float* value :
         {&full.logicStateDuration, &full.groundFriction, &full.noGroundTimer, &full.hookLength,
          &full.dashDuration, &full.antiGravityFactor, &full.invulnerableToUnitsTimer}) {
        *value = 0.5f;
    }
    int32_t next = 0;
    for (Sequence* counter :
         {&full.jumpCounter, &full.bumperCounter, &full.switcherCounter, &full.doubleJumperCounter,
          &full.clearTrailCounter, &full.gravityPortalCounter}) {
        // Gives 1, 2, 3, 1, 2, 3: not zero, so that they differ from the base, and small enough
        // for the 2 bits of newer versions.
        counter->Value = 1 + next++ % 3;
    }
    for (bool* flag :
         {&full.jumpLocked, &full.onGround, &full.onGrabber, &full.onDoubleJumper, &full.onFan,
          &full.fanLocked, &full.dashLocked, &full.canJumpOutFloatingZone, &full.onSlingshot}) {
        *flag = true;
    }

    for (int version = 3; version <= 15; ++version) {
        SCOPED_TRACE("version " + std::to_string(version));
        CharacterEntityState expected;
        expected = full;  // a copy made in one go would start its counters anew
        // Fields that a version didn't have yet must come out at their defaults. There is no line
        // for dashRotation, although streams have it only from version 5: older ones must still
        // yield 180, the same as the dasher's rotation.
        if (version < 5) expected.canJumpOutFloatingZone = false;
        if (version < 6) expected.invulnerableToUnitsTimer = 0;
        if (version < 7) expected.groundFriction = 0;
        if (version < 8) expected.rotation = 0;
        if (version < 8) expected.checkpointEntityId = 0;
        if (version < 9) expected.clearTrailCounter.Value = 0;
        if (version < 11) expected.gravityPortalCounter.Value = 0;
        if (version < 12) expected.switcherCounter.Value = expected.doubleJumperCounter.Value = 0;
        if (version < 15) expected.onSlingshot = false;
        if (version < 15) expected.slingshotAnchor = {};

        writer.Clear();
        WriteCharacter(full, version);
        // Taken out now because the comparison below clears the writer.
        const Bytes bytes = Written();
        CharacterEntityState read;
        GameStateReader reader = Reader(bytes);
        CharacterEntitySerializer::Deserialize(reader, read, base, version);
        reader.ReadCheck();
        EXPECT_TRUE(read.hasTransform);
        // Both states go through the same layout, whatever version was read, so a difference in
        // the bytes is a difference in a field.
        EXPECT_EQ(Written(read, base), Written(expected, base));

        // Older versions are only read here; from 13 on, the serializer must also produce exactly
        // the bytes written by hand.
        if (version < 13) continue;
        writer.Clear();
        CharacterEntitySerializer::Serialize(writer, full, base, version);
        EXPECT_EQ(Written(), bytes);
    }
}

TEST_F(GameSerializerTest, ReadsTheOtherEntitiesOfOldVersions) {
    GameState base;
    // Static parts aren't expected in the newer streams, which keeps the layouts below short. The
    // order of these calls is the order of the entities in the stream.
    auto add = [&]<class State>(State state) {
        state.isStaticPos = state.isStaticScale = state.isStaticRotation = true;
        base.entityStates.push_back(std::make_unique<State>(state));
    };
    add(BumperEntityState());
    add(CheckpointEntityState());
    add(SwitcherEntityState());
    add(SawEntityState());
    add(TriggerEntityState());
    add(SpriteEntityState());
    add(TextEntityState());
    add(UnitEntityState());
    add(ButtonEntityState());
    add(DoorEntityState());
    add(HookAnchorEntityState());
    // The hook anchor alone may move, so from version 8 its position is in the stream.
    base.entityStates.back()->isStaticPos = false;

    for (int version = 3; version <= 12; ++version) {
        SCOPED_TRACE("version " + std::to_string(version));
        writer.Clear();
        Delta(2.5);
        // 1 is the number of PLAYING, which is checked below.
        Delta(1, 0, 4);
        writer.Write(true);
        if (version >= 6) {
            Delta("bang");
            writer.Write(true);
            writer.Write(true);  // cinematic
            Delta(7);
            Delta(1.5f);
            Delta("Hello");
            Delta(3.0f);
            writer.Write(false);  // input
        }
        if (version >= 11) Delta(Vector2(1, -2));

        if (version <= 11) Delta(0.5f);                  // bumper
        if (version >= 4 && version <= 11) Delta(0.6f);  // switcher
        // Up to version 7 the position is there even for an entity whose position is static.
        if (version <= 7) Delta(Vector2(1, 2));          // saw
        if (version <= 7) Delta(30.0f);
        Delta(-1, -1, 1);
        if (version >= 10) Delta(4);  // trigger
        // Versions 6 to 9 only knew whether a trigger had been activated. A set bit is read as a
        // count of 1, and before version 6 the count stays 0.
        if (version >= 6 && version <= 9) writer.Write(true);
        if (version >= 10) Bits({true, true, true, true});  // sprite
        Delta(0.25f);                                       // text
        Bits({true, true, true});
        if (version <= 7) Delta(Vector2(3, 4));  // unit
        writer.Write(false);
        if (version <= 12) Delta(Vector2(5, 6));
        DeltaAngle(45, 0.1f);
        Delta(2.0f);
        writer.Write(true);
        Delta(6, 0, 7);
        writer.Write(true);
        if (version >= 10) Bits({true, true, true, true});
        writer.Write(true);                      // button
        // Above 127, so a byte read as signed would come out negative.
        writer.Write(uint8_t(200));              // door
        if (version >= 8) Delta(Vector2(7, 8));  // hook anchor

        const Bytes bytes = Written();
        GameState state;
        // Deserialize must not build on this entity: the number and types have to follow the base,
        // as the casts below confirm.
        state.entityStates.push_back(std::make_unique<CharacterEntityState>());  // of another replay
        GameStateReader reader = Reader(bytes);
        GameSerializer::Deserialize(reader, state, base, version);
        reader.ReadCheck();

        EXPECT_EQ(state.time, 2.5);
        EXPECT_EQ(state.logicState, GameLogicState::PLAYING);
        EXPECT_EQ(state.gameText, version >= 6 ? "Hello" : "");
        EXPECT_EQ(state.gravity.y, version >= 11 ? -2 : -75);
        ASSERT_EQ(state.entityStates.size(), base.entityStates.size());
        // n lives in the closure and moves on with each call, so the pointers must be asked for in
        // the order in which the entities were added.
        auto entity = [&, n = size_t(0)]<class State>(State*& found) mutable {
            found = dynamic_cast<State*>(state.entityStates[n++].get());
            ASSERT_TRUE(found);
        };
        BumperEntityState* bumper;
        CheckpointEntityState* checkpoint;
        SwitcherEntityState* switcher;
        SawEntityState* saw;
        TriggerEntityState* trigger;
        SpriteEntityState* sprite;
        TextEntityState* text;
        UnitEntityState* unit;
        ButtonEntityState* button;
        DoorEntityState* door;
        HookAnchorEntityState* anchor;
        // The comma operator runs the calls from left to right, which the counter depends on.
        entity(bumper), entity(checkpoint), entity(switcher), entity(saw), entity(trigger), entity(sprite);
        entity(text), entity(unit), entity(button), entity(door), entity(anchor);
        EXPECT_EQ(bumper->extendedDuration, version <= 11 ? 0.5f : 0);
        EXPECT_EQ(saw->direction, -1);
        // The stream carries the 30 degrees only up to version 7; later the rotation stays at 0.
        EXPECT_EQ(saw->rotation, version <= 7 ? 30 : 0);
        EXPECT_EQ(trigger->activationCount, version >= 10 ? 4 : version >= 6 ? 1 : 0);
        EXPECT_EQ(text->color.r, 0.25f);
        EXPECT_EQ(unit->pos.y, version <= 7 ? 4 : 0);
        EXPECT_EQ(unit->slamCounter.Value, 6);
        EXPECT_TRUE(button->activated);
        EXPECT_EQ(door->activationCount, 200);
        EXPECT_EQ(anchor->pos.y, version >= 8 ? 8 : 0);
    }
}

TEST_F(GameSerializerTest, WhatEqualsTheBaseCostsOneBit) {
    // Zero and minus zero compare equal, so this costs only the one bit.
    writer.WriteDelta(0.0f, -0.0f);
    // Both angles fall on the same step of 0.1 degrees, so the difference would be lost in writing
    // anyway.
    writer.WriteDeltaAngle(90.04f, 90.01f, 0.1f);
    // -90 and 270 are the same angle. With the two values above, that makes three set bits: 7.
    writer.WriteDeltaAngle(-90, 270, 1);
    const Bytes bytes = Written();
    EXPECT_EQ(bytes, (Bytes{7, 0x78, 0x56, 0x34, 0x12, 0, 0, 0}));
    GameStateReader reader = Reader(bytes);
    EXPECT_TRUE(std::signbit(reader.ReadDeltaSingle(-0.0f)));
    // The reader returns the base itself, not the step nearest to it; otherwise this would be 90.
    EXPECT_EQ(reader.ReadDeltaAngle(90.01f, 0.1f), 90.01f);
}

TEST_F(GameSerializerTest, CarriesTheInputOfAStep) {
    GameInputState input;
    input.jump = true;
    input.direction = -1;
    input.touch.state = GameInputTouchState::HELD;
    input.touch.position = {100, 200};
    input.touch.worldPosition = {-1, 2};
    // The touches came with version 14, so in version 13 they must be read as absent.
    for (int version : {13, 14}) {
        writer.Clear();
        GameSerializer::Serialize(writer, input, version);
        const Bytes bytes = Written();
        GameInputState read;
        // Left over from an earlier step. Reading must reset it, even in version 13, where the
        // stream says nothing about it.
        read.secondaryTouch.state = GameInputTouchState::DOWN;
        GameStateReader reader = Reader(bytes);
        GameSerializer::Deserialize(reader, read, version);
        reader.ReadCheck();
        EXPECT_TRUE(read.jump);
        EXPECT_EQ(read.direction, -1);
        EXPECT_EQ(read.touch.state, version == 14 ? GameInputTouchState::HELD : GameInputTouchState::NONE);
        EXPECT_EQ(read.touch.worldPosition.y, version == 14 ? 2 : 0);
        EXPECT_EQ(read.secondaryTouch.state, GameInputTouchState::NONE);
    }
}

TEST_F(GameSerializerTest, RefusesWhatTheGameWouldTripOver) {
    GameState base, state;
    // Closes the stream with a check but doesn't clear the writer, so a caller has to do that
    // before writing the next one.
    auto read = [&](int version = 15) {
        const Bytes bytes = Written();
        GameStateReader reader = Reader(bytes);
        GameSerializer::Deserialize(reader, state, base, version);
    };
    Delta(double(NAN));
    ExpectFailure<InvalidDataError>([&] { read(); }, "A number isn't finite");
    writer.Clear();
    // The time is as in the base, so that reading gets as far as the logic state.
    writer.Write(true);
    // 4 fits the range and its 3 bits, yet no state has this number. The range check alone isn't
    // enough.
    Delta(4, 0, 4);
    ExpectFailure<InvalidDataError>([&] { read(); }, "A value has no name");

    // Now the base has one entity and the state none, so there is nothing to compare it with.
    base.entityStates.push_back(std::make_unique<CharacterEntityState>());
    ExpectFailure<ArgumentError>(
        [&] { GameSerializer::Serialize(writer, state, base, 15); },
        "The state has other entities than its base");
    ExpectFailure<ArgumentError>([&] { writer.WriteSign(0); }, "0 should be 1 or -1");
}

}
