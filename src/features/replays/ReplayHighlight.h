// The slow motion with which the viewer shows one moment of a run: it sets in and fades out softly, and may
// come closer.
#pragma once

#include <algorithm>

#include "engine/data/Curve.h"

namespace Brastel {

class ReplayHighlight {
public:
    static constexpr float TRANSITION_DURATION = 0.25f;  // seconds of slowed time
    static constexpr float TIMESCALE = 0.1f, TIMESCALE_FASTER = 0.3f;
    static constexpr float NORMAL_SIZE = 18, ZOOM_SIZE = 8;  // half the height of the view

    void Start(bool zoomIn, float timeScale) {
        zoom = zoomIn;
        target = timeScale;
        Change(State::IN);
    }
    void Stop() {
        if (state != State::NONE) Change(State::OUT);
    }
    // Whether it looks different now.
    bool Advance(float dt) {
        if (state != State::IN && state != State::OUT) return false;
        left = left > dt ? left - dt : 0;
        const float share = left / TRANSITION_DURATION;
        factor = state == State::IN ? inCurve.At(1 - share) : outCurve.At(share);
        zooms = zoom || closeness > 0;
        closeness = zoom ? factor : std::min(closeness, share);  // one before it may still be close
        if (left == 0) state = state == State::IN ? State::ACTIVE : State::NONE;
        return true;
    }

    bool Zooms() const { return zooms; }  // in the latest advance
    float TimeScale() const { return 1 + factor * (target - 1); }
    float ViewSize() const { return NORMAL_SIZE + closeness * (ZOOM_SIZE - NORMAL_SIZE); }

private:
    enum class State { NONE, IN, ACTIVE, OUT };

    void Change(State next) {
        state = next;
        left = TRANSITION_DURATION;
    }

    State state = State::NONE;
    bool zoom = false, zooms = false;
    float target = 1, left = 0, factor = 0;
    float closeness = 0;  // 0..1: from the normal size to that of a zoom
    Curve inCurve, outCurve;
};

}
