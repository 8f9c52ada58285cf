// Cuts a shape into convex pieces of at most 8 corners, as the physics library needs them.
#pragma once

#include <span>
#include <vector>

#include "engine/geometry/Path.h"

namespace Brastel {

class ConvexShape {
public:
    static constexpr int MAX_CORNERS = 8;

    // Reads the paths by the even-odd rule. What is not finite or encloses nothing has no pieces. Of a shape
    // that isn't convex, corners that stand out by less than `finestCorner` are left out.
    static ConvexShape Cut(const Paths& paths, float finestCorner = 0);

    int PieceCount() const { return static_cast<int>(ends.size()); }
    std::span<const Vector2> Piece(int index) const;  // counter-clockwise
    // The shape's edge, with its inside to the left.
    const Paths& Outlines() const { return outlines; }

private:
    void AddPiece(std::span<const Vector2> piece);
    void AddPieces(std::span<const float> coordinates, std::span<const int32_t> holes);

    std::vector<Vector2> corners;
    std::vector<int> ends;  // of each piece among the corners
    Paths outlines;
};

}
