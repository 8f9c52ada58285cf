/*
 * Runs the step of a physics world and holds its settings, while the shared PhysicsState does the
 * work. OnEnable makes the library's world and joins the members already below; until then, and
 * after OnDisable, Step and Reset do nothing. Step keeps a fixed order, as each part uses what the
 * one before it left.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/base/Log.h"
#include "engine/physics/EdgeContact.h"
#include "engine/physics/PhysicsState.h"
#include "engine/physics/Units.h"

namespace Brastel {

REGISTER_COMPONENT(PhysicsWorld)

namespace {

constexpr int VELOCITY_ITERATIONS = 8, POSITION_ITERATIONS = 3;

}

PhysicsWorld::PhysicsWorld() : state(std::make_unique<PhysicsState>(*this)) { layers.fill(~0u); }
PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::OnEnable() {
    UseTwoSidedEdges();
    state->MakeWorld();
    // What was there before this world; the rest joins by itself.
    std::vector<Body*> bodies;
    object->CollectInTree(bodies);
    for (Body* body : bodies) {
        if (body->IsActiveAndEnabled()) state->Join(*body);
    }
    std::vector<Collider*> colliders;
    object->CollectInTree(colliders);
    for (Collider* collider : colliders) {
        if (collider->IsActiveAndEnabled()) state->Join(*collider);
    }
}

void PhysicsWorld::OnDisable() { state->Clear(); }

void PhysicsWorld::Step(float seconds) {
    if (!state->world) return;
    // Contact handlers run inside the step, and a second one would change the lists they are told
    // from.
    if (state->isStepping) {
        Log::Warning("a physics world can't be stepped from within its own step");
        return;
    }
    state->isStepping = true;
    state->NoteSides();
    state->TakeOver();
    state->KeepSides();
    // Zero, negative, NaN or more than one second all become 0: nothing moves, but contacts are
    // still found.
    state->world->Step(seconds > 0 && seconds <= 1 ? seconds : 0, VELOCITY_ITERATIONS, POSITION_ITERATIONS);
    state->FindPressed();
    state->LeadObjects();
    state->GatherTouches();
    state->UpdatePairs();
    state->TellPairs();
    state->isStepping = false;
}

void PhysicsWorld::Reset() {
    if (state->world) state->Rebuild();
}

void PhysicsWorld::SetGravity(Vector2 value) {
    if (!value.IsFinite() || value == gravity) return;
    gravity = value;
    if (!state->world) return;
    state->world->SetGravity(ToMeters(gravity));
    // The library doesn't apply gravity to sleeping bodies, so they would hang where they are.
    for (b2Body* body = state->world->GetBodyList(); body; body = body->GetNext()) body->SetAwake(true);
}

void PhysicsWorld::SetLayersMeet(int layer, int otherLayer, bool meet) {
    // Written for both directions, as DoLayersMeet reads only the row of its first layer.
    auto set = [&](int a, int b) {
        uint32_t bit = 1u << (b % LAYER_COUNT);
        layers[a % LAYER_COUNT] = meet ? layers[a % LAYER_COUNT] | bit : layers[a % LAYER_COUNT] & ~bit;
    };
    set(layer, otherLayer);
    set(otherLayer, layer);
}

bool PhysicsWorld::DoLayersMeet(int layer, int otherLayer) const {
    return layers[layer % LAYER_COUNT] >> (otherLayer % LAYER_COUNT) & 1;
}

}
