// Writes fields of a state as differences from a base state that the reader has as well: one bit when they
// are equal, otherwise the bit 0 and the value.
#pragma once

#include <cmath>
#include <type_traits>

#include "src/shared/replay/BitWriter.h"

namespace Brastel {

class GameStateWriter : public BitWriter {
public:
    using BitWriter::BitWriter;

    template <class T>
    void WriteDelta(const T& value, const std::type_identity_t<T>& baseValue) {
        if (WriteSame(value == baseValue)) return;
        Write(value);
    }
    void WriteDelta(int32_t value, int32_t minValue, int32_t maxValue, int32_t baseValue) {
        if (WriteSame(value == baseValue)) return;
        Write(value, minValue, maxValue);
    }
    // Quantized numbers are equal within a step.
    void WriteDelta(float value, float minValue, float maxValue, float resolution, float baseValue) {
        if (WriteSame(
                BitUtils::StepOf(value, minValue, resolution) ==
                BitUtils::StepOf(baseValue, minValue, resolution))) {
            return;
        }
        Write(value, minValue, maxValue, resolution);
    }

    void WriteSign(int32_t value) {  // 1 or -1
        if (value != 1 && value != -1) throw ArgumentError(std::to_string(value) + " should be 1 or -1");
        Write(value == 1);
    }
    void WriteAngle(float angle, float resolution) { Write(Normalized(angle), 0, 360, resolution); }
    void WriteDeltaAngle(float angle, float baseAngle, float resolution) {
        WriteDelta(Normalized(angle), 0, 360, resolution, baseAngle);
    }

private:
    bool WriteSame(bool isSame) {
        Write(isSame);
        return isSame;
    }
    // From 0 to 360 degrees, both included.
    static float Normalized(float angle) {
        return angle >= 0 ? std::fmod(angle, 360.0f) : 360 - std::fmod(-angle, 360.0f);
    }
};

}
