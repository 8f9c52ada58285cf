// What a physics world keeps between steps. Only files of this room include it.
#pragma once

#include <box2d/b2_body.h>
#include <box2d/b2_fixture.h>
#include <box2d/b2_world.h>
#include <box2d/b2_world_callbacks.h>

#include <memory>
#include <utility>
#include <vector>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

struct PhysicsState final : b2ContactFilter {
    // All bodies or all colliders of the world, and those that the next step looks at.
    template <class Member>
    struct MemberList {
        std::vector<Member*> all, noted;

        void Add(Member& member);
        void Remove(Member& member);
        void Note(Member& member);
        // Goes through what was noted, in the order of the making: the library's results hang on the order in
        // which it is told things. More may be noted on the way.
        template <class Visit>
        void VisitNoted(Visit&& visit);
    };

    explicit PhysicsState(PhysicsWorld& owner) : owner(owner) {}

    void MakeWorld();
    void Rebuild();
    void Clear();  // lets all members go

    // Members are the bodies and colliders that are switched on below the world.
    void Join(Body& body);
    void Join(Collider& collider);
    void Leave(Body& body);
    void Leave(Collider& collider);

    // Before the solve: what was noted.
    void TakeOver();
    void TakeOver(Body& body);
    void TakeOver(Collider& collider);
    void BuildShape(Collider& collider, b2Body& host, const Matrix& toHost);
    void AddGround();
    void DropIfEmpty(b2Body& oldGround);
    template <class Member>
    bool HasLeft(Member& member);                // its object stands in another world now
    Body* FindBody(const Object* object) const;  // at or above it

    // Around both, in Sides.cpp: what falls is kept on its side of the lines that move, as far as may be.
    void NoteSides();
    void NoteSides(Body& body);
    void KeepSides();
    void FindPressed();
    template <class Visit>
    void VisitSides(Visit&& visit) const;

    // After the solve: objects go where their bodies went.
    void LeadObjects();
    void Lead(Body& body);

    // Then what touches, in the order of the making, is compared with what touched in the last step and told.
    void GatherTouches();
    void GatherKinematicTouches(Body& body);
    void AddTouch(
        b2Fixture& a, int childA, b2Fixture& b, int childB, int pointCount, const b2WorldManifold& touch);
    void UpdatePairs();
    void TellPairs();

    // Calls `visit(fixture, child)` for every fixture in the world that overlaps this one, until it gives
    // false.
    template <class Visit>
    void VisitOverlaps(b2Fixture& fixture, int child, Visit&& visit) const;

    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
    // Whether two such fixtures ever touch, whatever their layers.
    static bool DoRolesMeet(const b2Fixture& a, const b2Fixture& b);

    // Two fixtures that touch in this step. Pairs without a listener are left out.
    struct Touch {
        uint64_t pair;    // the orders of the two colliders, the older first
        uint64_t pieces;  // which of their pieces
        Collider *older, *newer;
        int firstPoint, pointCount;  // normals point to the newer collider
    };
    // Two colliders that touch, or did in the last step.
    struct Pair {
        uint64_t pair;
        uint32_t sessions;  // how often the two were switched on: when it changes, they parted in between
        ContactPhase phase;
        bool isTrigger, toldOlder, toldNewer;
        Ref<Collider> older, newer;
        int firstPoint, pointCount;

        bool IsKnown() const { return phase != ContactPhase::EXIT && (toldOlder || toldNewer); }
    };
    bool Tell(const Pair& pair, bool toOlder);  // false: there was no listener
    bool Tell(const Pair& pair, bool toOlder, Object& receiver);

    // On which side of an edge the piece of a falling body is.
    struct Side {
        Collider* line;
        uint16_t lineIndex;  // among its fixtures
        int edge;
        b2Vec2 reading;  // of the edge's ruler, for the piece's middle
        Body* body;
        b2Vec2 middle;  // in the body's space
        float radius;
        bool touches;
        b2Vec2 normal;  // from the edge to the piece
        bool isMirrored;
    };
    static bool IsMirrored(const Collider& line);

    PhysicsWorld& owner;
    std::unique_ptr<b2World> world;
    // Carries the colliders that stand alone and still. There are several, of which this one takes more: the
    // library looks through all shapes of a body to remove one.
    b2Body* ground = nullptr;
    int onGround = 0;  // how many it took
    MemberList<Body> bodies;
    MemberList<Collider> colliders;
    Body* leading = nullptr;  // the body whose object is being moved to it
    uint32_t step = 0;
    bool isStepping = false;

    std::vector<Side> sides;
    std::vector<Touch> touches;
    std::vector<Pair> pairs, lastPairs;
    std::vector<ContactPoint> touchPoints, points;  // as found; in the order of the pairs
    std::vector<b2Vec2> shapePoints;
    std::vector<Collider*> found;
    b2BlockAllocator allocator;
};

// Numbers bodies and colliders in the order in which they are made.
uint32_t NextPhysicsOrder();

template <class Member>
void PhysicsState::MemberList<Member>::Note(Member& member) {
    if (std::exchange(member.isNoted, true)) return;
    noted.push_back(&member);
}

inline Collider* ColliderOf(const b2Fixture& fixture) {
    return reinterpret_cast<Collider*>(const_cast<b2Fixture&>(fixture).GetUserData().pointer);
}
inline FixtureRole RoleOf(const b2Fixture& fixture) {
    return static_cast<FixtureRole>(fixture.GetFilterData().categoryBits);
}

template <class Visit>
void PhysicsState::VisitOverlaps(b2Fixture& fixture, int child, Visit&& visit) const {
    struct Query {
        bool QueryCallback(int32 proxy) {
            auto* found = static_cast<b2FixtureProxy*>(broadPhase.GetUserData(proxy));
            b2Fixture& other = *found->fixture;
            if (&other == &fixture || RoleOf(other) == FixtureRole::OUTLINE) return true;
            bool overlaps = b2TestOverlap(
                fixture.GetShape(), child, other.GetShape(), found->childIndex, place,
                other.GetBody()->GetTransform());
            return !overlaps || visit(other, found->childIndex);
        }
        const b2BroadPhase& broadPhase;
        b2Fixture& fixture;
        int child;
        const b2Transform& place;
        Visit& visit;
    };
    if (RoleOf(fixture) == FixtureRole::OUTLINE) return;  // the pieces inside tell the same
    const b2Transform& place = fixture.GetBody()->GetTransform();
    b2AABB box;
    fixture.GetShape()->ComputeAABB(&box, place, child);
    const b2BroadPhase& broadPhase = world->GetContactManager().m_broadPhase;
    Query query{broadPhase, fixture, child, place, visit};
    broadPhase.Query(&query, box);
}

}
