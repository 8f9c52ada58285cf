// Arithmetic of angles, steps and shapes that the simulation, the editors and the views share. Angles are
// degrees.
//
// Every function is computed in the order written here, in 32-bit floats: replays stand on the last bit.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Vector.h"

namespace Brastel::MathUtils {

// `min` for what doesn't compare with it, such as a NaN.
template <class T>
constexpr T Clamp(T value, T min, T max) {
    if (!(value >= min)) return min;
    return value <= max ? value : max;
}

constexpr double Lerp(double a, double b, double t) { return (b - a) * t + a; }
constexpr double InverseLerp(double a, double b, double value) { return a == b ? 0 : (value - a) / (b - a); }
// The shorter way round; beyond 0 to 1 it turns on.
float LerpAngleUnclamped(float a, float b, float t);

// Down to a whole number of steps, toward zero or toward `min`.
float Step(float value, float step);
float Step(float value, float step, float min, float max);

float ClampAngle(float angle);  // to one turn; -360 gives 360
// Clamped to the range, moved by whole turns until its middle is within half a turn of the angle.
float ClampAngleBetweenValues(float angle, float min, float max);

Vector2 FindNearestPointOnLine(Vector2 start, Vector2 end, Vector2 point);  // of the piece between them

// A rectangle is turned: unit axes, and half its size along each.
bool IsPointInRect(Vector2 point, Vector2 center, Vector2 xAxis, Vector2 yAxis, Vector2 extents);
bool IsPointInPolygon(Vector2 point, std::span<const Vector2> polygon);
// Three indices for each triangle.
bool IsPointInMesh2D(Vector2 point, std::span<const Vector3> vertices, std::span<const int32_t> triangles);
bool CheckRectVSPolygon(
    Vector2 center, Vector2 xAxis, Vector2 yAxis, Vector2 extents, std::span<const Vector2> polygon);
bool CheckRectVSMesh2D(
    Vector2 center, Vector2 xAxis, Vector2 yAxis, Vector2 extents, std::span<const Vector3> vertices,
    std::span<const int32_t> triangles);

// Of the endless lines, and of the pieces between the points, ends included. (0, 0) where they don't meet.
bool IntersectLines(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection);
bool IntersectSegments(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection);

bool IsClockwise(std::span<const Vector2> polygon);  // true as well for one without area
void EnsureClockwise(std::vector<Vector2>& polygon);
void EnsureCounterClockwise(std::vector<Vector2>& polygon);

// By chance that no replay repeats: never inside a game step.
float GenerateNormalRandom(float mu, float sigma);
std::vector<Vector2> GenerateRandomPolygon(
    Vector2 center, float radius, float irregularity, float spikiness, int vertexCount);

}
