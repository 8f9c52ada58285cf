// Sine, arc functions and powers that give the same bits on every machine.
// The C library's own differ between processors and versions, and a replay stands on every last bit.
#pragma once

namespace Brastel::FixedMath {

inline constexpr float PI = 3.14159274f;
inline constexpr float DEGREES_TO_RADIANS = PI / 180.0f;
// The two differ in the last bit, and replays stand on both: transforms and contacts turn angles into degrees
// with the first one, scripts with the second one, which is the nearest float.
inline constexpr float RADIANS_TO_DEGREES = 180.0f / PI;
inline constexpr float NEAREST_RADIANS_TO_DEGREES = 57.29578f;

float Sin(float radians);
float Cos(float radians);
void SinCos(float radians, float& sine, float& cosine);  // both for little more than the price of one
float Tan(float radians);
float Asin(float value);
float Acos(float value);
float Atan(float value);
float Atan2(float y, float x);
float Exp2(float value);
float Log(float value);
float Pow(float base, float exponent);

}
