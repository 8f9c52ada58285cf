/*
 * Keeps a marker on the screen for each pressed pointer: cloned from a template on the press,
 * moved by drags, and destroyed on release or by Clear. The map by pointer id ties these events
 * together.
 */
#include "src/client/ui/debug/TouchDebugController.h"

namespace Brastel {

REGISTER_COMPONENT(TouchDebugController)

void TouchDebugController::Place(Rectangle& marker, const PointerEvent& data) const {
    Vector2 place;
    // When the conversion returns false, the marker stays where it is.
    if (pointerContainer->FromScreen(data.position, place)) marker.SetPosition(place);
}

void TouchDebugController::OnPointerDown(const PointerEvent& data) {
    // A second marker under the same id would replace the first in the map, and nothing could
    // destroy that one any more.
    if (pointers.contains(data.pointer)) return;
    Object* marker = markerTemplate->object->Clone(*pointerContainer->object);
    marker->SetActive(true);
    Place(*Rectangle::Of(*marker), data);
    pointers[data.pointer] = Rectangle::Of(*marker);
}

void TouchDebugController::OnDrag(const PointerEvent& data) {
    const auto found = pointers.find(data.pointer);
    if (found != pointers.end()) Place(*found->second, data);
}

void TouchDebugController::OnPointerUp(const PointerEvent& data) {
    const auto found = pointers.find(data.pointer);
    if (found == pointers.end()) return;
    found->second->object->Destroy();
    pointers.erase(found);
}

void TouchDebugController::Clear() {
    for (const auto& [id, marker] : pointers) marker->object->Destroy();
    pointers.clear();
}

}
