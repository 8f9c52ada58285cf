// Points on a cubic curve: it leaves p0 toward p1 and reaches p3 from p2.
#pragma once

#include <vector>

#include "engine/base/Vector.h"

namespace Brastel::BezierPath {

Vector2 CalculateBezierPoint(float t, Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3);
// Adds resolution + 1 points, both ends among them.
void CalculateBezierCurve(
    Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3, int resolution, std::vector<Vector2>& points);

}
