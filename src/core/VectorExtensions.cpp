/*
 * Rotates vectors counterclockwise, with y pointing up, and writes them as text.
 */
#include "src/core/VectorExtensions.h"

#include "engine/base/Error.h"
#include "engine/base/FixedMath.h"
#include "engine/data/NumberText.h"

namespace Brastel {

// The factor turns degrees into radians.
Vector2 Rotated(Vector2 v, float degrees) {
    float cosine = FixedMath::Cos(degrees * 0.017453292f), sine = FixedMath::Sin(degrees * 0.017453292f);
    return {cosine * v.x - sine * v.y, sine * v.x + cosine * v.y};
}

// Quarter turns only swap and negate, so nothing is rounded: (2, 1) by 90 becomes (-1, 2). Other
// angles throw, even 360 and -90.
Vector2 Rotated90(Vector2 v, float degrees) {
    if (degrees == 0) return v;
    if (degrees == 90) return {-v.y, v.x};
    if (degrees == 180) return {-v.x, -v.y};
    if (degrees == 270) return {v.y, -v.x};
    throw ArgumentError("Invalid rotation " + NumberText(degrees));
}

std::string ToExactString(Vector2 v) { return "(" + NumberText(v.x) + ", " + NumberText(v.y) + ")"; }
std::string ToExactString(Vector3 v) {
    return "(" + NumberText(v.x) + ", " + NumberText(v.y) + ", " + NumberText(v.z) + ")";
}

}
