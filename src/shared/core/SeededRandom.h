// The chance inside a game. The same seed and the same draws give the same values on every machine, which is
// what replays, ghosts and validation stand on.
#pragma once

#include <cstdint>

namespace Brastel {

class SeededRandom {
public:
    explicit SeededRandom(int64_t seed);

    int32_t Next(int bits);          // 1 to 32 random bits
    int32_t NextInt();               // any
    int32_t NextInt(int32_t bound);  // from 0 to bound - 1; negative bounds give values all the same
    float NextFloat();               // from 0 up to, not including, 1

    int64_t seed;  // the whole state
};

}
