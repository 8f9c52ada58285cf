// The earcut algorithm, version 2.2.4, in 32-bit floats. Rings are circular lists of nodes; holes are joined
// to the outline by bridges, then ears are cut off one by one. Above 80 vertices a z-order curve finds the
// points near an ear.
#include "engine/geometry/Triangulator.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <limits>

namespace Brastel {

namespace {

// A node can sit in two lists: the ring through prev and next, which is closed, and the curve
// through prevZ and nextZ, which ends in null. Split makes copies, so several nodes may carry the
// same i.
struct Node {
    int32_t i;  // of the vertex's x among the coordinates
    float x, y;
    Node *prev = nullptr, *next = nullptr;
    // 0 also stands for not yet computed, so a node whose place on the curve really is 0 is merely
    // computed again.
    int32_t z = 0;
    Node *prevZ = nullptr, *nextZ = nullptr;
    bool steiner = false;  // a hole of one point
};

// Twice the area, negative where the ring turns left.
float Area(const Node* p, const Node* q, const Node* r) {
    // (0, 0), (1, 0), (1, 1) turns left and gives -1. Ears need a negative value; 0 means a
    // straight line or repeated points.
    return (q->y - p->y) * (r->x - q->x) - (q->x - p->x) * (r->y - q->y);
}

bool AreEqual(const Node* a, const Node* b) { return a->x == b->x && a->y == b->y; }

bool IsInTriangle(float ax, float ay, float bx, float by, float cx, float cy, float px, float py) {
    // Holds only for triangles that turn left from a to b to c, so callers must order the corners.
    // Points on an edge count as inside.
    return (cx - px) * (ay - py) >= (ax - px) * (cy - py) && (ax - px) * (by - py) >= (bx - px) * (ay - py) &&
           (bx - px) * (cy - py) >= (cx - px) * (by - py);
}

float SignedArea(std::span<const float> data, int32_t start, int32_t end, int dimension) {
    float sum = 0;
    // j trails i and starts at the last vertex, which brings in the closing edge. The sum is twice
    // the area, positive for a ring that turns left: 2 for a unit square. An empty range gives 0.
    for (int32_t i = start, j = end - dimension; i < end; j = i, i += dimension) {
        sum += (data[j] - data[i]) * (data[i + 1] + data[j + 1]);
    }
    return sum;
}

// Takes p out of both lists but leaves its own links as they were, so callers can still step from
// p to its old neighbours.
void Remove(Node* p) {
    p->next->prev = p->prev;
    p->prev->next = p->next;
    if (p->prevZ) p->prevZ->nextZ = p->nextZ;
    if (p->nextZ) p->nextZ->prevZ = p->prevZ;
}

// Takes out repeated points and those on a straight line.
Node* FilterPoints(Node* start, Node* end = nullptr) {
    if (!start) return start;
    // Without an end the whole ring is walked once. With end = start->next, as after a Split, only
    // start is tested unless something is removed.
    if (!end) end = start;
    Node* p = start;
    bool again;
    do {
        again = false;
        if (!p->steiner && (AreEqual(p, p->next) || Area(p->prev, p, p->next) == 0)) {
            Remove(p);
            // A removal can make the point before it straight too, so the walk steps back and the
            // end moves there. The returned node is still in the ring, which the one passed in may
            // not be.
            p = end = p->prev;
            if (p == p->next) break;
            again = true;
        } else {
            p = p->next;
        }
    } while (again || p != end);
    return end;
}

int Sign(float value) { return (value > 0) - (value < 0); }

// For three points on a line: whether q lies between p and r.
bool IsBetween(const Node* p, const Node* q, const Node* r) {
    return q->x <= std::max(p->x, r->x) && q->x >= std::min(p->x, r->x) && q->y <= std::max(p->y, r->y) &&
           q->y >= std::min(p->y, r->y);
}

bool DoIntersect(const Node* p1, const Node* q1, const Node* p2, const Node* q2) {
    int o1 = Sign(Area(p1, q1, p2)), o2 = Sign(Area(p1, q1, q2)), o3 = Sign(Area(p2, q2, p1)),
        o4 = Sign(Area(p2, q2, q1));
    // The first test is the proper crossing, each segment's ends on different sides of the other.
    // The rest catch an end that lies on the other segment, so touching counts as crossing.
    return (o1 != o2 && o3 != o4) || (o1 == 0 && IsBetween(p1, p2, q1)) ||
           (o2 == 0 && IsBetween(p1, q2, q1)) || (o3 == 0 && IsBetween(p2, p1, q2)) ||
           (o4 == 0 && IsBetween(p2, q1, q2));
}

bool IntersectsRing(const Node* a, const Node* b) {
    const Node* p = a;
    do {
        // Edges that share a vertex with the diagonal would touch it at its ends. They are told by
        // index, not by node, as bridges leave copies of a vertex.
        if (p->i != a->i && p->next->i != a->i && p->i != b->i && p->next->i != b->i &&
            DoIntersect(p, p->next, a, b))
            return true;
        p = p->next;
    } while (p != a);
    return false;
}

// Whether the diagonal to b starts into the polygon at a.
bool IsLocallyInside(const Node* a, const Node* b) {
    // At a corner that turns left, b must lie within both edges; at a reflex or straight one,
    // being on the inner side of either is enough.
    return Area(a->prev, a, a->next) < 0 ? Area(a, b, a->next) >= 0 && Area(a, a->prev, b) >= 0
                                         : Area(a, b, a->prev) < 0 || Area(a, a->next, b) < 0;
}

bool IsMiddleInside(const Node* a, const Node* b) {
    const Node* p = a;
    bool inside = false;
    float x = (a->x + b->x) / 2, y = (a->y + b->y) / 2;
    do {
        // Counts the edges to the right of the middle; an odd number means inside. Comparing with
        // > on both ends counts a corner exactly at that height once, not twice.
        if ((p->y > y) != (p->next->y > y) && p->next->y != p->y &&
            x < (p->next->x - p->x) * (y - p->y) / (p->next->y - p->y) + p->x)
            inside = !inside;
        p = p->next;
    } while (p != a);
    return inside;
}

bool IsValidDiagonal(const Node* a, const Node* b) {
    if (a->next->i == b->i || a->prev->i == b->i || IntersectsRing(a, b)) return false;
    bool visible = IsLocallyInside(a, b) && IsLocallyInside(b, a) && IsMiddleInside(a, b) &&
                   (Area(a->prev, a, b->prev) != 0 || Area(a, b->prev, b) != 0);
    // Two nodes at the same place may be joined by a diagonal of no length, provided both corners
    // are reflex.
    return visible || (AreEqual(a, b) && Area(a->prev, a, a->next) > 0 && Area(b->prev, b, b->next) > 0);
}

Node* Leftmost(Node* start) {
    Node *p = start, *leftmost = start;
    do {
        // Of several points with the same x, the lowest y wins.
        if (p->x < leftmost->x || (p->x == leftmost->x && p->y < leftmost->y)) leftmost = p;
        p = p->next;
    } while (p != start);
    return leftmost;
}

bool SectorContainsSector(const Node* m, const Node* p) {
    // Breaks a tie between nodes at the same place, as bridges produce them: the one whose corner
    // lies within the other's is the one that faces the hole.
    return Area(m->prev, m, p->prev) < 0 && Area(p->next, m, m->next) < 0;
}

// The outline's point to which the hole's leftmost one can be joined.
Node* FindHoleBridge(Node* hole, Node* outline) {
    Node *p = outline, *m = nullptr;
    float hx = hole->x, hy = hole->y, qx = -std::numeric_limits<float>::infinity();
    // The nearest edge to the left, and its end that lies farther left.
    do {
        // Only edges that run down count: the outline turns left, so its inside lies to the right
        // of those, where the hole is.
        if (hy <= p->y && hy >= p->next->y && p->next->y != p->y) {
            float x = p->x + (hy - p->y) * (p->next->x - p->x) / (p->next->y - p->y);
            if (x <= hx && x > qx) {
                qx = x;
                m = p->x < p->next->x ? p : p->next;
                if (x == hx) return m;  // the hole touches the outline
            }
        }
        p = p->next;
    } while (p != outline);
    // No edge lies to the left of the hole at its height; JoinHoles then goes on without it.
    if (!m) return nullptr;

    // Points between the two would be crossed: take the one nearest to the level line instead.
    const Node* stop = m;
    float mx = m->x, my = m->y, least = std::numeric_limits<float>::infinity();
    p = m;
    do {
        // The triangle spans the hole's point, the hit on the edge and m. Swapping hx and qx by
        // the side m is on keeps it turning left, as IsInTriangle needs.
        if (hx >= p->x && p->x >= mx && hx != p->x &&
            IsInTriangle(hy < my ? hx : qx, hy, mx, my, hy < my ? qx : hx, hy, p->x, p->y)) {
            // Height over distance: a point 1 up and 2 to the left has 0.5, one 1 up and 4 to the
            // left has 0.25 and wins. On a tie the larger x, nearer to the hole, is taken.
            float slope = std::abs(hy - p->y) / (hx - p->x);
            if (IsLocallyInside(p, hole) &&
                (slope < least ||
                 (slope == least && (p->x > m->x || (p->x == m->x && SectorContainsSector(m, p)))))) {
                m = p;
                least = slope;
            }
        }
        p = p->next;
    } while (p != stop);
    return m;
}

// Merge sort of the list along the z-order curve.
void SortByZ(Node* list) {
    // Merges runs of 1, 2, 4 and so on until a pass needs a single merge: five nodes take 3, 2 and
    // 1 merges. The list must be non-empty and end in null. The new head isn't returned, as
    // searches start from an ear and go both ways.
    for (int size = 1;; size *= 2) {
        Node *p = list, *tail = nullptr;
        int merges = 0;
        list = nullptr;
        while (p) {
            ++merges;
            Node* q = p;
            int pSize = 0, qSize = size;
            while (pSize < size && q) {
                ++pSize;
                q = q->nextZ;
            }
            while (pSize > 0 || (qSize > 0 && q)) {
                Node* e;
                // On equal z the earlier run goes first, so nodes keep their order.
                if (pSize != 0 && (qSize == 0 || !q || p->z <= q->z)) {
                    e = p;
                    p = p->nextZ;
                    --pSize;
                } else {
                    e = q;
                    q = q->nextZ;
                    --qSize;
                }
                (tail ? tail->nextZ : list) = e;
                e->prevZ = tail;
                tail = e;
            }
            p = q;
        }
        tail->nextZ = nullptr;
        if (merges <= 1) return;
    }
}

struct Box {
    float x0, y0, x1, y1;
    bool Contains(const Node* p) const { return p->x >= x0 && p->x <= x1 && p->y >= y0 && p->y <= y1; }
};

// Holds the nodes and triangles of one run, which Run moves out at the end. It keeps a view of the
// coordinates, so those have to outlive it.
class Earcut {
public:
    Earcut(std::span<const float> data, int dimension) : data(data), dimension(dimension) {}

    std::vector<int32_t> Run(std::span<const int32_t> holes) {
        int32_t size = static_cast<int32_t>(data.size());
        // Hole indices count vertices while rings are built from float positions, hence the
        // factor.
        int32_t outlineEnd = holes.empty() ? size : holes[0] * dimension;
        Node* outline = MakeRing(0, outlineEnd, true);
        // One or two nodes enclose nothing.
        if (!outline || outline->next == outline->prev) return {};
        if (!holes.empty()) outline = JoinHoles(holes, outline);
        if (size > 80 * dimension) {
            // Sets the members minX and minY along with the local maxima. ZOrder reads the members
            // later, so this has to come before Cut.
            float maxX = minX = data[0], maxY = minY = data[1];
            for (int32_t i = dimension; i < outlineEnd; i += dimension) {
                minX = std::min(minX, data[i]), maxX = std::max(maxX, data[i]);
                minY = std::min(minY, data[i + 1]), maxY = std::max(maxY, data[i + 1]);
            }
            float extent = std::max(maxX - minX, maxY - minY);
            // One scale for both axes maps the larger side to 0..32767: with an extent of 100, an
            // offset of 50 becomes 16383. An extent of 0 leaves the curve off, and ears are tested
            // against the whole ring.
            inverseSize = extent != 0 ? 32767 / extent : 0;
        }
        Cut(outline, 0);
        return std::move(triangles);
    }

private:
    Node* Make(int32_t i, float x, float y) { return &nodes.emplace_back(Node{i, x, y}); }

    Node* MakeRing(int32_t start, int32_t end, bool clockwise) {
        Node* last = nullptr;
        auto insert = [&](int32_t i) {
            Node* p = Make(i, data[i], data[i + 1]);
            if (last) {
                p->next = last->next;
                p->prev = last;
                last->next->prev = p;
                last->next = p;
            } else {
                p->prev = p->next = p;
            }
            last = p;
        };
        // With `clockwise` true the ring ends up turning left by the sign of Area, with false it
        // turns right, whatever order the input has. Outline and holes run opposite ways, so the
        // inside stays on the left once they are joined.
        if (clockwise == (SignedArea(data, start, end, dimension) > 0)) {
            for (int32_t i = start; i < end; i += dimension) insert(i);
        } else {
            for (int32_t i = end - dimension; i >= start; i -= dimension) insert(i);
        }
        // Drops a last point that repeats the first. A ring of one node equals its own neighbour,
        // but removing it from itself changes nothing, so a hole of one point survives.
        if (last && AreEqual(last, last->next)) {
            Remove(last);
            last = last->next;
        }
        return last;
    }

    // Joins two points by a bridge: one ring becomes two, or two become one.
    Node* Split(Node* a, Node* b) {
        // The copies a2 and b2 form the way back along the bridge, and the old neighbours are read
        // before the links change. Splitting the ring 0, 1, 2, 3 between 0 and 2 leaves 0, 2, 3
        // and, with copies, 2, 0, 1; b2 is returned as a way into the second.
        Node *a2 = Make(a->i, a->x, a->y), *b2 = Make(b->i, b->x, b->y), *an = a->next, *bp = b->prev;
        a->next = b, b->prev = a;
        a2->next = an, an->prev = a2;
        b2->next = a2, a2->prev = b2;
        bp->next = b2, b2->prev = bp;
        return b2;
    }

    Node* JoinHoles(std::span<const int32_t> holes, Node* outline) {
        std::vector<Node*> queue;
        for (size_t n = 0; n < holes.size(); ++n) {
            int32_t end = n + 1 < holes.size() ? holes[n + 1] * dimension : static_cast<int32_t>(data.size());
            Node* ring = MakeRing(holes[n] * dimension, end, false);
            if (!ring) continue;
            // Marks the single point so that FilterPoints doesn't take it out as a repeat of its
            // own neighbour.
            if (ring == ring->next) ring->steiner = true;
            queue.push_back(Leftmost(ring));
        }
        // From left to right: bridges go to the left, so holes farther left are already part of
        // the outline when a later one looks for an edge.
        std::ranges::stable_sort(queue, {}, &Node::x);
        for (Node* hole : queue) {
            Node* bridge = FindHoleBridge(hole, outline);
            if (!bridge) continue;
            Node* back = Split(bridge, hole);
            // Both ends of the bridge may have become straight or repeated points. The outline is
            // set anew because its old node may be gone.
            FilterPoints(back, back->next);
            outline = FilterPoints(bridge, bridge->next);
        }
        return outline;
    }

    void Add(const Node* a, const Node* b, const Node* c) {
        // Turns the float position back into a vertex index: with dimension 2, i = 6 is vertex 3.
        for (const Node* p : {a, b, c}) triangles.push_back(p->i / dimension);
    }

    // Each pass tries harder when no ear is left: without collinear points, with crossings cured, in two
    // halves.
    void Cut(Node* ear, int pass) {
        if (!ear) return;
        // Later passes use the same curve, as Remove keeps it up to date. Halves from CutHalves
        // come back with pass 0, because their copied nodes aren't on it yet.
        if (pass == 0 && inverseSize != 0) IndexCurve(ear);
        Node* stop = ear;
        while (ear->prev != ear->next) {
            Node *prev = ear->prev, *next = ear->next;
            if (inverseSize != 0 ? IsEarHashed(ear) : IsEar(ear)) {
                Add(prev, ear, next);
                Remove(ear);
                // Moving `stop` along means that the passes below start only after a full round
                // without an ear.
                ear = stop = next->next;  // skipping one leads to fewer slivers
                continue;
            }
            ear = next;
            if (ear != stop) continue;
            if (pass == 0) {
                Cut(FilterPoints(ear), 1);
            } else if (pass == 1) {
                Cut(CureIntersections(FilterPoints(ear)), 2);
            } else {
                CutHalves(ear);
            }
            // The deeper call has dealt with the rest of the ring, so this one must not go on.
            return;
        }
    }

    static Box BoxOf(const Node* a, const Node* b, const Node* c) {
        return {
            std::min({a->x, b->x, c->x}), std::min({a->y, b->y, c->y}), std::max({a->x, b->x, c->x}),
            std::max({a->y, b->y, c->y})};
    }

    static bool Blocks(const Node* p, const Node* ear, const Box& box) {
        const Node *a = ear->prev, *c = ear->next;
        // The cheap box test comes first. A corner that turns left doesn't need to block: if the
        // outline reaches into the ear, a reflex or straight corner lies in there as well.
        return box.Contains(p) && IsInTriangle(a->x, a->y, ear->x, ear->y, c->x, c->y, p->x, p->y) &&
               Area(p->prev, p, p->next) >= 0;
    }

    static bool IsEar(const Node* ear) {
        const Node *a = ear->prev, *c = ear->next;
        if (Area(a, ear, c) >= 0) return false;  // a reflex corner
        Box box = BoxOf(a, ear, c);
        // Starts behind c and stops before a, so the ear's own corners aren't tested. In a ring of
        // three the loop is empty and the turn alone decides.
        for (const Node* p = c->next; p != a; p = p->next) {
            if (Blocks(p, ear, box)) return false;
        }
        return true;
    }

    bool IsEarHashed(const Node* ear) const {
        const Node *a = ear->prev, *c = ear->next;
        if (Area(a, ear, c) >= 0) return false;
        Box box = BoxOf(a, ear, c);
        // ZOrder never falls when x or y grows, so points within the box have values between those
        // of its two corners. Beyond them the search can stop.
        int32_t minZ = ZOrder(box.x0, box.y0), maxZ = ZOrder(box.x1, box.y1);
        // The curve holds the ear's neighbours too, unlike the walk in IsEar, so they are left out
        // here.
        auto blocks = [&](const Node* p) { return p != a && p != c && Blocks(p, ear, box); };
        const Node *p = ear->prevZ, *n = ear->nextZ;
        // Goes both ways at once, since a blocking point is likely to be close on the curve. The
        // loops below finish whichever side is left.
        while (p && p->z >= minZ && n && n->z <= maxZ) {
            if (blocks(p) || blocks(n)) return false;
            p = p->prevZ;
            n = n->nextZ;
        }
        for (; p && p->z >= minZ; p = p->prevZ) {
            if (blocks(p)) return false;
        }
        for (; n && n->z <= maxZ; n = n->nextZ) {
            if (blocks(n)) return false;
        }
        return true;
    }

    Node* CureIntersections(Node* start) {
        Node* p = start;
        do {
            Node *a = p->prev, *b = p->next->next;
            // The edges a to p and p->next to b cross. The triangle a, p, b is cut off and both
            // inner points go, which joins a to b directly.
            if (!AreEqual(a, b) && DoIntersect(a, p, p->next, b) && IsLocallyInside(a, b) &&
                IsLocallyInside(b, a)) {
                Add(a, p, b);
                Remove(p);
                // Works after p is removed because p still has its link to the next node.
                Remove(p->next);
                p = start = b;
            }
            p = p->next;
        } while (p != start);
        return FilterPoints(p);
    }

    void CutHalves(Node* start) {
        Node* a = start;
        do {
            // Starts two nodes on and stops before a->prev, since neighbours are joined by an edge
            // already.
            for (Node* b = a->next->next; b != a->prev; b = b->next) {
                if (a->i == b->i || !IsValidDiagonal(a, b)) continue;
                Node* c = Split(a, b);
                a = FilterPoints(a, a->next);
                c = FilterPoints(c, c->next);
                // Each half has fewer nodes than the ring: together they hold two more than
                // before, and neither has fewer than three of them at the split. So the recursion
                // ends.
                Cut(a, 0);
                Cut(c, 0);
                return;
            }
            a = a->next;
        } while (a != start);
    }

    void IndexCurve(Node* start) const {
        Node* p = start;
        do {
            if (p->z == 0) p->z = ZOrder(p->x, p->y);
            // The curve begins in ring order. After the loop it is cut open at p, as SortByZ looks
            // for null to find its end.
            p->prevZ = p->prev;
            p->nextZ = p->next;
            p = p->next;
        } while (p != start);
        p->prevZ->nextZ = nullptr;
        p->prevZ = nullptr;
        SortByZ(p);
    }

    int32_t ZOrder(float x, float y) const {
        auto spread = [](float value) {
            // Values below 0 and NaN become 0, larger ones stop at 32767, so points outside the
            // outline's box still get a place. With 15 bits each, the mixed result fits a positive
            // int32_t.
            uint32_t bits = value > 0 ? static_cast<uint32_t>(std::min(value, 32767.0f)) : 0;
            bits = (bits | (bits << 8)) & 0x00FF00FF;
            bits = (bits | (bits << 4)) & 0x0F0F0F0F;
            bits = (bits | (bits << 2)) & 0x33333333;
            return (bits | (bits << 1)) & 0x55555555;
        };
        // x takes the even bits and y the odd ones: x = 3 spreads to 5, y = 1 to 1 and then 2,
        // together 7. Points close in the plane tend to be close in this order.
        return static_cast<int32_t>(spread((x - minX) * inverseSize) | spread((y - minY) * inverseSize) << 1);
    }

    std::span<const float> data;
    int dimension;
    std::deque<Node> nodes;  // stay where they are while the list grows
    std::vector<int32_t> triangles;
    float minX = 0, minY = 0, inverseSize = 0;  // 0: no curve
};

}

std::vector<int32_t> Triangulator::Triangulate(
    std::span<const float> data, std::span<const int32_t> holeIndices, int dimension) {
    // A new Earcut for each call, so nothing carries over. The result holds vertex indices, three
    // to a triangle.
    return Earcut(data, dimension).Run(holeIndices);
}

float Triangulator::Deviation(
    std::span<const float> data, std::span<const int32_t> holeIndices, int dimension,
    std::span<const int32_t> triangles) {
    int32_t size = static_cast<int32_t>(data.size());
    int32_t outlineEnd = holeIndices.empty() ? size : holeIndices[0] * dimension;
    // Both sums are twice the area, which cancels out in the ratio. Taking absolute values lets
    // rings run either way.
    float polygonArea = std::abs(SignedArea(data, 0, outlineEnd, dimension));
    for (size_t n = 0; n < holeIndices.size(); ++n) {
        int32_t end = n + 1 < holeIndices.size() ? holeIndices[n + 1] * dimension : size;
        polygonArea -= std::abs(SignedArea(data, holeIndices[n] * dimension, end, dimension));
    }
    float triangleArea = 0;
    for (size_t n = 0; n + 2 < triangles.size(); n += 3) {
        const float *a = &data[triangles[n] * dimension], *b = &data[triangles[n + 1] * dimension],
                    *c = &data[triangles[n + 2] * dimension];
        triangleArea += std::abs((a[0] - c[0]) * (b[1] - a[1]) - (a[0] - b[0]) * (c[1] - a[1]));
    }
    // 0 means that the areas agree: a polygon sum of 24 with triangles of 18 gives 0.25. If only
    // the polygon's area is 0, the division gives infinity.
    return polygonArea == 0 && triangleArea == 0 ? 0 : std::abs((triangleArea - polygonArea) / polygonArea);
}

Triangulator::FlatRings Triangulator::Flatten(const std::vector<std::vector<std::vector<float>>>& data) {
    FlatRings flat;
    if (data.empty() || data[0].empty()) return flat;
    // The first vertex sets the dimension for all, so vertices must have the same length.
    flat.dimension = static_cast<int>(data[0][0].size());
    int32_t count = 0;
    for (size_t n = 0; n < data.size(); ++n) {
        // The count of vertices before the hole, as Triangulate expects: an outline of 4 and a
        // hole of 3 put the next hole at 7.
        if (n > 0) flat.holes.push_back(count);
        for (const std::vector<float>& vertex : data[n]) {
            flat.vertices.insert(flat.vertices.end(), vertex.begin(), vertex.end());
        }
        count += static_cast<int32_t>(data[n].size());
    }
    return flat;
}

}
