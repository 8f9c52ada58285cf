// The small vectors that positions, sizes and cells are made of.
#pragma once

#include <cmath>
#include <compare>
#include <cstdint>
#include <functional>

namespace Brastel {

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    // Multiplies part by part, as for scaling; Dot gives the scalar product.
    constexpr Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vector2 operator*(float f) const { return {x * f, y * f}; }
    // Dividing by zero gives infinities or NaN, which IsFinite detects.
    constexpr Vector2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float f) { return *this = *this * f; }
    // Exact comparison without tolerance; a vector with a NaN doesn't even equal itself.
    constexpr bool operator==(const Vector2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    // Saves the square root when comparing distances; compare with the squared limit: (3, 4) gives
    // 25, not 5.
    constexpr float LengthSquared() const { return x * x + y * y; }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y); }
};
constexpr Vector2 operator*(float f, Vector2 v) { return v * f; }
constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
// Positive when b is counterclockwise from a with y pointing up: (1, 0) and (0, 1) give 1. Zero
// when they are parallel.
constexpr float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Explicit, so that a plane vector never turns into a world one unnoticed; XY goes the other
    // way and drops z.
    constexpr explicit Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

    constexpr Vector2 XY() const { return {x, y}; }
    constexpr Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
    constexpr bool operator==(const Vector3&) const = default;

    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }
};

struct Vector2Int {
    int32_t x = 0, y = 0;

    constexpr Vector2Int() = default;
    constexpr Vector2Int(int32_t x, int32_t y) : x(x), y(y) {}

    constexpr Vector2Int operator+(Vector2Int o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2Int operator-(Vector2Int o) const { return {x - o.x, y - o.y}; }
    // Orders by x, then by y, so cells can be keys of sorted containers: (1, 9) comes before (2,
    // 0).
    constexpr auto operator<=>(const Vector2Int&) const = default;
};

}

template <>
struct std::hash<Brastel::Vector2Int> {
    size_t operator()(Brastel::Vector2Int v) const {
        // Packs x into the upper half and y into the lower, so different cells give different
        // numbers. The cast to uint32_t keeps a negative y from spreading its sign over x: (1, -1)
        // becomes 0x00000001FFFFFFFF.
        return std::hash<uint64_t>()(uint64_t(uint32_t(v.x)) << 32 | uint32_t(v.y));
    }
};
