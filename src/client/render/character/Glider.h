// What carries a character in the wind of a fan. It unfolds and folds by itself.
#pragma once

#include "engine/renderers/ParticleSystem.h"

namespace Brastel {

enum class GliderState { OPENING, OPEN, CLOSING, CLOSED };

class Glider final : public Component {
public:
    static constexpr float ANIM_DURATION = 0.1f;  // seconds

    void ResetState() { CloseImmediate(); }
    void Open();
    void OpenImmediate();
    void Close();
    void CloseImmediate();
    GliderState State() const { return state; }

    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(Glider)
    void SetScale(float scale);

    Ref<Object> container;
    Ref<ParticleSystem> particles;  // optional
    bool fixedRotation = false;     // stays upright
    Ref<Object> rightGo, leftGo;    // optional: shown only while it faces there

    GliderState state = GliderState::CLOSED;
    float stateDuration = 0;  // seconds left of the animation
};
DESCRIBE(Glider, container, particles, fixedRotation, rightGo, leftGo)

}
