// A small counter that goes round. Entities advance one for each kind of event, a jump for example; whoever
// shows the event compares the counter with the value it saw last. Being part of the saved state, the
// counters make ghosts and replays show the same.
#pragma once

#include <cstdint>

namespace Brastel {

class Sequence {
public:
    Sequence() = default;
    explicit Sequence(int32_t maxValue) : Sequence(0, maxValue) {}
    Sequence(int32_t minValue, int32_t maxValue) : Value(minValue), MinValue(minValue), MaxValue(maxValue) {}
    Sequence Fresh() const { return {MinValue, MaxValue}; }  // of the same range, at its start

    void Reset() { Value = MinValue; }
    // Gives the current value and advances.
    int32_t Next() {
        int32_t current = Value;
        Value = NextValue(Value);
        return current;
    }
    int32_t NextValue(int32_t value) const { return value == MaxValue ? MinValue : value + 1; }

    // A value is newer when it is ahead by up to half of the range.
    bool Newer(int32_t a, int32_t b) const {
        int32_t half = (MaxValue - MinValue) / 2 + 1;
        return (a > b && a - b <= half) || (a < b && b - a > half);
    }
    bool Newer(int32_t value) const { return Newer(Value, value); }
    bool NewerOrEqual(int32_t a, int32_t b) const { return a == b || Newer(a, b); }
    bool NewerOrEqual(int32_t value) const { return NewerOrEqual(Value, value); }
    bool Older(int32_t a, int32_t b) const { return Newer(b, a); }
    bool Older(int32_t value) const { return Newer(value, Value); }
    bool OlderOrEqual(int32_t a, int32_t b) const { return a == b || Older(a, b); }
    bool OlderOrEqual(int32_t value) const { return OlderOrEqual(Value, value); }

    int32_t Value = 0, MinValue = 0, MaxValue = 0;
};

}
