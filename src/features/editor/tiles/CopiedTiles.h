// Some cells of a level with all that is in them: what a move carries, and what the clipboard holds.
#pragma once

#include "src/features/editor/tiles/EditorLevelData.h"

namespace Brastel {

struct CopiedTiles {
    CopiedTiles() = default;
    CopiedTiles(const LevelData& level, const CellSet& cells);

    std::string levelId;
    CellSet cells;
    std::array<TileLayer, TILE_LAYERS.size()> tiles;
    // Those of the level. They are never changed, only replaced.
    OrderedMap<Vector2Int, std::shared_ptr<ObjectTileData>> objects;
};

}
