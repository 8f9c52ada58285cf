// For those who try gestures of two fingers with a mouse: while Alt is held, each press brings a mirrored
// one, and both are marked on the screen until they end.
#pragma once

#include <map>

#include "engine/widgets/Rectangle.h"
#include "src/client/ui/widgets/InputUtils.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class TouchDebugController final : public Singleton<TouchDebugController> {
public:
    static bool MirrorPointers() { return InputUtils::IsAltDown(); }

    void OnPointerDown(const PointerEvent& data);
    void OnDrag(const PointerEvent& data);
    void OnPointerUp(const PointerEvent& data);
    void Clear();

private:
    DESCRIBED_PRIVATELY(TouchDebugController)
    void Place(Rectangle& marker, const PointerEvent& data) const;

    Ref<Rectangle> markerTemplate;
    Ref<Rectangle> pointerContainer;
    std::map<int, Ref<Rectangle>> pointers;  // by the id of the pointer
};
DESCRIBE(TouchDebugController, markerTemplate, pointerContainer)

}
