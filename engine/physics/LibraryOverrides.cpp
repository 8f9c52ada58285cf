// Functions of the physics library that the program answers instead (tools/get-libraries builds it so).
#include <box2d/b2_math.h>
#include <box2d/b2_timer.h>

#include "engine/base/FixedMath.h"

// The last bits of the C library's sine differ between machines.
void b2SinCos(float angle, float* sine, float* cosine) { Brastel::FixedMath::SinCos(angle, *sine, *cosine); }

// It asks for the time at every turn to fill a profile that is never read: half the cost of a small step.
b2Timer::b2Timer() : m_start_sec(0), m_start_usec(0) {}
void b2Timer::Reset() {}
float b2Timer::GetMilliseconds() const { return 0; }
