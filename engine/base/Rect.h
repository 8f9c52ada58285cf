// Rectangles of the plane and boxes of the world.
#pragma once

#include <algorithm>

#include "engine/base/Vector.h"

namespace Brastel {

// Lower-left corner and size.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width * 0.5f, y + height * 0.5f}; }
    // Left and lower edges are inside, right and upper ones outside, so a point on the edge
    // between two neighbours belongs to one of them: x = 0, width = 2 holds 0 but not 2.
    constexpr bool Contains(Vector2 p) const {
        return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
    }
    constexpr bool operator==(const Rect&) const = default;
};

// An axis-aligned box of the world; empty until something is added.
struct Bounds {
    // While empty is true these zeros mean nothing; check it before using Center or Size.
    Vector3 min{0, 0, 0}, max{0, 0, 0};
    bool empty = true;

    constexpr Bounds() = default;
    // The corners aren't sorted: each part of min must not exceed that of max.
    constexpr Bounds(Vector3 min, Vector3 max) : min(min), max(max), empty(false) {}

    constexpr Vector3 Center() const { return (min + max) * 0.5f; }
    constexpr Vector3 Size() const { return max - min; }
    constexpr void Add(Vector3 p) {
        // The first point replaces the zeros; otherwise every box would reach to the origin.
        if (empty) {
            min = max = p;
            empty = false;
            return;
        }
        min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
    }
    constexpr void Add(const Bounds& o) {
        if (o.empty) return;
        Add(o.min);
        Add(o.max);
    }
    // Unlike Rect, all edges are inside. Height is ignored.
    constexpr bool Contains(Vector2 p) const {
        return !empty && p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y;
    }
    // Boxes that only touch overlap too; z plays no part.
    constexpr bool Overlaps(const Bounds& o) const {
        return !empty && !o.empty && min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y &&
               max.y >= o.min.y;
    }
};

}
