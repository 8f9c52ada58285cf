// The line that a character throws to an anchor and swings on. It flies there, tightens, and comes back.
#pragma once

#include "engine/renderers/LineRenderer.h"

namespace Brastel {

enum class HookState { OPENING, OPEN, CLOSING, CLOSED };

class Hook final : public Component {
public:
    static constexpr float EXTEND_DURATION = 0.08f;  // seconds

    void OnCreate() override;
    void ResetState();
    void Open(Vector2 anchor);
    void OpenImmediate(Vector2 anchor);  // it has hung there for a while
    void Close();
    HookState State() const { return state; }

    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(Hook)
    void Draw(float share);

    Ref<LineRenderer> lineRenderer;
    std::shared_ptr<Texture> line;  // repeats along it
    Ref<Object> endTransform;       // optional
    float slack = 0.3f;  // how far the line swings out when it catches, in units; 0 for what is stiff

    HookState state = HookState::CLOSED;
    float stateDuration = 0;  // seconds left of the animation
    float tightTime = 0;      // seconds since it was thrown
    Vector2 hookAnchor;
};
DESCRIBE(Hook, lineRenderer, line, endTransform, slack)

}
