// The physics library turns its bodies with the C library's sine and cosine, whose last bits differ between
// machines. A program's own functions come before those of shared libraries: these three answer the library's
// calls, and everybody else's, with our fixed ones.
#include "engine/base/FixedMath.h"

extern "C" {

float sinf(float radians) noexcept { return Brastel::FixedMath::Sin(radians); }

float cosf(float radians) noexcept { return Brastel::FixedMath::Cos(radians); }

void sincosf(float radians, float* sine, float* cosine) noexcept {
    *sine = Brastel::FixedMath::Sin(radians);
    *cosine = Brastel::FixedMath::Cos(radians);
}
}
