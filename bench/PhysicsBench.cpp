// Our physics step beside the same scene on the bare library: `ratio` is ours to bare, `allocations` are
// those of 10,000 of our steps.
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include <chrono>

#include "bench/Allocations.h"
#include "engine/object/Runtime.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/PolygonCollider.h"

namespace Brastel {

namespace {

// The benchmarks here build a scene in two worlds, as objects under our PhysicsWorld and as bodies
// in a plain b2World, and step the two in turn. The scene is filled through the Put functions,
// which take units and convert to metres for the bare side only. Run then calls a callback before
// each step, with isBare telling which world to change, so that both get their input at the same
// step number. Scaled is the exception: it fills our world alone, and its bare world stays empty.
constexpr float METERS = 0.5f;  // a unit, as in the engine

struct Listener : Component {
    // The added one makes a contact without points count as well: two points add 3, none adds 1.
    void OnContact(const Contact& contact) override { contacts += contact.points.size() + 1; }
    size_t contacts = 0;
};

// The same boxes in our world and in a bare one.
struct TwoWorlds {
    // The order of these members matters: top is made from runtime and world from top, and runtime
    // must outlive both pointers.
    Runtime runtime;
    Object* top = runtime.AddScene("bench").Add("top");
    PhysicsWorld* world = top->Add<PhysicsWorld>();
    b2World bare{{0, -15}};
    struct Mover {
        Object* object;
        b2Body* body;
        // The starting place in units. Movers adds its offset to this and not to the last
        // position, so rounding errors do not pile up.
        Vector2 place;
    };
    std::vector<Mover> movers;
    b2Body* runner = nullptr;
    Body* ourRunner = nullptr;

    // In metres this is -30 * 0.5 = -15, the gravity that the bare world gets above.
    TwoWorlds() { world->SetGravity({0, -30}); }

    // Makes the object with a collider and no Body; PutDynamic and PutMover add the Body where one
    // is wanted.
    Object* Put(Vector2 place, Vector2 size, bool trigger) {
        Object* object = Object::Make(*top, "box");
        object->SetLocalPosition(place);
        auto* box = object->Add<BoxCollider>();
        box->SetSize(size);
        box->SetTrigger(trigger);
        return object;
    }

    b2Body* PutBare(b2BodyType type, Vector2 place, Vector2 size, bool trigger) {
        b2BodyDef definition;
        definition.type = type;
        definition.position.Set(place.x * METERS, place.y * METERS);
        b2Body* body = bare.CreateBody(&definition);
        b2PolygonShape shape;
        // SetAsBox takes half extents, hence the division: a size of {2, 1} units becomes 0.5 by
        // 0.25 metres from the centre. CreateFixture clones the shape, so a local one is enough.
        shape.SetAsBox(size.x * METERS / 2, size.y * METERS / 2);
        b2FixtureDef fixture;
        fixture.shape = &shape;
        fixture.density = 1;
        fixture.friction = 1;
        fixture.isSensor = trigger;
        body->CreateFixture(&fixture);
        return body;
    }

    void PutStill(Vector2 place, Vector2 size, bool trigger = false) {
        Put(place, size, trigger);
        PutBare(b2_staticBody, place, size, trigger);
    }

    void PutDynamic(Vector2 place, Vector2 size) {
        // Each call replaces both runners, so Push reaches only the body that was put last.
        ourRunner = Put(place, size, false)->Add<Body>();
        ourRunner->SetDynamic(true);
        // Sleep is off on both sides, since a body at rest would drop out of the work at a moment
        // that may differ between the worlds.
        ourRunner->SetNeverSleeps(true);
        runner = PutBare(b2_dynamicBody, place, size, false);
        runner->SetSleepingAllowed(false);
    }

    // The bare side gets a kinematic body either way; withBody changes only ours, which is
    // otherwise a collider alone.
    void PutMover(Vector2 place, Vector2 size, bool withBody) {
        Object* object = Put(place, size, true);
        if (withBody) object->Add<Body>();
        movers.push_back({object, PutBare(b2_kinematicBody, place, size, true), place});
    }

    void Push(Vector2 velocity, bool isBare) {
        if (isBare) {
            runner->SetLinearVelocity({velocity.x * METERS, velocity.y * METERS});
        } else {
            ourRunner->SetVelocity(velocity);
        }
    }

    // What happens before a step is part of it: placing an object costs the library's own work too.
    void Run(benchmark::State& state, void (*before)(TwoWorlds&, int step, bool isBare)) {
        int step = 0;
        std::chrono::nanoseconds ours{}, bareTime{};
        // The reading in the middle ends our share and begins the bare one, so each share holds
        // its own callback and step. The step number runs on through all calls of measure.
        auto measure = [&](int count) {
            for (int n = 0; n < count; ++n, ++step) {
                auto start = std::chrono::steady_clock::now();
                before(*this, step, false);
                world->Step(FIXED_STEP);
                auto middle = std::chrono::steady_clock::now();
                before(*this, step, true);
                bare.Step(FIXED_STEP, 8, 3);
                ours += middle - start;
                bareTime += std::chrono::steady_clock::now() - middle;
            }
        };
        // The first 2000 steps let the scene settle and buffers grow. Their times are thrown away,
        // but step stays at 2000, which the averages below subtract.
        measure(2000);
        ours = bareTime = {};
        int64_t allocations = CountAllAllocations();
        // A fixed number of steps keeps the allocation count independent of how many iterations
        // the benchmark library chooses.
        measure(10000);
        state.counters["allocations"] = static_cast<double>(CountAllAllocations() - allocations);
        for ([[maybe_unused]] auto _ : state) measure(1);
        // Nanoseconds over timed steps, then to microseconds: at step 13000, 55,000,000 ns over
        // 11000 steps give 5 us.
        state.counters["ours_us"] = static_cast<double>(ours.count()) / (step - 2000) / 1000;
        state.counters["bare_us"] = static_cast<double>(bareTime.count()) / (step - 2000) / 1000;
        state.counters["ratio"] = static_cast<double>(ours.count()) / static_cast<double>(bareTime.count());
    }
};

// 50 crates heaped between walls among 500 still boxes, stirred so that they never come to rest.
void Heap(benchmark::State& state) {
    TwoWorlds scene;
    for (int n = 0; n < 500; ++n) {
        scene.PutStill({static_cast<float>(n % 100) * 3, -20.0f - static_cast<float>(n / 100) * 3}, {2, 2});
    }
    // The pen's inner faces are at x = 0 and x = 10 and its floor at y = 0. The crates start at x
    // = 1 to 8.7, so they touch neither wall.
    scene.PutStill({5, -0.5f}, {12, 1});
    scene.PutStill({-0.5f, 10}, {1, 20});
    scene.PutStill({10.5f, 10}, {1, 20});
    for (int n = 0; n < 50; ++n) {
        scene.PutDynamic(
            {1 + static_cast<float>(n % 8) * 1.1f, 1 + static_cast<float>(n / 8) * 1.2f}, {1, 1});
    }
    scene.Run(state, [](TwoWorlds& s, int step, bool isBare) {
        // Acts at steps 0, 60, 120 and so on, and throws up only the last crate, which starts in
        // the top row and falls back on the others.
        if (step % 60) return;
        s.Push({0, 20}, isBare);
    });
}
BENCHMARK(Heap);

// A runner that hops over a floor among 100 zones, and hears what it touches.
void Runner(benchmark::State& state) {
    TwoWorlds scene;
    for (int n = 0; n < 100; ++n) scene.PutStill({static_cast<float>(n) * 2, 2}, {1, 1}, true);
    // Tiles 5 wide at a spacing of 5 join into one floor from x = -2.5 to 197.5, with a seam
    // between neighbours that the runner has to cross.
    for (int n = 0; n < 40; ++n) scene.PutStill({static_cast<float>(n) * 5, 0}, {5, 1});
    scene.PutDynamic({0, 2}, {1, 1});
    scene.ourRunner->object->Add<Listener>();
    scene.Run(state, [](TwoWorlds& s, int step, bool isBare) {
        // Brings the runner back, as it would otherwise run off the end of the floor in time. 1000
        // is a multiple of 40, so a fresh push follows in the same step.
        if (step % 1000 == 0) {
            if (isBare) {
                s.runner->SetTransform({0, 2 * METERS}, 0);
            } else {
                s.ourRunner->object->SetLocalPosition(Vector2{0, 2});
            }
        }
        if (step % 40) return;
        s.Push({10, 9}, isBare);
    });
}
BENCHMARK(Runner);

// 200 zones that code moves and turns in every step, half of them without a body; moving the objects counts
// too.
void Movers(benchmark::State& state) {
    TwoWorlds scene;
    for (int n = 0; n < 200; ++n) {
        scene.PutMover({static_cast<float>(n % 20) * 3, static_cast<float>(n / 20) * 3}, {2, 1}, n % 2);
    }
    scene.PutStill({0, -3}, {100, 1});
    // Box2D makes contacts only for pairs with a dynamic body, and this is the only one in the
    // scene.
    scene.PutDynamic({0, 2}, {1, 1});
    scene.ourRunner->object->Add<Listener>();
    scene.Run(state, [](TwoWorlds& s, int step, bool isBare) {
        float turn = static_cast<float>(step % 360);
        for (TwoWorlds::Mover& mover : s.movers) {
            Vector2 place = mover.place + Vector2{turn * 0.01f, 0};
            if (isBare) {
                // Box2D wants radians, so the degrees are multiplied by pi / 180. The turn goes
                // from 0 to 359 and the shift from 0 to 3.59 units, then both start over.
                mover.body->SetTransform({place.x * METERS, place.y * METERS}, turn * 0.0174533f);
            } else {
                mover.object->SetLocalPosition(place);
                mover.object->SetLocalAngle(turn);
            }
        }
    });
}
BENCHMARK(Movers);

// 50 outlines that a script scales in every step. The bare library has nothing like it: only the allocations
// count.
void Scaled(benchmark::State& state) {
    TwoWorlds scene;
    for (int n = 0; n < 50; ++n) {
        Object* object = Object::Make(*scene.top, "shape");
        object->SetLocalPosition(Vector2{static_cast<float>(n) * 3, 0});
        // The corner at {0.5, 0.5} makes a notch, so the outline is concave and no single Box2D
        // polygon, which must be convex, can hold it.
        object->Add<PolygonCollider>()->SetPaths({{{0, 0}, {1, 0}, {1, 1}, {0.5f, 0.5f}, {0, 1}}});
        // There is no bare body here, so the callback must leave mover.body alone.
        scene.movers.push_back({object, nullptr, {}});
    }
    scene.Run(state, [](TwoWorlds& s, int step, bool isBare) {
        for (TwoWorlds::Mover& mover : s.movers) {
            if (!isBare) mover.object->SetLocalScale(Vector2{1 + 0.01f * static_cast<float>(step % 100), 1});
        }
    });
}
BENCHMARK(Scaled);

}

}
