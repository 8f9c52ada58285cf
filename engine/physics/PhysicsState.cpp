/*
 * Keeps a Box2D world in step with the bodies and colliders below one object, and turns its
 * contacts into enter, stay and exit calls. Members that join or change are only noted; TakeOver,
 * before the solve, gives them library bodies and fixtures, bodies first, as a collider is built
 * on the body above it. After the solve LeadObjects carries places back to the objects.
 * GatherTouches then lists what touches, UpdatePairs compares that with the last step and
 * TellPairs calls the listeners, in this order. Rebuild throws the library's world away but keeps
 * the members; Clear lets both go.
 */
#include "engine/physics/PhysicsState.h"

#include <box2d/b2_contact.h>

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/physics/EdgeContact.h"
#include "engine/physics/Units.h"

namespace Brastel {

namespace {

// The count is looked at after a whole collider was added, so a ground may end above this: 60
// fixtures and then 10 more make 70.
constexpr int MOST_ON_GROUND = 64;
// The test is for more than this: a collider with 8 fixtures has few, one with 9 has many.
constexpr size_t MANY_PIECES = 8;
constexpr uintptr_t GROUND = 1;  // what the library keeps for us with such a body

// Whether anybody wants to know what it touches.
bool IsHeard(const Collider& collider) {
    return collider.object->HearsContacts() ||
           (collider.GetBody() && collider.GetBody()->object->HearsContacts());
}

}

uint32_t NextPhysicsOrder() {
    static uint32_t order = 0;  // only compared, so that several games may share it
    return ++order;
}

template <class Member>
void PhysicsState::MemberList<Member>::Add(Member& member) {
    // The member keeps its place in `all`, so that Remove needs no search.
    member.index = all.size();
    all.push_back(&member);
    Note(member);
}

template <class Member>
void PhysicsState::MemberList<Member>::Remove(Member& member) {
    // The last member fills the gap: A, B, C without A become C, B. So `all` is not in the order
    // of the making, and whatever hangs on that order has to sort.
    all.back()->index = member.index;
    all[member.index] = all.back();
    all.pop_back();
    // A note left behind would make the next step visit a member that is no longer here.
    if (std::exchange(member.isNoted, false)) std::erase(noted, &member);
}

template <class Member>
template <class Visit>
void PhysicsState::MemberList<Member>::VisitNoted(Visit&& visit) {
    if (!std::ranges::is_sorted(noted, {}, &Member::order)) std::ranges::sort(noted, {}, &Member::order);
    // By index, as a visit may add to `noted` and so move its storage. What it adds is visited in
    // this same pass, after the sorted ones.
    for (size_t n = 0; n < noted.size(); ++n) {
        // Cleared before the visit: the member can then be noted again, and if it leaves during
        // its visit, Remove does not erase from the vector that is being walked.
        noted[n]->isNoted = false;
        visit(*noted[n]);
    }
    noted.clear();
}

// --- Members ----------------------------------------------------------------------------------------------

void PhysicsState::MakeWorld() {
    // The assignment destroys an older world with all its bodies and fixtures, so Rebuild has to
    // forget the pointers to them before it comes here.
    world = std::make_unique<b2World>(ToMeters(owner.Gravity()));
    world->SetContactFilter(this);
    AddGround();
    // The new world knows none of the members yet; with these notes the next TakeOver puts them
    // all into it.
    for (Body* body : bodies.all) bodies.Note(*body);
    for (Collider* collider : colliders.all) colliders.Note(*collider);
}

void PhysicsState::AddGround() {
    // Left as it is, the definition makes a static body at the origin. An earlier ground stays in
    // the world as long as it carries fixtures.
    b2BodyDef still;
    still.userData.pointer = GROUND;
    ground = world->CreateBody(&still);
    onGround = 0;
}

void PhysicsState::DropIfEmpty(b2Body& oldGround) {
    // The ground in use stays even when it is empty, as `ground` points to it and the next still
    // collider goes there.
    bool isOver = oldGround.GetUserData().pointer == GROUND && &oldGround != ground;
    if (isOver && !oldGround.GetFixtureList()) world->DestroyBody(&oldGround);
}

void PhysicsState::Rebuild() {
    // Numbered by their places in the tree: what a run has added and removed may not show in the next one.
    auto number = [](auto& self, const Object& object) -> void {
        for (const auto& component : object.Components()) {
            if (auto* body = dynamic_cast<Body*>(component.get())) body->order = NextPhysicsOrder();
            if (auto* collider = dynamic_cast<Collider*>(component.get()))
                collider->order = NextPhysicsOrder();
        }
        for (const Object* child : object.Children()) self(self, *child);
    };
    number(number, *owner.object);

    // The members stay joined and only lose their ties to the old world. No fixture is removed
    // singly, as they all go with that world.
    for (Body* body : bodies.all) {
        // Before the anchor is emptied, as in Leave: TakeOver starts the next library body with
        // the velocity that the member holds.
        body->KeepVelocity();
        body->anchor = {};
        body->colliders.clear();
    }
    for (Collider* collider : colliders.all) {
        collider->fixtures.clear();
        collider->anchor = {};
        collider->body = nullptr;
        collider->isStale = true;
    }
    // Otherwise a pair from before could come as STAY or EXIT in the first step afterwards.
    pairs.clear();
    MakeWorld();
}

// Colliders go first, so that a leaving body has none left to note again. The world goes last,
// because Leave still destroys library bodies in it.
void PhysicsState::Clear() {
    while (!colliders.all.empty()) Leave(*colliders.all.back());
    while (!bodies.all.empty()) Leave(*bodies.all.back());
    pairs.clear();
    world = nullptr;
}

void PhysicsState::Join(Body& body) {
    if (body.world) return;
    body.world = &owner;
    bodies.Add(body);
    // Colliders and bodies below may now belong to this one.
    std::vector<Collider*> below;
    body.object->CollectInTree(below);
    for (Collider* collider : below) {
        // Those that have not joined, or belong to another world, are passed over: this world must
        // not take them over.
        if (collider->world == &owner) colliders.Note(*collider);
    }
    std::vector<Body*> inner;
    body.object->CollectInTree(inner);
    for (Body* other : inner) {
        if (other->world == &owner) bodies.Note(*other);
    }
}

void PhysicsState::Join(Collider& collider) {
    if (collider.world) return;
    collider.world = &owner;
    colliders.Add(collider);
}

// Destroying the library's body frees its fixtures too, so the colliders just forget their
// pointers. They stay members: being noted, they look in the next step for another body above
// them, or stand alone.
void PhysicsState::Leave(Body& body) {
    body.KeepVelocity();
    if (body.anchor.body) world->DestroyBody(body.anchor.body);
    body.anchor = {};
    for (Collider* collider : body.colliders) {
        collider->fixtures.clear();
        collider->body = nullptr;
        collider->isStale = true;
        colliders.Note(*collider);
    }
    body.colliders.clear();
    bodies.Remove(body);
    body.world = nullptr;
}

// The fixtures are dropped while the library body that carries them still exists. Marked as stale,
// the collider is built anew if it joins again, even in the same place.
void PhysicsState::Leave(Collider& collider) {
    collider.DropShape();
    if (collider.anchor.body) world->DestroyBody(collider.anchor.body);
    collider.anchor = {};
    if (collider.body) std::erase(collider.body->colliders, &collider);
    collider.body = nullptr;
    collider.isStale = true;
    colliders.Remove(collider);
    collider.world = nullptr;
}

// --- Before the solve -------------------------------------------------------------------------------------

void PhysicsState::TakeOver() {
    // Must come first: a body whose frame has changed notes its colliders, which the next line
    // then builds in time for the same solve.
    bodies.VisitNoted([&](Body& body) { TakeOver(body); });
    colliders.VisitNoted([&](Collider& collider) { TakeOver(collider); });
}

template <class Member>
bool PhysicsState::HasLeft(Member& member) {
    if (member.object->IsInside(*owner.object)) return false;
    // Leave sets `world` to null. Without that, Join would turn the member away, as it does with
    // any that still has a world.
    Leave(member);
    member.OnEnable();  // finds the world around its new place
    return true;
}

// Walks up from the object itself to the nearest body that has joined this world, passing over
// those that have not. The world's own object is the last one looked at; null means that there is
// no such body.
Body* PhysicsState::FindBody(const Object* object) const {
    const ComponentType* bodyType = &ComponentTypeOf<Body>();
    for (const Object* o = object; o; o = o->Parent()) {
        for (const auto& component : o->Components()) {
            if (&component->Type() != bodyType) continue;
            auto* body = static_cast<Body*>(component.get());
            if (body->world == &owner) return body;
        }
        if (o == owner.object) break;
    }
    return nullptr;
}

void PhysicsState::TakeOver(Body& body) {
    if (HasLeft(body)) return;
    // Kept for Lead, which has to move outer bodies first. The search starts at the parent, or the
    // body would find itself.
    body.outer = FindBody(body.object->Parent());
    if (!body.anchor.body) {
        b2BodyDef definition;
        // The definition brings in the velocity and the spin; the real type is set below.
        definition.type = b2_kinematicBody;
        definition.linearVelocity = ToMeters(body.velocity);
        definition.angularVelocity = body.angularVelocity;
        body.anchor.body = world->CreateBody(&definition);
    }
    b2Body& solid = *body.anchor.body;
    solid.SetType(body.dynamic ? b2_dynamicBody : b2_kinematicBody);
    // A scale that is not finite would spread through the velocity into the body's place.
    solid.SetGravityScale(std::isfinite(body.gravityScale) ? body.gravityScale : 0);
    solid.SetFixedRotation(body.fixedRotation);
    solid.SetSleepingAllowed(!body.neverSleeps);
    bool reframed = body.anchor.Follow(*body.object);
    solid.SetEnabled(body.simulated && !body.anchor.IsLost());
    // A new frame changes the places of the colliders within the library's body, and another layer
    // calls for new fixtures.
    for (Collider* collider : body.colliders) {
        if (reframed || collider->layer != collider->object->PhysicsLayer()) colliders.Note(*collider);
    }
}

void PhysicsState::TakeOver(Collider& collider) {
    if (HasLeft(collider)) return;
    // Read here even if the collider hangs on a body and does not use it: reading a place is what
    // makes the object tell of its next move.
    const Matrix& place = collider.object->WorldMatrix();
    // A fixture can't change from one library body to another, so when the body above is a
    // different one, is new or is gone, the shape is dropped and marked for building on its new
    // host.
    if (Body* body = FindBody(collider.object); body != collider.body) {
        collider.DropShape();
        if (collider.anchor.body) world->DestroyBody(collider.anchor.body);
        collider.anchor = {};
        collider.isStale = true;
        if (collider.body) std::erase(collider.body->colliders, &collider);
        collider.body = body;
        if (body) body->colliders.push_back(&collider);
    }

    // There are three kinds of host: the library body of the body above, an anchor of the
    // collider's own once it was seen to move, or else the shared ground. The anchor is kept when
    // the collider rests again.
    b2Body* host = ground;
    Matrix toHost = place;
    if (collider.body) {
        host = collider.body->anchor.body;
        toHost = Matrix{};
        // Multiplies upwards and leaves out the body's own object: for C below P below the body
        // the result is frame * P * C. As the body's place is not in it, a body can move without
        // its colliders being built again.
        for (const Object* o = collider.object; o != collider.body->object; o = o->Parent()) {
            toHost = o->LocalMatrix() * toHost;
        }
        toHost = collider.body->anchor.frame * toHost;
    } else if (collider.anchor.body || (!collider.fixtures.empty() && place != collider.built)) {
        // It moves without a body: from now on it has a place of its own.
        if (!collider.anchor.body) {
            b2BodyDef still;
            collider.anchor.body = world->CreateBody(&still);
            collider.isStale = true;  // though at the origin its shape has the same place there
        }
        host = collider.anchor.body;
        collider.anchor.Follow(*collider.object);
        host->SetEnabled(!collider.anchor.IsLost());
        toHost = collider.anchor.frame;
    }
    // A collider that was noted though nothing about its shape, place or layer has changed stops
    // here.
    if (!collider.isStale && toHost == collider.built && collider.layer == collider.object->PhysicsLayer())
        return;
    BuildShape(collider, *host, toHost);
}

void PhysicsState::BuildShape(Collider& collider, b2Body& host, const Matrix& toHost) {
    // On the ground, which has so many others, and for another layer, fixtures are made anew.
    bool isHome = !collider.fixtures.empty() && collider.fixtures[0]->GetBody() == &host && &host != ground;
    if (!isHome || collider.layer != collider.object->PhysicsLayer()) collider.DropShape();
    collider.isStale = false;
    collider.built = toHost;
    collider.layer = collider.object->PhysicsLayer();
    ShapeBuilder builder(collider, host, toHost, collider.fixtures, shapePoints);
    collider.Build(builder);
    builder.Finish();
    // A full ground is replaced only after the collider is complete, so that its fixtures are not
    // spread over two grounds.
    if (&host == ground && (onGround += int(collider.fixtures.size())) >= MOST_ON_GROUND) AddGround();
    if (!builder.Problem()) return;
    // With a problem the whole shape goes, so that no part of it collides.
    collider.DropShape();
    Log::Warning("\"" + collider.object->name + "\" has no collider: " + builder.Problem());
}

bool PhysicsState::DoRolesMeet(const b2Fixture& a, const b2Fixture& b) {
    const FixtureRole roleA = RoleOf(a), roleB = RoleOf(b);
    const auto isEdge = [](FixtureRole role) {
        return role == FixtureRole::OUTLINE || role == FixtureRole::LOOP;
    };
    // The library has no contact between two edges.
    if (isEdge(roleA) && isEdge(roleB)) return false;
    // For a sensor only the overlap counts, which the pieces inside tell already; the outline
    // would tell it a second time.
    if (a.IsSensor() || b.IsSensor()) return roleA != FixtureRole::OUTLINE && roleB != FixtureRole::OUTLINE;
    // The outline stands for the pieces inside, save for other edges, which only meet the pieces.
    if ((roleA == FixtureRole::INSIDE && !isEdge(roleB)) || (roleB == FixtureRole::INSIDE && !isEdge(roleA)))
        return false;
    // Of two in many pieces that move, such as rings, one outline pushes. A second one would double the
    // pairs, which are many in a heap, and lock together what has got into each other.
    const auto isFineMover = [](const b2Fixture& fixture) {
        return fixture.GetBody()->GetType() == b2_dynamicBody &&
               ColliderOf(fixture)->fixtures.size() > MANY_PIECES;
    };
    const auto isSecondOutline = [](const b2Fixture& outline, const b2Fixture& other) {
        return RoleOf(outline) == FixtureRole::OUTLINE &&
               ColliderOf(outline)->order > ColliderOf(other)->order;
    };
    // Take rings of orders 3 and 7, both dynamic and in more than 8 fixtures. The outline of 3
    // meets the pieces of 7, but the outline of 7 does not meet the pieces of 3. Outline with
    // outline and piece with piece were refused above, so one kind of pair is left. If either ring
    // is not such a mover, both outlines push.
    return !((isSecondOutline(a, b) || isSecondOutline(b, a)) && isFineMover(a) && isFineMover(b));
}

bool PhysicsState::ShouldCollide(b2Fixture* a, b2Fixture* b) {
    if (!owner.DoLayersMeet(ColliderOf(*a)->layer, ColliderOf(*b)->layer)) return false;
    if (!DoRolesMeet(*a, *b)) return false;
    // The library looks at a pair only when one of the two is awake, but what was put here may be asleep.
    for (b2Fixture* fixture : {a, b}) {
        // Comes after both tests, so that a refused pair wakes nobody.
        if (fixture->GetBody()->GetType() == b2_dynamicBody) fixture->GetBody()->SetAwake(true);
    }
    return true;
}

// --- After the solve --------------------------------------------------------------------------------------

void PhysicsState::LeadObjects() {
    // The new number marks all bodies as not yet led, without a pass to clear flags.
    ++step;
    for (Body* body : bodies.all) Lead(*body);
}

void PhysicsState::Lead(Body& body) {
    // The first visit stores the step's number. A body that was led early, for the sake of one
    // inside it, is therefore not led again when the loop gets to it.
    if (!body.anchor.body || std::exchange(body.ledStep, step) == step) return;
    // From the outside in, as an object takes along those below it.
    if (Body* outer = body.outer.Get()) Lead(*outer);
    if (!body.anchor.body->IsAwake()) return;
    // Set only after the outer bodies are done, as their own Lead ends by setting it to null.
    leading = &body;
    if (body.anchor.Lead(*body.object)) {
        // Reads their places, so that they tell when they move on the body.
        for (Collider* collider : body.colliders) collider->object->WorldMatrix();
    }
    leading = nullptr;
}

void PhysicsState::GatherTouches() {
    touches.clear();
    touchPoints.clear();
    b2WorldManifold touch;
    for (b2Contact* contact = world->GetContactList(); contact; contact = contact->GetNext()) {
        b2Fixture &a = *contact->GetFixtureA(), &b = *contact->GetFixtureB();
        if (!contact->IsTouching() || !(IsHeard(*ColliderOf(a)) || IsHeard(*ColliderOf(b)))) continue;
        int pointCount = contact->GetManifold()->pointCount;
        // Sensors have no points. `touch` then still holds what was there before, but AddTouch
        // stores nothing from it, as its loop runs to the point count.
        if (pointCount > 0) contact->GetWorldManifold(&touch);
        AddTouch(a, contact->GetChildIndexA(), b, contact->GetChildIndexB(), pointCount, touch);
    }
    for (Body* body : bodies.all) {
        if (body->fullKinematicContacts && !body->dynamic) GatherKinematicTouches(*body);
    }
}

// The library makes contacts only where at least one body is dynamic. For a kinematic body that
// asks for more, its overlaps with still and other kinematic fixtures are looked up here, piece by
// piece.
void PhysicsState::GatherKinematicTouches(Body& body) {
    auto asks = [](const Body* b) { return b && b->fullKinematicContacts && !b->dynamic; };
    for (Collider* collider : body.colliders) {
        for (b2Fixture* fixture : collider->fixtures) {
            for (int child = 0; child < fixture->GetShape()->GetChildCount(); ++child) {
                VisitOverlaps(*fixture, child, [&](b2Fixture& other, int otherChild) {
                    const Collider& found = *ColliderOf(other);
                    // Passed over are the body's own colliders, dynamic ones, whose contacts the
                    // library lists, and what the other side tells: of two asking bodies with
                    // orders 4 and 9, the one with 4 adds the touch. Returning true lets the
                    // search go on.
                    if (found.body == &body || other.GetBody()->GetType() == b2_dynamicBody ||
                        (asks(found.body) && found.body->order < body.order) ||  // told by the other one
                        !(IsHeard(*collider) || IsHeard(found)) ||
                        !owner.DoLayersMeet(collider->layer, found.layer))
                        return true;
                    b2WorldManifold touch;
                    int pointCount = 0;
                    // For a sensor the overlap is enough and gives no points; two solid fixtures
                    // have to pass FindTouch as well.
                    if (fixture->IsSensor() || other.IsSensor() ||
                        FindTouch(*fixture, child, other, otherChild, allocator, touch, pointCount)) {
                        AddTouch(*fixture, child, other, otherChild, pointCount, touch);
                    }
                    return true;
                });
            }
        }
    }
}

void PhysicsState::AddTouch(
    b2Fixture& a, int childA, b2Fixture& b, int childB, int pointCount, const b2WorldManifold& touch) {
    Collider *older = ColliderOf(a), *newer = ColliderOf(b);
    auto pieceOf = [](const b2Fixture& fixture, int child) {
        // The mask bits fill the upper half and the child the lower one: bits 2 and child 3 give
        // 0x20003. Two such numbers fit into the 64 bits of `pieces`.
        return static_cast<uint64_t>(fixture.GetFilterData().maskBits) << 16 | (child & 0xffff);
    };
    uint64_t olderPiece = pieceOf(a, childA), newerPiece = pieceOf(b, childB);
    Vector2 normal{touch.normal.x, touch.normal.y};
    // Which fixture comes first is up to the caller, so the older collider is put first here.
    // Orders 7 and 3 give the same key as 3 and 7, and the normal, which runs from a to b, is
    // turned along with them.
    if (older->order > newer->order) {
        std::swap(older, newer);
        std::swap(olderPiece, newerPiece);
        normal = -normal;
    }
    // Pushed before the points, so that the size of `touchPoints` is the index of the first one.
    touches.push_back(
        {static_cast<uint64_t>(older->order) << 32 | newer->order, olderPiece << 32 | newerPiece, older,
         newer, static_cast<int>(touchPoints.size()), pointCount});
    for (int n = 0; n < pointCount; ++n) touchPoints.push_back({FromMeters(touch.points[n]), normal});
}

void PhysicsState::UpdatePairs() {
    // By pair, so that the touches of two colliders lie side by side, then by piece, so that their
    // points don't come in the order of the library's list.
    std::ranges::sort(touches, {}, [](const Touch& touch) { return std::pair(touch.pair, touch.pieces); });
    // Both lists are in the order of their keys and are walked side by side. If (1,2) and (1,5)
    // touched last time and (1,5) and (3,4) do now, the result is EXIT for (1,2), STAY for (1,5)
    // and ENTER for (3,4).
    std::swap(pairs, lastPairs);
    pairs.clear();
    points.clear();
    auto last = lastPairs.begin();
    auto addParted = [&] {
        // A pair that nobody was told of, or whose EXIT was already told, vanishes without a word.
        if (last->IsKnown()) {
            pairs.push_back(*last);
            // The copy keeps both told flags, by which Tell decides who hears of the parting.
            pairs.back().phase = ContactPhase::EXIT;
            pairs.back().pointCount = 0;
        }
        ++last;
    };
    for (auto touch = touches.begin(); touch != touches.end();) {
        while (last != lastPairs.end() && last->pair < touch->pair) addParted();
        Collider &older = *touch->older, &newer = *touch->newer;
        Pair pair{
            touch->pair,
            older.sessions + newer.sessions,
            ContactPhase::ENTER,
            older.IsTrigger() || newer.IsTrigger(),
            false,
            false,
            &older,
            &newer,
            static_cast<int>(points.size()),
            0};
        // One key can occur twice here: if a collider was switched off and on in between, an EXIT
        // and an ENTER stand one after the other. Where the sessions differ, the old touch is
        // ended first and the new one stays an ENTER. A pair without a listener so far stays an
        // ENTER too.
        while (last != lastPairs.end() && last->pair == touch->pair) {
            if (last->IsKnown() && last->sessions == pair.sessions) {
                pair.phase = ContactPhase::STAY;
                ++last;
            } else {
                addParted();
            }
        }
        // All touches of the two colliders make one pair. Their points are copied one after
        // another, so that a start and a count describe them.
        for (; touch != touches.end() && touch->pair == pair.pair; ++touch) {
            auto first = touchPoints.begin() + touch->firstPoint;
            points.insert(points.end(), first, first + touch->pointCount);
            pair.pointCount += touch->pointCount;
        }
        pairs.push_back(pair);
    }
    while (last != lastPairs.end()) addParted();
}

void PhysicsState::TellPairs() {
    // Handlers may do anything, a reset of this world included.
    for (size_t n = 0; n < pairs.size(); ++n) {
        // A copy, as a reset by a handler empties `pairs` while this one is still being told.
        Pair pair = pairs[n];
        std::span<ContactPoint> pairPoints = std::span(points).subspan(pair.firstPoint, pair.pointCount);
        // Stored normals point to the newer collider. They are turned for the older one and then
        // turned back, so that each side gets normals that point to itself.
        for (ContactPoint& point : pairPoints) point.normal = -point.normal;
        pair.toldOlder = Tell(pair, true);
        for (ContactPoint& point : pairPoints) point.normal = -point.normal;
        pair.toldNewer = Tell(pair, false);
        // The told flags go back for the next step, which needs them in IsKnown. After a reset
        // there is no place left for them, and the loop ends.
        if (n < pairs.size()) pairs[n] = pair;
    }
}

bool PhysicsState::Tell(const Pair& pair, bool toOlder) {
    Collider* own = toOlder ? pair.older.Get() : pair.newer.Get();
    bool wasTold = toOlder ? pair.toldOlder : pair.toldNewer;
    // A parting is told only to a side that has heard of the touch.
    if (!own || (pair.phase == ContactPhase::EXIT && !wasTold)) return false;
    // Both are fetched before any handler runs, as one may take the collider off its body. If
    // collider and body share an object, it is told once.
    Ref<Object> holder = own->object, carrier = own->body ? own->body->object : nullptr;
    bool told = Tell(pair, toOlder, *holder);
    if (carrier && !(carrier == holder)) told |= Tell(pair, toOlder, *carrier);
    return told;
}

bool PhysicsState::Tell(const Pair& pair, bool toOlder, Object& receiver) {
    bool told = false;
    if (!receiver.HearsContacts()) return told;
    // By index and with the size read anew, as a handler may add or remove components.
    for (size_t n = 0; n < receiver.Components().size(); ++n) {
        Component& component = *receiver.Components()[n];
        if (!component.Type().contacts || !component.IsActiveAndEnabled()) continue;
        // Looked at anew each time, as the last handler may have changed it.
        Collider* own = toOlder ? pair.older.Get() : pair.newer.Get();
        Collider* other = toOlder ? pair.newer.Get() : pair.older.Get();
        bool isParting = pair.phase == ContactPhase::EXIT;
        bool isOwnOn = own && own->IsTouchable();
        // A parting can be told without the other collider, which may be gone, but its own must
        // still be touchable. Any other phase needs both to exist.
        if (!own || (isParting ? !isOwnOn : !other)) return told;
        Contact contact{
            pair.phase,
            pair.isTrigger,
            isOwnOn && other && other->IsTouchable(),
            own,
            other,
            !other        ? nullptr
            : other->body ? other->body->object
                          : other->object,
            std::span(points).subspan(pair.firstPoint, pair.pointCount)};
        try {
            // An exception ends here: the other listeners still get their call, and Step gets to
            // the line that clears isStepping.
            component.OnContact(contact);
        } catch (...) {
            Log::Error(
                "unhandled exception in OnContact of " + component.Type().name + ": " +
                Log::CurrentException());
        }
        // Also after an exception, so that the EXIT follows later.
        told = true;
    }
    return told;
}

}
