// One property of one target, moved from a start state to an end state.
//
//     <Object id="Open" component="AnimGroup">
//         <AlphaAnim target="panel"/>
//         <ScaleAnim target="panel" from="0.9 0.9 1" curve="0 0, 0.6 1.03, 1 1"/>
//     </Object>
//
// The kinds stand in RectangleAnims.h, TransformAnims.h and ColorAnims.h. Where a kind has a curve, the value
// runs along it from `from` to `to`, beyond them where the curve goes beyond 0 and 1. A kind without a target
// does nothing.
#pragma once

#include "engine/data/Curve.h"
#include "engine/object/Object.h"

namespace Brastel {

class Anim : public Component {
public:
    float duration = 0.15f;  // seconds
    float time = 0;          // of the current play

    bool IsFinished() const { return duration <= time; }
    void Begin() { time = 0; }
    void Tick(float dt);  // the last one shows exactly the end state

    virtual void Animate([[maybe_unused]] float progress) {}
};
DESCRIBE(Anim, duration)

template <class T>
T Mix(T from, T to, float k) {
    return from + (to - from) * k;
}

}
