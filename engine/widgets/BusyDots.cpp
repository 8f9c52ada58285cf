/*
 * Draws three squares that hop one after another, and switches a button between its face and a
 * busy cover.
 */
#include "engine/widgets/BusyDots.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(BusyDots)
REGISTER_COMPONENT(BusyButton)

namespace {

constexpr double ROUND = 0.9;     // seconds until the same one hops again
constexpr float HOP_TIME = 0.4f;  // of a round
constexpr float GAP = 1.0f / 3;   // between two, in fractions of their size

}

void BusyDots::Draw(Painter& painter) {
    Rect place = Area().Local();
    float size = place.width / (3 + 2 * GAP);
    for (int n = 0; n < 3; ++n) {
        // Each dot is 0.2 of a round behind the one before. The added 1 keeps the third from going
        // negative at time zero: 1 - 0.4 is 0.6.
        float part = float(std::fmod(GetClock().realTime / ROUND + 1 - n * 0.2, 1.0));
        float height = part < HOP_TIME ? std::sin(part / HOP_TIME * std::numbers::pi_v<float>) : 0;
        Color seen = color;
        // Full for half a round, then fading towards half: 0.75 at three quarters.
        seen.a *= 0.5f + 0.5f * std::clamp(2 - 2 * part, 0.0f, 1.0f);
        Rect dot{
            place.x + float(n) * size * (1 + GAP), place.Center().y + size * (height * GAP - 0.5f), size,
            size};
        painter.DrawBox(dot, BoxLook::Plain(seen, size * GAP));
    }
}

void BusyButton::SetBusy(bool value) {
    busy = value;
    // Only transparent; the face's object stays active.
    face->alpha = busy ? 0 : 1;
    busyCover->SetActive(busy);
}

}
