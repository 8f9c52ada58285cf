// Fingers on the screen as one reader sees them, who looks every frame or every fixed step.
#pragma once

#include <span>
#include <vector>

#include "engine/base/Vector.h"

namespace Brastel {

enum class TouchPhase { BEGAN, MOVED, STATIONARY, ENDED, CANCELLED };

struct Touch {
    int finger;
    TouchPhase phase;
    Vector2 position;
};

class TouchList {
public:
    std::span<const Touch> Listed() const { return listed; }

    void Add(const Touch& change) { waiting.push_back(change); }

    // The reader has seen the list: what ended leaves it, what began or moved stands still.
    void MarkSeen();
    // Brings the list up to date. A finger that came and went in between shows first as begun, and as ended
    // only after that has been seen.
    void Update();

private:
    std::vector<Touch> listed, waiting;
};

}
