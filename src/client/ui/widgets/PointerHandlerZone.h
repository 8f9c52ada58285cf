// Passes on everything that pointers do in an area. While Alt is held, each press brings a mirrored one, to
// try gestures of two fingers with a mouse.
#pragma once

#include <map>

#include "engine/widgets/Widget.h"
#include "src/client/ui/widgets/MirrorTouch.h"

namespace Brastel {

class PointerHandlerZone final : public Widget {
public:
    Event<PointerEvent&> onPointerHandlerDown, onPointerHandlerUp, onPointerHandlerBeginDrag,
        onPointerHandlerDrag, onPointerHandlerEndDrag, onPointerHandlerScroll;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override { Raise(onPointerHandlerBeginDrag, event); }
    void OnDrag(PointerEvent& event) override { Raise(onPointerHandlerDrag, event); }
    void OnEndDrag(PointerEvent& event) override { Raise(onPointerHandlerEndDrag, event); }
    void OnScroll(PointerEvent& event) override { onPointerHandlerScroll.Raise(event); }

private:
    void Raise(const Event<PointerEvent&>& handler, PointerEvent& event);

    std::map<int, MirrorTouch> mirrorTouches;  // by the id of the real pointer
};
DESCRIBE(
    PointerHandlerZone, onPointerHandlerDown, onPointerHandlerUp, onPointerHandlerBeginDrag,
    onPointerHandlerDrag, onPointerHandlerEndDrag, onPointerHandlerScroll)

}
