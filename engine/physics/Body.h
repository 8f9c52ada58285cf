// Carries the colliders of its object, and of those below that have no body of their own, as one thing.
//
// A kinematic body goes where its object is put or where its velocity takes it, and nothing pushes it. A
// dynamic one also falls and is pushed; its mass comes from its colliders. Moving the object places the body:
// its velocity stays as it is.
#pragma once

#include <span>

#include "engine/object/Object.h"
#include "engine/physics/Anchor.h"

namespace Brastel {

class Collider;
class PhysicsWorld;

class Body final : public Component {
    DESCRIBED_PRIVATELY(Body)
public:
    Body();

    bool IsDynamic() const { return dynamic; }
    void SetDynamic(bool value) { Change(dynamic, value); }

    // Off: neither moves nor touches anything, but its object lives on and FindOverlaps works.
    bool IsSimulated() const { return simulated; }
    void SetSimulated(bool value) { Change(simulated, value); }

    void SetGravityScale(float value) { Change(gravityScale, value); }
    void SetFixedRotation(bool value) { Change(fixedRotation, value); }
    void SetNeverSleeps(bool value) { Change(neverSleeps, value); }
    // A kinematic body that also hears of kinematic bodies and of colliders without a body.
    void SetFullKinematicContacts(bool value) { Change(fullKinematicContacts, value); }

    Vector2 Velocity() const;  // units a second; a body moves at most 4 units a step
    void SetVelocity(Vector2 value);
    void SetAngularVelocity(float value);

    // Whether it has come to the other side of a line in the last step, say into the ground below it, because
    // a line that moved has pressed it there.
    bool IsPressed() const { return pressed; }

    // Fills the span with colliders that overlap this body's where its object stands now, triggers and all
    // layers included, in the order in which they were made, and gives their number. The others stand where
    // the last step left them.
    int FindOverlaps(std::span<Collider*> found);

    void OnEnable() override;
    void OnDisable() override;
    void OnMoved() override;

private:
    friend class Collider;
    friend class PhysicsWorld;
    friend struct PhysicsState;

    template <class T>
    void Change(T& field, T value) {
        if (field == value) return;
        field = value;
        OnMoved();
    }

    void KeepVelocity();  // before the anchor loses its body

    PhysicsWorld* world = nullptr;
    Anchor anchor;
    std::vector<Collider*> colliders;
    Ref<Body> outer;            // the next one above
    Vector2 velocity;           // these two while the anchor has no body
    float angularVelocity = 0;  // radians a second
    uint32_t order;             // of the making
    uint32_t ledStep = 0;       // the last step in which its object was moved to it
    size_t index = 0;           // among the world's bodies
    bool isNoted = false;       // stands in the world's list of changes

    bool dynamic = false, simulated = true, fixedRotation = false, neverSleeps = false,
         fullKinematicContacts = false;
    float gravityScale = 1;
    bool pressed = false;  // in the last step
};
DESCRIBE(Body, dynamic, simulated, gravityScale, fixedRotation, neverSleeps, fullKinematicContacts)

}
