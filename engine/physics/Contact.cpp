/*
 * Reads the other side's tag, which is empty when its collider is null.
 */
#include "engine/physics/Contact.h"

#include "engine/physics/Collider.h"

namespace Brastel {

std::string_view Contact::OtherTag() const { return other ? std::string_view(other->object->tag) : ""; }

}
