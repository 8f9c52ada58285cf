// Turns and angles of vectors, counter-clockwise for positive degrees, and their exact texts.
#pragma once

#include <string>

#include "engine/base/Vector.h"

namespace Brastel {

Vector2 Rotated(Vector2 vector, float degrees);
inline Vector2& Rotate(Vector2& vector, float degrees) { return vector = Rotated(vector, degrees); }

// Quarter turns without any rounding: 0, 90, 180 or 270, else an ArgumentError.
Vector2 Rotated90(Vector2 vector, float degrees);
inline Vector2& Rotate90(Vector2& vector, float degrees) { return vector = Rotated90(vector, degrees); }

// From one direction to the other, above -180 to 180; 0 where either is zero.
float SignedAngle(Vector2 from, Vector2 to);
// From the x axis, as scripts measure it: not to the last bit what SignedAngle gives.
float AngleOf(Vector2 direction);
Vector2 Normalized(Vector2 vector);  // zero when it is too short to have a direction

// "(0.5, 2)".
std::string ToExactString(Vector2 vector);
std::string ToExactString(Vector3 vector);

}
