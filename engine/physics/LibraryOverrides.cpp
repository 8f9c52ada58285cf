// Functions that the physics library calls and that the program answers instead: a program's own come before
// those of libraries.
#include <box2d/b2_timer.h>

#include "engine/base/FixedMath.h"

// It turns its bodies with the C library's sine and cosine, whose last bits differ between machines. These
// are the same everywhere, for all other callers too.
extern "C" {

float sinf(float radians) noexcept { return Brastel::FixedMath::Sin(radians); }

float cosf(float radians) noexcept { return Brastel::FixedMath::Cos(radians); }

void sincosf(float radians, float* sine, float* cosine) noexcept {
    Brastel::FixedMath::SinCos(radians, *sine, *cosine);
}
}

// It asks for the time at every turn to fill a profile that is never read: half the cost of a small step.
b2Timer::b2Timer() : m_start_sec(0), m_start_usec(0) {}
void b2Timer::Reset() {}
float b2Timer::GetMilliseconds() const { return 0; }
