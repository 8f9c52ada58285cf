// The library keeps a table of contact types for pairs of shapes; ours for chains takes the place of its own.
// The library compares an edge with what stands on its right. So ours turns an edge round when the other
// shape stands on its left, and leaves the corners to the library, which knows from an edge's neighbours
// which directions of a push are real.
#include "engine/physics/EdgeContact.h"

#include <box2d/b2_block_allocator.h>
#include <box2d/b2_body.h>
#include <box2d/b2_chain_shape.h>
#include <box2d/b2_circle_shape.h>
#include <box2d/b2_contact.h>
#include <box2d/b2_edge_shape.h>
#include <box2d/b2_fixture.h>
#include <box2d/b2_polygon_shape.h>

#include <new>
#include <utility>

#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

namespace {

// In metres a second: slower ones may be caught up by a figure that moves.
constexpr float JUMPING_SPEED = 5;

bool IsOnRight(const b2Vec2& from, const b2Vec2& to, const b2Vec2& point) {
    return b2Cross(to - from, point - from) <= 0;
}

// Turns the edge's solid side to the point. False: the point is on that side of the edge's line, but beyond a
// neighbouring edge, so it can't touch this one.
bool TurnTo(b2EdgeShape& edge, const b2Vec2& point) {
    if (!IsOnRight(edge.m_vertex1, edge.m_vertex2, point)) {
        std::swap(edge.m_vertex0, edge.m_vertex3);
        std::swap(edge.m_vertex1, edge.m_vertex2);
    }
    // In a corner that is hollow from there, the neighbour bounds the space as well.
    auto isOpen = [&](const b2Vec2& from, const b2Vec2& to, bool isHollow) {
        return !isHollow || IsOnRight(from, to, point);
    };
    return isOpen(
               edge.m_vertex0, edge.m_vertex1, IsOnRight(edge.m_vertex0, edge.m_vertex1, edge.m_vertex2)) &&
           isOpen(edge.m_vertex2, edge.m_vertex3, IsOnRight(edge.m_vertex1, edge.m_vertex2, edge.m_vertex3));
}

// In hollow corners the library takes no other push than the edge's own.
void MakeCornersHollow(b2EdgeShape& edge) {
    const b2Vec2 right = b2Cross(edge.m_vertex2 - edge.m_vertex1, 1.0f);
    edge.m_vertex0 = edge.m_vertex1 + right;
    edge.m_vertex3 = edge.m_vertex2 + right;
}

// Deeper than what touches.
bool IsInside(const b2PolygonShape& polygon, const b2Vec2& point) {
    for (int32 n = 0; n < polygon.m_count; ++n) {
        if (b2Dot(polygon.m_normals[n], point - polygon.m_vertices[n]) > -b2_polygonRadius) return false;
    }
    return true;
}

// How far the polygon has come over a corner of the edge, whose place is relative to it. 0: it hasn't.
float DepthBehind(const b2EdgeShape& edge, const b2Transform& place, const b2PolygonShape& polygon) {
    const b2Vec2 start = b2Mul(place, edge.m_vertex1), end = b2Mul(place, edge.m_vertex2);
    if (!IsInside(polygon, start) && !IsInside(polygon, end)) return 0;
    b2Vec2 out = b2Cross(end - start, 1.0f);
    out.Normalize();
    float depth = 0;
    for (int32 n = 0; n < polygon.m_count; ++n) {
        depth = b2Max(depth, b2Dot(out, start - polygon.m_vertices[n]));
    }
    return depth;
}

class ChainContact final : public b2Contact {
public:
    ChainContact(b2Fixture* chain, int32 edge, b2Fixture* other, int32 otherChild)
        : b2Contact(chain, edge, other, otherChild) {}

    void Evaluate(
        b2Manifold* manifold, const b2Transform& chainPlace, const b2Transform& otherPlace) override {
        manifold->pointCount = 0;
        b2EdgeShape edge;
        if (!GetEdge(m_indexA, chainPlace, otherPlace, edge)) return;
        const b2Shape* other = m_fixtureB->GetShape();
        if (other->GetType() == b2Shape::e_circle) {
            b2CollideEdgeAndCircle(
                manifold, &edge, chainPlace, static_cast<const b2CircleShape*>(other), otherPlace);
        } else {
            const auto& polygon = *static_cast<const b2PolygonShape*>(other);
            b2CollideEdgeAndPolygon(manifold, &edge, chainPlace, &polygon, otherPlace);
            if (manifold->pointCount > 0 || !IsSlippingIn(edge, chainPlace, polygon, otherPlace)) return;
            MakeCornersHollow(edge);
            b2CollideEdgeAndPolygon(manifold, &edge, chainPlace, &polygon, otherPlace);
        }
    }

    static void Register() {
        if (isRegistered) return;
        isRegistered = true;
        if (!s_initialized) InitializeRegisters();
        s_initialized = true;
        AddType(Make, Free, b2Shape::e_chain, b2Shape::e_circle);
        AddType(Make, Free, b2Shape::e_chain, b2Shape::e_polygon);
    }

    static bool FindTouch(
        b2Fixture& a, int childA, b2Fixture& b, int childB, b2BlockAllocator& allocator,
        b2WorldManifold& touch, int& pointCount);

private:
    // With its solid side to the other shape. False: that one can't touch it.
    bool GetEdge(
        int32 index, const b2Transform& chainPlace, const b2Transform& otherPlace, b2EdgeShape& edge) const {
        static_cast<const b2ChainShape*>(m_fixtureA->GetShape())->GetChildEdge(&edge, index);
        if (m_fixtureA->GetFilterData().categoryBits != static_cast<uint16_t>(FixtureRole::LOOP)) return true;
        const b2Shape* other = m_fixtureB->GetShape();
        const b2Vec2& center = other->GetType() == b2Shape::e_circle
                                   ? static_cast<const b2CircleShape*>(other)->m_p
                                   : static_cast<const b2PolygonShape*>(other)->m_centroid;
        return TurnTo(edge, b2MulT(chainPlace, b2Mul(otherPlace, center)));
    }

    // Whether a runner has come over a corner of the edge, say with the nudge of a jump, and no edge of the
    // line touches: the nearest way out may be a push that none of them gives. As long as one does, that push
    // is enough. Others beside it would throw back whoever jumps up a wall with round corners. When none
    // does, the edge pushes that they are least behind: several together would stop a jump. Who jumps out
    // needs no push: it would be ground, which ends the jump.
    bool IsSlippingIn(
        const b2EdgeShape& edge, const b2Transform& chainPlace, const b2PolygonShape& polygon,
        const b2Transform& otherPlace) const {
        if (m_fixtureA->GetBody()->GetType() == b2_dynamicBody || !m_fixtureB->GetBody()->IsFixedRotation())
            return false;
        b2Vec2 out = b2Mul(chainPlace.q, b2Cross(edge.m_vertex2 - edge.m_vertex1, 1.0f));
        out.Normalize();
        if (b2Dot(m_fixtureB->GetBody()->GetLinearVelocity(), out) > JUMPING_SPEED) return false;
        const b2Transform place = b2MulT(otherPlace, chainPlace);
        const float depth = DepthBehind(edge, place, polygon);
        if (depth == 0) return false;
        const b2Shape& chain = *m_fixtureA->GetShape();
        b2AABB around, room;
        polygon.ComputeAABB(&around, otherPlace, 0);
        for (int32 n = 0; n < chain.GetChildCount(); ++n) {
            chain.ComputeAABB(&room, chainPlace, n);
            b2EdgeShape other;
            if (!b2TestOverlap(around, room) || !GetEdge(n, chainPlace, otherPlace, other)) continue;
            b2Manifold touch;
            b2CollideEdgeAndPolygon(&touch, &other, chainPlace, &polygon, otherPlace);
            if (touch.pointCount > 0) return false;
            const float otherDepth = DepthBehind(other, place, polygon);
            if (otherDepth > 0 && (otherDepth < depth || (otherDepth == depth && n < m_indexA))) return false;
        }
        return true;
    }

    static b2Contact* Make(
        b2Fixture* chain, int32 edge, b2Fixture* other, int32 otherChild, b2BlockAllocator* allocator) {
        return new (allocator->Allocate(sizeof(ChainContact))) ChainContact(chain, edge, other, otherChild);
    }
    static void Free(b2Contact* contact, b2BlockAllocator* allocator) {
        static_cast<ChainContact*>(contact)->~ChainContact();
        allocator->Free(contact, sizeof(ChainContact));
    }

    static inline bool isRegistered = false;
};

// The table can only be used from within a contact type.
bool ChainContact::FindTouch(
    b2Fixture& a, int childA, b2Fixture& b, int childB, b2BlockAllocator& allocator, b2WorldManifold& touch,
    int& pointCount) {
    b2Contact* contact = Create(&a, childA, &b, childB, &allocator);
    if (!contact) return false;  // two edges
    const b2Transform& placeA = contact->GetFixtureA()->GetBody()->GetTransform();
    const b2Transform& placeB = contact->GetFixtureB()->GetBody()->GetTransform();
    b2Manifold manifold;
    contact->Evaluate(&manifold, placeA, placeB);
    touch.Initialize(
        &manifold, placeA, contact->GetFixtureA()->GetShape()->m_radius, placeB,
        contact->GetFixtureB()->GetShape()->m_radius);
    if (contact->GetFixtureA() != &a) touch.normal = -touch.normal;
    pointCount = manifold.pointCount;
    Destroy(contact, &allocator);
    return pointCount > 0;
}

}

void UseTwoSidedEdges() { ChainContact::Register(); }

bool FindTouch(
    b2Fixture& a, int childA, b2Fixture& b, int childB, b2BlockAllocator& allocator, b2WorldManifold& touch,
    int& pointCount) {
    return ChainContact::FindTouch(a, childA, b, childB, allocator, touch, pointCount);
}

}
