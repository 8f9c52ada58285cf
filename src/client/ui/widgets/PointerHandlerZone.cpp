#include "src/client/ui/widgets/PointerHandlerZone.h"

#include "src/client/ui/widgets/InputUtils.h"

namespace Brastel {

REGISTER_COMPONENT(PointerHandlerZone)

void PointerHandlerZone::Raise(const Event<PointerEvent&>& handler, PointerEvent& event) {
    handler.Raise(event);
    auto mirror = mirrorTouches.find(event.pointer);
    if (mirror == mirrorTouches.end()) return;
    PointerEvent mirrored = mirror->second.GetMirrorPointerEventData(event);
    handler.Raise(mirrored);
}

void PointerHandlerZone::OnPointerDown(PointerEvent& event) {
    onPointerHandlerDown.Raise(event);
    if (!InputUtils::IsAltDown()) return;
    auto [mirror, isNew] = mirrorTouches.insert_or_assign(event.pointer, MirrorTouch(event));
    PointerEvent mirrored = mirror->second.GetMirrorPointerEventData(event);
    onPointerHandlerDown.Raise(mirrored);
}

void PointerHandlerZone::OnPointerUp(PointerEvent& event) {
    Raise(onPointerHandlerUp, event);
    mirrorTouches.erase(event.pointer);
}

}
