/*
 * Holds the physics of the engine to its promises: which contacts are told and in what order, how
 * bodies and objects move each other, which shapes work, and that a run repeats bit for bit. Tests
 * build a scene below "top" with Put, AddBox and PutRunner, then call Step, which advances the
 * PhysicsWorld directly by fixed steps of a sixtieth of a second. Contacts reach the Ear
 * components, which write lines into a list shared by all of them; TakeHeard empties it. Some
 * tests use Box2D itself to pin down how the library must behave.
 */
#include "engine/physics/PhysicsWorld.h"

#include <box2d/box2d.h>
#include <gtest/gtest.h>

#include <bit>
#include <functional>

#include "engine/base/FixedMath.h"
#include "engine/base/Log.h"
#include "engine/object/Runtime.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CellCollider.h"
#include "engine/physics/CircleCollider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/EdgeCollider.h"
#include "engine/physics/PolygonCollider.h"

namespace Brastel {

// Writes down what it hears, and does what the test wants done.
struct Ear : Component {
    // Shared by all ears, so that the list shows the order between different objects too. The
    // fixture clears it before each test.
    static inline std::vector<std::string> heard;
    std::function<void(const Contact&)> work;
    std::vector<ContactPoint> points;  // of the last contact

    void OnContact(const Contact& contact) override {
        // The order must match the values of the contact's phase, which serves as the index.
        static constexpr std::array NAMES{"enter", "stay", "exit"};
        heard.push_back(
            object->name + " " + NAMES[static_cast<int>(contact.phase)] + " " +
            (contact.other ? contact.other->object->name : "nothing"));
        // Copied, because tests look at the points after the handler has returned.
        points.assign(contact.points.begin(), contact.points.end());
        // Comes last because the work may destroy the very object that this ear sits on, as the
        // coin does in a test below.
        if (work) work(contact);
    }
};

class PhysicsTest : public testing::Test {
protected:
    // The list is static and outlives the fixture of the test before.
    PhysicsTest() { Ear::heard.clear(); }

    Object* Put(std::string name, Vector2 position) { return PutIn(*top, std::move(name), position); }
    static Object* PutIn(Object& parent, std::string name, Vector2 position) {
        Object* object = Object::Make(parent, std::move(name));
        object->SetLocalPosition(position);
        return object;
    }
    static BoxCollider* AddBox(Object* object, Vector2 size, bool trigger = false) {
        auto* box = object->Add<BoxCollider>();
        box->SetSize(size);
        box->SetTrigger(trigger);
        return box;
    }
    static Body* AddBody(Object* object, bool dynamic) {
        auto* body = object->Add<Body>();
        body->SetDynamic(dynamic);
        return body;
    }
    // A cube that falls only when told to, as a runner does.
    Object* PutRunner(std::string name, Vector2 position) {
        Object* runner = Put(std::move(name), position);
        Body* body = AddBody(runner, true);
        // Without gravity, turning and friction a runner moves just as its velocity says, unless
        // something is in its way. It never sleeps, so contacts at rest go on being told as
        // "stay".
        body->SetGravityScale(0);
        body->SetFixedRotation(true);
        body->SetNeverSleeps(true);
        AddBox(runner, {1, 1})->SetFriction(0);
        return runner;
    }
    void Step(int count = 1) {
        for (int n = 0; n < count; ++n) world->Step(FIXED_STEP);
    }
    static std::vector<std::string> TakeHeard() { return std::exchange(Ear::heard, {}); }
    using Lines = std::vector<std::string>;

    Runtime runtime;
    // These three depend on each other in this order: the scene needs the runtime, and the world
    // is added to top.
    Object* top = runtime.AddScene("game").Add("top");
    PhysicsWorld* world = top->Add<PhysicsWorld>();
};

// --- Contacts ---------------------------------------------------------------------------------------------

TEST_F(PhysicsTest, PairsAreToldOnceAStepInTheOrderOfTheirMaking) {
    // The runner stands right above the seam at x = 0, where left (-4 to 0) meets right (0 to 4),
    // and so touches both. Pairs follow the order in which the colliders were made, not that of
    // the ears, which come later. Within a pair the older collider hears first.
    Object* runner = PutRunner("runner", {0, 1});
    // Two colliders on one floor, and a zone; the runner's were made first.
    Object* left = Put("left", {-2, 0});
    AddBox(left, {4, 1});
    Object* right = Put("right", {2, 0});
    AddBox(right, {4, 1});
    AddBox(Put("zone", {0, 1}), {3, 3}, true);
    runner->Add<Ear>();
    right->Add<Ear>();

    runner->Get<Body>()->SetVelocity({0, -1});
    Step();
    EXPECT_EQ(
        TakeHeard(),
        (Lines{"runner enter left", "runner enter right", "right enter runner", "runner enter zone"}));
    Step(50);  // at rest
    // Four lines in each of 50 steps: the runner hears of three others, and right hears of the
    // runner.
    EXPECT_EQ(Ear::heard.size(), 200u);
    EXPECT_EQ(
        Lines(Ear::heard.end() - 4, Ear::heard.end()),
        (Lines{"runner stay left", "runner stay right", "right stay runner", "runner stay zone"}));
    TakeHeard();
    // Puts it out of reach of everything at once; the exits keep the order of the pairs.
    runner->SetLocalPosition(Vector2{0, 20});
    Step();
    EXPECT_EQ(
        TakeHeard(),
        (Lines{"runner exit left", "runner exit right", "right exit runner", "runner exit zone"}));
}

TEST_F(PhysicsTest, PointsAndNormalsAreSeenFromTheOneThatHears) {
    Object* runner = PutRunner("runner", {3, 1});
    Object* floor = Put("floor", {0, 0});
    AddBox(floor, {20, 1});
    // Both sides listen to the same contact. The normal points towards the one who hears: up for
    // the runner, down for the floor.
    auto *above = runner->Add<Ear>(), *below = floor->Add<Ear>();
    runner->Get<Body>()->SetVelocity({0, -1});
    Step(2);
    ASSERT_EQ(above->points.size(), 2u);
    EXPECT_NEAR(above->points[0].normal.y, 1, 1e-5f);
    EXPECT_NEAR(above->points[0].position.y, 0.5f, 0.05f);
    // The two points are the lower corners of the runner, which is 1 wide, at the floor's surface
    // of 0.5.
    EXPECT_NEAR(std::abs(above->points[0].position.x - above->points[1].position.x), 1, 0.1f);
    ASSERT_EQ(below->points.size(), 2u);
    EXPECT_NEAR(below->points[0].normal.y, -1, 1e-5f);
    // A trigger is told of but pushes nobody, so its contacts have no points.
    floor->Get<BoxCollider>()->SetTrigger(true);
    Step();
    EXPECT_TRUE(above->points.empty());
}

TEST_F(PhysicsTest, HandlersMayDestroySwitchOffAndReset) {
    Object* runner = PutRunner("runner", {0, 0});
    Object* coin = Put("coin", {0, 0});
    AddBox(coin, {1, 1}, true);
    Object* door = Put("door", {0, 0});
    AddBox(door, {1, 1}, true);
    Object* mine = Put("mine", {0, 0});
    AddBox(mine, {1, 1}, true);
    coin->Add<Ear>()->work = [&](const Contact&) { coin->Destroy(); };  // itself, in its own handler
    auto* ear = runner->Add<Ear>();
    // Each answer spoils the pair that is being told. Switching off the door and destroying the
    // runner both happen before the other side's turn, so mine has no line of its own in the first
    // step.
    ear->work = [&](const Contact& contact) {
        if (contact.other->object == door) door->Get<BoxCollider>()->SetEnabled(false);
        if (contact.other->object == mine) runner->Destroy();
    };
    mine->Add<Ear>();
    Step();
    EXPECT_EQ(
        TakeHeard(),
        (Lines{"runner enter coin", "coin enter runner", "runner enter door", "runner enter mine"}));
    Step();
    EXPECT_EQ(TakeHeard(), Lines());  // the survivor of the last pair never heard of its beginning

    // mine is older than the second runner and therefore hears first. The door is still switched
    // off and isn't heard of, and the coin is gone.
    Object* second = PutRunner("second", {0, 0});
    second->Add<Ear>();
    Step();
    EXPECT_EQ(TakeHeard(), (Lines{"mine enter second", "second enter mine"}));
    mine->Destroy();
    runtime.RunFrame(0);  // its memory is gone by now
    Step();
    // The exit is still told, but with a null in place of the other collider, as there is nothing
    // left to point at.
    EXPECT_EQ(TakeHeard(), Lines{"second exit nothing"});

    // A reset forgets the known pairs, so the second step takes the same door for a new one:
    // "enter" twice and no "stay".
    second->Get<Ear>()->work = [&](const Contact&) { world->Reset(); };
    door->Get<BoxCollider>()->SetEnabled(true);
    Step(2);
    EXPECT_EQ(TakeHeard(), (Lines{"second enter door", "second enter door"}));
}

TEST_F(PhysicsTest, SwitchingOffAndOnIsPartingButReshapingIsNot) {
    PutRunner("runner", {0, 0})->Add<Ear>();
    Object* zone = Put("zone", {0, 0});
    auto* box = AddBox(zone, {2, 2}, true);
    Step();
    // A new size and a mirrored scale give the zone another shape but don't end the contact: the
    // second step says "stay".
    box->SetSize({3, 3});
    zone->SetLocalScale(Vector2{-2, 1});
    Step();
    // Off and on again between two steps counts, although the zone is there at both: the next step
    // tells an exit and then an enter.
    box->SetEnabled(false);
    box->SetEnabled(true);
    Step();
    zone->SetActive(false);
    Step();
    EXPECT_EQ(
        TakeHeard(), (Lines{
                         "runner enter zone", "runner stay zone", "runner exit zone", "runner enter zone",
                         "runner exit zone"}));
}

TEST_F(PhysicsTest, WithoutADynamicBodyOnlyThoseWhoAskAreTold) {
    // The lift reaches from -1 to 1. The wall begins at 0.9 and the other ends at -0.9, so it
    // overlaps both by 0.1, with no dynamic body among them.
    Object* lift = Put("lift", {0, 0});
    Body* body = AddBody(lift, false);
    AddBox(lift, {2, 1});
    lift->Add<Ear>();
    AddBox(Put("wall", {1.4f, 0}), {1, 4});    // no body
    Object* other = Put("other", {-1.4f, 0});  // kinematic, a trigger
    // Switched on and off again before the first step, this must leave no trace.
    AddBody(other, false)->SetFullKinematicContacts(true);
    AddBox(other, {1, 1}, true);
    other->Get<Body>()->SetFullKinematicContacts(false);
    Step();
    EXPECT_EQ(TakeHeard(), Lines());
    // Asked for by the kinematic bodies, the contacts start with "enter" in the first of the two
    // steps, even though the overlap is older.
    body->SetFullKinematicContacts(true);
    other->Get<Body>()->SetFullKinematicContacts(true);
    Step(2);
    EXPECT_EQ(
        TakeHeard(), (Lines{"lift enter wall", "lift enter other", "lift stay wall", "lift stay other"}));
    lift->Get<Ear>()->work = [](const Contact& contact) {
        if (contact.isTrigger) return;
        ASSERT_EQ(contact.points.size(), 2u);
        // The wall is on the right, so the normal towards the lift points left.
        EXPECT_NEAR(contact.points[0].normal.x, -1, 1e-5f);
    };
    Step();
}

// --- Bodies and objects -----------------------------------------------------------------------------------

TEST_F(PhysicsTest, BodiesAndObjectsFollowEachOther) {
    Object* group = Put("group", {10, 0});
    group->SetLocalAngle(90);
    group->SetLocalScale(Vector2{2, -2});
    // The group turns, scales and mirrors: the stone's local (1, 0) becomes (2, 0), then (0, 2),
    // and lies at (10, 2) in the world. The physics must work in the world and write back through
    // all that.
    Object* stone = PutIn(*group, "stone", {1, 0});
    Body* body = AddBody(stone, true);
    AddBox(stone, {1, 1});
    // Has no body of its own and therefore falls as a part of the stone.
    AddBox(PutIn(*stone, "handle", {3, 0}), {0.2f, 0.2f});
    Vector2 start = stone->Position().XY();
    world->SetGravity({0, -10});
    Step(30);
    EXPECT_NEAR(stone->Position().x, start.x, 1e-4f);
    // 30 steps are half a second: 10 * 0.5 * 0.5 / 2 = 1.25 down, at a velocity of -5 by then. The
    // tolerance leaves room for the error of counting in steps.
    EXPECT_NEAR(stone->Position().y, start.y - 10 * 0.5f * 0.5f / 2, 0.1f);
    EXPECT_NEAR(body->Velocity().y, -5, 0.01f);

    // Placed anew it keeps its velocity, and a step of no time moves nothing.
    stone->SetPosition(Vector2{0, 50});
    world->Step(0);
    EXPECT_EQ(stone->Position().XY(), (Vector2{0, 50}));
    EXPECT_NEAR(body->Velocity().y, -5, 0.01f);
    body->SetVelocity({});
    body->SetAngularVelocity(90);
    world->SetGravity({});
    // Taken before the turn. 90 degrees a second for 60 steps is a quarter turn, which takes (x,
    // y) to (-y, x).
    Vector3 right = stone->WorldMatrix().xAxis;
    Step(60);
    Vector3 turned = stone->WorldMatrix().xAxis;  // by a quarter to the left, also under a mirrored parent
    EXPECT_NEAR(turned.x, -right.y, 0.01f);
    EXPECT_NEAR(turned.y, right.x, 0.01f);
}

TEST_F(PhysicsTest, CollidersBelongToTheNearestBody) {
    Object* cart = Put("cart", {0, 0});
    Object* plank = PutIn(*cart, "plank", {0, 0});
    auto* box = AddBox(plank, {4, 1});
    Step();
    // Without a body above it, a collider is plain immovable ground.
    EXPECT_EQ(box->GetBody(), nullptr);
    Body* body = AddBody(cart, false);
    body->SetVelocity({60, 0});
    Step(2);
    EXPECT_EQ(box->GetBody(), body);
    // 60 units a second for two steps of a sixtieth carry the cart to 2, and the plank with it.
    // Being 4 wide, it reaches from 0 to 4.
    EXPECT_NEAR(plank->Position().x, 2, 1e-3f);
    EXPECT_TRUE(box->Contains({3.9f, 0}));
    plank->SetLocalPosition(Vector2{10, 0});  // on the moving cart
    Step();
    // The cart is at 3 by now and the plank 10 further, at 13, reaching from 11 to 15. Its shape
    // must have moved on the body, not just in the scene.
    EXPECT_TRUE(box->Contains({14.9f, 0}));
    EXPECT_FALSE(box->Contains({3, 0}));
    plank->SetParent(*top);
    Step();
    EXPECT_EQ(box->GetBody(), nullptr);
    // The cart is left without a body, so returning to it gives the plank none.
    body->Destroy();
    plank->SetParent(*cart);
    Step();
    EXPECT_EQ(box->GetBody(), nullptr);

    // Into another game.
    auto* otherTop = runtime.AddScene("other game").Add("top");
    auto* otherWorld = otherTop->Add<PhysicsWorld>();
    Object* ghost = Object::Make(*otherTop, "ghost");
    // The plank changes worlds: after both have stepped, the new one must know it. A step of no
    // time is enough for that.
    plank->SetParent(*otherTop);
    plank->SetPosition(Vector2{});
    Body* ghostBody = AddBody(ghost, true);
    AddBox(ghost, {1, 1});
    Step();
    otherWorld->Step(0);
    std::array<Collider*, 10> found;
    EXPECT_EQ(ghostBody->FindOverlaps(found), 1);
}

TEST_F(PhysicsTest, LayersDecideWhoMeetsWhom) {
    world->SetLayersMeet(1, 2, false);
    Object* runner = PutRunner("runner", {0, 0});
    runner->SetPhysicsLayer(1);
    runner->Add<Ear>();
    // The two overlap by half a unit. While their layers don't meet, the runner stays at exactly
    // 0; once mist is in layer 0 it is pushed out to the left.
    Object* mist = Put("mist", {0.5f, 0});
    mist->SetPhysicsLayer(2);
    auto* box = AddBox(mist, {1, 1});
    Step(5);
    EXPECT_EQ(runner->Position().x, 0);
    EXPECT_FALSE(box->Touches(*runner->Get<Collider>()));
    mist->SetPhysicsLayer(0);
    Step(5);
    EXPECT_LT(runner->Position().x, -0.1f);
    EXPECT_EQ(TakeHeard().front(), "runner enter mist");
}

TEST_F(PhysicsTest, WhatIsSwitchedOffStillFindsItsOverlaps) {
    Object* ghost = PutRunner("ghost", {0, 0});
    Body* body = ghost->Get<Body>();
    body->SetSimulated(false);
    ghost->Add<Ear>();
    // The ghost will overlap several of these cells, but the ground must count once.
    Put("ground", {15, -1})->Add<CellCollider>()->SetCells({{0, 0}, {1, 0}, {5, 0}, {4, 0}, {5, 1}});
    for (int n = 0; n < 12; ++n) AddBox(Put("zone" + std::to_string(n), {20, 0}), {1, 1}, true);
    body->SetVelocity({5, 0});
    Step(3);
    EXPECT_EQ(ghost->Position().x, 0);
    std::array<Collider*, 10> found;
    // It has a velocity but isn't simulated, so it is still at 0, away from everything.
    EXPECT_EQ(body->FindOverlaps(found), 0);
    ghost->SetLocalPosition(Vector2{20, 0});
    // Asked without a step in between, so the answer goes by where the object is now. The ground
    // and 12 zones would make 13; the array takes the first 10 in the order of making, the ground
    // and zone0 to zone8.
    ASSERT_EQ(body->FindOverlaps(found), 10);
    EXPECT_EQ(found[0]->object->name, "ground");
    EXPECT_EQ(found[9]->object->name, "zone8");
    EXPECT_TRUE(TakeHeard().empty());
}

// --- Shapes -----------------------------------------------------------------------------------------------

TEST_F(PhysicsTest, RunnersSlideOverSeams) {
    // The same floor, 40 long at height 1, in every form that has corners on it.
    auto floorPath = [] {
        // The upper side gets a corner at each whole unit, and these are the seams to slide over.
        Path path{{0, 0}, {40, 0}};
        for (int x = 40; x >= 0; --x) path.push_back({static_cast<float>(x), 1});
        return path;
    };
    std::vector<std::function<void(Object&)>> floors{
        [&](Object& o) { o.Add<EdgeCollider>()->SetPoints(floorPath()); },
        [&](Object& o) {
            Path path = floorPath();
            // The same line drawn the other way round must carry a runner just as well.
            std::ranges::reverse(path);
            o.Add<EdgeCollider>()->SetPoints(path);
        },
        [&](Object& o) {  // a comb, whose teeth make it many pieces
            Path path{{0, 1}};
            for (int x = 0; x < 40; x += 2) {
                float f = static_cast<float>(x);
                path.insert(path.end(), {{f, 0}, {f + 1, 0}, {f + 1, 0.5f}, {f + 2, 0.5f}});
            }
            path.push_back({40, 1});
            // Every other point is higher by 0.0001, so the points along the top don't lie on one
            // straight line.
            for (int x = 39; x > 0; --x) path.push_back({static_cast<float>(x), x % 2 ? 1.0f : 1.0001f});
            o.Add<PolygonCollider>()->SetPaths({path});
        },
        [&](Object& o) {
            std::vector<Vector2Int> cells;
            for (int x = 0; x < 40; ++x) cells.push_back({x, 0});
            o.Add<CellCollider>()->SetCells(cells);
        }};
    for (size_t n = 0; n < floors.size(); ++n) {
        SCOPED_TRACE(n);
        Object* floor = Put("floor", {0, 0});
        floors[n](*floor);
        Object* runner = PutRunner("runner", {1, 1.6f});
        Body* body = runner->Get<Body>();
        // Dashes into the floor: a runner that is only pulled down by gravity catches on nothing anyway.
        for (int step = 0; step < 200 && runner->Position().x < 38; ++step) {
            // The speed climbs from 3 to 42 and starts again. In 14 of 20 steps the runner is
            // driven down at twice that speed, in the other 6 it rises.
            float speed = 3 + static_cast<float>(step % 40);
            body->SetVelocity({speed, step % 20 < 14 ? -2 * speed : 10});
            Step();
            // A seam that caught the runner would take away some of the speed just set.
            ASSERT_NEAR(body->Velocity().x, speed, 0.05f) << "caught at " << runner->Position().x;
        }
        EXPECT_GT(runner->Position().x, 37);
        // On a height of 1 its centre rests at 1.5. Anything clearly lower has sunk into the
        // floor.
        EXPECT_GT(runner->Position().y, 1.45f);
        runner->Destroy();
        floor->Destroy();
    }
}

TEST_F(PhysicsTest, LoopsAreSolidFromBothSides) {
    for (bool reversed : {false, true}) {
        SCOPED_TRACE(reversed);
        Path room{{0, 0}, {10, 0}, {10, 10}, {0, 10}};
        // Turning the order round swaps the inner and the outer side of each line, and neither may
        // matter.
        if (reversed) std::ranges::reverse(room);
        Object* walls = Put("walls", {0, 0});
        walls->Add<EdgeCollider>()->SetPoints(room);
        // One on the roof's corner, one at the wall outside, one in the corner inside; each is pushed at it.
        struct Case {
            Vector2 start, push, end;
        };
        // Each end is the wall's place plus or minus half a runner: 10.5 outside the line at 10,
        // 9.5 inside it. The last one flies at 200, which is 3.3 units a step and more than its
        // own width, and must still stop at the wall.
        for (const Case& c :
             {Case{{-0.3f, 11}, {0, -30}, {-0.3f, 10.5f}}, Case{{12, 5}, {-30, 0}, {10.5f, 5}},
              Case{{5, 5}, {30, -30}, {9.5f, 0.5f}}, Case{{5, 5}, {-200, 0}, {0.5f, 5}}}) {
            Object* runner = PutRunner("runner", c.start);
            for (int step = 0; step < 60; ++step) {
                // Set anew in each step, since a wall takes the velocity away on contact.
                runner->Get<Body>()->SetVelocity(c.push);
                Step();
            }
            EXPECT_NEAR(runner->Position().x, c.end.x, 0.05f) << c.push.x;
            EXPECT_NEAR(runner->Position().y, c.end.y, 0.05f) << c.push.y;
            runner->Destroy();
        }
        walls->Destroy();
    }
}

// Ground is put from place to place, here at 40 units a second, against runners who jump and fall.
TEST_F(PhysicsTest, LinesTakeAlongWhatTheyMeet) {
    Path wheel;
    // 28 corners at 0.2244 radians each make a full turn, so this is a nearly round polygon with a
    // radius of 4.
    for (int n = 0; n < 28; ++n) wheel.push_back(4 * Vector2{std::cos(n * 0.2244f), std::sin(n * 0.2244f)});
    for (bool hasBody : {false, true}) {
        SCOPED_TRACE(hasBody);
        Object *room = Put("room", {0, 0}), *hill = Put("hill", {20, 0});
        room->Add<EdgeCollider>()->SetPoints(Path{{-4, -4}, {4, -4}, {4, 4}, {-4, 4}});
        hill->Add<PolygonCollider>()->SetPaths({wheel});
        if (hasBody) {
            AddBody(room, false);
            AddBody(hill, false);
        }
        Object *inside = PutRunner("inside", {-2, -3.4f}), *above = PutRunner("above", {1, 4.6f}),
               *onHill = PutRunner("on the hill", {20.5f, 4.6f});
        for (int step = 0; step < 480; ++step) {
            // Goes up from 0 to 20 and back within 40 steps, so the way runs between 0 and 13.2,
            // by 0.66 a step.
            const float way = 0.66f * static_cast<float>(std::abs((step + 20) % 40 - 20));
            // The room goes up and down for 240 steps and then from side to side.
            room->SetLocalPosition(Vector2{step < 240 ? 0 : way, step < 240 ? way : 0});
            hill->SetLocalPosition(Vector2{20, way});
            for (Object* runner : {inside, above, onHill}) {
                runner->Get<Body>()->SetVelocity({0, step % 50 < 10 ? 25.0f : -25.0f});
            }
            Step();
            const Vector2 place = (inside->Position() - room->Position()).XY();
            // The place relative to the room: beyond 4 its centre would have gone through a wall.
            ASSERT_LT(std::max(std::abs(place.x), std::abs(place.y)), 4) << step;
            // Holds only while the room moves up and down. Later the room slides away from under
            // the runner, which may then fall past it.
            ASSERT_TRUE(step >= 240 || above->Position().y > room->Position().y + 4) << step;
            // The straight sides of the wheel come as near as 3.97 to its centre, so less than 3.9
            // would mean that the runner's centre is inside.
            ASSERT_GT((onHill->Position() - hill->Position()).XY().Length(), 3.9f) << step;
        }
        for (Object* object : {room, hill, inside, above, onHill}) object->Destroy();
    }
}

TEST_F(PhysicsTest, WhoComesToTheOtherSideOfALineWasPressed) {
    Put("floor", {0, 0})->Add<EdgeCollider>()->SetPoints(Path{{-9, -9}, {9, -9}, {9, 0}, {-9, 0}});
    Object* press = Put("press", {0, 4});
    // The lower side of the press is 1 below its place. At 2.1 that leaves 1.1 for a runner of
    // height 1; at 1 it leaves nothing.
    press->Add<EdgeCollider>()->SetPoints(Path{{-2, -1}, {2, -1}, {2, 1}, {-2, 1}});
    Object* runner = PutRunner("runner", {0, 0.5f});
    const auto lower = [&](float from, float to) {
        bool wasPressed = false;
        for (int step = 0; step <= 60; ++step) {
            press->SetLocalPosition(Vector2{0, from + (to - from) * static_cast<float>(step) / 60});
            Step();
            // Asked after each step and collected, so that being pressed for a moment counts as
            // well.
            wasPressed |= runner->Get<Body>()->IsPressed();
        }
        return wasPressed;
    };
    EXPECT_FALSE(lower(4, 2.1f)) << "there is room below";
    EXPECT_TRUE(lower(2.1f, 1));
    // The press is still down when the runner is put back, and the next call lifts it away in its
    // first step. Neither jump may count as pressing.
    runner->SetLocalPosition(Vector2{0, 0.5f});
    EXPECT_FALSE(lower(4, 4)) << "nobody pressed it there";
}

TEST_F(PhysicsTest, GroundThatIsMirroredPressesNobody) {
    // The outline is the same when mirrored, but its points then run the other way round. For a
    // runner standing on it nothing changes, although each line has swapped its ends.
    const Path path{{-9, -9}, {0, -8}, {9, -9}, {9, 0}, {-9, 0}};
    Object *line = Put("line", {0, 0}), *solid = Put("solid", {30, 0});
    line->Add<EdgeCollider>()->SetPoints(path);
    solid->Add<PolygonCollider>()->SetPaths({path});
    for (Object* ground : {line, solid}) {
        const float x = ground->Position().x + 0.4f;
        Object* runner = PutRunner("runner", {x, 0.5f});
        for (float side : {1.0f, -1.0f, 1.0f}) {
            // Takes effect between two steps, as a jump of the whole ground.
            ground->SetLocalScale(Vector3{side, 1, 1});
            for (int step = 0; step < 3; ++step) {
                Step();
                EXPECT_FALSE(runner->Get<Body>()->IsPressed()) << ground->name;
                EXPECT_NEAR(runner->Position().x, x, 0.05f) << ground->name;
                EXPECT_NEAR(runner->Position().y, 0.5f, 0.05f) << ground->name;
            }
        }
    }
}

// Bodies and colliders may change between two steps in which the ground moves.
TEST_F(PhysicsTest, WhatTheGroundTakesAlongMayChangeMeanwhile) {
    Object* lift = Put("lift", {0, 0});
    lift->Add<EdgeCollider>()->SetPoints(Path{{-9, -9}, {9, -9}, {9, 0}, {-9, 0}});
    Object* crate = Put("crate", {0, 0.6f});
    AddBody(crate, true);
    Object* part = PutIn(*crate, "part", {0, 0});
    auto* shape = part->Add<PolygonCollider>();
    const Path square{{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}};
    const Path hollow{{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {0, 0}, {-0.5f, 0.5f}};
    for (int step = 0; step < 60; ++step) {
        // Gives the crate new shapes before each step, in turn convex and with a notch, so nothing
        // remembered about the old ones may be used.
        shape->SetPaths({step % 2 == 0 ? square : hollow});
        lift->SetLocalPosition(Vector2{0, 0.1f * static_cast<float>(step)});
        Step();
    }
    // The lift ends at 59 * 0.1 = 5.9, and the crate rests on it with half its height of 1.
    EXPECT_NEAR(crate->Position().y, 5.9f + 0.5f, 0.1f);
    // Takes the crate's only shape away just as the ground moves again. The collider must then
    // belong to no body.
    part->SetParent(*top);
    lift->SetLocalPosition(Vector2{0, 6});
    Step();
    EXPECT_FALSE(shape->GetBody());
}

TEST_F(PhysicsTest, RoomsAreAroundWhatIsInThem) {
    const Path room{{-4, -4}, {4, -4}, {4, 4}, {-4, 4}}, pillar{{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
    Object* outer = Put("outer", {0, 0});
    outer->Add<EdgeCollider>()->SetPoints(room);
    // A second loop within the first on the same object: places inside both count as outside, as
    // in a ring.
    outer->Add<EdgeCollider>()->SetPoints(pillar);
    Object* inner = Put("inner", {2, 0});
    inner->Add<EdgeCollider>()->SetPoints(pillar);
    Object* falling = Put("falling", {0, 0});
    AddBody(falling, true)->SetGravityScale(0);
    // Covers the same places when the others are at rest, but on a dynamic body, and appears in
    // none of the answers.
    falling->Add<PolygonCollider>()->SetPaths({room, pillar});
    std::vector<Ref<Object>> found;
    const auto isAround = [&](Vector2 place, std::vector<Ref<Object>> expected) {
        world->FindAround(place, 0, found);
        // The order of what is found isn't part of the promise.
        return std::ranges::is_permutation(found, expected);
    };
    for (float shift : {0.0f, 20.0f}) {  // at rest, and once it has moved
        outer->SetLocalPosition(Vector2{shift, 0});
        inner->SetLocalPosition(Vector2{shift + 2, 0});
        Step();
        EXPECT_TRUE(isAround({shift, 2}, {outer}));
        EXPECT_TRUE(isAround({shift + 2, 0.5f}, {outer, inner}));
        EXPECT_TRUE(isAround({shift, 0}, {})) << "within the pillar";
        EXPECT_TRUE(isAround({shift, -5}, {}));
    }
}

TEST_F(PhysicsTest, FastFallsMeetTheKillZone) {
    Object* runner = PutRunner("runner", {0, 0});
    runner->Add<Ear>();
    Object* zone = Put("kill zone", {0, -502.5f});
    // Scaled to a height of 5, the zone reaches from -505 to -500.
    zone->SetLocalScale(Vector3{100, 5, 0});
    AddBox(zone, {1, 1}, true);
    float fastest = 0;
    for (int step = 0; step < 600 && Ear::heard.empty(); ++step) {
        Body* body = runner->Get<Body>();
        // Adds 75 / 60 = 1.25 to the fall in each step. Unbounded, it would be at about 274 after
        // 500 units; it stops growing at 240, which is 4 units a step and less than the zone is
        // high, so no step can jump over it.
        body->SetVelocity(body->Velocity() + Vector2{0, -75 * FIXED_STEP});
        Step();
        fastest = std::min(fastest, body->Velocity().y);
    }
    EXPECT_FALSE(Ear::heard.empty());
    EXPECT_NEAR(fastest, -240, 1);
}

TEST_F(PhysicsTest, OddShapesNeverReachTheLibrary) {
    std::vector<std::string> log;
    // The listener refers to the list of this test and is taken away again below, before the part
    // whose messages aren't counted.
    Log::SetListener([&](LogLevel, std::string_view line) { log.emplace_back(line); });
    constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();
    Object* runner = PutRunner("runner", {0, 0});
    int expected = 0;
    // Each odd value must bring exactly one line in the log, so one is counted for each call.
    auto odd = [&](auto* collider, auto&& set) {
        set(collider);
        ++expected;
    };
    odd(Put("nan", {})->Add<BoxCollider>(), [&](auto* c) { c->SetSize({NOT_A_NUMBER, 1}); });
    odd(Put("thin", {})->Add<BoxCollider>(), [&](auto* c) { c->SetSize({1e-6f, 1}); });
    odd(Put("huge", {})->Add<CircleCollider>(), [&](auto* c) { c->SetRadius(1e30f); });
    // Runs along a line and back again, so the loop encloses no area.
    odd(Put("line", {})->Add<EdgeCollider>(),
        [&](auto* c) { c->SetPoints(Path{{0, 0}, {1, 1}, {2, 2}, {1, 1}}); });
    odd(Put("dust", {})->Add<PolygonCollider>(),
        [&](auto* c) { c->SetPaths({{{0, 0}, {1e-5f, 0}, {0, 1e-5f}}}); });
    odd(Put("points", {})->Add<PolygonCollider>(),
        [&](auto* c) { c->SetPaths({{{0, 0}, {NOT_A_NUMBER, 0}, {0, 1}}}); });
    // Here the shape is fine and just the place is too far away.
    odd(Put("away", {1e9f, 0})->Add<BoxCollider>(), [&](auto*) {});
    // A velocity that isn't a number is turned down and reported like a shape.
    runner->Get<Body>()->SetVelocity({NOT_A_NUMBER, 0});
    ++expected;
    Step();
    EXPECT_EQ(static_cast<int>(log.size()), expected);
    Log::SetListener({});

    // Collapsed by its scale or out of reach for a while, it comes back.
    auto* box = AddBox(runner, {3, 3});
    // A width of 0 leaves no shape, and so nothing that contains a point.
    runner->SetLocalScale(Vector2{0, 1});
    Step();
    EXPECT_FALSE(box->Contains({0, 0}));
    runner->SetLocalScale(Vector2{-1, 1});
    runner->SetLocalPosition(Vector2{NOT_A_NUMBER, 0});
    Step();
    runner->SetLocalPosition(Vector2{5, 0});
    Step();
    // The box is 3 wide and at 5 again, so it reaches to 6.5. Neither the collapse nor the place
    // that wasn't a number has stayed with it.
    EXPECT_TRUE(box->Contains({6.4f, 0}));
}

TEST_F(PhysicsTest, SmallPiecesFarFromTheirBodyDontStopTheProgram) {
    for (int count : {1, 1000}) {
        Object* rock = Put("rock", {0, 0});
        AddBody(rock, true);
        for (int n = 0; n < count; ++n) {
            // Box2D takes mass times squared distance off the inertia about the body's origin. At
            // 500 units that is 250000 for each unit of mass, where floats are about 0.016 apart,
            // while the triangle's own share is about 0.004. The difference can therefore come out
            // as zero or less.
            rock->Add<PolygonCollider>()->SetPaths({{{500, 0}, {500.2f, 0}, {500.2f, 0.2f}}});
        }
        Step(10);
        EXPECT_LT(rock->Position().y, 0);  // it falls
    }
    // Nor does a sliver through half the world, of which rounding leaves no area.
    Object* needle = Put("needle", {0, 0});
    AddBody(needle, true);
    const Path sliver{
        {2921.07056f, 15510.834f},
        {-4740.0498f, -24963.7324f},
        {-10, 24},
        {549.8f, 2983.2f},
        {-10.36f, 23.7548447f}};
    needle->Add<PolygonCollider>()->SetPaths({sliver});
    Step(10);
    EXPECT_TRUE(needle->Position().XY().IsFinite());
}

// Rounding leaves it a rest of its inertia, and runs in such levels hang on that.
TEST_F(PhysicsTest, SmallPiecesFarFromTheirBodyTumbleAsTheyAlwaysDid) {
    AddBox(Put("ledge", {0, 0}), {1, 1});
    Object* rock = Put("rock", {-299.6f, 2});
    AddBody(rock, true);
    // The triangle lies 300 from its body and so appears at 0.4 to 0.9 above the ledge, which ends
    // at 0.5. Caught at one corner, it tumbles.
    rock->Add<PolygonCollider>()->SetPaths({{{300, 0}, {300.5f, 0}, {300.5f, 0.5f}}});
    Step(60);
    // Compared exactly: another way of rounding the inertia would show here first.
    EXPECT_EQ(rock->LocalAngle(), 47.0559196f);
}

TEST_F(PhysicsTest, NoFrictionOrSpeedLosesAPlace) {
    BoxCollider* ground = AddBox(Put("ground", {0, 0}), {100, 1});
    Object* box = Put("box", {0, 1});
    BoxCollider* rough = AddBox(box, {1, 1});
    Body* body = AddBody(box, true);
    // Products with such friction leave the range of a float, and one infinite or undefined value
    // would spread to the place.
    for (Collider* collider : {ground, rough}) collider->SetFriction(1e30f);
    // First at rest on the ground, then near the largest float of about 3.4e38.
    for (float speed : {0.0f, 3e38f}) {
        body->SetVelocity({speed, -speed});
        Step(10);
        EXPECT_TRUE(box->Position().XY().IsFinite());
    }
}

TEST_F(PhysicsTest, PolygonsHaveHolesAndFollowSkewedParents) {
    Object* frame = Put("frame", {0, 0});
    frame->SetLocalScale(Vector2{2, 1});
    Object* tilted = PutIn(*frame, "tilted", {0, 0});
    // Turned by 45 degrees under a parent that stretches x alone, a square becomes a skewed shape.
    // Its points must go through the whole matrix, since a position, an angle and a scale can't
    // express it.
    tilted->SetLocalAngle(45);
    auto* ring = tilted->Add<PolygonCollider>();
    // The second path lies within the first and cuts a hole, so the solid part is between 2 and 4.
    ring->SetPaths({{{-4, -4}, {4, -4}, {4, 4}, {-4, 4}}, {{-2, -2}, {2, -2}, {2, 2}, {-2, 2}}});
    for (float scale : {1.0f, 1.5f, -0.5f, 0.7f, 2.0f}) {
        tilted->SetLocalScale(Vector2{scale, 1});
        // The last two scales are tried with a body on the object, the earlier ones without.
        if (scale == 0.7f) AddBody(tilted, false);
        Step();
        EXPECT_FALSE(ring->Contains({0, 0}));
        // Each place lies in the solid part and, 1.4 times as far out, beyond the edge: 3 becomes
        // 4.2.
        for (Vector2 local : {Vector2{3, 3}, {-3, 0}, {0, -3}, {3.9f, -3.9f}}) {
            EXPECT_TRUE(ring->Contains(tilted->ToWorld(local)));
            EXPECT_FALSE(ring->Contains(tilted->ToWorld(local * 1.4f)));
        }
    }
}

// --- The same everywhere ----------------------------------------------------------------------------------

// Levels come from strangers. Each of these took the library minutes or gigabytes.
TEST_F(PhysicsTest, HeapsAtOneSpotDontStopTheWorld) {
    Path ring, hole;
    for (int n = 0; n < 256; ++n) {
        float turn = float(n) * FixedMath::DEGREES_TO_RADIANS * 360 / 256;
        ring.push_back({FixedMath::Cos(turn), FixedMath::Sin(turn)});
        hole.push_back(ring.back() * 0.9f);
    }
    // Twelve thin rings, each cut into many pieces, all in one spot.
    for (int n = 0; n < 12; ++n) {
        Object* hollow = Put("ring " + std::to_string(n), {0, 0});
        AddBody(hollow, true);
        hollow->Add<PolygonCollider>()->SetPaths({ring, hole});
    }
    Step(5);
    // 5000 boxes in one place would form 12,497,500 pairs.
    for (int n = 0; n < 5000; ++n) {
        Object* box = Put("box", {50, 0});
        AddBody(box, true);
        AddBox(box, {1, 1});
    }
    Step(2);

    // The library would watch each of them beside each other one.
    b2World heap({0, 0});
    b2PolygonShape crate;
    crate.SetAsBox(1, 1);
    for (int n = 0; n < 400; ++n) {
        b2BodyDef falling;
        falling.type = b2_dynamicBody;
        heap.CreateBody(&falling)->CreateFixture(&crate, 1);
    }
    heap.Step(FIXED_STEP, 1, 1);
    // 400 bodies in one spot have 400 * 399 / 2 = 79,800 pairs, so the library must have stopped
    // at its bound of 50,000.
    EXPECT_EQ(heap.GetContactCount(), 50'000);
}

// Beyond a few dozen contacts a body finds its pairs in another way, which must find the same ones.
TEST_F(PhysicsTest, WhatTouchesALotIsToldEachOnce) {
    Object* pile = Put("pile", {0, 0});
    AddBody(pile, true)->SetGravityScale(0);
    pile->Add<Ear>();
    // Colliders of one body don't meet each other, so what remains is 100 * 3 = 300 pairs.
    for (int n = 0; n < 100; ++n) AddBox(pile, {1, 1}, true);
    Object* other = Put("other", {0, 0});
    AddBody(other, true)->SetGravityScale(0);
    for (int n = 0; n < 3; ++n) AddBox(other, {1, 1}, true);
    Step();
    // A pair found twice would give more lines or a "stay" too early, and a lost one fewer.
    EXPECT_EQ(TakeHeard(), Lines(300, "pile enter other"));
    for (int n = 0; n < 3; ++n) {
        other->SetLocalPosition(Vector2{0.2f * float(n + 1), 0});  // far enough to be looked at anew
        Step();
        EXPECT_EQ(TakeHeard(), Lines(300, "pile stay other"));
    }
}

TEST_F(PhysicsTest, TheLibraryTurnsWithFixedSines) {
    // b2Body::SetTransform is compiled into the library. Where the C library's own sine has other bits, the
    // place of a turned body tells whose was used.
    b2World plain({0, 0});
    b2BodyDef definition;
    b2Body* body = plain.CreateBody(&definition);
    int different = 0;
    // The angles go up to 74 radians, which is more than eleven turns.
    for (int n = 0; n < 200000; ++n) {
        float angle = static_cast<float>(n) * 0.00037f;
        // Where both sines agree, the result can't tell whose was used.
        if (sinf(angle) == FixedMath::Sin(angle)) continue;
        ++different;
        body->SetTransform({0, 0}, angle);
        ASSERT_EQ(body->GetTransform().q.s, FixedMath::Sin(angle));
        ASSERT_EQ(body->GetTransform().q.c, FixedMath::Cos(angle));
    }
    // If the two never differed, the checks above would not have run and the test would have shown
    // nothing.
    EXPECT_GT(different, 0);
}

TEST_F(PhysicsTest, ARunGivesTheSameBitsAfterAnythingElse) {
    // A heap of crates, a ring and a turning bar; returns a hash of all places on the way.
    auto build = [&](Object& root) {
        std::vector<Object*> movers;
        auto put = [&](std::string name, Vector2 place) { return PutIn(root, std::move(name), place); };
        put("ground", {0, 0})
            ->Add<EdgeCollider>()
            ->SetPoints(Path{{-20, 0}, {20, 0}, {25, 10}, {-25, 10}, {-25, 3}});
        for (int n = 0; n < 20; ++n) {
            // Four columns 0.7 apart, so crates that are 1 wide overlap their neighbours' columns
            // and tumble over each other.
            Object* crate = put("crate", {static_cast<float>(n % 4) * 0.7f, 1 + static_cast<float>(n)});
            AddBody(crate, true);
            if (n % 3 == 0) {
                crate->Add<CircleCollider>();
            } else if (n % 3 == 1) {  // an arrow head
                crate->Add<PolygonCollider>()->SetPaths(
                    {{{-0.5f, -0.5f}, {0, -0.2f}, {0.5f, -0.5f}, {0, 0.6f}}});
            } else {
                AddBox(crate, {1, 0.8f});
            }
            movers.push_back(crate);
        }
        Object* bar = put("bar", {1, 3});
        AddBody(bar, false);
        AddBox(bar, {4, 0.3f});
        movers.push_back(bar);
        return movers;
    };
    auto run = [](PhysicsWorld& world, std::vector<Object*>& movers) {
        for (size_t n = 0; n < movers.size(); ++n) {
            // Puts everything back to a start that depends on the number alone. The bar is number
            // 20 and thus begins at (0, 21), not where it was built.
            movers[n]->SetLocalPosition(Vector2{static_cast<float>(n % 4) * 0.7f, 1 + static_cast<float>(n)});
            movers[n]->SetLocalAngle(0);
            movers[n]->Get<Body>()->SetVelocity({});
            movers[n]->Get<Body>()->SetAngularVelocity(movers[n]->name == "bar" ? 200 : 0);
        }
        world.SetGravity({0, -30});
        // Comes after the placing and before the first step, so that no contact or sleeper of an
        // earlier run has a say.
        world.Reset();
        uint64_t hash = 0;
        for (int step = 0; step < 400; ++step) {
            // Every seventh step is half as long, so that changing lengths are covered too.
            world.Step(step % 7 ? FIXED_STEP : FIXED_STEP / 2);
            for (Object* mover : movers) {
                for (float f : {mover->Position().x, mover->Position().y, mover->Angle()}) {
                    // Takes the bits of the float, so a difference in the last digit changes the
                    // hash. The multiplication makes the order count as well, and wraps around by
                    // the rules of unsigned numbers.
                    hash = (hash ^ std::bit_cast<uint32_t>(f)) * 0x100000001b3u;
                }
            }
        }
        // Guards the meaning of the hash: crates that fall freely would repeat exactly as well.
        for (Object* mover : movers) EXPECT_GT(mover->Position().y, 0.1f) << "fell through the ground";
        return hash;
    };
    std::vector<Object*> movers = build(*top);
    uint64_t first = run(*world, movers);
    // Something made and removed on the way, contacts and sleepers left behind.
    Object* guest = PutRunner("guest", {0, 2});
    Step(5);
    guest->Destroy();
    // Takes a crate out of the simulation for a few steps, which changes what the world holds and
    // in what state.
    movers[3]->Get<Body>()->SetEnabled(false);
    Step(5);
    movers[3]->Get<Body>()->SetEnabled(true);
    EXPECT_EQ(run(*world, movers), first);

    Object* otherTop = runtime.AddScene("other game").Add("top");
    auto* otherWorld = otherTop->Add<PhysicsWorld>();
    std::vector<Object*> otherMovers = build(*otherTop);
    // A second world with objects of its own must give the same hash, though the first one still
    // exists and has a different past.
    EXPECT_EQ(run(*otherWorld, otherMovers), first);
    // Known bits: other builds and other machines must get them too.
    EXPECT_EQ(first, 10011031114059591326u);
}

}
