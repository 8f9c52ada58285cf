// Reads what GameStateWriter has written, against the same base state.
#pragma once

#include "src/shared/replay/BitReader.h"

namespace Brastel {

// Each delta begins with one bit: 1 stands for the base value and 0 for a value that follows.
// Ranges, steps and types are not in the stream, so calls must mirror those of the writer exactly,
// in order and in arguments.
class GameStateReader : public BitReader {
public:
    using BitReader::BitReader;

    int32_t ReadDeltaBits(int32_t minValue, int32_t maxValue, int32_t baseValue) {
        // With a base of 5, the bit 1 gives 5 and nothing more is read.
        return ReadBoolean() ? baseValue : ReadBits(minValue, maxValue);
    }
    uint8_t ReadDeltaByte(uint8_t baseValue) { return ReadBoolean() ? baseValue : ReadByte(); }
    int16_t ReadDeltaShort(int16_t baseValue) { return ReadBoolean() ? baseValue : ReadShort(); }
    int32_t ReadDeltaInt(int32_t baseValue) { return ReadBoolean() ? baseValue : ReadInt(); }
    int64_t ReadDeltaLong(int64_t baseValue) { return ReadBoolean() ? baseValue : ReadLong(); }
    float ReadDeltaSingle(float baseValue) { return ReadBoolean() ? baseValue : ReadSingle(); }
    double ReadDeltaDouble(double baseValue) { return ReadBoolean() ? baseValue : ReadDouble(); }
    std::string ReadDeltaString(const std::string& baseText) {
        return ReadBoolean() ? baseText : ReadString();
    }
    float ReadDeltaSingle(float minValue, float maxValue, float resolution, float baseValue) {
        // An unchanged value comes back as the base itself, not rounded to a step, as the writer
        // takes two values on the same step for equal.
        return ReadBoolean() ? baseValue : ReadSingle(minValue, maxValue, resolution);
    }

    int32_t ReadSign() { return ReadBoolean() ? 1 : -1; }
    // Angles were brought into 0 to 360 before writing, so -90 comes back as 270.
    float ReadAngle(float resolution) { return ReadSingle(0, 360, resolution); }
    float ReadDeltaAngle(float baseAngle, float resolution) {
        return ReadDeltaSingle(0, 360, resolution, baseAngle);
    }
};

}
