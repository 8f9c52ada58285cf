// A colour of four floats. Channels may leave 0..1: they are passed on to the shader as they are.
#pragma once

#include <cstdint>

namespace Brastel {

// Without arguments all four channels are 0, the same as Clear(); with three numbers the colour is
// opaque.
struct Color {
    float r = 0, g = 0, b = 0, a = 0;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

    static constexpr Color FromBytes(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) {
        // Divided by 255 and not 256, so that 255 becomes exactly 1. 128 becomes about 0.502.
        return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
    }
    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    // Alpha takes part in all four operators. Half of an opaque colour, for one, is also half
    // transparent; WithAlpha sets it back.
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    // Compares exactly, so colours that differ by a rounding error are not equal.
    constexpr bool operator==(const Color&) const = default;
};

// t is not clamped: from 0 to 1 with t = 1.5 gives 1.5.
constexpr Color Lerp(Color a, Color b, float t) { return a + (b - a) * t; }

}
