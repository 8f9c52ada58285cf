// The wall behind rooms in the ground: where floor and ceiling are near, no sky and no mountains show.
//
// It stands beside the TileMap of the ground. Where a room opens, the wall fades; near the ground it lies in
// shade. Like the outline of the ground, it is worked out when a camera first sees it.
#pragma once

#include <vector>

#include "engine/renderers/Renderer.h"

namespace Brastel {

class BackWall final : public Renderer {
public:
    void SetShape(std::vector<Vector2Int> groundCells);
    void SetTheme(std::string_view value);  // as TileGround's; empty: no wall

    Bounds LocalBounds() const override { return bounds; }
    void Build(Geometry& geometry) const override;

private:
    std::string theme;
    std::vector<Vector2Int> cells;
    Bounds bounds;
};
DESCRIBE_DERIVED(BackWall, Renderer)

}
