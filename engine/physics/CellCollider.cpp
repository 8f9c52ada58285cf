/*
 * Describes the tiles to the builder twice: their outlines as edges, and the slopes and merged
 * cells as convex pieces behind them. A trigger gets the pieces alone, in the role WHOLE.
 */
#include "engine/physics/CellCollider.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "engine/geometry/CellShape.h"
#include "engine/geometry/ClipperUtils.h"
#include "engine/physics/ShapeBuilder.h"

namespace Brastel {

REGISTER_COMPONENT(CellCollider)

void CellCollider::Build(ShapeBuilder& builder) const {
    FixtureRole role = IsTrigger() ? FixtureRole::WHOLE : FixtureRole::INSIDE;
    if (!IsTrigger()) {
        for (const Path& outline : Outlines()) builder.AddEdge(outline, FixtureRole::OUTLINE);
    }
    for (const Path& slope : slopes) builder.AddConvex(slope, role);
    for (const Rect& r : CellShape::Rectangles(cells)) {
        std::array corners{r.Min(), Vector2{r.x + r.width, r.y}, r.Max(), Vector2{r.x, r.y + r.height}};
        builder.AddConvex(corners, role);
    }
}

Paths CellCollider::Outlines() const {
    Paths outlines = CellShape::Outlines(cells);
    if (slopes.empty()) return outlines;
    // A slope shares sides with the cells beside it. The union dissolves these, which would
    // otherwise stay as edges in the middle of the ground.
    outlines.insert(outlines.end(), slopes.begin(), slopes.end());
    Paths grown;
    for (Paths& polygon :
         ClipperUtils::FlattenToPaths(ClipperUtils::Union(ClipperUtils::ToPaths(outlines)))) {
        std::ranges::move(polygon, std::back_inserter(grown));
    }
    return grown;
}

}
