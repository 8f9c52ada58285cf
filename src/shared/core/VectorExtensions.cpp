#include "src/shared/core/VectorExtensions.h"

#include "engine/base/Error.h"
#include "engine/base/FixedMath.h"
#include "engine/data/NumberText.h"

namespace Brastel {

Vector2 Rotated(Vector2 v, float degrees) {
    float cosine = FixedMath::Cos(degrees * 0.017453292f), sine = FixedMath::Sin(degrees * 0.017453292f);
    return {cosine * v.x - sine * v.y, sine * v.x + cosine * v.y};
}

Vector2 Rotated90(Vector2 v, float degrees) {
    if (degrees == 0) return v;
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

Vector2 Normalized(Vector2 v) {
    float length = v.Length();
    return length > 1e-5f ? v / length : Vector2();
}

std::string ToExactString(Vector2 v) { return "(" + NumberText(v.x) + ", " + NumberText(v.y) + ")"; }
std::string ToExactString(Vector3 v) {
    return "(" + NumberText(v.x) + ", " + NumberText(v.y) + ", " + NumberText(v.z) + ")";
}

}
