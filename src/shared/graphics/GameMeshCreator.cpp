// Each figure's points are written once, in its own space; its outline and its mesh are made of them.
#include "src/shared/graphics/GameMeshCreator.h"

#include <algorithm>

#include "engine/base/FixedMath.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/graphics/BezierPath.h"
#include "src/shared/graphics/ShapeMesh.h"

namespace Brastel {

namespace {

constexpr float PI = FixedMath::PI, HALF_PI = 1.5707964f, QUARTER_PI = 0.7853982f, TWO_PI = 6.2831855f;
constexpr int MAX_STEPS = 1024;

// The step counts are divisors further down, so they must not be 0, and the upper limit bounds the
// number of points. 0 and -5 become 1, and 5000 becomes 1024.
int Steps(int value) { return std::clamp(value, 1, MAX_STEPS); }

Vector2 Turned(float radians) {
    Vector2 direction;
    FixedMath::SinCos(radians, direction.y, direction.x);
    return direction;
}

// --- Points -----------------------------------------------------------------------------------------------

void AddBox(float halfWidth, float halfHeight, Path& points) {
    points.insert(
        points.end(), {{-halfWidth, -halfHeight},
                       {halfWidth, -halfHeight},
                       {halfWidth, halfHeight},
                       {-halfWidth, halfHeight}});
}

// Four arcs around ±center, from the right side on.
void AddRoundedBox(Vector2 center, float radius, int resolution, Path& points) {
    // Signs that mirror the centre into each quadrant, in the order in which the angle passes
    // through them.
    constexpr std::array<Vector2, 4> SIDES{{{1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};
    for (int corner = 0; corner < 4; ++corner) {
        // Both ends of each arc are added, 4 * (resolution + 1) points in all; the straight sides
        // are the gaps between one arc's end and the next one's start. With resolution 2 the
        // second arc has points at 90, 135 and 180 degrees. The first point is not repeated at the
        // end.
        for (int step = 0; step <= resolution; ++step) {
            float angle = static_cast<float>(corner) * PI * 0.5f +
                          static_cast<float>(step) * HALF_PI / static_cast<float>(resolution);
            points.push_back(center * SIDES[corner] + Turned(angle) * radius);
        }
    }
}

// The limited measures of a box with round corners and of the hole in it. Thickness and radius
// can't exceed half of the shorter side, so neither centre falls below zero on an axis.
struct RoundedBox {
    float thickness, radius;
    Vector2 outerCenter, innerCenter;

    RoundedBox(float width, float height, float wantedThickness, float cornerRadius) {
        Vector2 half{width / 2, height / 2};
        thickness = std::min({half.x, half.y, wantedThickness});
        radius = std::min({half.x, half.y, cornerRadius});
        outerCenter = {half.x - radius, half.y - radius};
        // Half a width of 2, a thickness of 0.2 and a radius of 0.5 give both arcs the centre 1.5,
        // and the inner radius 0.3 puts the hole's edge at 1.8. With a radius of 0.1 the hole's
        // centre is 1.8 itself, and its radius 0: a sharp corner, with the band still 0.2 wide.
        innerCenter = {
            std::min(half.x - radius, half.x - thickness), std::min(half.y - radius, half.y - thickness)};
    }
    float InnerRadius() const { return std::max(radius - thickness, 0.0f); }
};

// Circles, regular polygons and stars: every other point lies at `ratio` of the radii.
struct Arc {
    int steps;
    Vector2 radii;
    float ratio = 1, startAngle = 0, totalAngle = 360;

    // Starts at 90 degrees, so the first corner points straight up.
    static Arc Polygon(int corners) { return {corners, {0.5f, 0.5f}, 1, 90}; }
    // Tips and notches take turns, hence twice the steps. Five corners with thickness 0.4 make 10
    // steps of 36 degrees, the tips at 0.5 from the centre and the notches at 0.2. The count is
    // even, so the closing point is a tip again.
    static Arc Star(int corners, float thickness) { return {2 * corners, {0.5f, 0.5f}, thickness, 90}; }

    void AddPoints(Path& points) const {
        // Adds steps + 1 points. After a full turn the last one lies on the first, and FillArcMesh
        // relies on this to close its fan.
        for (int step = 0; step <= steps; ++step) {
            float angle = startAngle * FixedMath::DEGREES_TO_RADIANS +
                          totalAngle * FixedMath::DEGREES_TO_RADIANS * static_cast<float>(step) /
                              static_cast<float>(steps);
            points.push_back(radii * (step % 2 ? ratio : 1.0f) * Turned(angle));
        }
    }
};

struct Ring {
    Vector2 outer, inner;  // radii
    // In radians, while the constructor takes degrees.
    float start, span;
    int steps;

    Ring(Vector2 radii, int steps, float rotation, float totalAngle, float thickness)
        : outer(radii),
          start(rotation * FixedMath::DEGREES_TO_RADIANS),
          span(totalAngle * FixedMath::DEGREES_TO_RADIANS),
          steps(steps) {
        // The smaller radius limits the band, so that the hole can't turn inside out. Radii of 1
        // and 0.5 with thickness 0.8 lose 0.5 each, which leaves 0.5 and 0: the hole shrinks to a
        // line.
        float limited = std::min({radii.x, radii.y, thickness});
        inner = {radii.x - limited, radii.y - limited};
    }
    Vector2 Direction(int step) const {
        return Turned(start + span * static_cast<float>(step) / static_cast<float>(steps));
    }
};

void AddCross(float width, float height, float thickness, Path& points) {
    // The thickness is measured from the middle of a bar, so 0.15 makes bars 0.3 wide. At most it
    // reaches the shorter half side, beyond which the corners would change their order.
    float w = width / 2, h = height / 2, t = std::min({w, h, thickness});
    points.insert(
        points.end(), {{w, -t},
                       {w, t},
                       {t, t},
                       {t, h},
                       {-t, h},
                       {-t, t},
                       {-w, t},
                       {-w, -t},
                       {-t, -t},
                       {-t, -h},
                       {t, -h},
                       {t, -t}});
}

void AddHeart(int resolution, Path& points) {
    float s = Rotated({1, 0}, 45).x;
    // Places two circles of radius 0.25 so that the straight sides from the tip touch them
    // smoothly. s is about 0.707, which puts the centres at x = ±0.177 and y = 0.030. The right
    // arc then begins at (0.354, -0.146), exactly 45 degrees up from the tip at (0, -0.5).
    float height = 0.75f * s - 0.5f;
    points.emplace_back(0.0f, -0.5f);
    for (float side : {1.0f, -1.0f}) {
        // Two half circles, the right one from -45 degrees and the left one from 45. Each leaves
        // out its end: the right one would end in the notch at (0, 0.207), where the left one
        // begins, and the end of the left one is added after the loops.
        for (int step = 0; step < resolution; ++step) {
            float angle = static_cast<float>(step) * PI / static_cast<float>(resolution) - side * QUARTER_PI;
            points.push_back(Vector2{side * 0.25f * s, height} + Turned(angle) * 0.25f);
        }
    }
    points.emplace_back(-0.5f * s, 0.5f * s - 0.5f);
}

// A circle without another one.
struct Moon {
    float radius, center;          // of the inner circle; its centre lies on the x axis
    float outerAngle, innerAngle;  // of the upper tip, seen from either centre
    int steps;

    Moon(float innerRadius, float innerOffset, int steps) : radius(innerRadius), steps(steps) {
        // The offset moves the inner circle between the two places where it touches the outer one,
        // whose radius is 0.5: from inside at 0 and from outside at 1. For a radius of 0.4 these
        // distances are 0.1 and 0.9, so an offset of 0.5 gives a centre of 0.5.
        float nearest = std::abs(0.5f - radius);
        center = nearest + (radius + 0.5f - nearest) * std::clamp(innerOffset, 0.0f, 1.0f);
        auto angle = [](float numerator, float denominator, float limit) {
            // Where the circles are one, or the inner one is a point, the value that its neighbours tend to.
            float cosine = denominator == 0 ? limit : numerator / denominator;
            // Rounding can push the cosine just past 1 where the circles touch, and the arc cosine
            // has no value there.
            return FixedMath::Acos(std::clamp(cosine, -1.0f, 1.0f));
        };
        float c2 = center * center, r2 = radius * radius;
        // The law of cosines in the triangle of both centres and the upper tip. The outer radius
        // is 0.5, so the divisor 2 * 0.5 * distance is the distance alone. A radius of 0.4 and a
        // centre of 0.5 give cosines of 0.68 and 0.4, and both angles lead to the same tip, at x =
        // 0.34.
        outerAngle = angle(c2 + 0.25f - r2, std::abs(center), 1);
        innerAngle = angle(r2 + c2 - 0.25f, 2 * radius * std::abs(center), -1);
    }
    // Runs from the upper tip the long way round, over the left side, to the lower one. Inner goes
    // between the same tips in as many steps, so equal steps face each other, and both meet at
    // step 0 and at the last step.
    Vector2 Outer(int step) const {
        return Turned(
                   outerAngle +
                   (TWO_PI - 2 * outerAngle) * static_cast<float>(step) / static_cast<float>(steps)) *
               0.5f;
    }
    Vector2 Inner(int step) const {
        // The inner angle is measured from the direction back to the outer centre, which is PI as
        // seen from here; the arc spreads evenly to both sides of it.
        return Vector2{center, 0} +
               Turned(
                   PI - innerAngle + 2 * innerAngle * static_cast<float>(step) / static_cast<float>(steps)) *
                   radius;
    }
};

void AddDrop(int resolution, Path& points) {
    points.emplace_back(0.0f, 0.566124f);
    // The list may already hold other points, so the arc's first point is found by its index.
    size_t first = points.size();
    for (int step = 0; step < resolution; ++step) {
        // Clockwise from 32 degrees through the bottom, 244 degrees in all, to 148. The tip's
        // height is 0.3 / sin(32°), about 0.566, so the straight sides touch the circle without a
        // kink. A change to the radius or to the first angle must move the tip too.
        float angle = static_cast<float>(step) * -4.2586036f / static_cast<float>(resolution) + 0.55850536f;
        points.push_back(Turned(angle) * 0.3f);
    }
    // The arc's end is the mirror image of its first point, so it is taken from there and both
    // sides match exactly.
    points.emplace_back(-points[first].x, points[first].y);
}

void AddSlope(int resolution, Path& points) {
    points.emplace_back(-0.5f, -0.5f);
    for (int step = 0; step <= resolution; ++step) {
        // A quarter circle around the origin, from 270 degrees back to 180. It bends towards the
        // corner and passes (-0.354, -0.354) halfway, which makes the slope hollow. Every point of
        // it can be seen from the corner, as the fan in CreateSlopeMesh needs.
        float angle = static_cast<float>(step) * -HALF_PI / static_cast<float>(resolution) + 4.712389f;
        points.push_back(Turned(angle) * 0.5f);
    }
}

// The thickness is the length of the upper side; the lower one is 1. CreateTrapezoidMesh repeats
// these corners, so a change belongs in both places.
void AddTrapezoid(float thickness, Path& points) {
    points.insert(
        points.end(), {{-0.5f, -0.3f}, {0.5f, -0.3f}, {thickness / 2, 0.3f}, {-thickness / 2, 0.3f}});
}

constexpr std::array<Vector2, 3> RIGHT_TRIANGLE{{{-0.5f, 0.5f}, {-0.5f, -0.5f}, {0.5f, -0.5f}}};
constexpr std::array<Vector2, 4> RHOMBUS{{{0, -0.5f}, {0.25f, 0}, {0, 0.5f}, {-0.25f, 0}}};

// Adds points to an outline and places them alone, not what the list held before.
template <class Add>
void AddPlaced(Path& vertices, const ShapePlacement& placement, Add&& add) {
    size_t first = vertices.size();
    add(vertices);
    // The span is taken only after the points are added, since growing the list may move its
    // storage.
    GameMeshCreator::TransformVertices(std::span(vertices).subspan(first), placement);
}

// --- Meshes -----------------------------------------------------------------------------------------------

constexpr Rect Centered(float width, float height) { return {-width / 2, -height / 2, width, height}; }
constexpr Rect UNIT = Centered(1, 1);

void FillArcMesh(
    const Arc& arc, Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh) {
    // The mesh methods share one order: Start, vertices, triangles by vertex index, then Finish
    // with the placement and the frame, which is the figure's box before it is placed.
    ShapeMesh& shape = ShapeMesh::Start();
    shape.Add({0, 0});
    arc.AddPoints(shape.vertices);
    // Left open on purpose: a full turn already ends on its first point, and for a smaller angle
    // one more triangle would span the two ends.
    shape.AddFan(false);
    shape.Finish(color, placement, texture, Centered(2 * arc.radii.x, 2 * arc.radii.y), mesh);
}

// The figure's points as they are, all seen from the first one.
template <class Add>
void FillFanMesh(
    Rect frame, Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh,
    Add&& add) {
    // Fits only figures whose first point sees all the others, such as the tip of the heart and
    // the corner of the slope. A new figure without such a point needs another split into
    // triangles.
    ShapeMesh& shape = ShapeMesh::Start();
    add(shape.vertices);
    shape.AddFan(false);
    shape.Finish(color, placement, texture, frame, mesh);
}

void FillQuadMesh(
    Rect frame, Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh,
    std::span<const Vector2> corners) {
    ShapeMesh& shape = ShapeMesh::Start();
    shape.vertices.assign(corners.begin(), corners.end());
    // Splits along the line from the first corner to the third, so the corners must come in order
    // around the outline and this line must lie inside the figure.
    shape.AddTriangle(0, 1, 2);
    shape.AddTriangle(2, 3, 0);
    shape.Finish(color, placement, texture, frame, mesh);
}

}

// The order matters: scaling works along the figure's own axes, turning is around its own origin,
// and the offset is neither scaled nor turned. With scale 2 and offset (3, 0), the point (1, 0)
// lands on (5, 0), not on (8, 0). Steps that would change nothing are skipped.
void GameMeshCreator::TransformVertices(std::span<Vector2> vertices, const ShapePlacement& placement) {
    if (placement.scale != Vector2{1, 1}) {
        for (Vector2& v : vertices) v = v * placement.scale;
    }
    if (placement.rotation != 0) {
        for (Vector2& v : vertices) Rotate90(v, placement.rotation);
    }
    if (placement.offset != Vector2()) {
        for (Vector2& v : vertices) v += placement.offset;
    }
}

// --- Outlines ---------------------------------------------------------------------------------------------

void GameMeshCreator::CreateSquarePolygon(
    const ShapePlacement& placement, float width, float height, Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) { AddBox(width / 2, height / 2, points); });
}

void GameMeshCreator::CreateSquareOutlinePolygon(
    const ShapePlacement& placement, float width, float height, float thickness, Path& outerVertices,
    Path& innerVertices) {
    // At most half of the shorter side: a thickness of 0.9 in a 1 by 1 square counts as 0.5, and
    // the inner square shrinks to a point.
    float limited = std::min({width / 2, height / 2, thickness});
    CreateSquarePolygon(placement, width, height, outerVertices);
    AddPlaced(innerVertices, placement, [&](Path& points) {
        AddBox(width / 2 - limited, height / 2 - limited, points);
    });
}

void GameMeshCreator::CreateRoundedSquarePolygon(
    const ShapePlacement& placement, float width, float height, int resolution, float cornerRadius,
    Path& vertices) {
    // The thickness is 0 because only the outer centre and radius are used.
    RoundedBox box(width, height, 0, cornerRadius);
    AddPlaced(vertices, placement, [&](Path& points) {
        AddRoundedBox(box.outerCenter, box.radius, Steps(resolution), points);
    });
}

void GameMeshCreator::CreateRoundedSquareOutlinePolygon(
    const ShapePlacement& placement, float width, float height, int resolution, float thickness,
    float cornerRadius, Path& outerVertices, Path& innerVertices) {
    // Both lists get equally many points, with the same angles at the same places.
    // CreateRoundedSquareOutlineMesh pairs them by index, so the two calls must keep the same
    // resolution.
    RoundedBox box(width, height, thickness, cornerRadius);
    AddPlaced(outerVertices, placement, [&](Path& points) {
        AddRoundedBox(box.outerCenter, box.radius, Steps(resolution), points);
    });
    AddPlaced(innerVertices, placement, [&](Path& points) {
        AddRoundedBox(box.innerCenter, box.InnerRadius(), Steps(resolution), points);
    });
}

void GameMeshCreator::CreateCirclePolygon(
    const ShapePlacement& placement, float radiusX, float radiusY, int resolution, float totalAngle,
    Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) {
        // A part of a circle is closed through its centre like a slice: 90 degrees in 2 steps give
        // the centre and the points at 0, 45 and 90 degrees. In a full circle the centre would cut
        // a line into the figure.
        if (totalAngle < 360) points.emplace_back();
        Arc{Steps(resolution), {radiusX, radiusY}, 1, 0, totalAngle}.AddPoints(points);
    });
}

void GameMeshCreator::CreateCircleOutlinePolygon(
    const ShapePlacement& placement, float radiusX, float radiusY, int resolution, float totalAngle,
    float thickness, Path& vertices) {
    // The rotation goes into the ring's start angle and is therefore left out of the placement, or
    // it would be applied twice. With unequal radii it moves the ends of the arc along the ellipse
    // while the axes stay where they are.
    Ring ring({radiusX, radiusY}, Steps(resolution), placement.rotation, totalAngle, thickness);
    AddPlaced(vertices, {placement.offset, placement.scale}, [&](Path& points) {
        for (int step = 0; step <= ring.steps; ++step) points.push_back(ring.outer * ring.Direction(step));
        // Back along the inner edge, so that one outline goes around the whole band. With a full
        // turn, the way in and the way out lie on each other as a seam.
        for (int step = ring.steps; step >= 0; --step) points.push_back(ring.inner * ring.Direction(step));
    });
}

void GameMeshCreator::CreateTrianglePolygon(const ShapePlacement& placement, Path& vertices) {
    // The top is at (0, 0.5) and the base at y = -0.25, since the corners lie on a circle of
    // radius 0.5 around the origin.
    CreateRegularPolygonPolygon(placement, 3, vertices);
}

void GameMeshCreator::CreateRightTrianglePolygon(const ShapePlacement& placement, Path& vertices) {
    AddPlaced(vertices, placement, [](Path& points) {
        points.insert(points.end(), RIGHT_TRIANGLE.begin(), RIGHT_TRIANGLE.end());
    });
}

void GameMeshCreator::CreateRegularPolygonPolygon(
    const ShapePlacement& placement, int corners, Path& vertices) {
    // The outline ends with its first corner once more. One or two corners are accepted but
    // enclose no area.
    AddPlaced(vertices, placement, [&](Path& points) { Arc::Polygon(Steps(corners)).AddPoints(points); });
}

void GameMeshCreator::CreateStarPolygon(
    const ShapePlacement& placement, float thickness, int corners, Path& vertices) {
    AddPlaced(
        vertices, placement, [&](Path& points) { Arc::Star(Steps(corners), thickness).AddPoints(points); });
}

void GameMeshCreator::CreateCrossPolygon(
    const ShapePlacement& placement, float width, float height, float thickness, Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) { AddCross(width, height, thickness, points); });
}

void GameMeshCreator::CreateHeartPolygon(const ShapePlacement& placement, int resolution, Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) { AddHeart(Steps(resolution), points); });
}

void GameMeshCreator::CreateMoonPolygon(
    const ShapePlacement& placement, float innerCircleRadius, float innerCircleOffset, int resolution,
    Path& vertices) {
    Moon moon(innerCircleRadius, innerCircleOffset, Steps(resolution));
    AddPlaced(vertices, placement, [&](Path& points) {
        for (int step = 0; step <= moon.steps; ++step) points.push_back(moon.Outer(step));
        // The tips are already there as the ends of the outer arc, so steps 0 and moon.steps are
        // left out.
        for (int step = moon.steps - 1; step >= 1; --step) points.push_back(moon.Inner(step));
    });
}

void GameMeshCreator::CreateRhombusPolygon(const ShapePlacement& placement, Path& vertices) {
    AddPlaced(vertices, placement, [](Path& points) {
        points.insert(points.end(), RHOMBUS.begin(), RHOMBUS.end());
    });
}

void GameMeshCreator::CreateDropPolygon(const ShapePlacement& placement, int resolution, Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) { AddDrop(Steps(resolution), points); });
}

void GameMeshCreator::CreateSlopePolygon(const ShapePlacement& placement, int resolution, Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) { AddSlope(Steps(resolution), points); });
}

void GameMeshCreator::CreateSlopeInPolygon(const ShapePlacement& placement, int resolution, Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) {
        points.emplace_back(-0.5f, -0.5f);
        // Leaves the lower right corner at 45 degrees and arrives level at the left side. At t =
        // 0.5 it is at y = -0.042, above the straight line between its ends, which is at -0.167:
        // the slope bulges.
        BezierPath::CalculateBezierCurve(
            {0.5f, -0.5f}, {0.166f, -0.166f}, {-0.166f, 0.166f}, {-0.5f, 0.166f}, Steps(resolution), points);
    });
}

void GameMeshCreator::CreateSlopeOutPolygon(const ShapePlacement& placement, int resolution, Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) {
        points.emplace_back(-0.5f, -0.5f);
        // The other way round: level at the lower right and at 45 degrees on the left. At t = 0.5
        // it is at y = -0.29, below the straight line, so the slope is hollow.
        BezierPath::CalculateBezierCurve(
            {0.5f, -0.5f}, {0.166f, -0.5f}, {-0.166f, -0.166f}, {-0.5f, 0.166f}, Steps(resolution), points);
    });
}

void GameMeshCreator::CreateTrapezoidPolygon(
    const ShapePlacement& placement, float thickness, Path& vertices) {
    AddPlaced(vertices, placement, [&](Path& points) { AddTrapezoid(thickness, points); });
}

// --- Meshes -----------------------------------------------------------------------------------------------

void GameMeshCreator::CreateSquareMesh(
    Color color, const ShapePlacement& placement, float width, float height, const ShapeTexture& texture,
    Mesh& mesh) {
    float x = width / 2, y = height / 2;
    std::array<Vector2, 4> corners{{{-x, -y}, {x, -y}, {x, y}, {-x, y}}};
    FillQuadMesh(Centered(width, height), color, placement, texture, mesh, corners);
}

void GameMeshCreator::CreateSquareOutlineMesh(
    Color color, const ShapePlacement& placement, float width, float height, float thickness,
    const ShapeTexture& texture, Mesh& mesh) {
    float x = width / 2, y = height / 2, limited = std::min({x, y, thickness});
    ShapeMesh& shape = ShapeMesh::Start();
    // Inner and outer corner in turn, as the strip expects them. The closed strip joins the fourth
    // pair to the first, so no corner is repeated.
    for (Vector2 side : {Vector2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        shape.Add(side * Vector2{x - limited, y - limited});
        shape.Add(side * Vector2{x, y});
    }
    shape.AddStrip(true);
    shape.Finish(color, placement, texture, Centered(width, height), mesh);
}

void GameMeshCreator::CreateRoundedSquareMesh(
    Color color, const ShapePlacement& placement, float width, float height, int resolution,
    float cornerRadius, const ShapeTexture& texture, Mesh& mesh) {
    RoundedBox box(width, height, 0, cornerRadius);
    ShapeMesh& shape = ShapeMesh::Start();
    shape.Add({0, 0});
    AddRoundedBox(box.outerCenter, box.radius, Steps(resolution), shape.vertices);
    // Closed, unlike the fan of a circle: the last arc ends on the lower right and the first
    // begins on the upper right, and the triangle between them fills the right side.
    shape.AddFan(true);
    shape.Finish(color, placement, texture, Centered(width, height), mesh);
}

void GameMeshCreator::CreateRoundedSquareOutlineMesh(
    Color color, const ShapePlacement& placement, float width, float height, int resolution, float thickness,
    float cornerRadius, const ShapeTexture& texture, Mesh& mesh) {
    // Kept between calls to reuse their memory, and cleared because the outline methods only
    // append. All calls share them, so two must not run at once.
    static Path inner, outer;
    inner.clear();
    outer.clear();
    // An empty placement: Finish applies the real one, and here it would count twice.
    CreateRoundedSquareOutlinePolygon({}, width, height, resolution, thickness, cornerRadius, outer, inner);
    ShapeMesh& shape = ShapeMesh::Start();
    for (size_t n = 0; n < outer.size(); ++n) {
        shape.Add(inner[n]);
        shape.Add(outer[n]);
    }
    shape.AddStrip(true);
    shape.Finish(color, placement, texture, Centered(width, height), mesh);
}

void GameMeshCreator::CreateCircleMesh(
    Color color, const ShapePlacement& placement, float radiusX, float radiusY, int resolution,
    float totalAngle, const ShapeTexture& texture, Mesh& mesh) {
    FillArcMesh({Steps(resolution), {radiusX, radiusY}, 1, 0, totalAngle}, color, placement, texture, mesh);
}

void GameMeshCreator::CreateCircleOutlineMesh(
    Color color, const ShapePlacement& placement, float radiusX, float radiusY, int resolution,
    float totalAngle, float thickness, const ShapeTexture& texture, Mesh& mesh) {
    // The rotation is in the ring here too, so Finish gets only the offset and the scale.
    Ring ring({radiusX, radiusY}, Steps(resolution), placement.rotation, totalAngle, thickness);
    ShapeMesh& shape = ShapeMesh::Start();
    for (int step = 0; step <= ring.steps; ++step) {
        Vector2 direction = ring.Direction(step);
        shape.Add(ring.inner * direction);
        shape.Add(ring.outer * direction);
    }
    // Open, as the pairs run from step 0 to the last step: a full turn ends on a repeat of the
    // first pair, and a part of one must keep its gap.
    shape.AddStrip(false);
    shape.Finish(
        color, {placement.offset, placement.scale}, texture, Centered(2 * radiusX, 2 * radiusY), mesh);
}

void GameMeshCreator::CreateTriangleMesh(
    Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh) {
    FillArcMesh(Arc::Polygon(3), color, placement, texture, mesh);
}

void GameMeshCreator::CreateRightTriangleMesh(
    Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh) {
    FillFanMesh(UNIT, color, placement, texture, mesh, [](Path& points) {
        points.assign(RIGHT_TRIANGLE.begin(), RIGHT_TRIANGLE.end());
    });
}

void GameMeshCreator::CreateRegularPolygonMesh(
    Color color, const ShapePlacement& placement, int corners, const ShapeTexture& texture, Mesh& mesh) {
    FillArcMesh(Arc::Polygon(Steps(corners)), color, placement, texture, mesh);
}

void GameMeshCreator::CreateStarMesh(
    Color color, const ShapePlacement& placement, float thickness, int corners, const ShapeTexture& texture,
    Mesh& mesh) {
    FillArcMesh(Arc::Star(Steps(corners), thickness), color, placement, texture, mesh);
}

void GameMeshCreator::CreateCrossMesh(
    Color color, const ShapePlacement& placement, float width, float height, float thickness,
    const ShapeTexture& texture, Mesh& mesh) {
    ShapeMesh& shape = ShapeMesh::Start();
    // The cross is not convex, but its centre sees every corner, so a fan from there covers it
    // without overlap.
    shape.Add({0, 0});
    AddCross(width, height, thickness, shape.vertices);
    shape.AddFan(true);
    shape.Finish(color, placement, texture, Centered(width, height), mesh);
}

void GameMeshCreator::CreateHeartMesh(
    Color color, const ShapePlacement& placement, int resolution, const ShapeTexture& texture, Mesh& mesh) {
    FillFanMesh(
        UNIT, color, placement, texture, mesh, [&](Path& points) { AddHeart(Steps(resolution), points); });
}

void GameMeshCreator::CreateMoonMesh(
    Color color, const ShapePlacement& placement, float innerCircleRadius, float innerCircleOffset,
    int resolution, const ShapeTexture& texture, Mesh& mesh) {
    // One step would give only the two tips and no triangle, so at least 2 are taken.
    Moon moon(innerCircleRadius, innerCircleOffset, std::max(Steps(resolution), 2));
    ShapeMesh& shape = ShapeMesh::Start();
    shape.Add(moon.Outer(0));
    for (int step = 1; step < moon.steps; ++step) {
        // Between the tips, inner points get the odd indexes and outer ones the even. Three steps
        // give 0 for the upper tip, 1 to 4 for two pairs and 5 for the lower tip.
        shape.Add(moon.Inner(step));
        shape.Add(moon.Outer(step));
    }
    shape.Add(moon.Outer(moon.steps));
    // A triangle at each tip and quads between them.
    int32_t last = 2 * moon.steps - 1;
    shape.AddTriangle(0, 2, 1);
    // m is the outer point at the far end of a quad. With three steps, last is 5 and the loop runs
    // once, for m = 4: triangles 1, 2, 4 and 4, 3, 1. With two steps there is no quad, just the
    // triangles at the tips.
    for (int32_t m = 4; m < last; m += 2) {
        shape.AddTriangle(m - 3, m - 2, m);
        shape.AddTriangle(m, m - 1, m - 3);
    }
    shape.AddTriangle(last - 2, last - 1, last);
    shape.Finish(color, placement, texture, UNIT, mesh);
}

void GameMeshCreator::CreateRhombusMesh(
    Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh) {
    // The split runs from the lower tip to the upper one, along the longer diagonal. The frame is
    // the whole unit box, twice as wide as the figure.
    FillQuadMesh(UNIT, color, placement, texture, mesh, RHOMBUS);
}

void GameMeshCreator::CreateDropMesh(
    Color color, const ShapePlacement& placement, int resolution, const ShapeTexture& texture, Mesh& mesh) {
    FillFanMesh(
        UNIT, color, placement, texture, mesh, [&](Path& points) { AddDrop(Steps(resolution), points); });
}

void GameMeshCreator::CreateSlopeMesh(
    Color color, const ShapePlacement& placement, int resolution, const ShapeTexture& texture, Mesh& mesh) {
    FillFanMesh(
        UNIT, color, placement, texture, mesh, [&](Path& points) { AddSlope(Steps(resolution), points); });
}

void GameMeshCreator::CreateTrapezoidMesh(
    Color color, const ShapePlacement& placement, float thickness, const ShapeTexture& texture, Mesh& mesh) {
    std::array<Vector2, 4> corners{
        {{-0.5f, -0.3f}, {0.5f, -0.3f}, {thickness / 2, 0.3f}, {-thickness / 2, 0.3f}}};
    // The frame fits the lower side and the height of 0.6; a thickness above 1 makes the upper
    // side reach beyond it.
    FillQuadMesh(Centered(1, 0.6f), color, placement, texture, mesh, corners);
}

}
