// Named animations for tests that write no view.
#pragma once

#include "src/client/animation/AnimController.h"

namespace Brastel {

// The object for the tweens of an animation. Add it before the element's controller plays for the first time.
inline Object& AddAnimation(Object& element, const std::string& name) {
    return *Object::Make(element, name)->Add<AnimGroup>()->object;
}

}
