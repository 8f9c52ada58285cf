// Which pairs of shapes the physics library watches. These functions take the place of its own, which look
// through everything that a body touches for each new pair and bound nothing: four hollow shapes at one spot
// stopped a game for seconds, and levels come from strangers.
#include <box2d/b2_body.h>
#include <box2d/b2_contact.h>
#include <box2d/b2_contact_manager.h>
#include <box2d/b2_fixture.h>
#include <box2d/b2_world_callbacks.h>

#include <algorithm>
#include <unordered_set>

namespace {

// No honest level comes near them. What exceeds them passes through each other.
constexpr int32 MOST_PAIRS_A_STEP = 1 << 20, MOST_CONTACTS = 50'000;
// Bodies that touch more than this find their pairs in a table.
constexpr int LONGEST_SEARCH = 64;
// What the list of a step's pairs grows to with the first one, so that a game in play asks for no memory.
constexpr int32 USUAL_PAIRS = 1024;

// All pairs that are known, from the first long search of a step on.
thread_local std::unordered_set<uint64_t> knownPairs;

uint64_t KeyOf(const b2FixtureProxy& a, const b2FixtureProxy& b) {
    const auto [low, high] = std::minmax(a.proxyId, b.proxyId);
    return uint64_t(low) << 32 | uint32_t(high);
}

}

bool b2BroadPhase::QueryCallback(int32 proxyId) {
    if (m_pairCount >= MOST_PAIRS_A_STEP) return false;
    // Of two that moved, the later one finds the pair.
    if (proxyId == m_queryProxyId || (proxyId > m_queryProxyId && m_tree.WasMoved(proxyId))) return true;
    const auto isDynamic = [this](int32 id) {
        const auto* proxy = static_cast<const b2FixtureProxy*>(m_tree.GetUserData(id));
        return proxy->fixture->GetBody()->GetType() == b2_dynamicBody;
    };
    if (!isDynamic(proxyId) && !isDynamic(m_queryProxyId)) return true;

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
    knownPairs.clear();
    m_broadPhase.UpdatePairs(this);
}

void b2ContactManager::AddPair(void* first, void* second) {
    const auto &a = *static_cast<b2FixtureProxy*>(first), &b = *static_cast<b2FixtureProxy*>(second);
    b2Body *bodyA = a.fixture->GetBody(), *bodyB = b.fixture->GetBody();
    if (bodyA == bodyB || m_contactCount >= MOST_CONTACTS) return;

    const auto proxyA = [](const b2Contact& c) -> auto& { return c.m_fixtureA->m_proxies[c.m_indexA]; };
    const auto proxyB = [](const b2Contact& c) -> auto& { return c.m_fixtureB->m_proxies[c.m_indexB]; };
    const auto isThis = [&](const b2ContactEdge& edge) {
        const b2FixtureProxy &knownA = proxyA(*edge.contact), &knownB = proxyB(*edge.contact);
        return (&knownA == &a && &knownB == &b) || (&knownA == &b && &knownB == &a);
    };
    // Both bodies list the contact, so the search ends with the shorter list.
    const b2ContactEdge *edgeA = bodyA->m_contactList, *edgeB = bodyB->m_contactList;
    for (int n = 0; edgeA && edgeB; edgeA = edgeA->next, edgeB = edgeB->next, ++n) {
        if (isThis(*edgeA) || isThis(*edgeB)) return;
        if (n < LONGEST_SEARCH) continue;
        if (knownPairs.empty()) {
            for (const b2Contact* c = m_contactList; c; c = c->m_next)
                knownPairs.insert(KeyOf(proxyA(*c), proxyB(*c)));
        }
        if (knownPairs.contains(KeyOf(a, b))) return;
        break;
    }

    if (!bodyB->ShouldCollide(bodyA)) return;
    if (m_contactFilter && !m_contactFilter->ShouldCollide(a.fixture, b.fixture)) return;
    b2Contact* contact = b2Contact::Create(a.fixture, a.childIndex, b.fixture, b.childIndex, m_allocator);
    if (!contact) return;
    if (!knownPairs.empty()) knownPairs.insert(KeyOf(a, b));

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
