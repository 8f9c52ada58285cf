/*
 * Wraps and rounds numbers, answers 2D questions about points, lines and shapes, and makes random
 * polygons. The functions keep no state of their own and build on one another: the mesh tests cut
 * out one triangle at a time, without z, and pass it to the polygon tests, and the rectangle test
 * joins point tests with segment crossings. A polygon closes itself, its last point being joined
 * to its first.
 */
#include "src/shared/core/MathUtils.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/FixedMath.h"
#include "engine/base/Random.h"

namespace Brastel::MathUtils {

namespace {

constexpr float TWO_PI = 6.2831855f;

// `n` is the place of the first of three indices in `triangles`, so n + 2 must lie within it; the
// loops of the callers see to that and pass over one or two left at the end.
std::array<Vector2, 3> Triangle(
    std::span<const Vector3> vertices, std::span<const int32_t> triangles, size_t n) {
    return {
        vertices[size_t(triangles[n])].XY(), vertices[size_t(triangles[n + 1])].XY(),
        vertices[size_t(triangles[n + 2])].XY()};
}

}

float LerpAngleUnclamped(float a, float b, float t) {
    // Brings the difference into one turn, then takes the way back if that is shorter: from 350 to
    // 10 it is -340, then 20, and halfway gives 360. The result isn't wrapped.
    float difference = (b - a) - std::floor((b - a) / 360) * 360;
    difference = Clamp(difference, 0.0f, 360.0f);
    if (difference > 180) difference -= 360;
    return a + difference * t;
}

// The whole steps in a quotient, which falls just short of a whole number when floats are rounded.
static float WholeSteps(float quotient) {
    // 2.9995 counts as 3 steps, while 2.99 is cut to 2 and -2.5 to -2.
    const float nearest = std::round(quotient);
    return std::abs(quotient - nearest) < 1e-3f ? nearest : std::trunc(quotient);
}

float Step(float value, float step) { return step == 0 ? value : WholeSteps(value / step) * step; }

float Step(float value, float step, float min, float max) {
    if (value <= min) return min;
    if (value >= max) return max;
    if (step == 0) return value;
    // Steps are counted from `min`, not from 0: with min 1 and step 2, 6 gives 2.5 steps, cut to
    // 2, and so 5.
    return WholeSteps((value - min) / step) * step + min;
}

float ClampAngle(float angle) {
    return angle >= 0 ? std::fmod(angle, 360.0f) : 360 - std::fmod(-angle, 360.0f);
}

float ClampAngleBetweenValues(float angle, float min, float max) {
    // Finds the turn whose range lies around the angle: for 350 between -30 and 30, floor(530 /
    // 360) is 1, so the range becomes 330 to 390 and 350 stays. The result keeps that turn.
    float turns = std::floor((angle - ((min + max) * 0.5f - 180)) / 360) * 360;
    return Clamp(angle, turns + min, turns + max);
}

Vector2 FindNearestPointOnLine(Vector2 start, Vector2 end, Vector2 point) {
    Vector2 line = end - start;
    float length = line.Length();
    // Points that nearly coincide give no direction; it stays zero, and the answer is then
    // `start`.
    Vector2 direction = length > 1e-5f ? line / length : Vector2();
    return start + direction * Clamp(Dot(point - start, direction), 0.0f, length);
}

bool IsPointInRect(Vector2 point, Vector2 center, Vector2 xAxis, Vector2 yAxis, Vector2 extents) {
    Vector2 relative = point - center;
    float x = Dot(relative, xAxis), y = Dot(relative, yAxis);
    return x >= -extents.x && x <= extents.x && y >= -extents.y && y <= extents.y;
}

bool IsPointInPolygon(Vector2 point, std::span<const Vector2> polygon) {
    bool inside = false;
    // For an empty polygon the first `j` wraps round, but the loop never runs.
    for (size_t i = 0, j = polygon.size() - 1; i < polygon.size(); j = i++) {
        Vector2 a = polygon[i], b = polygon[j];
        // Counts the edges to the left of the point; an odd number means inside. One end of an
        // edge is left out, so that a corner shared by two edges isn't counted twice, and level
        // edges never cross, which keeps the division below from 0.
        bool crosses = (point.y > a.y && point.y <= b.y) || (point.y > b.y && point.y <= a.y);
        if (crosses && point.x > a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x)) inside = !inside;
    }
    return inside;
}

bool IsPointInMesh2D(Vector2 point, std::span<const Vector3> vertices, std::span<const int32_t> triangles) {
    for (size_t n = 0; n + 2 < triangles.size(); n += 3) {
        if (IsPointInPolygon(point, Triangle(vertices, triangles, n))) return true;
    }
    return false;
}

bool CheckRectVSPolygon(
    Vector2 center, Vector2 xAxis, Vector2 yAxis, Vector2 extents, std::span<const Vector2> polygon) {
    Vector2 x = xAxis * extents.x, y = yAxis * extents.y;
    const std::array corners{center - x - y, center + x - y, center + x + y, center - x + y};
    if (std::ranges::any_of(polygon, [&](Vector2 vertex) { return IsPointInPolygon(vertex, corners); }))
        return true;
    if (std::ranges::any_of(corners, [&](Vector2 corner) { return IsPointInPolygon(corner, polygon); }))
        return true;
    Vector2 ignored;
    // Two shapes can cross like a plus sign with no corner inside the other, so the edges are
    // compared as well.
    for (size_t i = 1; i <= polygon.size(); ++i) {
        for (size_t n = 0; n < corners.size(); ++n) {
            if (IntersectSegments(
                    polygon[i - 1], polygon[i % polygon.size()], corners[n],
                    corners[(n + 1) % corners.size()], ignored)) {
                return true;
            }
        }
    }
    return false;
}

bool CheckRectVSMesh2D(
    Vector2 center, Vector2 xAxis, Vector2 yAxis, Vector2 extents, std::span<const Vector3> vertices,
    std::span<const int32_t> triangles) {
    for (size_t n = 0; n + 2 < triangles.size(); n += 3) {
        if (CheckRectVSPolygon(center, xAxis, yAxis, extents, Triangle(vertices, triangles, n))) return true;
    }
    return false;
}

bool IntersectLines(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection) {
    intersection = {};
    float denominator = (p2.x - p1.x) * (p4.y - p3.y) - (p2.y - p1.y) * (p4.x - p3.x);
    if (denominator == 0) return false;
    float t = ((p1.y - p3.y) * (p4.x - p3.x) - (p1.x - p3.x) * (p4.y - p3.y)) / denominator;
    intersection = p1 + (p2 - p1) * t;
    return true;
}

bool IntersectSegments(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection) {
    intersection = {};
    Vector2 d = p2 - p1;
    float denominator = d.x * (p4.y - p3.y) - d.y * (p4.x - p3.x);
    // Parallel segments never meet here, even when they lie on each other.
    if (denominator == 0) return false;
    float t = ((p1.y - p3.y) * (p4.x - p3.x) - (p1.x - p3.x) * (p4.y - p3.y)) / denominator;
    float u = (d.x * (p1.y - p3.y) - d.y * (p1.x - p3.x)) / denominator;
    // Written as a negation so that a NaN is refused too.
    if (!(t >= 0 && t <= 1 && u >= 0 && u <= 1)) return false;
    intersection = p1 + d * t;
    return true;
}

bool IsClockwise(std::span<const Vector2> polygon) {
    float sum = 0;
    for (size_t n = 0; n < polygon.size(); ++n) {
        Vector2 a = polygon[n], b = polygon[(n + 1) % polygon.size()];
        // Adds up to twice the area, positive for clockwise with y upward: (0, 0), (0, 1), (1, 1)
        // gives 0 + 2 - 1 = 1.
        sum += (b.x - a.x) * (a.y + b.y);
    }
    return sum >= 0;
}

void EnsureClockwise(std::vector<Vector2>& polygon) {
    if (!IsClockwise(polygon)) std::ranges::reverse(polygon);
}

void EnsureCounterClockwise(std::vector<Vector2>& polygon) {
    if (IsClockwise(polygon)) std::ranges::reverse(polygon);
}

float GenerateNormalRandom(float mu, float sigma) {
    float u1 = std::max(Random::Float(0, 1), 1e-30f);  // the logarithm of 0 would give no number
    float u2 = Random::Float(0, 1);
    // The Box-Muller transform: two even draws make one normally distributed value.
    return std::sqrt(-2 * FixedMath::Log(u1)) * FixedMath::Cos(TWO_PI * u2) * sigma + mu;
}

std::vector<Vector2> GenerateRandomPolygon(
    Vector2 center, float radius, float irregularity, float spikiness, int vertexCount) {
    if (vertexCount <= 0) return {};
    const float evenStep = TWO_PI / float(vertexCount);
    irregularity = Clamp(irregularity, 0.0f, 1.0f) * evenStep;
    spikiness = Clamp(spikiness, 0.0f, 1.0f);

    std::vector<float> steps;
    float sum = 0;
    for (int n = 0; n < vertexCount; ++n) {
        // All steps are drawn before any point is placed, since their sum is needed to scale them.
        steps.push_back(Random::Float(evenStep - irregularity, evenStep + irregularity));
        sum += steps.back();
    }
    std::vector<Vector2> polygon;
    float angle = Random::Float(0, TWO_PI);
    for (float step : steps) {
        float distance = Clamp(GenerateNormalRandom(radius, spikiness * radius), 0.0f, 2 * radius);
        polygon.push_back(center + Vector2(FixedMath::Cos(angle), FixedMath::Sin(angle)) * distance);
        // Scaled so that the steps together make exactly one turn, however they were drawn.
        angle += step / (sum / TWO_PI);
    }
    return polygon;
}

}
