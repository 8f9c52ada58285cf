// A line through keys, for everything that moves in time: animations, easings, paths of the simulation. The
// same on every device.
//
// As text: "0 0, 0.5 1, 1 0" is a time and a value for each key, joined smoothly; two more numbers are the
// slopes before and after it. REPEAT or SWING in front of the first key or behind the last one says how the
// curve goes on there; else it holds its value.
#pragma once

#include <string_view>
#include <vector>

#include "engine/data/Describe.h"

namespace Brastel {

struct CurveKey {
    float time = 0, value = 0;
    float slopeBefore = 0, slopeAfter = 0;

    bool operator==(const CurveKey&) const = default;
};

enum class CurveEnd {
    HOLD,    // the value of the last key
    REPEAT,  // from the start again
    SWING    // forth and back
};
DESCRIBE_ENUM(CurveEnd, HOLD, REPEAT, SWING)

struct Curve {
    std::vector<CurveKey> keys{{0, 0, 1, 1}, {1, 1, 1, 1}};  // by time; a straight line from 0 to 1
    CurveEnd before = CurveEnd::HOLD, after = CurveEnd::HOLD;

    float At(float time) const;  // 0 without keys

    bool operator==(const Curve&) const = default;
};
bool ParseField(std::string_view text, Curve& curve);

}
