// One step of the tile editor's history: the whole level and what was selected, as they were.
//
// Steps share what is the same in them: pieces of the layers, object tiles and scripts. The level shares the
// latter two as well, so whoever changes one replaces it by a changed copy.
#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/data/OrderedSet.h"
#include "src/features/editor/LevelSettings.h"
#include "src/features/editor/tiles/SharedPieces.h"
#include "src/shared/level/LevelData.h"

namespace Brastel {

using CellSet = OrderedSet<Vector2Int>;

// The layers of plain tiles, from back to front.
inline constexpr std::array<TileLayer StoredLevelData::*, 5> TILE_LAYERS{
    &StoredLevelData::underDecorationTiles, &StoredLevelData::backgroundDecorationTiles,
    &StoredLevelData::terrainTiles, &StoredLevelData::floatingZoneTiles,
    &StoredLevelData::foregroundDecorationTiles};

struct StoredTile {
    Vector2Int cell;
    uint32_t kind = 0;  // a number for its tile id
    bool operator==(const StoredTile&) const = default;
};
struct StoredObjectTile {
    Vector2Int cell;
    std::shared_ptr<ObjectTileData> data;
    bool operator==(const StoredObjectTile&) const = default;
};
inline Vector2Int CellOf(const StoredTile& tile) { return tile.cell; }
inline Vector2Int CellOf(const StoredObjectTile& tile) { return tile.cell; }

struct EditorLevelData {
    using Scripts = OrderedMap<std::string, std::shared_ptr<GameScript>>;

    EditorLevelData() = default;
    // Shares with `earlier` what is the same. The level is as before.
    EditorLevelData(LevelData& level, const CellSet& selection, const EditorLevelData& earlier);

    // Makes the level and the selection what they were, and tells which cells of which layer are others now.
    // The level's id, version and colour palette stay.
    struct Changes {
        std::array<std::vector<Vector2Int>, TILE_LAYERS.size()> tiles;
        std::vector<Vector2Int> objects;
    };
    Changes Restore(LevelData& level, CellSet& selection) const;

    std::string key;  // of the text that names the change
    // Both sides of a change of the level settings, which are kept in the record of the level too.
    struct SettingsChange {
        LevelSettings before, after;
    };
    std::shared_ptr<const SettingsChange> settingsChange;

private:
    std::array<SharedPieces<StoredTile>, TILE_LAYERS.size()> layers;
    SharedPieces<StoredObjectTile> objects;
    SharedPieces<Vector2Int> selection;
    Scripts scripts;
    std::shared_ptr<const LevelData> settings;  // all that is neither tile nor script
};

}
