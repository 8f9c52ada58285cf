// Opens something hidden on a touch screen: three quick taps in a part of it.
#pragma once

#include "engine/base/Rect.h"
#include "engine/object/Object.h"

namespace Brastel {

class DebugTrigger final : public Component {
public:
    static constexpr int TAP_COUNT = 3;
    static constexpr float TAP_DELAY = 0.3f;  // real seconds from one to the next at most

    Event<> callback;

    void ProcessTap(Vector2 position);  // in pixels

    void Update() override;

private:
    DESCRIBED_PRIVATELY(DebugTrigger)

    Rect rect;  // in fractions of the screen, from its lower left corner
    int tapCount = 0;
    double tapTime = 0;
};
DESCRIBE(DebugTrigger, rect, callback)

}
