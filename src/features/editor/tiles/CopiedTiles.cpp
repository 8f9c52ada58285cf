/*
 * Collects what a level has in the given cells: plain tiles are copied, object tiles shared by
 * pointer. Cells without a tile still stay in `cells`.
 */
#include "src/features/editor/tiles/CopiedTiles.h"

namespace Brastel {

CopiedTiles::CopiedTiles(const LevelData& level, const CellSet& cells) : levelId(level.id), cells(cells) {
    for (Vector2Int cell : cells) {
        for (size_t layer = 0; layer < tiles.size(); ++layer) {
            if (const GenericTileData* tile = (level.*TILE_LAYERS[layer]).Find(cell)) {
                tiles[layer].Set(cell, *tile);
            }
        }
        if (const auto* data = level.objectTiles.Find(cell)) objects.Set(cell, *data);
    }
}

}
