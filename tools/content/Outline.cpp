// Follows the edges between pixels that are more and less than half opaque, then leaves out every point that
// a straight line can do without.
#include "tools/content/Outline.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

namespace Brastel {

namespace {

using Outline = std::vector<Vector2>;

// Smaller islands are dust at the edge of a shape.
constexpr float SMALLEST_AREA = 24;

float Area(const Outline& outline) {
    float doubled = 0;
    for (size_t n = 0; n < outline.size(); ++n)
        doubled += Cross(outline[n], outline[(n + 1) % outline.size()]);
    return doubled / 2;
}

// Closed runs of unit steps with the shape on their left.
std::vector<Outline> FollowEdges(const Picture& picture) {
    auto isInside = [&](int x, int y) {
        if (x < 0 || y < 0 || x >= picture.width || y >= picture.height) return false;
        size_t row = static_cast<size_t>(picture.height - 1 - y);
        return picture.pixels[(row * picture.width + x) * 4 + 3] >= 128;
    };
    std::multimap<Vector2Int, Vector2Int> steps;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (!isInside(x, y)) continue;
            if (!isInside(x, y - 1)) steps.insert({{x, y}, {x + 1, y}});
            if (!isInside(x + 1, y)) steps.insert({{x + 1, y}, {x + 1, y + 1}});
            if (!isInside(x, y + 1)) steps.insert({{x + 1, y + 1}, {x, y + 1}});
            if (!isInside(x - 1, y)) steps.insert({{x, y + 1}, {x, y}});
        }
    }
    std::vector<Outline> loops;
    while (!steps.empty()) {
        Outline& loop = loops.emplace_back();
        Vector2Int start = steps.begin()->first, place = start;
        do {
            auto step = steps.find(place);
            Vector2Int next = step->second;
            steps.erase(step);
            // The middle of each step: that cuts the corners of the pixels.
            loop.push_back({(place.x + next.x) * 0.5f, (place.y + next.y) * 0.5f});
            place = next;
        } while (place != start);
    }
    return loops;
}

// Keeps what lies further than the tolerance from the line between its neighbours that are kept.
void Simplify(std::span<const Vector2> points, float tolerance, Outline& kept) {
    Vector2 first = points.front(), line = points.back() - first;
    float length = std::max(line.Length(), 1e-6f), furthest = 0;
    size_t corner = 0;
    for (size_t n = 1; n + 1 < points.size(); ++n) {
        Vector2 offset = points[n] - first;
        float distance = line == Vector2() ? offset.Length() : std::abs(Cross(line, offset)) / length;
        if (distance > furthest) {
            furthest = distance;
            corner = n;
        }
    }
    if (furthest > tolerance) {
        Simplify(points.subspan(0, corner + 1), tolerance, kept);
        Simplify(points.subspan(corner), tolerance, kept);
    } else {
        kept.push_back(first);
    }
}

}

std::vector<std::vector<Vector2>> TraceOutlines(const Picture& picture, float tolerance) {
    std::vector<Outline> outlines;
    for (Outline& loop : FollowEdges(picture)) {
        if (Area(loop) < SMALLEST_AREA) continue;  // below zero: a hole
        // A corner to start from: the point that lies furthest out.
        auto isFurther = [](Vector2 a, Vector2 b) { return a.x + a.y < b.x + b.y; };
        std::rotate(loop.begin(), std::ranges::min_element(loop, isFurther), loop.end());
        loop.push_back(loop.front());
        Outline& outline = outlines.emplace_back();
        Simplify(loop, tolerance, outline);
    }
    return outlines;
}

}
