// What touches what, as the scripts of a level see it.
#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "src/shared/game/GameParts.h"

namespace Brastel {

void Game::AddCollision(ContactPhase phase, RavuObjectRef& source, const Contact& contact) {
    // An overlap is with the part that is touched, a push with all that its body carries.
    bool isPart = contact.isTrigger && contact.other;
    RavuObjectRef* collided = GetRavuObjectInParent(isPart ? contact.other->object : contact.otherObject);
    if (!collided) return;
    std::vector<CollisionData>& list = phase == ContactPhase::ENTER  ? collisionEnter
                                       : phase == ContactPhase::STAY ? collisionStay
                                                                     : collisionExit;
    // Where both sides report, the first one counts.
    bool isKnown = std::ranges::any_of(list, [&](const CollisionData& c) {
        return (c.sourceObjectRef == &source && c.collidedObjectRef == collided) ||
               (c.sourceObjectRef == collided && c.collidedObjectRef == &source);
    });
    if (isKnown) return;
    CollisionData data{&source, collided, {}, {}};
    if (!contact.isTrigger && !contact.points.empty()) {
        data.point = contact.points.front().position;
        data.normal = contact.points.front().normal;
    }
    list.push_back(data);
}

RavuObjectRef* Game::GetRavuObjectInParent(const Object* object) const {
    for (; object && object != this->object; object = object->Parent()) {
        if (RavuObjectRef* found = GetRavuObject(object)) return found;
    }
    return nullptr;
}

}
