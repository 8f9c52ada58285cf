// Numbers of tile-script actions: fixed, or a range from which every run draws anew.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Vector.h"
#include "src/shared/core/SeededRandom.h"

namespace Brastel {

// Set reads the text form that levels store: "3", "1,4" or "auto". It throws an ArgumentError for a wrong
// number of parts and a FormatError for what isn't a number. ToText writes it. GetValue gives the value for
// one run: a fixed one draws nothing, a range once for each number.

struct GameScriptIntValue {
    GameScriptIntValue(int32_t value = 0) : min(value), max(value) {}
    GameScriptIntValue(int32_t min, int32_t max) : min(min), max(max) {}

    void Set(std::string_view text);
    std::string ToText() const;
    int32_t GetValue(SeededRandom& random) const;
    bool operator==(const GameScriptIntValue&) const = default;

    int32_t min, max;
    bool automatic = false;  // the action finds the number itself
};

struct GameScriptFloatValue {
    GameScriptFloatValue(float value = 0) : min(value), max(value) {}
    GameScriptFloatValue(float min, float max) : min(min), max(max) {}
    static GameScriptFloatValue Automatic();

    void Set(std::string_view text);
    std::string ToText() const;
    float GetValue(SeededRandom& random) const;
    bool operator==(const GameScriptFloatValue&) const = default;

    float min, max;
    bool automatic = false;  // the action finds the number itself
};

// A point, or a box from which one is drawn: "1,2" or "1,2,3,4".
struct GameScriptVector2Value {
    GameScriptVector2Value(Vector2 value = {}) : min(value), max(value) {}
    GameScriptVector2Value(Vector2 min, Vector2 max) : min(min), max(max) {}

    void Set(std::string_view text);
    std::string ToText() const;
    Vector2 GetValue(SeededRandom& random) const;
    bool IsFixed() const;  // both corners are the same to five decimals
    bool operator==(const GameScriptVector2Value&) const = default;

    Vector2 min, max;
};

}
