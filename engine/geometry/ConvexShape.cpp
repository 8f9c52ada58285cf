// The shape is cleaned by the clipper, triangulated, and then the triangles grow together as long as they
// stay convex and small enough. No corners are added, so pieces meet only at corners of the outline.
#include "engine/geometry/ConvexShape.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "engine/geometry/ClipperUtils.h"
#include "engine/geometry/Triangulator.h"

namespace Brastel {

namespace {

// Decimals at which shapes are cleaned: finer than the picture needs, as colliders may be scaled up.
constexpr int PRECISION = 6;

// How far the path turns left at its corner n.
float Turn(std::span<const Vector2> path, size_t n) {
    // Twice the signed area of the triangle of the corner and its neighbours: 16 for (0, 0), (4,
    // 0), (4, 4). Adding the size before subtracting 1 keeps the unsigned index from wrapping at n
    // = 0.
    Vector2 corner = path[n];
    return Cross(corner - path[(n + path.size() - 1) % path.size()], path[(n + 1) % path.size()] - corner);
}

// Whether the path turns left at every corner and goes round once.
bool IsConvex(std::span<const Vector2> path) {
    // Left turns alone aren't enough: a five-pointed star drawn in one stroke turns left at every
    // corner but goes round twice, and its x begins to fall twice.
    int falls = 0;
    for (size_t n = 0; n < path.size(); ++n) {
        // Written as a negation so that NaN fails too. A straight corner, with a turn of 0, also
        // makes the path not convex.
        if (!(Turn(path, n) > 0)) return false;
        // On one way round, x begins to fall once.
        Vector2 before = path[n] - path[(n + path.size() - 1) % path.size()];
        Vector2 after = path[(n + 1) % path.size()] - path[n];
        falls += before.x >= 0 && after.x < 0;
    }
    return path.size() >= 3 && falls == 1;
}

// Without repeated and straight points.
Path Cleaned(const Path& path) {
    // Returns fewer than three points when the path encloses nothing, which callers test for.
    // Straightness is exact, so a corner that turns by the smallest amount stays.
    Path clean;
    for (Vector2 p : path) {
        if (clean.empty() || clean.back() != p) clean.push_back(p);
    }
    while (clean.size() > 1 && clean.back() == clean.front()) clean.pop_back();
    for (size_t n = 0; n < clean.size() && clean.size() >= 3;) {
        if (Turn(clean, n) == 0) {
            clean.erase(clean.begin() + static_cast<std::ptrdiff_t>(n));
            // Taking out a point gives the corner before it a new neighbour, so that corner is
            // tested again. This also undoes spikes: for p, q, p the tip q goes first, then the
            // repeated p.
            n = n > 0 ? n - 1 : 0;
        } else {
            ++n;
        }
    }
    return clean;
}

float Distance(Vector2 point, Vector2 from, Vector2 to) {
    const Vector2 way = to - from;
    const float length = Dot(way, way);
    // Clamped to the segment, so beyond an end the distance is to that end: (7, 4) is 5 away from
    // (0, 0)..(4, 0). A segment of no length is treated as the point `from`.
    const float along = length > 0 ? std::clamp(Dot(point - from, way) / length, 0.0f, 1.0f) : 0;
    return (point - from - way * along).Length();
}

// Works for triangles of either direction; a point on an edge counts as inside.
bool IsInTriangle(Vector2 point, Vector2 a, Vector2 b, Vector2 c) {
    const float ab = Cross(b - a, point - a), bc = Cross(c - b, point - b), ca = Cross(a - c, point - c);
    return (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
}

// An edge takes the place of corners that are nearer to it than that, unless it would cross another one.
void DropFineCorners(Paths& polygon, float finest) {
    constexpr size_t MOST = 2000;  // each is held against each
    size_t count = 0;
    for (const Path& path : polygon) count += path.size();
    // At the limit, 2000 corners against 2000 make 4 million triangle tests. Larger polygons stay
    // as they are, as they do for a `finest` of 0 or NaN.
    if (!(finest > 0) || count > MOST) return;
    for (Path& path : polygon) {
        // Needs paths with at least one point. The first corner is kept without a test and is the
        // first anchor, `last`.
        Path kept{path.front()};
        size_t last = 0;
        for (size_t n = 1; n < path.size(); ++n) {
            const size_t next = (n + 1) % path.size();
            const auto isFine = [&](Vector2 corner) {
                return Distance(corner, path[last], path[next]) < finest;
            };
            const auto isFree = [&](const Path& other) {
                for (size_t k = 0; k < other.size(); ++k) {
                    // The anchor, the corners being skipped and the far end touch the triangle by
                    // nature and must not block it. Other corners do, even on its edge, whether
                    // they belong to this path or another of the polygon.
                    const bool isOwn = &other == &path && ((k >= last && k <= n) || k == next);
                    if (!isOwn && IsInTriangle(other[k], path[last], path[n], path[next])) return false;
                }
                return true;
            };
            // The whole run since the last kept corner is measured against the new edge, not just
            // corner n; otherwise many small steps along a curve could add up to a large shift.
            if (std::ranges::all_of(std::span(path).subspan(last + 1, n - last), isFine) &&
                std::ranges::all_of(polygon, isFree))
                continue;
            last = n;
            kept.push_back(path[n]);
        }
        // A path that would shrink below three corners keeps its old form. Replacing it at once
        // means later paths are tested against the new edges.
        if (kept.size() >= 3) path = std::move(kept);
    }
}

// Direction matters: 1 to 2 and 2 to 1 give different keys, which lets AddPieces find the
// neighbour across an edge.
uint64_t EdgeKey(int32_t from, int32_t to) {
    return static_cast<uint64_t>(from) << 32 | static_cast<uint32_t>(to);
}

}

// `ends` holds the index after each piece's last corner: pieces of 3 and 4 corners give 3 and 7,
// so Piece(1) is corners 3 to 6. The index must be below PieceCount(), and the span is valid until
// the corners change or the shape goes.
std::span<const Vector2> ConvexShape::Piece(int index) const {
    int start = index > 0 ? ends[index - 1] : 0;
    return std::span(corners).subspan(start, ends[index] - start);
}

void ConvexShape::AddPiece(std::span<const Vector2> piece) {
    corners.insert(corners.end(), piece.begin(), piece.end());
    ends.push_back(static_cast<int>(corners.size()));
}

ConvexShape ConvexShape::Cut(const Paths& paths, float finestCorner) {
    ConvexShape shape;
    for (const Path& path : paths) {
        if (!std::ranges::all_of(path, &Vector2::IsFinite)) return shape;
    }
    // A single convex path skips the clipper, so its coordinates aren't rounded and finestCorner
    // has no effect on it.
    if (paths.size() == 1) {
        Path path = Cleaned(paths[0]);
        if (path.size() < 3) return shape;
        // A convex path that runs clockwise passes the second test once reversed. If it fails
        // again, this copy is dropped and the clipper starts from the original paths.
        if (!IsConvex(path)) std::ranges::reverse(path);
        if (IsConvex(path)) {
            // Slices around the first corner.
            for (size_t start = 1; start + 1 < path.size(); start += MAX_CORNERS - 2) {
                std::array<Vector2, MAX_CORNERS> slice{path[0]};
                // Each slice is corner 0 and up to 7 successive ones, and the start moves on by 6,
                // so neighbouring slices share an edge. Ten corners give 0 to 7, then 0, 7, 8, 9.
                size_t count = std::min<size_t>(MAX_CORNERS - 1, path.size() - start);
                std::copy_n(path.begin() + static_cast<std::ptrdiff_t>(start), count, slice.begin() + 1);
                shape.AddPiece(std::span(slice).first(count + 1));
            }
            shape.outlines.push_back(std::move(path));
            return shape;
        }
    }
    for (Paths& polygon :
         ClipperUtils::FlattenToPaths(ClipperUtils::Union(ClipperUtils::ToPaths(paths), {}, PRECISION))) {
        DropFineCorners(polygon, finestCorner);
        std::vector<float> coordinates;
        std::vector<int32_t> holes;
        for (const Path& contour : polygon) {
            Path clean = Cleaned(contour);
            // Without its outer contour the polygon must end here, or its first hole would be
            // taken for the outline. A hole that collapses is just left out.
            if (clean.size() < 3) {
                if (&contour == &polygon.front()) break;
                continue;
            }
            if (!coordinates.empty()) holes.push_back(static_cast<int32_t>(coordinates.size() / 2));
            for (Vector2 p : clean) {
                coordinates.push_back(p.x);
                coordinates.push_back(p.y);
            }
            shape.outlines.push_back(std::move(clean));
        }
        if (!coordinates.empty()) shape.AddPieces(coordinates, holes);
    }
    return shape;
}

void ConvexShape::AddPieces(std::span<const float> coordinates, std::span<const int32_t> holes) {
    auto at = [&](int32_t index) { return Vector2{coordinates[index * 2], coordinates[index * 2 + 1]}; };
    // These triangles run counter-clockwise, so two neighbours pass their common edge in opposite
    // directions; the search below rests on that.
    std::vector<int32_t> triangles = Triangulator::Triangulate(coordinates, holes, 2);

    // Pieces as corner indices; a piece that has grown into another says which.
    struct Growing {
        std::array<int32_t, MAX_CORNERS> corner;
        int count;
        size_t grownInto;
    };
    std::vector<Growing> pieces;
    std::unordered_map<uint64_t, size_t> edges;  // only looked up: its order doesn't matter
    for (size_t n = 0; n < triangles.size(); n += 3) {
        for (int side = 0; side < 3; ++side) {
            edges[EdgeKey(triangles[n + side], triangles[n + (side + 1) % 3])] = pieces.size();
        }
        pieces.push_back({{triangles[n], triangles[n + 1], triangles[n + 2]}, 3, pieces.size()});
    }
    // Follows the chain of merges to the piece that still stands for itself.
    auto find = [&](size_t piece) {
        while (pieces[piece].grownInto != piece) piece = pieces[piece].grownInto;
        return piece;
    };
    for (size_t n = 0; n < triangles.size(); ++n) {
        int32_t from = triangles[n], to = triangles[n / 3 * 3 + (n + 1) % 3];
        // Testing from < to takes each inner edge from one side only. An edge of the outline has
        // no counterpart and is skipped.
        auto found = from < to ? edges.find(EdgeKey(to, from)) : edges.end();
        if (found == edges.end()) continue;
        size_t one = find(n / 3), other = find(found->second);
        Growing &a = pieces[one], &b = pieces[other];
        // The two pieces share two corners: pieces of 5 and 5 make 8 and may join, 6 and 5 would
        // make 9.
        if (one == other || a.count + b.count - 2 > MAX_CORNERS) continue;

        // The first without its edge from..to, then the second without to..from.
        Growing whole{{}, 0, one};
        auto append = [&whole](const Growing& piece, int32_t first) {
            auto end = piece.corner.begin() + piece.count;
            auto start = std::find(piece.corner.begin(), end, first);
            for (int k = 0; k < piece.count - 1; ++k) {
                if (start == end) start = piece.corner.begin();
                whole.corner[whole.count++] = *start++;
            }
        };
        // With a = 0, 1, 2, b = 1, 0, 3 and the edge 0 to 1, this adds 1, 2 and then 0, 3: each
        // corner once, in order around the joined piece.
        append(a, to);
        append(b, from);
        std::array<Vector2, MAX_CORNERS> points;
        for (int k = 0; k < whole.count; ++k) points[k] = at(whole.corner[k]);
        // A merge that leaves a straight corner is refused as well, since IsConvex wants a real
        // turn everywhere.
        if (!IsConvex(std::span(points).first(whole.count))) continue;
        a = whole;
        b.grownInto = one;
    }
    for (size_t n = 0; n < pieces.size(); ++n) {
        if (pieces[n].grownInto != n) continue;
        std::array<Vector2, MAX_CORNERS> points;
        for (int k = 0; k < pieces[n].count; ++k) points[k] = at(pieces[n].corner[k]);
        AddPiece(std::span(points).first(pieces[n].count));
    }
}

}
