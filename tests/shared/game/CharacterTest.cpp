// The runner as a player feels it: every ability on a small course.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "tests/shared/game/Course.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

using testing::ElementsAre;

namespace {

// Course::Run advances the game by exactly this much per step, so one step of free fall changes a
// speed by 75 * STEP.
constexpr float STEP = Game::FIXED_STEP;

// Puts the character somewhere at a speed, as if it had just come there.
void Place(Course& course, Vector2 position, Vector2 velocity = {}) {
    // Only place, speed and ground contact change. Direction, gravity, counters and the last
    // ground keep what earlier steps left in them.
    CharacterEntity& character = *course.character;
    character.pos = position;
    // Otherwise the next step could still take it for standing where it was before.
    character.onGround = false;
    character.velocity = velocity;
}

}

TEST(CharacterMovement, CruisesInTheAirWhereItFaces) {
    struct Case {
        int32_t direction;
        float before, after;
    };
    // Along the direction it faces, a speed from 5 to 23 is kept. A slower one gains 0.25 a step
    // and a faster one loses 0.3, but neither passes its limit: 4.9 ends at 5 and not at 5.15,
    // 23.1 at 23 and not at 22.8. Flying backwards counts as slower, so -30 becomes -29.75.
    for (Case c :
         {Case{1, -10, -9.75f}, Case{1, 3, 3.25f}, Case{1, 4.9f, 5}, Case{1, 15, 15}, Case{1, 30, 29.7f},
          Case{1, 23.1f, 23}, Case{1, -30, -29.75f}, Case{-1, 10, 9.75f}, Case{-1, -4.9f, -5},
          Case{-1, -30, -29.7f}}) {
        Course course({"C", "#"});
        // High above the only ground tile, so that nothing but gravity and cruising acts in the
        // one step.
        Place(course, {0, 20}, {c.before, 0});
        course.character->direction = c.direction;
        course.Run(1);
        EXPECT_NEAR(course.character->velocity.x, c.after, 1e-4f) << c.direction << " " << c.before;
        EXPECT_NEAR(course.character->velocity.y, -75 * STEP, 1e-4f);
    }
}

TEST(CharacterMovement, OnePressIsOneJump) {
    Course course({"C                   ", "####################"});
    CharacterEntity& character = *course.character;
    course.Run(30);
    ASSERT_TRUE(character.onGround);
    // A jump sets 15 forwards and 20 up, and the gravity of the same step is already taken off.
    course.Run(1, true);
    EXPECT_NEAR(character.velocity.x, 15, 1e-3f);
    EXPECT_NEAR(character.velocity.y, 20 - 75 * STEP, 1e-3f);
    // The button stays down for the whole flight and beyond the landing, which must not count as a
    // second press.
    ASSERT_TRUE(course.RunUntil([&] { return character.onGround; }, 60, true));
    course.Run(10, true);
    EXPECT_TRUE(character.onGround) << "held through the landing";
    EXPECT_EQ(character.velocity, Vector2());
    EXPECT_EQ(character.jumpCounter.Value, 1);

    // One step without the button is needed before a press counts as a new one.
    course.Run(1);
    course.Run(1, true);
    EXPECT_EQ(character.jumpCounter.Value, 2);
    // Letting go in flight leaves three quarters of the forward speed, 11.25 of 15, and ends the
    // rise at once.
    course.Run(1);
    EXPECT_NEAR(character.velocity.x, 15 * 0.75f, 1e-3f) << "let go: cut short";
    EXPECT_LT(character.velocity.y, 0);
}

TEST(CharacterMovement, FallsAlongWallsWithoutSticking) {
    Course course({"       #", "       #", "       #", "       #", "C      #", "########"});
    Place(course, {6, 5}, {20, 0});
    ASSERT_TRUE(course.RunUntil([&] { return course.character->hasContact; }, 10));
    // Measured from the first contact on: a wall that held the character back would make the five
    // steps add less than the full 5 * 75 * STEP.
    float fall = course.character->velocity.y;
    course.Run(5);
    EXPECT_NEAR(course.character->velocity.y, fall - 5 * 75 * STEP, 1e-2f);
}

TEST(CharacterMovement, GlidesOverTheSeamsOfIce) {
    Course ice({"C                   ", "===================="});
    ice.Run(20);
    ice.character->velocity = {12, 0};
    // Checked after each step, because a bump at the seam between two tiles may last for a single
    // step and be gone by the end.
    for (int n = 0; n < 60; ++n) {
        ice.Run(1);
        ASSERT_NEAR(ice.character->velocity.x, 12, 1e-3f) << "step " << n;
        ASSERT_TRUE(ice.character->onGround) << "step " << n;
    }
}

TEST(CharacterMovement, StandsOnSlopes) {
    Course ground({" C   ", " \\   ", " #\\  ", "#####"});
    ASSERT_TRUE(ground.RunUntil([&] { return ground.character->onGround; }));
    // Two more steps let it settle after the landing, so that the place to compare with is one of
    // rest.
    ground.Run(2);
    Vector2 place = ground.character->pos;
    ground.Run(60);
    EXPECT_LT((ground.character->pos - place).Length(), 0.02f);
    // The slope falls to the right at 45 degrees, so its normal leans right with both parts at
    // 0.7071, and the sprite turns clockwise with it.
    EXPECT_NEAR(ground.character->groundNormal.x, 0.7071f, 1e-3f);
    EXPECT_NEAR(ground.character->spriteRotation, -45, 0.1f);
}

TEST(CharacterMovement, SlidesDownIcySlopes) {
    // The same shape as the slope on which it stands still above, but made of ice.
    Course ice({" C   ", " <   ", " =<  ", "====="});
    EXPECT_TRUE(ice.RunUntil([&] { return ice.character->velocity.x > 8; }, 60));
    // The jump takes the slide along.
    ice.Run(1, true);
    EXPECT_GT(ice.character->velocity.x, 14);
}

TEST(CharacterMovement, JumpsHigherFromIceThatCarriesItUp) {
    Course course({"C  ", "==="});
    course.Run(20);
    CharacterEntity& character = *course.character;
    // Set directly and not with Place, which would clear onGround and leave nothing to jump from.
    character.velocity = {3, 10};
    course.Run(1, true);
    // The jump starts at 22.5 where level ground gives 20; one step of gravity is already off.
    EXPECT_NEAR(character.velocity.y, 22.5f - 75 * STEP, 1e-3f);
    EXPECT_FALSE(character.canCancelJump);
}

TEST(CharacterMovement, RunsOnWallsWhenGravityPointsThere) {
    for (Vector2 gravity : {Vector2(0, -75), Vector2(75, 0), Vector2(-75, 0), Vector2(0, 75)}) {
        // A closed room, so that there is a floor to land on whichever side gravity pulls to.
        Course course(
            {"#######", "#     #", "#     #", "#  C  #", "#     #", "#     #", "#######"}, {},
            [&](LevelData& level) { level.gravity = gravity; });
        CharacterEntity& character = *course.character;
        ASSERT_TRUE(course.RunUntil([&] { return character.onGround; })) << gravity.x << " " << gravity.y;
        course.Run(2);
        course.Run(1, true);
        // Speeds are measured along gravity and across it, so one pair of numbers serves all four
        // sides. With gravity to the right, for example, the jump of 20 goes to the left.
        EXPECT_NEAR(Dot(character.velocity, character.gravityNormal), 15, 1e-3f);
        EXPECT_NEAR(-Dot(character.velocity, character.gravityDir), 20 - 75 * STEP, 1e-3f);
    }
}

TEST(CharacterAbilities, DashesOnceAlongThePad) {
    Course course({"  D     ", "C       ", "########"}, {{'D', {{"rotation", "90"}}}});
    CharacterEntity& character = *course.character;
    Place(course, {2.5f, 2.5f});
    // The step without the button lets the character notice the pad before the press comes.
    course.Run(1);
    ASSERT_TRUE(character.onDasher);
    course.Run(1, true);
    EXPECT_NEAR(character.velocity.x, 0, 1e-3f);
    // The dash starts at 15 + 35 = 50 and loses the 35 evenly over 0.25 seconds. Halfway through
    // it would be at 32.5; here one step has gone by.
    EXPECT_NEAR(character.velocity.y, 15 + 35 * (0.25f - STEP) / 0.25f, 1e-3f);
    ASSERT_TRUE(course.RunUntil([&] { return character.dashDuration == 0; }, 20, true));
    EXPECT_NEAR(character.velocity.y, 15, 1e-3f) << "no gravity in a dash";
}

TEST(CharacterAbilities, JumpsOnceMoreInTheAir) {
    // Two pads on top of each other, so that the character is still on one after it has risen for
    // two steps.
    Course course({"  J     ", "  J     ", "C       ", "########"});
    CharacterEntity& character = *course.character;
    Place(course, {2.5f, 2.5f});
    course.Run(1);
    course.Run(1, true);
    EXPECT_EQ(character.doubleJumperCounter.Value, 1);
    // The jump from a pad starts at 22, a little more than the 20 from the ground.
    EXPECT_NEAR(character.velocity.y, 22 - 75 * STEP, 1e-3f);
    // The release makes the next press a new one, so the held button is not what prevents a second
    // jump.
    course.Run(1);
    course.Run(1, true);
    EXPECT_EQ(character.doubleJumperCounter.Value, 1) << "still on the pad";
}

TEST(CharacterAbilities, GlidesUpOnFans) {
    Course course({"      ", "      ", "CA    ", "######"});
    CharacterEntity& character = *course.character;
    course.Run(20);
    Place(course, {1.5f, 1.46f});
    // A few steps to come to rest on the fan, which is ground as well as a fan.
    course.Run(3);
    ASSERT_TRUE(character.onFan);
    ASSERT_TRUE(character.onGround);
    course.Run(20, true);
    EXPECT_TRUE(character.usingFan);
    // The press could have been a jump, since the character stood on the ground, but the fan takes
    // it.
    EXPECT_EQ(character.jumpCounter.Value, 0);
    EXPECT_NEAR(character.velocity.y, 23, 0.1f);
}

TEST(CharacterAbilities, SlidesSlowlyDownGrabbersAndJumpsOffThem) {
    Course course({"#G", "#G", "#G", "#G", "#G", "#G", "#C", "##"});
    CharacterEntity& character = *course.character;
    Place(course, {1.5f, 7});
    // It has to face the wall on its left to hold on to the grabber.
    character.direction = -1;
    course.Run(20);
    // The slide is held at 2, and the gravity of the last step comes on top. Falling freely for 20
    // steps would give ten times as much gravity and more.
    EXPECT_NEAR(character.velocity.y, -2 - 75 * STEP, 1e-3f);
    course.Run(1, true);
    // The jump leads away from the wall, so the character turns round first and then gets its 15
    // forwards.
    EXPECT_EQ(character.direction, 1);
    EXPECT_NEAR(character.velocity.x, 15, 1e-3f);
}

TEST(CharacterAbilities, SwingsOnARigidRopeAndJumpsOffForwards) {
    Course course(
        {"      H      ", "             ", "             ", "             ", "C            ",
         "#            "});
    CharacterEntity& character = *course.character;
    // In the air, about four cells to the left of the hook and below it: the press throws the
    // rope.
    Place(course, {2, 3}, {5, 0});
    course.Run(1, true);
    ASSERT_TRUE(character.hooked);
    for (int n = 0; n < 20; ++n) {
        course.Run(1, true);
        // The rope neither stretches nor goes slack. The small tolerance leaves room for the error
        // of single steps.
        ASSERT_NEAR((character.pos - character.hookAnchor).Length(), character.hookLength, 0.15f);
    }
    // Held until it swings upwards and forwards, because the release is meant to come at that
    // point of the swing.
    ASSERT_TRUE(
        course.RunUntil([&] { return character.velocity.y > 1 && character.velocity.x > 0; }, 60, true));
    // Letting go is the jump here, so no second press is needed, and it counts in jumpCounter.
    course.Run(1);
    EXPECT_FALSE(character.hooked);
    EXPECT_EQ(character.jumpCounter.Value, 1);
    EXPECT_NEAR(character.velocity.y, 20 - 75 * STEP, 1);
}

TEST(CharacterAbilities, RisesInFloatingZonesAndLeapsOut) {
    Course course(
        {"            ", " ~~~~~~~~~~~", " ~~~~~~~~~~~", " ~~~~~~~~~~~", " ~~~~~~~~~~~", " ~~~~~~~~~~~",
         "C~~~~~~~~~~~", "############"});
    CharacterEntity& character = *course.character;
    Place(course, {3, 5});
    course.Run(2);
    ASSERT_TRUE(character.inFloatingZone);
    course.Run(10, true);
    EXPECT_TRUE(character.goingUpInFloatingZone);
    EXPECT_GT(character.velocity.y, 0);
    // The button is never let go: coming out of the top of the zone counts as a jump by itself.
    ASSERT_TRUE(course.RunUntil([&] { return character.jumpCounter.Value == 1; }, 60, true));
    EXPECT_FALSE(character.canCancelJump);
}

TEST(CharacterAbilities, IsThrownWhereBumpersPoint) {
    struct Case {
        const char* rotation;
        Vector2 velocity;
        int32_t direction;
    };
    // Rotation turns counterclockwise from up, so 90 points left and 270 right. A throw to the
    // side also turns the character that way, one upwards leaves it facing as it was.
    for (Case c : {Case{"0", {0, 32}, 1}, Case{"90", {-32, 0}, -1}, Case{"270", {32, 0}, 1}}) {
        Course course({"  B  ", "     ", "C    ", "#####"}, {{'B', {{"rotation", c.rotation}}}});
        CharacterEntity& character = *course.character;
        Place(course, {2.5f, 3.5f});
        course.Run(1);
        EXPECT_NEAR(character.velocity.x, c.velocity.x, 1e-3f) << c.rotation;
        // Exactly 32, unlike a jump: the step of the throw takes off no gravity.
        EXPECT_NEAR(character.velocity.y, c.velocity.y, 1e-3f) << c.rotation;
        EXPECT_EQ(character.direction, c.direction) << c.rotation;
        EXPECT_EQ(character.bumperCounter.Value, 1);
    }
}

TEST(CharacterAbilities, IsDrivenByBoosters) {
    Course boosted({"Cbbbbbbbb", "#########"}, {{'b', {{"direction", "1"}}}});
    Place(boosted, {1.5f, 1.5f});
    // More than 20 can only come from the boosters, as cruising speeds up to 5 and a jump gives
    // 15.
    EXPECT_TRUE(boosted.RunUntil([&] { return boosted.character->velocity.x > 20; }, 60));
}

TEST(CharacterAbilities, IsTurnedBySwitchers) {
    Course turned({"CS  ", "####"}, {{'S', {{"direction", "-1"}}}});
    Place(turned, {1.5f, 1.5f});
    turned.Run(2);
    EXPECT_EQ(turned.character->direction, -1);
    // Two steps inside the switcher make one switch. A second one for the same touch would be
    // counted here.
    EXPECT_EQ(turned.character->switcherCounter.Value, 1);
}

TEST(CharacterAbilities, FallsUpBehindGravityPortals) {
    Course flipped({"#######", "       ", "       ", "C  P   ", "#######"});
    CharacterEntity& character = *flipped.character;
    Place(flipped, {2.5f, 2}, {10, 0});
    ASSERT_TRUE(flipped.RunUntil([&] { return character.gravityPortalCounter.Value == 1; }, 20));
    // The portal reverses gravity and the direction as well.
    EXPECT_EQ(character.gravity, Vector2(0, 75));
    EXPECT_EQ(character.direction, -1);
    EXPECT_TRUE(flipped.RunUntil([&] { return character.onGround; }));
    // The ceiling row starts at y = 4, so this height means that it stands on the underside of the
    // ceiling and not on the floor.
    EXPECT_GT(character.pos.y, 3.4f);
    // Gravity from a portal must not last into the next attempt.
    flipped.Restart();
    EXPECT_EQ(character.gravity, Vector2(0, -75));
}

TEST(CharacterLife, DiesOfWhatKillsAndRevivesOnItsLastGround) {
    for (const char* row : {"C  ^", "C  O", "C  U"}) {
        // The unit is armoured against jumps, so that touching it kills whichever way the
        // character comes, as spikes do.
        Course course({"    ", row, "####"}, {{'U', {{"damageFromJump", "False"}}}});
        CharacterEntity& character = *course.character;
        course.Run(20);
        // The place to return to is the last one where it stood, not the one where it was put to
        // die.
        Vector2 ground = character.pos;
        Place(course, {3.5f, 1.5f});
        course.Run(2);
        ASSERT_TRUE(character.IsDead()) << row;
        // Longer than the time a death lasts, and with the button held: the character stays dead
        // and still until Revive is called.
        course.Run(61, true);
        EXPECT_EQ(character.velocity, Vector2());
        EXPECT_EQ(character.logicStateDuration, 0);
        character.Revive();
        EXPECT_EQ(character.logicState, CharacterLogicState::NORMAL);
        EXPECT_LT((character.pos - ground).Length(), 0.01f);
        EXPECT_EQ(character.clearTrailCounter.Value, 1);
    }
}

TEST(CharacterLife, StompsUnitsAndBouncesOff) {
    struct Case {
        const char* name;
        Course::Properties properties;
        // Vertical speed at the touch: a negative one comes down on the unit, a positive one hits
        // it from below.
        float fall;
        bool unitDies, characterDies;
    };
    // Coming down kills the unit unless it is armoured or has more health than one stomp takes.
    // From below the character dies, unless the unit is no killer. With 25 health both live, and
    // the character still bounces off.
    for (const Case& c :
         {Case{"from above", {}, -10, true, false}, Case{"from below", {}, 10, false, true},
          Case{"harmless", {{'U', {{"killer", "False"}}}}, 10, false, false},
          Case{"armoured", {{'U', {{"damageFromJump", "False"}}}}, -10, false, true},
          Case{"tough", {{'U', {{"health", "25"}}}}, -10, false, false}}) {
        Course course({"  U", "   ", "C  ", "###"}, c.properties);
        CharacterEntity& character = *course.character;
        Place(course, {2.5f, 3.5f}, {0, c.fall});
        course.Run(1);
        EXPECT_EQ(course.Get<UnitEntity>().IsDead(), c.unitDies) << c.name;
        EXPECT_EQ(character.IsDead(), c.characterDies) << c.name;
        // Only one that came down and lived bounces, with 15 upwards and turned round.
        if (c.fall < 0 && !c.characterDies) {
            EXPECT_NEAR(character.velocity.y, 15, 1e-3f) << c.name;
            EXPECT_EQ(character.direction, -1) << c.name;
        }
    }
}

TEST(CharacterLife, ReturnsToItsCheckpointAsItCame) {
    for (bool keepsSpeed : {false, true}) {
        Course course(
            {"C   c   ", "########"}, {{'c', {{"restoreVelocity", keepsSpeed ? "True" : "False"}}}});
        CharacterEntity& character = *course.character;
        // Without a checkpoint the call does nothing, not even clear the trail.
        character.ReviveAtCheckpoint();
        EXPECT_EQ(character.clearTrailCounter.Value, 0) << "none yet";
        Place(course, {3, 3}, {12, 0});
        ASSERT_TRUE(course.RunUntil([&] { return character.checkpointEntityId != 0; }, 20));
        // Going on to the landing puts some way between the touch and the death, so that what
        // comes back has to be what the checkpoint kept.
        course.RunUntil([&] { return character.onGround; });
        character.Die();
        character.ReviveAtCheckpoint();
        EXPECT_EQ(character.logicState, CharacterLogicState::NORMAL);
        // The middle of the checkpoint's cell, not the point where the character touched it.
        EXPECT_NEAR(character.pos.x, 4.5f, 1e-3f);
        EXPECT_NEAR(character.velocity.x, keepsSpeed ? 12 : 0, 0.1f);
    }
}

TEST(CharacterLife, LetsGoOfItsRopeAtTheCheckpointThoughTheButtonIsHeld) {
    Course course({"          H", "           ", "           ", "C   c      ", "######     "});
    CharacterEntity& character = *course.character;
    Place(course, {4.5f, 1.5f});
    ASSERT_TRUE(course.RunUntil([&] { return character.checkpointEntityId != 0; }, 20));
    // Over the gap to the right of the ground, where the hook is in reach.
    Place(course, {9, 2}, {5, 0});
    course.Run(10, true);
    ASSERT_TRUE(character.hooked);
    // It returns alive and hanging on the rope, without dying first.
    character.ReviveAtCheckpoint();
    // With the button still down, a rope that was kept or thrown again would pull it away from the
    // checkpoint.
    course.Run(20, true);
    EXPECT_FALSE(character.hooked);
    EXPECT_NEAR(character.pos.x, 4.5f, 0.1f);
}

TEST(CharacterLife, RevivesOnPadsWithTheirGravity) {
    Course course({"   R", "    ", "C   ", "####"}, {{'R', {{"rotation", "180"}}}});
    CharacterEntity& character = *course.character;
    // Filled by the character as it touches pads. Reviving there is left to the caller, who passes
    // one of them back.
    std::vector<RevivePadEntity*> touched;
    character.OnReviveAll.Add(nullptr, [&](RevivePadEntity& pad) { touched.push_back(&pad); });
    course.Run(20);
    Place(course, {3.5f, 3.5f});
    course.Run(1);
    ASSERT_THAT(touched, ElementsAre(&course.Get<RevivePadEntity>()));
    // A living character ignores the call, and a dead one ignores a null pad.
    character.ReviveAtRevivePad(touched[0]);
    EXPECT_EQ(character.clearTrailCounter.Value, 0) << "it lives";
    character.Die();
    character.ReviveAtRevivePad(nullptr);
    EXPECT_TRUE(character.IsDead());
    character.ReviveAtRevivePad(touched[0]);
    EXPECT_NEAR(character.pos.y, 3.5f, 1e-3f);
    // The pad is turned by 180 degrees, which turns the usual pull of 75 downwards into one
    // upwards.
    EXPECT_NEAR(character.gravity.y, 75, 1e-3f);
}

TEST(CharacterLife, CountsLapsAndFinishes) {
    Course course({"C   F   ", "########"}, {}, [](LevelData& level) { level.laps = 3; });
    CharacterEntity& character = *course.character;
    for (int lap = 1; lap <= 3; ++lap) {
        EXPECT_EQ(character.logicState, CharacterLogicState::NORMAL);
        // It has to leave the line between two laps, otherwise the next touch would not be a new
        // one.
        Place(course, {1.5f, 1.5f});
        course.Run(10);
        Place(course, {4, 2});
        course.Run(2);
        // The third touch ends the race instead of adding a lap, so both laps and lapTimes stop at
        // 2.
        EXPECT_EQ(character.laps, std::min(lap, 2));
    }
    EXPECT_EQ(character.lapTimes.size(), 2u);
    EXPECT_EQ(character.logicState, CharacterLogicState::WON);
    EXPECT_EQ(course.game->logicState, GameLogicState::ENDING);
}

TEST(CharacterLife, ReturnsToTheLineAfterALapAndHasRunNoOtherByThat) {
    Course course({"C   F     c  ", "#############"}, {}, [](LevelData& level) { level.laps = 3; });
    CharacterEntity& character = *course.character;
    for (int lap = 1; lap <= 2; ++lap) {
        // Touches the checkpoint before the line, so that there is an older place at 10.5 to which
        // it must not return.
        Place(course, {10.5f, 1.5f});
        course.Run(2);
        Place(course, {4.5f, 1.5f});
        course.Run(2);
        ASSERT_EQ(character.laps, lap);
        // It dies once while still on the line and once after leaving it. Being put back into the
        // finish must not count as another lap in either case.
        for (bool isStillThere : {true, false}) {
            if (!isStillThere) Place(course, {7.5f, 1.5f});
            course.Run(5);
            character.Die();
            course.Run(5);
            character.ReviveAtCheckpoint();
            course.Run(20);
            EXPECT_NEAR(character.pos.x, 4.5f, 0.1f);
            EXPECT_EQ(character.logicState, CharacterLogicState::NORMAL);
            EXPECT_EQ(character.laps, lap);
        }
    }
}

TEST(CharacterLife, EndsWithAFallOutOfTheLevelWhereverGravityPoints) {
    for (Vector2 gravity : {Vector2(0, -75), Vector2(0, 75), Vector2(-75, 0), Vector2(75, 0)}) {
        Course course({"C  ", "   ", "###"});
        CharacterEntity& character = *course.character;
        character.SetGravity(gravity);
        // To the right of the level and above it, so that no tile is in the way of any of the four
        // falls.
        Place(course, {5, 4});
        EXPECT_TRUE(course.RunUntil([&] { return character.IsDead(); }, 180))
            << gravity.x << " " << gravity.y;
    }
    Course course({"C  ", "###"});
    // Far outside as well, but on the side from which gravity brings it back, so this is not a
    // fall out of the level.
    Place(course, {1.5f, 100}, {0, 60});
    EXPECT_FALSE(course.RunUntil([&] { return course.character->IsDead(); }, 120)) << "it comes back";
}

TEST(CharacterLife, FinishesEarlierTheFartherItGotInItsLastStep) {
    double times[2];
    for (int n = 0; n < 2; ++n) {
        Course course({"C   F   ", "########"});
        course.Run(20);
        // Both runs touch the finish after the same number of steps, 0.7 of a cell apart.
        Place(course, {n == 0 ? 3.7f : 4.4f, 2}, {1, 0});
        course.Run(2);
        ASSERT_EQ(course.character->logicState, CharacterLogicState::WON);
        times[n] = course.game->time;
    }
    // The time includes a part of the last step: 0.7 of a cell farther in is 0.7 of a step
    // earlier.
    EXPECT_NEAR(times[0] - times[1], STEP * 0.7, STEP * 0.01);
}

TEST(CharacterLife, FinishesAtOnceWhereItStartsInTheFinish) {
    Course course({"C ", "##"}, {}, [](LevelData& level) {
        // The tile lies in the cell next to the character, and its offset of -1 moves it onto the
        // start. Id 9 keeps clear of the ids that count up from 1.
        level.objectTiles.Set(
            {1, 1}, std::make_shared<ObjectTileData>(Runs::FindTile("Finish"), 9, Vector2(-1, 0)));
    });
    EXPECT_TRUE(course.RunUntil([&] { return course.game->logicState == GameLogicState::ENDED; }));
    // Even a finish without a run has a time above zero.
    EXPECT_GT(course.game->GetTimeMillis(), 0);
}

TEST(CharacterState, SurvivesSavingFieldByField) {
    Course course({"C", "#"});
    CharacterEntity& character = *course.character;
    // Gives the same number to each field that VisitFields names, so a field added there is tested
    // without a change here.
    auto fill = [](CharacterState& state, int32_t value) {
        VisitFields(state, [&](std::string_view, auto& field) {
            using Field = std::remove_cvref_t<decltype(field)>;
            if constexpr (std::is_same_v<Field, Sequence>) {
                field.Value = value;
            } else if constexpr (std::is_same_v<Field, Vector2>) {
                // The two parts differ, so mixing them up would show.
                field = {float(value), float(value + 1)};
            } else {
                // For a bool, 2 becomes true and 0 false, so the two fills differ there too.
                field = Field(value);
            }
        });
    };
    fill(character, 2);
    Vector2 gravity = character.gravity;
    std::unique_ptr<EntityState> state = character.MakeState();
    character.SaveState(*state);
    // Wipes the values after saving, so that a field which the state does not bring back stays at
    // 0 and is named below.
    fill(character, 0);
    character.LoadState(*state);
    VisitFields(static_cast<CharacterState&>(character), [&](std::string_view name, auto& field) {
        using Field = std::remove_cvref_t<decltype(field)>;
        if constexpr (std::is_same_v<Field, Sequence>) {
            EXPECT_EQ(field.Value, 2) << name;
        } else if constexpr (std::is_same_v<Field, Vector2>) {
            EXPECT_EQ(field, Vector2(2, 3)) << name;
        } else {
            EXPECT_EQ(field, Field(2)) << name;
        }
    });
    EXPECT_EQ(character.gravity, gravity);
}

}
