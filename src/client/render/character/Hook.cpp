/*
 * Draws a line from the character to an anchor, turning its object so that the points lie along
 * its own x axis. Open and Close start a timed flight, and LateUpdate turns the time left into the
 * share of the way that Draw covers. An open hook is still redrawn each frame, since the character
 * moves while the anchor stays.
 */
#include "src/client/render/character/Hook.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/FixedMath.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/SmoothMotion.h"

namespace Brastel {

REGISTER_COMPONENT(Hook)

void Hook::OnCreate() { lineRenderer->SetColorTexture(line); }

void Hook::ResetState() {
    state = HookState::CLOSED;
    stateDuration = 0;
    object->SetActive(false);
}

void Hook::Open(Vector2 anchor) {
    state = HookState::OPENING;
    stateDuration = EXTEND_DURATION;
    tightTime = 0;
    hookAnchor = anchor;
    object->SetActive(true);
    // Not 0, so that the way keeps a direction and the object faces the anchor from the start.
    Draw(0.001f);
}

void Hook::OpenImmediate(Vector2 anchor) {
    Open(anchor);
    state = HookState::OPEN;
    stateDuration = 0;
    tightTime = 1;  // no wave is left
    Draw(1);
}

void Hook::Close() {
    state = HookState::CLOSING;
    stateDuration = EXTEND_DURATION;
    object->SetActive(true);
}

void Hook::LateUpdate() {
    if (state == HookState::CLOSED) return;
    float seconds = GetClock().deltaTime;
    tightTime += seconds;
    stateDuration = std::max(stateDuration - seconds, 0.0f);
    float share = stateDuration / EXTEND_DURATION;
    Draw(state == HookState::CLOSING ? share : 1 - share);
    if (stateDuration > 0) return;
    if (state == HookState::CLOSING) return ResetState();
    state = HookState::OPEN;
}

// From where the character is drawn, so that the far end doesn't tremble.
void Hook::Draw(float share) {
    constexpr size_t POINTS = 17;
    Vector2 way =
        (hookAnchor - SmoothMotion::DrawnMatrix(*object).origin.XY()) * std::clamp(share, 0.0f, 1.0f);
    float length = way.Length();
    object->SetLocalAngle(
        length < 1e-15f ? 0 : std::atan2(way.y, way.x) * FixedMath::NEAREST_RADIANS_TO_DEGREES);

    // It flies in waves that the pull smooths out.
    float waves =
        slack * std::exp(-14 * tightTime) * std::cos(45 * tightTime) * std::min(length * 0.4f, 1.0f);
    // With a slack of 0.3 and a length of 5, the swing is 0.3 at first and about -0.09 after 0.08
    // seconds. Near 0, two points are enough.
    bool straight = std::abs(waves) < 0.004f;
    std::array<Vector2, POINTS> points;
    size_t count = straight ? 2 : POINTS;
    for (size_t n = 0; n < count; ++n) {
        float part = float(n) / float(count - 1);
        // The angle spans three half turns, so the sine is 0 at both ends and the line still meets
        // them.
        points[n] = {length * part, straight ? 0 : waves * std::sin(part * 9.424778f)};
    }
    lineRenderer->SetPoints(std::span(points.data(), count));
    if (endTransform) endTransform->SetLocalPosition(Vector2(length, 0));
}

}
