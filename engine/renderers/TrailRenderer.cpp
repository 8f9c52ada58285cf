/*
 * Records where the object is drawn in each frame and turns these points into lines that narrow
 * and change colour with age. LateUpdate ages the points, moves or adds the newest and drops the
 * outdated ones; Build then splits them into stretches and makes one line of each. While the trail
 * is joined, the last point follows the object and the one before it is fixed.
 */
#include "engine/renderers/TrailRenderer.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Geometry.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/SmoothMotion.h"

namespace Brastel {

REGISTER_COMPONENT(TrailRenderer)

namespace {

// The far end is round, also where a trail has just begun.
void RoundOff(std::vector<LinePoint>& line) {
    // The way is measured from the oldest point. At the tip the width becomes 0, half a width
    // further on it is sqrt(1 - 0.25) = 0.87 of itself, and from one full width on it is left
    // alone.
    float way = 0;
    for (size_t n = 0; n < line.size(); ++n) {
        if (n > 0) way += (line[n].place - line[n - 1].place).Length();
        float missing = 1 - way / std::max(line[n].width, 1e-6f);
        if (missing <= 0) return;
        line[n].width *= std::sqrt(1 - missing * missing);
    }
}

}

void TrailRenderer::OnEnable() {
    Clear();
    Renderer::OnEnable();
}

void TrailRenderer::Clear() {
    if (points.empty()) return;
    points.clear();
    joined = false;
    MarkChanged();
}

void TrailRenderer::LateUpdate() {
    if (points.empty() && !emitting) return;
    float passed = GetClock().deltaTime;
    for (Point& point : points) point.age += passed;
    // The object's own end is as old as now.
    Vector2 here = SmoothMotion::DrawnMatrix(*object).origin.XY();
    if (!emitting) {
        joined = false;
    } else if (!joined) {
        // A stretch begins with two points in one place: the first stays there, the second moves
        // with the object.
        points.push_back({here, 0, true});
        points.push_back({here, 0, false});
        joined = true;
    } else {
        // The moving point is renewed in each frame. Once it is pointDistance from the fixed one,
        // a copy is added to move on, and this one stays behind.
        points.back() = {here, 0, false};
        Vector2 last = points[points.size() - 2].place;
        if ((here - last).LengthSquared() >= pointDistance * pointDistance)
            points.push_back({here, 0, false});
    }
    // One point that is too old stays, for the trail to end in between.
    size_t old = 0;
    while (old + 1 < points.size() && points[old + 1].age >= time) ++old;
    // When even the newest point is too old, which happens some time after emitting ended, nothing
    // is kept.
    if (!points.empty() && points.back().age >= time) old = points.size();
    points.erase(points.begin(), points.begin() + std::ptrdiff_t(old));
    if (!points.empty()) points.front().starts = true;
    MarkChanged();
}

Bounds TrailRenderer::LocalBounds() const {
    Bounds bounds;
    for (const Point& point : points) bounds.Add(Vector3(point.place));
    if (bounds.empty) return bounds;
    // The wider end counts for all points, so the box may be larger than the trail but holds its
    // full width.
    float half = std::max(startWidth, endWidth) * 0.5f;
    return {bounds.min - Vector3(half, half), bounds.max + Vector3(half, half)};
}

void TrailRenderer::Build(Geometry& geometry) const {
    static thread_local std::vector<LinePoint> line;
    geometry.SetPaint(MakePaint());
    for (size_t first = 0; first < points.size();) {
        line.clear();
        size_t n = first;
        for (; n < points.size() && (n == first || !points[n].starts); ++n) {
            Point point = points[n];
            if (point.age > time && n + 1 < points.size()) {
                // The end draws in evenly.
                const Point& next = points[n + 1];
                // For a time of 0.5 and ages 0.55 and 0.3, the share is 0.05 / 0.25 = 0.2: the end
                // moves a fifth of the way to the next point. Equal ages would divide by 0, so
                // they go all the way.
                float share = next.age < point.age ? (point.age - time) / (point.age - next.age) : 1;
                point.place += (next.place - point.place) * std::min(share, 1.0f);
                point.age = time;
            }
            float share = time > 0 ? std::min(point.age / time, 1.0f) : 1;
            line.push_back(
                {point.place, startWidth + (endWidth - startWidth) * share,
                 Lerp(startColor, endColor, share)});
        }
        RoundOff(line);
        geometry.AddLine(line, false, false);
        first = n;
    }
}

}
