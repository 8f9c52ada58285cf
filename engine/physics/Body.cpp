/*
 * Ties an object to the physics world found among its parents, joining when enabled and leaving
 * when disabled. While anchor.body exists, the library's body holds the true velocity; velocity
 * and angularVelocity stand in without one, and KeepVelocity refreshes them from it.
 */
#include "engine/physics/Body.h"

#include <algorithm>

#include "engine/base/FixedMath.h"
#include "engine/base/Log.h"
#include "engine/physics/PhysicsState.h"
#include "engine/physics/Units.h"

namespace Brastel {

REGISTER_COMPONENT(Body)

// Nothing moves that fast, and the library reckons with squares of it.
static constexpr float MOST_SPEED = 1e15f;

Body::Body() : order(NextPhysicsOrder()) {}

void Body::OnEnable() {
    if (auto* around = object->GetInParents<PhysicsWorld>()) around->state->Join(*this);
}

void Body::OnDisable() {
    if (world) world->state->Leave(*this);
}

void Body::OnMoved() {
    if (world && world->state->leading != this) world->state->bodies.Note(*this);
}

Vector2 Body::Velocity() const {
    return anchor.body ? FromMeters(anchor.body->GetLinearVelocity()) : velocity;
}

void Body::SetVelocity(Vector2 value) {
    if (!value.IsFinite()) {
        Log::Warning("\"" + object->name + "\" keeps its velocity: the new one is not finite");
        return;
    }
    // The larger component decides, and both are scaled alike to keep the direction: (2e15, 1e15)
    // becomes (1e15, 5e14).
    const float most = std::max(std::abs(value.x), std::abs(value.y));
    velocity = most > MOST_SPEED ? value * (MOST_SPEED / most) : value;
    if (anchor.body) anchor.body->SetLinearVelocity(ToMeters(velocity));
}

void Body::SetAngularVelocity(float value) {
    if (!std::isfinite(value)) {
        Log::Warning("\"" + object->name + "\" keeps its angular velocity: the new one is not finite");
        return;
    }
    // Degrees come in, radians are kept, as the library wants them: 180 becomes about 3.14.
    angularVelocity = value * FixedMath::DEGREES_TO_RADIANS;
    if (anchor.body) anchor.body->SetAngularVelocity(angularVelocity);
}

void Body::KeepVelocity() {
    velocity = Velocity();
    if (anchor.body) angularVelocity = anchor.body->GetAngularVelocity();
}

int Body::FindOverlaps(std::span<Collider*> found) {
    if (!anchor.body) return 0;
    // The object may have been moved since the body was last placed.
    anchor.Follow(*object);
    // This list belongs to the world and is reused, so its content lasts only until the next
    // search.
    std::vector<Collider*>& all = world->state->found;
    all.clear();
    for (Collider* own : colliders) {
        for (b2Fixture* fixture : own->fixtures) {
            for (int child = 0; child < fixture->GetShape()->GetChildCount(); ++child) {
                world->state->VisitOverlaps(*fixture, child, [&](b2Fixture& other, int) {
                    Collider* collider = ColliderOf(other);
                    if (collider->body != this && std::ranges::find(all, collider) == all.end()) {
                        all.push_back(collider);
                    }
                    return true;
                });
            }
        }
    }
    // Sorted before it is cut, so a short span gets those with the lowest order, whatever order
    // the search met them in.
    std::ranges::sort(all, {}, &Collider::order);
    size_t count = std::min(found.size(), all.size());
    std::copy_n(all.begin(), count, found.begin());
    return static_cast<int>(count);
}

}
