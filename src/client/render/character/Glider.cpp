/*
 * Unfolds and folds a glider by scaling its container over ANIM_DURATION. Open and Close set the
 * state and the time left, and LateUpdate runs that time down, scales to match and settles in OPEN
 * or CLOSED. The immediate forms go straight to those end states.
 */
#include "src/client/render/character/Glider.h"

#include <algorithm>

#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(Glider)

void Glider::Open() {
    state = GliderState::OPENING;
    stateDuration = ANIM_DURATION;
    container->SetActive(true);
    if (particles) particles->Play();
    SetScale(0);
}

void Glider::OpenImmediate() {
    state = GliderState::OPEN;
    stateDuration = 0;
    container->SetActive(true);
    if (particles) particles->Play();
    SetScale(1);
}

void Glider::Close() {
    state = GliderState::CLOSING;
    stateDuration = ANIM_DURATION;
    container->SetActive(true);
    if (particles) particles->StopEmitting();
}

void Glider::CloseImmediate() {
    state = GliderState::CLOSED;
    stateDuration = 0;
    container->SetActive(false);
    if (particles) particles->StopAndClear();
}

void Glider::LateUpdate() {
    if (state == GliderState::CLOSED) return;
    if (stateDuration > 0) {
        stateDuration = std::max(stateDuration - GetClock().deltaTime, 0.0f);
        float share = stateDuration / ANIM_DURATION;
        // With 0.025 of the 0.1 seconds left, the scale is 0.75 while opening and 0.25 while
        // closing.
        SetScale(state == GliderState::CLOSING ? share : 1 - share);
        if (stateDuration == 0) {
            if (state == GliderState::CLOSING) container->SetActive(false);
            state = state == GliderState::CLOSING ? GliderState::CLOSED : GliderState::OPEN;
        }
    }
    if (fixedRotation) object->SetAngle(0);
    // Read after the angle is set, so that it tells the side of the final pose; at exactly 0
    // neither part is shown.
    float side = object->WorldMatrix().xAxis.x;
    if (rightGo) rightGo->SetActive(side > 0);
    if (leftGo) leftGo->SetActive(side < 0);
}

void Glider::SetScale(float scale) { container->SetLocalScale(Vector3(scale, scale, scale)); }

}
