// What falls stays on its side of every line.
//
// The library stops at a line whatever moves by itself. But ground is put from place to place: its lines
// would go past those who stand on it and catch them inside, and leave behind those who are in a room. So a
// line that moves takes along what it meets. What gets to the other side all the same was pressed there.
#include <box2d/b2_chain_shape.h>
#include <box2d/b2_circle_shape.h>
#include <box2d/b2_contact.h>
#include <box2d/b2_polygon_shape.h>

#include <algorithm>

#include "engine/physics/PhysicsState.h"
#include "engine/physics/Units.h"

namespace Brastel {

namespace {

// In metres. What is farther away after a step has not come by the way between.
constexpr float FARTHEST_WAY = 1;
constexpr float LEAST_PUSH = 1e-5f;
constexpr float NUDGE = 0.1f;  // such as a jump begins with

bool IsNear(const b2Vec2& way) { return way.LengthSquared() < FARTHEST_WAY * FARTHEST_WAY; }  // not for NaN

b2Vec2 MiddleOf(const b2Shape& piece) {
    return piece.GetType() == b2Shape::e_circle ? static_cast<const b2CircleShape&>(piece).m_p
                                                : static_cast<const b2PolygonShape&>(piece).m_centroid;
}

// From its middle to its nearest side.
float RadiusOf(const b2Shape& piece) {
    if (piece.GetType() == b2Shape::e_circle) return piece.m_radius;
    const auto& polygon = static_cast<const b2PolygonShape&>(piece);
    float radius = b2_maxFloat;
    for (int n = 0; n < polygon.m_count; ++n) {
        radius = std::min(radius, b2Dot(polygon.m_normals[n], polygon.m_vertices[n] - polygon.m_centroid));
    }
    return radius;
}

// An edge of a line, to tell places by it: x along it, from 0 to 1, y in metres to its right.
struct Ruler {
    Ruler(const b2Fixture& line, int edge) {
        const b2Vec2* corners = static_cast<const b2ChainShape*>(line.GetShape())->m_vertices + edge;
        const b2Transform& place = line.GetBody()->GetTransform();
        start = b2Mul(place, corners[0]);
        way = b2Mul(place, corners[1]) - start;
        right = b2Cross(way, 1 / way.Length());
    }
    b2Vec2 Read(const b2Vec2& point) const {
        return {b2Dot(point - start, way) / way.LengthSquared(), b2Dot(point - start, right)};
    }
    b2Vec2 Point(const b2Vec2& reading) const { return start + reading.x * way + reading.y * right; }

    // Whether something of that radius has met the edge, or gone past it, on its way between two readings.
    bool IsMet(const b2Vec2& from, const b2Vec2& to, float radius) const {
        const float side = from.y > 0 ? 1.0f : -1.0f, meeting = std::min(side * from.y, radius);
        if (side * to.y >= meeting) return false;
        const float x = from.x + (to.x - from.x) * (side * from.y - meeting) / (side * (from.y - to.y));
        const float beside = radius / way.Length();
        return x >= -beside && x <= 1 + beside;
    }

    b2Vec2 start, way, right;
};

}

void PhysicsState::NoteSides() {
    sides.clear();
    const bool standsStill = colliders.noted.empty() && std::ranges::all_of(bodies.noted, &Body::dynamic);
    for (Body* body : bodies.all) {
        body->pressed = false;
        if (!standsStill && body->dynamic && body->simulated && body->anchor.body) NoteSides(*body);
    }
}

void PhysicsState::NoteSides(Body& body) {
    const b2Body& solid = *body.anchor.body;
    // Where the game has put it since the last step, if that is near.
    const b2Vec2 way = ToMeters(body.object->Position().XY()) - solid.GetPosition();
    if (!IsNear(way)) return;
    for (const b2ContactEdge* found = solid.GetContactList(); found; found = found->next) {
        const b2Contact& contact = *found->contact;
        const b2Fixture &line = *contact.GetFixtureA(), &piece = *contact.GetFixtureB();
        if (line.GetType() != b2Shape::e_chain || line.GetBody() != found->other || line.IsSensor() ||
            piece.IsSensor() || found->other->GetType() == b2_dynamicBody)
            continue;
        const int edge = contact.GetChildIndexA();
        const Ruler ruler(line, edge);
        const b2Vec2 middle = MiddleOf(*piece.GetShape()), place = solid.GetWorldPoint(middle);
        const b2Vec2 last = ruler.Read(place), next = ruler.Read(place + way);
        const bool isNudged = way.LengthSquared() < NUDGE * NUDGE && ruler.IsMet(last, next, 0);
        const b2Vec2& reading = isNudged ? last : next;                       // nobody gets through by that
        if (reading.y < 0 && RoleOf(line) == FixtureRole::OUTLINE) continue;  // it is on its way out
        b2WorldManifold touch;
        touch.normal = reading.y > 0 ? ruler.right : -ruler.right;
        const bool touches = contact.GetManifold()->pointCount > 0;
        if (touches) contact.GetWorldManifold(&touch);
        sides.push_back(
            {ColliderOf(line), line.GetFilterData().maskBits, edge, reading, &body, middle,
             RadiusOf(*piece.GetShape()), touches, touch.normal, IsMirrored(*ColliderOf(line))});
    }
}

bool PhysicsState::IsMirrored(const Collider& line) {
    return Cross(line.built.xAxis.XY(), line.built.yAxis.XY()) < 0;
}

// Calls `visit(side, way, isMet)` for those whose line and body are still there: the way leads to where the
// piece would be had it gone with the line, and `isMet(radius)` tells whether the two have met since. What
// was mirrored has other edges, and nobody gets to another side by that.
template <class Visit>
void PhysicsState::VisitSides(Visit&& visit) const {
    for (const Side& side : sides) {
        const std::vector<b2Fixture*>& lines = side.line->fixtures;
        if (!side.body->anchor.body || side.lineIndex >= lines.size()) continue;
        if (IsMirrored(*side.line) != side.isMirrored) continue;
        const b2Fixture& line = *lines[side.lineIndex];
        if (line.GetType() != b2Shape::e_chain || side.edge >= line.GetShape()->GetChildCount()) continue;
        const Ruler ruler(line, side.edge);
        const b2Vec2 place = side.body->anchor.body->GetWorldPoint(side.middle);
        const b2Vec2 way = ruler.Point(side.reading) - place;
        if (!IsNear(way)) continue;
        visit(side, way, [&](float radius) { return ruler.IsMet(side.reading, ruler.Read(place), radius); });
    }
}

void PhysicsState::KeepSides() {
    VisitSides([](const Side& side, const b2Vec2& way, auto&& isMet) {
        const float push = b2Dot(way, side.normal);
        if (push < LEAST_PUSH || !(side.touches || isMet(side.radius))) return;
        b2Body& solid = *side.body->anchor.body;
        solid.SetTransform(solid.GetPosition() + push * side.normal, solid.GetAngle());
        solid.SetAwake(true);
    });
}

void PhysicsState::FindPressed() {
    VisitSides([](const Side& side, const b2Vec2&, auto&& isMet) { side.body->pressed |= isMet(0); });
}

void PhysicsWorld::FindAround(Vector2 place, int layer, std::vector<Ref<Object>>& found) const {
    found.clear();
    if (!state->world || !IsInWorld(place)) return;
    // An odd number of edges is straight above.
    struct Query {
        bool QueryCallback(int32 proxy) {
            const auto& edge = *static_cast<b2FixtureProxy*>(broadPhase.GetUserData(proxy));
            const b2Fixture& line = *edge.fixture;
            if (line.GetType() != b2Shape::e_chain || line.IsSensor() ||
                line.GetBody()->GetType() == b2_dynamicBody ||
                !world.DoLayersMeet(layer, ColliderOf(line)->object->PhysicsLayer()))
                return true;
            const b2Vec2* corners = static_cast<const b2ChainShape*>(line.GetShape())->m_vertices;
            const b2Transform& at = line.GetBody()->GetTransform();
            const b2Vec2 a = b2Mul(at, corners[edge.childIndex]), b = b2Mul(at, corners[edge.childIndex + 1]);
            if ((a.x > place.x) == (b.x > place.x) ||
                a.y + (b.y - a.y) * (place.x - a.x) / (b.x - a.x) < place.y)
                return true;
            const Ref<Object> around = ColliderOf(line)->object;
            if (std::erase(found, around) == 0) found.push_back(around);
            return true;
        }
        const PhysicsWorld& world;
        const b2BroadPhase& broadPhase;
        const b2Vec2 place;
        int layer;
        std::vector<Ref<Object>>& found;
    };
    const b2BroadPhase& broadPhase = state->world->GetContactManager().m_broadPhase;
    Query query{*this, broadPhase, ToMeters(place), layer, found};
    broadPhase.Query(&query, {query.place, {query.place.x, WORLD_LIMIT}});
}

}
