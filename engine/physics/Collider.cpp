/*
 * Ties a collider to the physics world above its object. Enabling joins that world and disabling
 * leaves it; in between, moves and changes of shape only put the collider on the world's list of
 * changes. The queries read the fixtures, so they don't see a noted change until these are
 * rebuilt.
 */
#include "engine/physics/Collider.h"

#include <box2d/b2_fixture.h>

#include "engine/physics/PhysicsState.h"
#include "engine/physics/Units.h"

namespace Brastel {

Collider::Collider() : order(NextPhysicsOrder()) {}

void Collider::OnEnable() {
    ++sessions;
    if (auto* around = object->GetInParents<PhysicsWorld>()) around->state->Join(*this);
}

void Collider::OnDisable() {
    if (world) world->state->Leave(*this);
}

void Collider::OnMoved() {
    // What a body takes along has not moved on it, and a body looks after those on its own object.
    if (!world || (body && (body->object == object || world->state->leading == body))) return;
    world->state->colliders.Note(*this);
}

void Collider::Reshape() {
    // Set without a world too, so that a change made while switched off isn't lost.
    isStale = true;
    if (world) world->state->colliders.Note(*this);
}

bool Collider::IsTouchable() const { return IsActiveAndEnabled() && (!body || body->IsSimulated()); }

// Needs the world still set if there are fixtures. They share one host, which has to be fetched
// before they are destroyed and can be dropped only after.
void Collider::DropShape() {
    if (fixtures.empty()) return;
    b2Body* host = fixtures.front()->GetBody();
    for (b2Fixture* fixture : fixtures) host->DestroyFixture(fixture);
    fixtures.clear();
    world->state->DropIfEmpty(*host);
}

bool Collider::Contains(Vector2 worldPoint) const {
    // A chain contains no point in Box2D, so only the other shapes can answer true.
    return worldPoint.IsFinite() && std::ranges::any_of(fixtures, [&](const b2Fixture* fixture) {
               return fixture->TestPoint(ToMeters(worldPoint));
           });
}

bool Collider::Touches(const Collider& other) const {
    if (!world || world != other.world || !world->DoLayersMeet(layer, other.layer) || !IsTouchable() ||
        !other.IsTouchable())
        return false;
    // Looks for the other around the pieces of the simpler one.
    auto pieceCount = [](const Collider& collider) {
        int count = 0;
        for (b2Fixture* fixture : collider.fixtures) count += fixture->GetShape()->GetChildCount();
        return count;
    };
    // A chain has a child for each edge: a line of 40 edges against one circle takes one search
    // this way, not 40.
    bool isSimpler = pieceCount(*this) <= pieceCount(other);
    const Collider &near = isSimpler ? *this : other, &far = isSimpler ? other : *this;
    bool found = false;
    for (b2Fixture* fixture : near.fixtures) {
        for (int child = 0; child < fixture->GetShape()->GetChildCount() && !found; ++child) {
            world->state->VisitOverlaps(*fixture, child, [&](b2Fixture& candidate, int) {
                // Each candidate overwrites the result, so the visit must end at the first match.
                found = ColliderOf(candidate) == &far;
                return !found;
            });
        }
    }
    return found;
}

bool Collider::TouchesAny(std::span<const Collider* const> others) const {
    if (!world || !IsTouchable()) return false;
    bool found = false;
    for (b2Fixture* fixture : fixtures) {
        for (int child = 0; child < fixture->GetShape()->GetChildCount() && !found; ++child) {
            world->state->VisitOverlaps(*fixture, child, [&](b2Fixture& candidate, int) {
                const Collider* other = ColliderOf(candidate);
                // The list must be in the order of std::less, which is total for pointers where a
                // plain < promises nothing.
                found = std::ranges::binary_search(others, other, std::less()) &&
                        world->DoLayersMeet(layer, other->layer) && other->IsTouchable();
                return !found;
            });
        }
    }
    return found;
}

}
