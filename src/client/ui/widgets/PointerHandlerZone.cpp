/*
 * Passes pointer events on to listeners, and for mirrored pointers sends a second, reflected event
 * after each. A press creates the MirrorTouch, Raise looks it up for later events, and the release
 * removes it. The debug controller, if there is one, is told of both.
 */
#include "src/client/ui/widgets/PointerHandlerZone.h"

#include "src/client/ui/debug/TouchDebugController.h"

namespace Brastel {

REGISTER_COMPONENT(PointerHandlerZone)

void PointerHandlerZone::Raise(const Event<PointerEvent&>& handler, PointerEvent& event) {
    handler.Raise(event);
    auto mirror = mirrorTouches.find(event.pointer);
    if (mirror == mirrorTouches.end()) return;
    PointerEvent mirrored = mirror->second.GetMirrorPointerEventData(event);
    handler.Raise(mirrored);
    if (!TouchDebugController::HasInstance()) return;
    TouchDebugController::Instance().OnDrag(event);
    TouchDebugController::Instance().OnDrag(mirrored);
}

void PointerHandlerZone::OnPointerDown(PointerEvent& event) {
    onPointerHandlerDown.Raise(event);
    // Asked only at the press: a mirror, once made, lasts until its pointer is released.
    if (!TouchDebugController::MirrorPointers()) return;
    auto [mirror, isNew] = mirrorTouches.insert_or_assign(event.pointer, MirrorTouch(event));
    // A press at (100, 100) reflects through (175, 175) to (250, 250); dragging to (110, 100)
    // moves the mirror to (240, 250).
    PointerEvent mirrored = mirror->second.GetMirrorPointerEventData(event);
    onPointerHandlerDown.Raise(mirrored);
    if (!TouchDebugController::HasInstance()) return;
    TouchDebugController::Instance().OnPointerDown(event);
    TouchDebugController::Instance().OnPointerDown(mirrored);
}

void PointerHandlerZone::OnPointerUp(PointerEvent& event) {
    // Has to come before the erase below, or the mirrored finger would never be released for the
    // listeners.
    Raise(onPointerHandlerUp, event);
    auto mirror = mirrorTouches.find(event.pointer);
    if (mirror == mirrorTouches.end()) return;
    if (TouchDebugController::HasInstance()) {
        TouchDebugController::Instance().OnPointerUp(event);
        TouchDebugController::Instance().OnPointerUp(mirror->second.GetMirrorPointerEventData(event));
    }
    mirrorTouches.erase(mirror);
}

}
