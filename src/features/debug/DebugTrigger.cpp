/*
 * Counts touches that begin inside a rectangle given in fractions of the screen, and raises the
 * callback at the third.
 */
#include "src/features/debug/DebugTrigger.h"

#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(DebugTrigger)

void DebugTrigger::Update() {
    for (const Touch& touch : Input::Current().Touches()) {
        if (touch.phase == TouchPhase::BEGAN) ProcessTap(touch.position);
    }
}

void DebugTrigger::ProcessTap(Vector2 position) {
    const Vector2Int screen = Display::Size();
    const Vector2 place(position.x / float(screen.x), position.y / float(screen.y));
    const bool isInside = place.x >= rect.x && place.x < rect.x + rect.width && place.y >= rect.y &&
                          place.y < rect.y + rect.height;
    if (!isInside) return;
    const double now = GetClock().realTime;
    // Measured from the previous tap, not the first: taps at 0, 0.25 and 0.5 seconds count to
    // three, while a third at 0.6 starts again at 1.
    tapCount = tapCount > 0 && now - tapTime <= TAP_DELAY ? tapCount + 1 : 1;
    tapTime = now;
    if (tapCount < TAP_COUNT) return;
    tapCount = 0;
    callback.Raise();
}

}
