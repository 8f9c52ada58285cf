// What an element does to everything in it: fading, switching off, clipping.
#pragma once

#include "engine/widgets/Widget.h"

namespace Brastel {

class FadeGroup final : public Widget {
public:
    float alpha = 1;
    bool blocksTouches = true;  // false: touches go through the element and all in it
    bool isClosing = false;     // touches end here and reach nothing: a window on its way out

    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool value);  // false: the controls in it are off

    float Alpha() const override { return alpha; }
    bool LetsTouchesThrough() const override { return !blocksTouches; }
    bool SwallowsTouches() const override { return isClosing; }

private:
    DESCRIBED_PRIVATELY(FadeGroup)

    bool interactable = true;
};
DESCRIBE(FadeGroup, alpha, blocksTouches, interactable)

// Of all that is in the element, only what lies inside its rectangle can be seen and touched.
class ClipArea final : public Widget {
public:
    bool Clips() const override { return true; }
};

}
