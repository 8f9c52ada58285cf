// What components hear when colliders touch, through Component::OnContact.
//
// A contact is told once for each pair of colliders in every step: ENTER in the first step in which they
// touch, STAY in every later one, also at rest, EXIT when they part or when either is switched off or
// destroyed (then only the other side hears it). Pairs come in the order in which their colliders were made.
// The step is over by then: a handler may move, switch off and destroy what it likes.
#pragma once

#include <span>
#include <string_view>

#include "engine/base/Vector.h"

namespace Brastel {

class Collider;
class Object;

enum class ContactPhase { ENTER, STAY, EXIT };

struct ContactPoint {
    Vector2 position;  // world
    Vector2 normal;    // world, from the other side to the one that hears this
};

struct Contact {
    ContactPhase phase;
    bool isTrigger;  // one of the two is a trigger: they overlap, nothing is pushed, there are no points
    bool isEnabled;  // false when an earlier handler of this step has switched one of the two off
    Collider* own;
    Collider* other;      // null only in the EXIT from what was destroyed
    Object* otherObject;  // the one with the other's body, else the other's own; null as above
    std::span<const ContactPoint> points;  // only while they touch; gone after the call

    std::string_view OtherTag() const;  // of the object that holds the other collider
};

}
