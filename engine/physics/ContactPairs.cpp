// Which pairs of shapes the physics library watches. These functions take the place of its own, which look
// through everything that a body touches for each new pair and bound nothing: four hollow shapes at one spot
// stopped a game for seconds, and levels come from strangers.
#include <box2d/b2_body.h>
#include <box2d/b2_contact.h>
#include <box2d/b2_contact_manager.h>
#include <box2d/b2_fixture.h>
#include <box2d/b2_world_callbacks.h>

#include <algorithm>
#include <vector>

#include "engine/physics/PhysicsState.h"

namespace {

// No honest level comes near them. What exceeds them passes through each other.
constexpr int32 MOST_PAIRS_A_STEP = 1 << 20, MOST_CONTACTS = 50'000;
// Bodies that touch more than this find their pairs in a table.
constexpr int LONGEST_SEARCH = 64;
// What the list of a step's pairs grows to with the first one, so that a game in play asks for no memory.
constexpr int32 USUAL_PAIRS = 1024;

// Pairs of proxies. It keeps its memory, so that a heap in play asks for none.
class PairTable {
public:
    bool IsEmpty() const { return count == 0; }
    void Clear() {
        if (count > 0) std::ranges::fill(slots, 0);
        count = 0;
    }
    void Add(const b2FixtureProxy& a, const b2FixtureProxy& b) {
        if (++count * 2 > slots.size()) Grow();
        const uint64_t key = KeyOf(a, b);
        slots[Find(key)] = key;
    }
    bool Contains(const b2FixtureProxy& a, const b2FixtureProxy& b) const {
        return slots[Find(KeyOf(a, b))] != 0;
    }

private:
    static uint64_t KeyOf(const b2FixtureProxy& a, const b2FixtureProxy& b) {
        const auto [low, high] = std::minmax(a.proxyId, b.proxyId);
        return uint64_t(low) << 32 | uint32_t(high);  // never 0, as they are two
    }
    // Where the key is, or the free slot for it.
    size_t Find(uint64_t key) const {
        size_t slot = key * 0x9E3779B97F4A7C15u >> 32 & (slots.size() - 1);
        while (slots[slot] != 0 && slots[slot] != key) slot = (slot + 1) & (slots.size() - 1);
        return slot;
    }
    void Grow() {
        std::vector<uint64_t> old(std::max<size_t>(slots.size() * 2, 1024));
        std::swap(slots, old);
        for (uint64_t key : old) {
            if (key != 0) slots[Find(key)] = key;
        }
    }

    std::vector<uint64_t> slots;  // a power of two of them, at most half of them taken
    size_t count = 0;
};

// All pairs that are known, from the first long search of a step on.
thread_local PairTable knownPairs;

}

bool b2BroadPhase::QueryCallback(int32 proxyId) {
    if (m_pairCount >= MOST_PAIRS_A_STEP) return false;
    // Of two that moved, the later one finds the pair.
    if (proxyId == m_queryProxyId || (proxyId > m_queryProxyId && m_tree.WasMoved(proxyId))) return true;
    const auto fixtureOf = [this](int32 id) -> const b2Fixture& {
        return *static_cast<const b2FixtureProxy*>(m_tree.GetUserData(id))->fixture;
    };
    const b2Fixture &a = fixtureOf(proxyId), &b = fixtureOf(m_queryProxyId);
    const auto isDynamic = [](const b2Fixture& fixture) {
        return fixture.GetBody()->GetType() == b2_dynamicBody;
    };
    if (a.GetBody() == b.GetBody() || !(isDynamic(a) || isDynamic(b)) ||
        !Brastel::PhysicsState::DoRolesMeet(a, b))
        return true;

    if (m_pairCount == m_pairCapacity || m_pairCapacity < USUAL_PAIRS) {
        m_pairCapacity = std::max(2 * m_pairCapacity, USUAL_PAIRS);
        auto* larger = static_cast<b2Pair*>(b2Alloc(m_pairCapacity * int32(sizeof(b2Pair))));
        std::copy_n(m_pairBuffer, m_pairCount, larger);
        b2Free(m_pairBuffer);
        m_pairBuffer = larger;
    }
    m_pairBuffer[m_pairCount++] = {std::min(proxyId, m_queryProxyId), std::max(proxyId, m_queryProxyId)};
    return true;
}

void b2ContactManager::FindNewContacts() {
    knownPairs.Clear();
    m_broadPhase.UpdatePairs(this);
}

void b2ContactManager::AddPair(void* first, void* second) {
    const auto &a = *static_cast<b2FixtureProxy*>(first), &b = *static_cast<b2FixtureProxy*>(second);
    b2Body *bodyA = a.fixture->GetBody(), *bodyB = b.fixture->GetBody();
    if (m_contactCount >= MOST_CONTACTS) return;

    const auto proxyA = [](const b2Contact& c) -> auto& { return c.m_fixtureA->m_proxies[c.m_indexA]; };
    const auto proxyB = [](const b2Contact& c) -> auto& { return c.m_fixtureB->m_proxies[c.m_indexB]; };
    const auto isThis = [&](const b2ContactEdge& edge) {
        const b2FixtureProxy &knownA = proxyA(*edge.contact), &knownB = proxyB(*edge.contact);
        return (&knownA == &a && &knownB == &b) || (&knownA == &b && &knownB == &a);
    };
    // Both bodies list the contact, so the search ends with the shorter list.
    const b2ContactEdge *edgeA = bodyA->m_contactList, *edgeB = bodyB->m_contactList;
    for (int n = 0; edgeA && edgeB && knownPairs.IsEmpty(); edgeA = edgeA->next, edgeB = edgeB->next, ++n) {
        if (isThis(*edgeA) || isThis(*edgeB)) return;
        if (n < LONGEST_SEARCH) continue;
        for (const b2Contact* c = m_contactList; c; c = c->m_next) knownPairs.Add(proxyA(*c), proxyB(*c));
    }
    if (!knownPairs.IsEmpty() && knownPairs.Contains(a, b)) return;

    if (!bodyB->ShouldCollide(bodyA)) return;
    if (m_contactFilter && !m_contactFilter->ShouldCollide(a.fixture, b.fixture)) return;
    b2Contact* contact = b2Contact::Create(a.fixture, a.childIndex, b.fixture, b.childIndex, m_allocator);
    if (!contact) return;
    if (!knownPairs.IsEmpty()) knownPairs.Add(a, b);

    contact->m_prev = nullptr;
    contact->m_next = m_contactList;
    if (m_contactList) m_contactList->m_prev = contact;
    m_contactList = contact;
    ++m_contactCount;
    // Making it may have swapped the two.
    bodyA = contact->m_fixtureA->GetBody();
    bodyB = contact->m_fixtureB->GetBody();
    const auto list = [contact](b2ContactEdge& edge, b2Body& body, b2Body& other) {
        edge = {&other, contact, nullptr, body.m_contactList};
        if (edge.next) edge.next->prev = &edge;
        body.m_contactList = &edge;
    };
    list(contact->m_nodeA, *bodyA, *bodyB);
    list(contact->m_nodeB, *bodyB, *bodyA);
}
