// What of an object can be touched. Its kinds give the shape.
//
// A collider moves with the nearest body at or above its object, or stands alone. It is one thing to the game
// however many convex pieces it takes. Its layer and tag are those of its object. Shapes follow the object's
// scale, mirrored and skewed ones included. What is not finite, has no area or lies too far out has no shape,
// and the log says so.
#pragma once

#include <span>

#include "engine/object/Object.h"
#include "engine/physics/Anchor.h"

class b2Fixture;

namespace Brastel {

class Body;
class PhysicsWorld;
class ShapeBuilder;

class Collider : public Component {
    DESCRIBED_PRIVATELY(Collider)
public:
    Collider();

    // A trigger overlaps and is told of it; nothing is pushed.
    bool IsTrigger() const { return trigger; }
    void SetTrigger(bool value) { Change(trigger, value); }
    // Two that touch rub with the root of the product of theirs. Below 0 or not finite counts as 0.
    float Friction() const { return friction; }
    void SetFriction(float value) { Change(friction, value); }

    // These hold as of the last step of the world.
    Body* GetBody() const { return body; }  // null: it stands alone
    bool Contains(Vector2 worldPoint) const;
    bool Touches(const Collider& other) const;
    bool TouchesAny(std::span<const Collider* const> others) const;  // sorted by address; for long lists

    void OnEnable() override;
    void OnDisable() override;
    void OnMoved() override;

protected:
    template <class T>
    void Change(T& field, T value) {
        if (field == value) return;
        field = std::move(value);
        Reshape();
    }
    void Reshape();  // the next step builds the shape anew
    virtual void Build(ShapeBuilder& builder) const = 0;

private:
    friend class Body;
    friend struct PhysicsState;
    bool IsTouchable() const;  // switched on, and its body too
    void DropShape();

    bool trigger = false;
    float friction = 1;

    PhysicsWorld* world = nullptr;
    Body* body = nullptr;
    std::vector<b2Fixture*> fixtures;
    Matrix built;           // what the shape went through
    int layer = 0;          // of the object when it was built
    bool isStale = true;    // the shape must be built anew
    bool isNoted = false;   // stands in the world's list of changes
    Anchor anchor;          // its own, once it has moved without a body
    uint32_t order;         // of the making
    uint32_t sessions = 0;  // how often it was switched on
    size_t index = 0;       // among the world's colliders
};
DESCRIBE(Collider, trigger, friction)

}
