/*
 * Turns circles, convex pieces and edges into fixtures on one body. Corners go through the matrix
 * into metres in a borrowed scratch buffer, where those too close together fall out. What is left
 * goes through one method, which reshapes the fixture at the same place in the list or, if that
 * can't be done, destroys it with all after it and makes a new one. Reuse therefore depends on
 * shapes coming in the same order each time. Finish has to follow the last shape, to drop
 * leftovers and tell the library of changes.
 */
#include "engine/physics/ShapeBuilder.h"

#include <box2d/b2_body.h>
#include <box2d/b2_chain_shape.h>
#include <box2d/b2_circle_shape.h>
#include <box2d/b2_fixture.h>
#include <box2d/b2_polygon_shape.h>

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/physics/Units.h"

namespace Brastel {

namespace {

// In metres. The library demands more than its slop between the corners of an edge.
constexpr float LEAST_DISTANCE = 1.2f * b2_linearSlop;
constexpr float LEAST_AREA = LEAST_DISTANCE * LEAST_DISTANCE;
constexpr float MOST_FRICTION = 1e6f;  // what the library multiplies must stay finite

// Adds up a fan of triangles from the first point. Counterclockwise corners give a positive area,
// clockwise ones a negative: (0,0), (2,0), (2,1) give 1, and -1 in reverse. Fewer than three
// points give 0.
float AreaOf(std::span<const b2Vec2> points) {
    float area = 0;
    for (size_t n = 2; n < points.size(); ++n) {
        area += 0.5f * b2Cross(points[n - 1] - points[0], points[n] - points[0]);
    }
    return area;
}

// Whether all points lie on one line, as far as the library can tell.
bool IsFlat(std::span<const b2Vec2> points) {
    auto distance = [&](const b2Vec2& p) { return b2DistanceSquared(points[0], p); };
    // The farthest point gives the direction that rounding disturbs least. There must be at least
    // one point; the caller has made sure of three.
    b2Vec2 along = *std::ranges::max_element(points, {}, distance) - points[0];
    along.Normalize();
    return std::ranges::all_of(
        points, [&](const b2Vec2& p) { return b2Abs(b2Cross(along, p - points[0])) < LEAST_DISTANCE; });
}

// Writes a shape into a fixture that holds one of its kind. False: it doesn't.
bool TakeOver(b2Fixture& fixture, const b2FixtureDef& definition) {
    const b2Shape& source = *definition.shape;
    b2Shape& target = *fixture.GetShape();
    // The role is compared through the category bits. The mask bits need no look: they hold the
    // fixture's index, and only the fixture at that same index is offered here.
    if (target.GetType() != source.GetType() || fixture.IsSensor() != definition.isSensor ||
        fixture.GetFriction() != definition.friction || fixture.GetDensity() != definition.density ||
        fixture.GetFilterData().categoryBits != definition.filter.categoryBits)
        return false;
    if (source.GetType() == b2Shape::e_circle) {
        static_cast<b2CircleShape&>(target) = static_cast<const b2CircleShape&>(source);
    } else if (source.GetType() == b2Shape::e_polygon) {
        static_cast<b2PolygonShape&>(target) = static_cast<const b2PolygonShape&>(source);
    } else {
        // A chain owns its corners through a pointer, so assigning it like the others would leave
        // two owners. The array was made for its own count, and only an equal count fits.
        const auto& from = static_cast<const b2ChainShape&>(source);
        auto& to = static_cast<b2ChainShape&>(target);
        if (to.m_count != from.m_count) return false;
        std::copy_n(from.m_vertices, from.m_count, to.m_vertices);
        to.m_prevVertex = from.m_prevVertex;
        to.m_nextVertex = from.m_nextVertex;
    }
    return true;
}

}

ShapeBuilder::ShapeBuilder(
    Collider& collider, b2Body& body, const Matrix& toBody, std::vector<b2Fixture*>& fixtures,
    std::vector<b2Vec2>& scratch)
    : collider(collider), body(body), toBody(toBody), fixtures(fixtures), points(scratch) {}

const char* ShapeBuilder::Problem() const {
    if (isOutOfRange) return "its shape is not finite or too far out";
    // This product is the factor by which areas grow. It is 0 when an axis is scaled to 0 or both
    // lie on one line.
    bool isCollapsed = Cross(toBody.xAxis.XY(), toBody.yAxis.XY()) == 0;
    return used == 0 && wasAsked && !isCollapsed ? "its shape has no area" : nullptr;
}

void ShapeBuilder::Transform(std::span<const Vector2> source) {
    wasAsked = true;
    points.clear();
    for (Vector2 point : source) {
        Vector2 p = toBody.Point(point);
        // NaN fails this test too. One bad corner empties the whole list, which the callers then
        // drop as having no area or too few corners.
        if (!IsInWorld(p)) {
            isOutOfRange = true;
            points.clear();
            return;
        }
        b2Vec2 corner = ToMeters(p);
        // Measured from the last corner kept, not the last one seen, so tiny steps add up: of
        // corners at 0, 0.004 and 0.008 m the second goes and the third stays.
        if (points.empty() || b2Distance(corner, points.back()) > LEAST_DISTANCE) points.push_back(corner);
    }
    // The outline is closed, so its last corner is a neighbour of its first.
    while (points.size() > 1 && b2Distance(points.front(), points.back()) <= LEAST_DISTANCE)
        points.pop_back();
}

void ShapeBuilder::DropFineCorners() {
    const auto distance = [](const b2Vec2& p, const b2Vec2& from, const b2Vec2& to) {
        const b2Vec2 way = to - from;
        return b2Distance(p, from + b2Clamp(b2Dot(p - from, way) / way.LengthSquared(), 0.0f, 1.0f) * way);
    };
    size_t kept = 1, last = 0;
    for (size_t n = 1; n < points.size(); ++n) {
        // Without this corner the edge would go on to the next one.
        const b2Vec2 from = points[last], to = points[(n + 1) % points.size()];
        // Looks at every corner skipped since the last one kept, not just the newest, or small
        // errors would add up along a gentle curve. Between (0,0) and (2,0) a corner at (1,0.001)
        // goes, being 0.001 m off the edge.
        const auto skipped = std::span(points).subspan(last + 1, n - last);
        if (std::ranges::all_of(
                skipped, [&](const b2Vec2& p) { return distance(p, from, to) < b2_linearSlop; }))
            continue;
        last = n;
        // Writing never overtakes reading, and the first corner stays where it is, so the corners
        // still to be compared are intact.
        points[kept++] = points[n];
    }
    points.resize(kept);
}

void ShapeBuilder::Add(const b2Shape& shape, FixtureRole role) {
    b2FixtureDef definition;
    definition.shape = &shape;
    definition.userData.pointer = reinterpret_cast<uintptr_t>(&collider);
    definition.friction =
        std::isfinite(collider.Friction()) ? std::clamp(collider.Friction(), 0.0f, MOST_FRICTION) : 0;
    definition.isSensor = collider.IsTrigger();
    // Edges enclose no mass of their own, and a trigger must not weigh down its body.
    bool hasMass = !collider.IsTrigger() && (role == FixtureRole::WHOLE || role == FixtureRole::INSIDE);
    if (shape.GetType() == b2Shape::e_polygon) {
        // Rounding may leave no area to a very long sliver, and the library would stop the program.
        const auto& polygon = static_cast<const b2PolygonShape&>(shape);
        hasMass &= AreaOf({polygon.m_vertices, size_t(polygon.m_count)}) > b2_epsilon;
    }
    definition.density = hasMass ? 1.0f : 0.0f;
    // Our own filter reads these: the role, and the fixture's place in its collider.
    definition.filter.categoryBits = static_cast<uint16_t>(role);
    definition.filter.maskBits = static_cast<uint16_t>(used);
    if (used < fixtures.size() && TakeOver(*fixtures[used], definition)) {
        wasReshaped = true;
    } else {
        // Everything from here on goes, so that the new fixture lands at the index its mask bits
        // name. If the second of three doesn't fit, the second and third are destroyed.
        Cut(used);
        fixtures.push_back(body.CreateFixture(&definition));
    }
    ++used;
}

void ShapeBuilder::Cut(size_t count) {
    while (fixtures.size() > count) {
        body.DestroyFixture(fixtures.back());
        fixtures.pop_back();
    }
}

void ShapeBuilder::Finish() {
    Cut(used);
    // Making or destroying a fixture updates the body by itself; only shapes overwritten in place
    // need the steps below.
    if (!wasReshaped) return;
    // Tells the library of the new bounds and masses.
    body.SetTransform(body.GetPosition(), body.GetAngle());
    body.ResetMassData();
    Anchor::Wake(body);
}

float ShapeBuilder::Scale() const { return std::max(toBody.xAxis.XY().Length(), toBody.yAxis.XY().Length()); }

void ShapeBuilder::AddCircle(Vector2 center, float radius) {
    wasAsked = true;
    Vector2 place = toBody.Point(center);
    float worldRadius = std::abs(radius) * Scale();
    // Put as "not within" so that a NaN radius counts as out of range.
    if (!IsInWorld(place) || !(worldRadius <= WORLD_LIMIT)) {
        isOutOfRange = true;
        return;
    }
    b2CircleShape circle;
    circle.m_p = ToMeters(place);
    // A radius of 2 under scales of 1 and 3 becomes 6 units, which is 3 m.
    circle.m_radius = worldRadius * METERS_PER_UNIT;
    if (circle.m_radius > LEAST_DISTANCE) Add(circle, FixtureRole::WHOLE);
}

void ShapeBuilder::AddConvex(std::span<const Vector2> corners, FixtureRole role) {
    Transform(corners);
    float area = AreaOf(points);
    // Also ends here when no corners are left, as their area is 0.
    if (b2Abs(area) < LEAST_AREA) return;
    if (area < 0) std::ranges::reverse(points);  // mirrored

    // Filled in by hand: the library's own way sorts the corners anew and stops the program over slivers.
    b2PolygonShape polygon;
    polygon.m_count = static_cast<int32>(points.size());
    for (int32 n = 0; n < polygon.m_count; ++n) {
        polygon.m_vertices[n] = points[n];
        // Turns the edge a quarter clockwise, which points outwards on a counterclockwise polygon:
        // the bottom edge (1,0) gives (0,-1).
        polygon.m_normals[n] = b2Cross(points[(n + 1) % polygon.m_count] - points[n], 1.0f);
        polygon.m_normals[n].Normalize();
        if (n < 2) continue;
        // The triangle's share of the whole area weighs its own middle, measured from the first
        // corner to keep the numbers small. For a unit square the two halves add (1/3,1/6) and
        // (1/6,1/3), which makes (0.5,0.5).
        float part = 0.5f * b2Cross(points[n - 1] - points[0], points[n] - points[0]) / b2Abs(area);
        polygon.m_centroid += part / 3 * (points[n - 1] - points[0] + points[n] - points[0]);
    }
    polygon.m_centroid += points[0];
    Add(polygon, role);
}

void ShapeBuilder::AddEdge(std::span<const Vector2> edge, FixtureRole role) {
    Transform(edge);
    // What falls may come to lie on many others, and every edge is watched beside every piece of theirs.
    if (role == FixtureRole::OUTLINE && body.GetType() == b2_dynamicBody) DropFineCorners();
    if (points.size() < 3 || IsFlat(points)) return;
    // The outside is to the right.
    if (role == FixtureRole::OUTLINE && Cross(toBody.xAxis.XY(), toBody.yAxis.XY()) < 0)
        std::ranges::reverse(points);
    // Closes the loop by repeating the first corner, so a square has five. The neighbours set
    // below reach across that seam, so that nothing catches on it.
    points.push_back(points.front());

    b2ChainShape chain;
    chain.m_vertices = points.data();  // lent: the fixture takes a copy
    chain.m_count = static_cast<int32>(points.size());
    chain.m_prevVertex = points[points.size() - 2];
    chain.m_nextVertex = points[1];
    Add(chain, role);
    // Takes the loan back: the chain's destructor would otherwise free the scratch buffer's
    // memory.
    chain.m_vertices = nullptr;
}

void ShapeBuilder::AddShape(const ConvexShape& shape) {
    // A shape with neither pieces nor outlines calls nothing below, yet Problem should still
    // report it.
    wasAsked = true;
    // A trigger stops nobody, so nothing can catch on the seams between its pieces and it needs no
    // outline.
    bool isWhole = shape.PieceCount() == 1 || collider.IsTrigger();
    if (!isWhole) {
        for (const Path& outline : shape.Outlines()) AddEdge(outline, FixtureRole::OUTLINE);
    }
    for (int n = 0; n < shape.PieceCount(); ++n) {
        AddConvex(shape.Piece(n), isWhole ? FixtureRole::WHOLE : FixtureRole::INSIDE);
    }
}

}
