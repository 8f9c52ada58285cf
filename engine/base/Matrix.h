// An affine map of space: three axes and an origin.
#pragma once

#include "engine/base/Vector.h"

namespace Brastel {

struct Matrix {
    Vector3 xAxis{1, 0, 0}, yAxis{0, 1, 0}, zAxis{0, 0, 1}, origin{0, 0, 0};

    constexpr Vector3 Point(Vector3 p) const { return Direction(p) + origin; }
    constexpr Vector3 Direction(Vector3 v) const { return xAxis * v.x + yAxis * v.y + zAxis * v.z; }
    constexpr Vector2 Point(Vector2 p) const {
        return {xAxis.x * p.x + yAxis.x * p.y + origin.x, xAxis.y * p.x + yAxis.y * p.y + origin.y};
    }
    constexpr Vector2 Direction(Vector2 v) const {
        return {xAxis.x * v.x + yAxis.x * v.y, xAxis.y * v.x + yAxis.y * v.y};
    }
    // First `inner`, then this.
    constexpr Matrix operator*(const Matrix& inner) const {
        return {Direction(inner.xAxis), Direction(inner.yAxis), Direction(inner.zAxis), Point(inner.origin)};
    }
    constexpr float Determinant() const {
        return xAxis.x * (yAxis.y * zAxis.z - yAxis.z * zAxis.y) -
               yAxis.x * (xAxis.y * zAxis.z - xAxis.z * zAxis.y) +
               zAxis.x * (xAxis.y * yAxis.z - xAxis.z * yAxis.y);
    }
    // The inverse; a collapsed axis has none, and comes back as zero instead of infinity.
    Matrix Inverse() const;

    constexpr bool operator==(const Matrix&) const = default;
};

}
