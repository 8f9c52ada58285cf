// What the character and its surroundings do differently where levels are made of objects.
#include <gtest/gtest.h>

#include <chrono>
#include <cmath>

#include "engine/physics/Collider.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/Slingshot.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/level/LevelCatalogue.h"
#include "tests/shared/game/Course.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

using enum RavuPrefabPropertyId;
using Value = RavuPropertyValue;

// Builds small levels of objects, runs a character through them and checks how it fares: whether
// it slips, dies, is thrown, climbs or gets stuck. The fixture owns one level, which tests fill
// through Put, PutSolid and SetGrip. A Course is then made from that level, so a test that tries
// several values writes each into the data first and makes a new Course for it. What has to move
// or grow while a game runs is changed through GetRavuObject and its transform instead.
class ObjectLevelTest : public testing::Test {
protected:
    // Beside a start at (0.5, 2.5) on a block that is 3 wide and ends at y = 2.
    RavuObjectData& Put(std::string_view name, Vector2 position) {
        return Runs::AddObject(*level, nextId++, name, position);
    }
    // At y = 1.5 a Square scaled to {60, 1} reaches from y = 1 to y = 2, so it lengthens the
    // ground at the height the start stands on. Other figures get their place and size from the
    // caller through the returned reference.
    RavuObjectData& PutSolid(std::string_view name) {
        RavuObjectData& solid = Put(name, {0.5f, 1.5f});
        solid.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::STATIC)));
        return solid;
    }
    void SetGrip(float friction) {
        // Object 2 is the block under the start, which comes with every new level.
        level->objects.Find(2)->get()->properties.Set(FRICTION, Value::Float(friction));
    }

    // Put looks up templates in the catalogue before a test has made its Course, so the catalogue
    // is loaded here, while this short-lived Runtime exists.
    std::shared_ptr<LevelData> level = [] {
        Runtime runtime;  // the catalogue comes from the content
        GetLevelCatalogue();
        return LevelData::NewRavuLevel();
    }();
    // Ids 1 and 2 are taken by the start and the block.
    int32_t nextId = 3;
};

TEST_F(ObjectLevelTest, GroundSlipsAsItsFrictionSays) {
    for (float friction : {2.0f, 1.0f, 0.25f, 0.0f, NAN}) {
        SetGrip(friction);
        Course course(level);
        CharacterEntity& character = *course.character;
        ASSERT_TRUE(course.RunUntil([&] { return character.onGround; })) << friction;
        course.Run(2);
        character.velocity = {1, 0};
        course.Run(1);
        // One step takes the friction off a speed of 1, but never turns it round: 0.25 leaves
        // 0.75, 0 leaves 1, and 2 leaves 0 rather than -1. NAN has to stop the character like full
        // grip.
        EXPECT_NEAR(character.velocity.x, std::max(std::isfinite(friction) ? 1 - friction : 0, 0.0f), 1e-3f)
            << friction;
    }
}

TEST_F(ObjectLevelTest, AllThatADeadlyGroupCarriesKills) {
    RavuObjectData& group = Put("Group", {0.5f, 1.5f});
    group.properties.Set(KILLER, Value::Bool(true));
    // The part isn't a killer itself. Lying 0.03 higher than its group at y = 1.5, its upper edge
    // is at 2.03, just above the block's 2, so the character lands on the part and not on the
    // block.
    Runs::AddObject(*level, nextId++, "Square", {0, 0.03f}, group.id)
        .properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::STATIC)));
    for (PhysicsType type : {PhysicsType::NONE, PhysicsType::STATIC, PhysicsType::KINEMATIC}) {
        group.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(type)));
        Course course(level);
        course.Run(60);
        // The group hands its deadliness on only if it takes part in physics itself; with NONE the
        // same part is harmless ground.
        EXPECT_EQ(course.character->IsDead(), type != PhysicsType::NONE) << EnumName(type);
    }
}

TEST_F(ObjectLevelTest, WhoPassesThroughAGroupPassesThroughItsParts) {
    // Object 1 is the start. From y = 6 the character falls onto the Square around y = 4, and if
    // it passes through, onto the block that ends at y = 2. After 60 steps its height therefore
    // tells which of them holds it.
    level->objects.At(1)->pos = {0.5f, 6};
    RavuObjectData& group = Put("Group", {0.5f, 4});
    group.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::KINEMATIC)));
    RavuObjectData& inner = Runs::AddObject(*level, nextId++, "Group", {0, 0}, group.id);
    Runs::AddObject(*level, nextId++, "Square", {0, 0}, inner.id)
        .properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::STATIC)));
    for (bool collides : {true, false}) {
        group.properties.Set(COLLIDE_WITH_PLAYER, Value::Bool(collides));
        for (PhysicsType type : {PhysicsType::NONE, PhysicsType::KINEMATIC, PhysicsType::TRIGGER}) {
            // The type of the group in between must make no difference: the outermost group alone
            // decides.
            inner.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(type)));
            Course course(level);
            course.Run(60);
            EXPECT_EQ(course.character->pos.y > 4, collides) << EnumName(type);
        }
    }
}

TEST_F(ObjectLevelTest, TurnedTemplatesPointWhereTheyLook) {
    Put("Bumper on the right", {0.5f, 6});
    Course course(level);
    // This template is turned by itself, without a rotation in the level data: its up points to
    // the left, and so the throw below has a negative x.
    EXPECT_NEAR(course.Get<BumperEntity>().object->Up().x, -1, 1e-6f);
    course.character->pos = {0.5f, 6};
    course.Run(1);
    EXPECT_NEAR(course.character->velocity.x, -32, 1e-3f);
}

TEST_F(ObjectLevelTest, SlingshotsPullToTheirAnchor) {
    RavuObjectData& slingshot = Put("Slingshot", {0.5f, 5});
    slingshot.properties.Set(WIDTH, Value::Float(6));
    slingshot.properties.Set(HEIGHT, Value::Float(6));
    // The anchor is given in parts of the size: half of the width of 6, counted from the middle at
    // 0.5, puts it at x = 3.5.
    slingshot.properties.Set(ANCHOR_POS, Value::Vector({0.5f, 0}));
    Course course(level);
    CharacterEntity& character = *course.character;
    character.pos = {-1, 5};
    character.velocity = {0, 0};
    course.Run(1);
    ASSERT_TRUE(character.onSlingshot);
    EXPECT_NEAR(character.slingshotAnchor.x, 3.5f, 1e-4f);
    // The second argument holds the button. The pull lasts while it is held, and the one step
    // without it further down ends the pull.
    course.Run(10, true);
    EXPECT_TRUE(character.usingSlingshot);
    EXPECT_GT(character.velocity.x, 15);
    EXPECT_NEAR(character.velocity.y, 0, 0.5f);
    course.Run(1);
    EXPECT_FALSE(character.usingSlingshot);

    character.pos = {-1, 5};
    character.velocity = {0, 0};
    course.Run(1);
    course.Run(5, true);
    ASSERT_TRUE(character.usingSlingshot);
    // Death comes in the middle of a pull. The revived character must not go on with it, so its
    // place is read after Revive and compared after 20 more steps.
    character.Die();
    character.ReadyToRevive();
    character.Revive();
    const float place = character.pos.x;
    course.Run(20, true);
    EXPECT_NEAR(character.pos.x, place, 0.1f) << "though the button is held all the time";
}

// A closed outline is a room for who starts in it. For who meets it later it is a trap, without a way out.
TEST_F(ObjectLevelTest, WhoIsCaughtInGroundFalls) {
    RavuObjectData& ground = Put("Terrain", {});
    ground.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::KINEMATIC)));
    const std::vector<Vector2> outline{{-9, -9}, {9, -9}, {9, 9}, {-9, 9}};
    ground.properties.Set(
        PATHS, Value::VectorLists(std::make_shared<std::vector<std::vector<Vector2>>>(1, outline)));
    // With 0 the outline spans x from -9 to 9 and the character starts inside; the later shift to
    // 0.5 keeps it there. With 50 it spans 41 to 59, and the shift closes it around a character
    // that was outside.
    for (float start : {0.0f, 50.0f}) {
        ground.pos = {start, 0};
        Course course(level);
        course.Run(100);
        course.game->GetRavuObject(ground.id)->transform->SetLocalPosition(Vector2{0.5f, 0});
        course.Run(1);
        EXPECT_EQ(course.character->IsDead(), start > 0);
    }
}

// Figures with many corners are hollow, too, and the nudge of a jump puts a runner over a corner.
TEST_F(ObjectLevelTest, NobodySlipsIntoASolidFigure) {
    PutSolid("Square").scale = {60, 1};
    RavuObjectData &circle = PutSolid("Circle"), &drawn = PutSolid("Terrain");
    std::vector<Vector2> ring;
    // The step is a sixteenth of a full turn, which gives 16 corners. The limit lies slightly
    // below the full turn, so the first corner isn't added a second time.
    for (float angle = 0; angle < 6.28f; angle += 0.3926991f) {
        ring.push_back({0.5f * std::cos(angle), 0.5f * std::sin(angle)});
    }
    drawn.properties.Set(
        PATHS, Value::VectorLists(std::make_shared<std::vector<std::vector<Vector2>>>(1, ring)));
    for (RavuObjectData* figure : {&circle, &drawn}) {
        for (float x : {1.0f, 1.05f, 1.1f, 1.4f}) {
            // The radius is 0.5, so the lowest point is at 2.86 and leaves a gap of 0.86 above the
            // ground at y = 2.
            figure->pos = {x, 3.36f};
            Course course(level);
            EXPECT_FALSE(course.RunUntil([&] { return course.character->IsDead(); }, 60, true)) << x;
        }
        // Out of the way, so that the next figure is met alone.
        figure->pos = {0, -9};
    }

    // It closes the way, with a roof above.
    RavuObjectData& roof = PutSolid("Square");
    roof.scale = {8, 40};
    circle.scale = {8, 8};
    // The height of the circle's lowest point over the ground at y = 2: -1.55 sinks it to 0.45,
    // and 0.6 lifts it to 2.6. The circle is 8 high, so its top is at 10 + bottom, just where the
    // roof, 40 high around 30 + bottom, begins.
    for (float bottom : {-1.55f, 0.6f}) {
        circle.pos = {6.5f, 6 + bottom};
        roof.pos = {6.5f, 30 + bottom};
        Course course(level);
        for (int jump = 0; jump < 20; ++jump) {
            course.Run(10, true);
            course.Run(30);
        }
        EXPECT_FALSE(course.character->IsDead()) << bottom;
        EXPECT_LT(course.character->pos.x, circle.pos.x) << bottom;
    }
}

// The wall stops them, and its lower corner doesn't push as well.
TEST_F(ObjectLevelTest, ABoxWithRoundCornersIsClimbed) {
    PutSolid("Square").scale = {60, 1};
    RavuObjectData& box = PutSolid("Rounded square");
    box.scale = {2, 2};
    box.properties.Set(CORNER_RADIUS, Value::Float(0.1f));
    for (float bottom : {2.1f, 2.2f, 2.3f, 2.4f}) {
        // The box is 2 wide and 2 high: its left side is at x = 0.955, its top at bottom + 2, and
        // the gap beneath it grows from 0.1 to 0.4.
        box.pos = {1.955f, bottom + 1};  // they stand against it
        Course course(level);
        course.Run(40, true);
        EXPECT_TRUE(course.RunUntil([&] { return course.character->onGround; })) << bottom;
        // onGround is true down on the ground as well; only the height shows that the character
        // stands on the box.
        EXPECT_GT(course.character->pos.y, bottom + 2) << bottom;
    }
}

// Its lower corner is round, and only one edge there pushes: several together stop the jump.
TEST_F(ObjectLevelTest, WhoHitsADrawnPostWithTheHeadGoesOnUp) {
    PutSolid("Square").scale = {60, 1};
    RavuObjectData& post = PutSolid("Terrain");
    const std::vector<Vector2> outline{{0, 0}, {2, 0}, {2, 4}, {0, 4}};
    post.properties.Set(
        PATHS, Value::VectorLists(std::make_shared<std::vector<std::vector<Vector2>>>(1, outline)));
    post.properties.Set(ROUND_COLLIDER, Value::Bool(true));
    for (auto [radius, bottom] : {std::pair{0.2f, 2.8f}, {0.5f, 2.6f}}) {
        post.properties.Set(CORNER_RADIUS, Value::Float(radius));
        // The outline begins at {0, 0}, so this is the post's lower left corner, not its middle.
        // The height of 3.5 asked for below is above that corner in both cases.
        post.pos = {0.9f, bottom};
        Course course(level);
        course.Run(9);
        EXPECT_TRUE(course.RunUntil([&] { return course.character->pos.y > 3.5f; }, 40, true)) << radius;
    }
}

TEST_F(ObjectLevelTest, WhoReturnsIntoAHammerFalls) {
    const auto putBox = [&](Vector2 place, float width) -> RavuObjectData& {
        RavuObjectData& ground = Put("Terrain", place);
        ground.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::KINEMATIC)));
        // Relative to its place a box reaches 2 down and 9 up, and width is only half of its
        // width.
        const std::vector<Vector2> outline{{-width, -2}, {width, -2}, {width, 9}, {-width, 9}};
        ground.properties.Set(
            PATHS, Value::VectorLists(std::make_shared<std::vector<std::vector<Vector2>>>(1, outline)));
        return ground;
    };
    putBox({0, 0}, 15);  // a room around the start
    const int32_t hammer = putBox({0, 40}, 2).id;
    Put("Checkpoint", {1, 2.5f});
    Course course(level);
    CharacterEntity& character = *course.character;
    // ReviveAtCheckpoint needs a checkpoint that has been reached.
    ASSERT_TRUE(course.RunUntil([&] { return character.checkpointEntityId != 0; }));
    const auto returnUnder = [&](float height) {
        // The hammer is moved before the return. At 3 it covers y from 1 to 12 and x from -2 to 2,
        // and so the checkpoint at (1, 2.5); at 40 it begins at 38, far above.
        course.game->GetRavuObject(hammer)->transform->SetLocalPosition(Vector2{0, height});
        course.Run(1);
        character.ReviveAtCheckpoint();
        course.Run(2);
        return !character.IsDead();
    };
    EXPECT_TRUE(returnUnder(40));
    EXPECT_FALSE(returnUnder(3));
    EXPECT_FALSE(returnUnder(3)) << "and again, as long as it lies there";
    EXPECT_TRUE(returnUnder(40));
}

// Whatever falls has the collider of its size, however it came to that.
TEST_F(ObjectLevelTest, WhatGrowsWhileItFallsKeepsItsShape) {
    for (const char* name : {"Cross", "Circle outline", "Moon"}) {
        const int32_t id = nextId;
        RavuObjectData& made = Put(name, {0.5f, 300});
        made.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::DYNAMIC)));
        std::vector<int> areas;
        // The first size is already the final one and gives the area that the other two, grown to
        // 8 while running, are compared with.
        for (float start : {8.0f, 1.0f, 0.05f}) {
            made.scale = {start, start};
            Course course(level);
            const RavuObjectRef& running = *course.game->GetRavuObject(id);
            running.transform->SetLocalScale(Vector2{8, 8});
            course.Run(2);
            int& area = areas.emplace_back();
            // Tries a grid of 60 × 60 points over the figure's own unit square and counts those
            // inside the collider. A difference of 3 in 3600 is allowed for points on the edge.
            for (int n = 0; n < 3600; ++n) {
                const Vector2 place(float(n % 60) / 60 - 0.499f, float(n / 60) / 60 - 0.499f);
                area += running.colliders[0]->Contains(running.transform->ToWorld(place));
            }
        }
        EXPECT_NEAR(areas[1], areas[0], 3) << name;
        EXPECT_NEAR(areas[2], areas[0], 3) << name;
        // The figure was added last, so its id is the last of the layer; without it the next
        // figure starts alone.
        level->layers.front()->objectIds.pop_back();
    }
}

// What strangers may write into a level file.
TEST_F(ObjectLevelTest, SenselessNumbersNeitherCrashNorFreezeAGame) {
    Put("Particles", {0, 50}).properties.Set(BLENDING, Value::Int(-3));
    RavuObjectData& star = Put("Star with six points", {10, 50});
    star.properties.Set(CORNERS, Value::Int(1000));
    star.properties.Set(THICKNESS, Value::Float(-1));
    star.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::STATIC)));
    RavuObjectData& ring = Put("Circle outline", {20, 50});
    ring.properties.Set(TOTAL_ANGLE, Value::Float(1e9f));
    ring.properties.Set(RESOLUTION, Value::Int(65536));
    ring.properties.Set(PHYSICS_TYPE, Value::Int(int32_t(PhysicsType::STATIC)));
    // Taken before the Course is made, so that loading the level counts as well as the step.
    const auto start = std::chrono::steady_clock::now();
    Course course(level);
    course.Run(1);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(30)) << "it took minutes";
}

// Not from its letters: they come from the fonts of the device.
TEST_F(ObjectLevelTest, TheKillZoneLiesBelowTheBoxOfTheLowestText) {
    RavuObjectData& text = Put("Text", {0, -30});
    text.properties.Set(HEIGHT, Value::Float(4));
    for (std::string words : {"", "one", "one\ntwo\nthree\nfour\nfive\nsix\nseven"}) {
        text.properties.Set(TEXT, Value::String(words));
        Course course(level);
        // The box is 4 high around y = -30 and ends at -32; the bounds lie 20 below that, whether
        // the text has no line or seven.
        EXPECT_NEAR(course.game->cameraBounds.min.y, -52, 1e-3f) << words;
    }
}

TEST_F(ObjectLevelTest, EveryTemplateLoadsAndRuns) {
    int32_t n = 0;
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        // The level has a character already. The others stand 5 apart at y = 50, well above the
        // start.
        if (prefab->info->type != RavuPrefabType::CHARACTER) Put(prefab->name, {float(++n) * 5, 50});
    }
    Course course(level);
    course.Run(10);
    EXPECT_EQ(course.character->logicState, CharacterLogicState::NORMAL);
}

}
