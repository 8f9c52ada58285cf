// Sine, arc functions and powers that give the same bits on every machine.
// The C library's own differ between processors and versions, and a replay stands on every last bit.
#pragma once

namespace Brastel::FixedMath {

inline constexpr float PI = 3.14159274f;
inline constexpr float DEGREES_TO_RADIANS = PI / 180.0f;
inline constexpr float RADIANS_TO_DEGREES = 180.0f / PI;

float Sin(float radians);
float Cos(float radians);
void SinCos(float radians, float& sine, float& cosine);  // both for little more than the price of one
float Tan(float radians);
float Asin(float value);
float Acos(float value);
float Atan(float value);
float Atan2(float y, float x);
float Exp2(float value);
float Exp(float value);
float Log2(float value);
float Log(float value);
float Pow(float base, float exponent);

}
