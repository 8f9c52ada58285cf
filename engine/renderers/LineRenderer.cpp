/*
 * Holds the points and look of a line and turns them into geometry. The setters and Simplify mark
 * the renderer as changed, as its triangles depend on these values. Width and colour run from
 * start to end by point number, not by length, so removing points also shifts how they spread
 * along the line.
 */
#include "engine/renderers/LineRenderer.h"

#include <algorithm>

#include "engine/draw/Geometry.h"

namespace Brastel {

REGISTER_COMPONENT(LineRenderer)

void LineRenderer::SetPoints(std::span<const Vector2> value) {
    points.assign(value.begin(), value.end());
    MarkChanged();
}

void LineRenderer::SetClosed(bool value) {
    closed = value;
    MarkChanged();
}

void LineRenderer::SetWidths(float start, float end) {
    startWidth = start;
    endWidth = end;
    MarkChanged();
}

void LineRenderer::SetColors(Color start, Color end) {
    startColor = start;
    endColor = end;
    MarkChanged();
}

void LineRenderer::Simplify(float tolerance) {
    // The negated comparison also turns away a tolerance that is not a number.
    if (points.size() < 3 || !(tolerance > 0)) return;
    // Of each stretch the point that lies farthest from the straight way stays, and parts it into two.
    std::vector<bool> stays(points.size());
    stays.front() = stays.back() = true;
    std::vector<std::pair<size_t, size_t>> stretches{{0, points.size() - 1}};
    while (!stretches.empty()) {
        auto [first, last] = stretches.back();
        stretches.pop_back();
        Vector2 way = points[last] - points[first];
        // Starting at the squared tolerance lets only points beyond it win. With 0.1, a point 0.05
        // beside the way gives 0.0025 against 0.01 and goes; one at 0.2 gives 0.04 and stays.
        float longest = tolerance * tolerance;
        size_t farthest = 0;
        for (size_t n = first + 1; n < last; ++n) {
            Vector2 offset = points[n] - points[first];
            // The share is clamped so that distance is measured to the stretch, not to the endless
            // line through it. If both ends coincide, it is the distance to that place.
            float share =
                way.LengthSquared() > 0 ? std::clamp(Dot(offset, way) / way.LengthSquared(), 0.0f, 1.0f) : 0;
            float distance = (offset - way * share).LengthSquared();
            if (distance <= longest) continue;
            longest = distance;
            farthest = n;
        }
        // 0 can stand for none, since the search starts after `first` and point 0 is never a
        // candidate.
        if (farthest == 0) continue;
        stays[farthest] = true;
        stretches.push_back({first, farthest});
        stretches.push_back({farthest, last});
    }
    size_t kept = 0;
    for (size_t n = 0; n < points.size(); ++n) {
        // `kept` never gets ahead of `n`, so no point is overwritten before it has been read.
        if (stays[n]) points[kept++] = points[n];
    }
    points.resize(kept);
    MarkChanged();
}

Bounds LineRenderer::LocalBounds() const {
    Bounds bounds;
    if (points.size() < 2) return bounds;
    for (Vector2 point : points) {
        if (point.IsFinite()) bounds.Add(Vector3(point));
    }
    if (bounds.empty) return bounds;
    // The line reaches half its width to each side, so widths of 0.1 and 0.3 widen the box by
    // 0.15; the sign of a width doesn't matter.
    float half = std::max(std::abs(startWidth), std::abs(endWidth)) * 0.5f;
    return {bounds.min - Vector3(half, half), bounds.max + Vector3(half, half)};
}

void LineRenderer::Build(Geometry& geometry) const {
    // The scratch list keeps its memory between calls, one for each thread.
    static thread_local std::vector<LinePoint> line;
    line.clear();
    for (size_t n = 0; n < points.size(); ++n) {
        float share = points.size() > 1 ? float(n) / float(points.size() - 1) : 0;
        line.push_back(
            {points[n], startWidth + (endWidth - startWidth) * share, Lerp(startColor, endColor, share)});
    }
    geometry.SetPaint(MakePaint());
    if (!dashed) return geometry.AddLine(line, closed, roundEnds);
    // Points pair up as 0-1, 2-3 and so on: of five points the last belongs to no dash, and
    // `closed` has no effect here.
    for (size_t n = 0; n + 1 < line.size(); n += 2) {
        geometry.AddLine(std::span(line).subspan(n, 2), false, roundEnds);
    }
}

}
