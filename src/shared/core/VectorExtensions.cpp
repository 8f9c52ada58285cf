/*
 * Turns vectors, measures their angles and writes them as text. Trigonometry goes through
 * FixedMath, while quarter turns only swap and negate the coordinates.
 */
#include "src/shared/core/VectorExtensions.h"

#include "engine/base/Error.h"
#include "engine/base/FixedMath.h"
#include "engine/data/NumberText.h"
#include "src/shared/core/MathUtils.h"

namespace Brastel {

Vector2 Rotated(Vector2 v, float degrees) {
    float cosine = FixedMath::Cos(degrees * FixedMath::DEGREES_TO_RADIANS),
          sine = FixedMath::Sin(degrees * FixedMath::DEGREES_TO_RADIANS);
    return {cosine * v.x - sine * v.y, sine * v.x + cosine * v.y};
}

Vector2 Rotated90(Vector2 v, float degrees) {
    if (degrees == 0) return v;
    // Compared exactly and not wrapped, so that -90 and 360 are refused as well.
    if (degrees == 90) return {-v.y, v.x};
    if (degrees == 180) return {-v.x, -v.y};
    if (degrees == 270) return {v.y, -v.x};
    throw ArgumentError("Invalid rotation " + NumberText(degrees));
}

float SignedAngle(Vector2 from, Vector2 to) {
    if (from.Length() * to.Length() < 1e-15f) return 0;
    // Adding 0 turns -0 into 0, so that the way back is 180 and never -180.
    return FixedMath::Atan2(Cross(from, to) + 0.0f, Dot(from, to)) * FixedMath::RADIANS_TO_DEGREES;
}

float AngleOf(Vector2 direction) {
    float length = direction.Length();
    if (length < 1e-15f) return 0;
    // Rounding can push the quotient just beyond 1, where the arc cosine has no value.
    float cosine = MathUtils::Clamp(direction.x / length, -1.0f, 1.0f);
    float angle = FixedMath::Acos(cosine) * FixedMath::NEAREST_RADIANS_TO_DEGREES;
    // The arc cosine covers only 0 to 180, so the sign comes from y: (0, -1) gives -90.
    return direction.y < 0 ? -angle : angle;
}

Vector2 Normalized(Vector2 v) {
    float length = v.Length();
    // The same limit as in MathUtils::FindNearestPointOnLine; dividing by a tiny length would blow
    // up rounding errors.
    return length > 1e-5f ? v / length : Vector2();
}

std::string ToExactString(Vector2 v) { return "(" + NumberText(v.x) + ", " + NumberText(v.y) + ")"; }
std::string ToExactString(Vector3 v) {
    return "(" + NumberText(v.x) + ", " + NumberText(v.y) + ", " + NumberText(v.z) + ")";
}

}
