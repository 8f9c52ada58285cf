/*
 * Tells which pixels an overlay spans and lists the enabled ones in a service of the current
 * Runtime. The list holds bare pointers in the order of enabling, so OnDisable has to take each
 * overlay out again.
 */
#include "engine/renderers/TransitionOverlay.h"

#include "engine/draw/Display.h"
#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(TransitionOverlay)

namespace {
struct ShownOverlays {
    std::vector<TransitionOverlay*> list;
};
}

Rect TransitionOverlay::View() const {
    if (camera) return camera->ViewportInPixels();
    return {0, 0, float(Display::Size().x), float(Display::Size().y)};
}

Vector2 TransitionOverlay::Size() const { return View().Size(); }

std::vector<TransitionOverlay*>& TransitionOverlay::Shown() {
    return Runtime::Current().Service<ShownOverlays>().list;
}

void TransitionOverlay::OnEnable() { Shown().push_back(this); }
void TransitionOverlay::OnDisable() { std::erase(Shown(), this); }

}
