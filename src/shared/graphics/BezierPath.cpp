/*
 * Weighs four control points with the cubic Bernstein terms and samples the curve at even steps of
 * t.
 */
#include "src/shared/graphics/BezierPath.h"

namespace Brastel::BezierPath {

Vector2 CalculateBezierPoint(float t, Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3) {
    float u = 1 - t;
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

void CalculateBezierCurve(
    Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3, int resolution, std::vector<Vector2>& points) {
    // Needs a resolution of at least 1: zero would divide 0 by 0.
    for (int n = 0; n <= resolution; ++n) {
        points.push_back(CalculateBezierPoint(float(n) / float(resolution), p0, p1, p2, p3));
    }
}

}
