// How many bits values take in the streams of BitWriter and BitReader.
#pragma once

#include <bit>
#include <cstdint>
#include <string>

#include "engine/base/Error.h"

namespace Brastel::BitUtils {

inline constexpr int32_t CHECK = 0x12345678;  // closes each record

constexpr int GetBitsRequired(int64_t value) { return value <= 0 ? 0 : int(std::bit_width(uint64_t(value))); }

// The step of a quantized number: always the one below it.
inline int64_t StepOf(float value, float minValue, float resolution) {
    return int64_t((value - minValue) / resolution);
}

[[noreturn]] void RefuseRange(const std::string& minValue, const std::string& maxValue);

inline int WidthOfRange(int32_t minValue, int32_t maxValue) {
    if (minValue >= maxValue) RefuseRange(std::to_string(minValue), std::to_string(maxValue));
    return GetBitsRequired(int64_t(maxValue) - minValue);
}

}
