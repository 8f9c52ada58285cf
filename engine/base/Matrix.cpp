/*
 * Inverts an affine map through the cross products of its axes.
 */
#include "engine/base/Matrix.h"

namespace Brastel {

Matrix Matrix::Inverse() const {
    float determinant = Determinant();
    if (determinant == 0 || !std::isfinite(determinant)) return {{}, {}, {}, {}};
    float f = 1.0f / determinant;
    auto cross = [](Vector3 a, Vector3 b) {
        return Vector3{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    };
    // The rows of the inverse are the cross products of the columns.
    Vector3 row0 = cross(yAxis, zAxis) * f, row1 = cross(zAxis, xAxis) * f, row2 = cross(xAxis, yAxis) * f;
    // The constructor takes columns, so each axis collects one component of all three rows.
    Matrix inverse{{row0.x, row1.x, row2.x}, {row0.y, row1.y, row2.y}, {row0.z, row1.z, row2.z}, {}};
    // Needs the finished axes. For a scale of 2 and an origin at x = 3 it gives -1.5, which brings
    // 3 back to 0.
    inverse.origin = -inverse.Direction(origin);
    return inverse;
}

}
