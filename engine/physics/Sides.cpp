// What falls stays on its side of every line.
//
// The library stops at a line whatever moves by itself. But ground is put from place to place: its lines
// would go past those who stand on it and catch them inside, and leave behind those who are in a room. So a
// line that moves takes along what it meets. What gets to the other side all the same was pressed there.
#include <box2d/b2_chain_shape.h>
#include <box2d/b2_circle_shape.h>
#include <box2d/b2_contact.h>
#include <box2d/b2_edge_shape.h>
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

b2Vec2 MiddleOf(const b2Fixture& piece) {
    const b2Shape& shape = *piece.GetShape();
    return b2Mul(
        piece.GetBody()->GetTransform(), shape.GetType() == b2Shape::e_circle
                                             ? static_cast<const b2CircleShape&>(shape).m_p
                                             : static_cast<const b2PolygonShape&>(shape).m_centroid);
}

// From its middle to its nearest side.
float RadiusOf(const b2Fixture& piece) {
    if (piece.GetType() == b2Shape::e_circle) return piece.GetShape()->m_radius;
    const auto& polygon = static_cast<const b2PolygonShape&>(*piece.GetShape());
    float radius = b2_maxFloat;
    for (int n = 0; n < polygon.m_count; ++n) {
        radius = std::min(radius, b2Dot(polygon.m_normals[n], polygon.m_vertices[n] - polygon.m_centroid));
    }
    return radius;
}

// An edge of a line, to tell places by it: x along it, from 0 to 1, y in metres to its right.
struct Ruler {
    Ruler(const b2Fixture& line, int child) {
        b2EdgeShape edge;
        static_cast<const b2ChainShape*>(line.GetShape())->GetChildEdge(&edge, child);
        const b2Transform& place = line.GetBody()->GetTransform();
        start = b2Mul(place, edge.m_vertex1);
        way = b2Mul(place, edge.m_vertex2) - start;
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
    surroundings.clear();
    const bool standsStill = colliders.noted.empty() &&
                             std::ranges::all_of(bodies.noted, [](const Body* b) { return b->dynamic; });
    for (Body* body : bodies.all) {
        body->watched = body->pressed = false;
        if (!body->dynamic || !body->simulated || !body->anchor.body) continue;
        // Where the game has put it since the last step, if that is near.
        const b2Vec2 place = ToMeters(body->object->Position().XY()),
                     way = place - body->anchor.body->GetPosition();
        if (!IsNear(way)) continue;
        body->watched = !isFirstStep && !body->colliders.empty() && body->object->HearsContacts();
        if (body->watched) FindSurroundings(*body, place, surroundings);
        if (standsStill) continue;  // all the ground
        for (b2ContactEdge* edge = body->anchor.body->GetContactList(); edge; edge = edge->next) {
            if (edge->other->GetType() == b2_dynamicBody) continue;
            const b2Contact& contact = *edge->contact;
            const b2Fixture &line = *contact.GetFixtureA(), &piece = *contact.GetFixtureB();
            if (line.GetType() != b2Shape::e_chain || line.GetBody() != edge->other || line.IsSensor() ||
                piece.IsSensor())
                continue;
            const Ruler ruler(line, contact.GetChildIndexA());
            const b2Vec2 last = ruler.Read(MiddleOf(piece)), next = ruler.Read(MiddleOf(piece) + way);
            const bool isNudged = way.LengthSquared() < NUDGE * NUDGE && ruler.IsMet(last, next, 0);
            const b2Vec2& reading = isNudged ? last : next;  // nobody gets through by that
            if (reading.y < 0 && RoleOf(line) == FixtureRole::OUTLINE) continue;  // it is on its way out
            b2WorldManifold touch;
            touch.normal = reading.y > 0 ? ruler.right : -ruler.right;
            const bool touches = contact.GetManifold()->pointCount > 0;
            if (touches) contact.GetWorldManifold(&touch);
            sides.push_back(
                {ColliderOf(line), ColliderOf(piece), line.GetFilterData().maskBits,
                 piece.GetFilterData().maskBits, contact.GetChildIndexA(), touches, reading, touch.normal});
        }
    }
    isFirstStep = false;
}

template <class Visit>
void PhysicsState::VisitSides(Visit&& visit) {
    for (const Side& side : sides) {
        if (side.lineIndex >= side.line->fixtures.size() || side.pieceIndex >= side.piece->fixtures.size())
            continue;
        const b2Fixture &line = *side.line->fixtures[side.lineIndex],
                        &piece = *side.piece->fixtures[side.pieceIndex];
        if (line.GetType() != b2Shape::e_chain || side.edge >= line.GetShape()->GetChildCount()) continue;
        const Ruler ruler(line, side.edge);
        const b2Vec2 middle = MiddleOf(piece), way = ruler.Point(side.reading) - middle;
        if (!IsNear(way)) continue;
        visit(side, *side.piece->body, way, [&](float radius) {
            return ruler.IsMet(side.reading, ruler.Read(middle), radius);
        });
    }
}

void PhysicsState::KeepSides() {
    VisitSides([](const Side& side, Body& body, const b2Vec2& way, auto&& isMet) {
        const float push = b2Dot(way, side.normal);
        if (push < LEAST_PUSH || !(side.touches || isMet(RadiusOf(*side.piece->fixtures[side.pieceIndex]))))
            return;
        b2Body& solid = *body.anchor.body;
        solid.SetTransform(solid.GetPosition() + push * side.normal, solid.GetAngle());
        solid.SetAwake(true);
    });
}

void PhysicsState::FindSurroundings(Body& body, const b2Vec2& place, Surroundings& found) const {
    struct Query {
        bool QueryCallback(int32 proxy) {
            const auto& edge = *static_cast<b2FixtureProxy*>(broadPhase.GetUserData(proxy));
            const b2Fixture& line = *edge.fixture;
            const Collider& collider = *ColliderOf(line);
            if (line.GetType() != b2Shape::e_chain || line.GetBody()->GetType() == b2_dynamicBody ||
                line.IsSensor() || !owner.DoLayersMeet(body.colliders[0]->layer, collider.layer))
                return true;
            const b2Vec2* corners = static_cast<const b2ChainShape*>(line.GetShape())->m_vertices;
            const b2Transform& at = line.GetBody()->GetTransform();
            const b2Vec2 a = b2Mul(at, corners[edge.childIndex]), b = b2Mul(at, corners[edge.childIndex + 1]);
            if ((a.x > place.x) == (b.x > place.x) ||
                a.y + (b.y - a.y) * (place.x - a.x) / (b.x - a.x) < place.y)
                return true;
            const std::pair<Body*, const Object*> around(&body, collider.object);
            if (std::erase(found, around) == 0) found.push_back(around);
            return true;
        }
        const PhysicsWorld& owner;
        const b2BroadPhase& broadPhase;
        Body& body;
        const b2Vec2& place;
        Surroundings& found;
    };
    const b2BroadPhase& broadPhase = world->GetContactManager().m_broadPhase;
    Query query{owner, broadPhase, body, place, found};
    broadPhase.Query(&query, {place, {place.x, WORLD_LIMIT}});
}

void PhysicsState::FindPressed() {
    VisitSides([](const Side&, Body& body, const b2Vec2&, auto&& isMet) { body.pressed |= isMet(0); });
    // Ground can also have come too fast for that, or out of nowhere.
    newSurroundings.clear();
    for (Body* body : bodies.all) {
        if (body->watched) FindSurroundings(*body, body->anchor.body->GetPosition(), newSurroundings);
    }
    for (const auto& around : newSurroundings) {
        around.first->pressed |= std::ranges::find(surroundings, around) == surroundings.end();
    }
}

}
