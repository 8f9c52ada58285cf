// A colour in four 16-bit floats, as vertices carry it: half the size, and still beyond 0..1.
#pragma once

#include <array>
#include <bit>
#include <cstdint>

#include "engine/base/Color.h"

namespace Brastel {

using HalfColor = std::array<uint16_t, 4>;

inline uint16_t ToHalf(float value) {
    uint32_t bits = std::bit_cast<uint32_t>(value);
    uint32_t sign = (bits >> 16) & 0x8000, size = bits & 0x7FFFFFFF;
    if (size >= 0x477FE000) return uint16_t(size > 0x7F800000 ? 0 : sign | 0x7BFF);  // not a number: 0
    if (size < 0x38800000) return uint16_t(sign);
    return uint16_t(sign | ((size - 0x38000000 + 0x1000) >> 13));
}
inline float FromHalf(uint16_t half) {
    uint32_t size = half & 0x7FFF;
    return size ? std::bit_cast<float>(uint32_t(half & 0x8000) << 16 | ((size << 13) + 0x38000000)) : 0;
}

inline HalfColor ToHalf(Color c) { return {ToHalf(c.r), ToHalf(c.g), ToHalf(c.b), ToHalf(c.a)}; }
inline Color FromHalf(HalfColor c) {
    return {FromHalf(c[0]), FromHalf(c[1]), FromHalf(c[2]), FromHalf(c[3])};
}

}
