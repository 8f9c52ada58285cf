/*
 * A 48-bit linear congruential generator: each draw advances the seed and returns its top bits, so
 * the order and number of draws shape all later values.
 */
#include "src/shared/core/SeededRandom.h"

namespace Brastel {

namespace {

constexpr uint64_t MULTIPLIER = 0x5DEECE66D, ADDEND = 11, MASK = (uint64_t(1) << 48) - 1;

// Below this no draw could ever pass the test that makes all values equally likely.
constexpr int32_t LOWEST_FAIR_BOUND = -(1 << 30) + 1;

}

SeededRandom::SeededRandom(int64_t seed) : seed(int64_t((uint64_t(seed) & MASK) ^ MULTIPLIER)) {}

int32_t SeededRandom::Next(int bits) {
    seed = int64_t((uint64_t(seed) * MULTIPLIER + ADDEND) & MASK);
    return int32_t(uint32_t(uint64_t(seed) >> (48 - bits)));
}

int32_t SeededRandom::NextInt() { return Next(32); }

int32_t SeededRandom::NextInt(int32_t bound) {
    int32_t drawn = Next(31);
    int32_t last = int32_t(uint32_t(bound) - 1);
    // For powers of two the top bits serve directly: bound 8 takes the upper three of 31.
    if ((bound & last) == 0) return int32_t(uint32_t(uint64_t(int64_t(drawn) * bound) >> 31));
    while (true) {
        int32_t value = drawn % bound;
        // The sum overflows below 0 when the draw falls into the last, incomplete run of `bound`
        // values; then another draw is used up.
        bool isFair = int32_t(uint32_t(drawn) - uint32_t(value) + uint32_t(last)) >= 0;
        if (isFair || bound < LOWEST_FAIR_BOUND) return value;
        drawn = Next(31);
    }
}

float SeededRandom::NextFloat() { return float(Next(24)) * 0x1p-24f; }

}
