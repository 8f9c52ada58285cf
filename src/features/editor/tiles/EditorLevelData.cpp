/*
 * Takes snapshots of a level and brings a level back to one of them. The constructor packs the
 * tile layers, the object tiles and the selection into SharedPieces, with builders that know the
 * earlier step, and copies the remaining settings. Restore takes a snapshot of the present level
 * first, compares the two and changes only tiles that differ or stand in another order. All steps
 * number tile ids through one table, so equal numbers mean equal ids.
 */
#include "src/features/editor/tiles/EditorLevelData.h"

#include <unordered_map>

namespace Brastel {

namespace {

// Tile ids are long texts of which levels hold hundreds of thousands. Here each has a number.
class TileIds {
public:
    uint32_t NumberOf(const std::string& id) {
        if (!ids.empty() && *last == id) return lastNumber;
        auto [known, isNew] = numbers.try_emplace(id, uint32_t(ids.size()));
        // The pointer stays valid when the map grows, because an unordered_map doesn't move its
        // elements, and no id is ever erased.
        if (isNew) ids.push_back(&known->first);
        last = &known->first;
        return lastNumber = known->second;
    }
    const std::string& At(uint32_t number) const { return *ids[number]; }

private:
    std::unordered_map<std::string, uint32_t> numbers;
    std::vector<const std::string*> ids;
    const std::string* last = nullptr;
    uint32_t lastNumber = 0;
};

// Numbers follow the order in which ids are first met, starting at 0. They hold only while the
// program runs and mustn't be saved.
TileIds tileIds;

// The same level without its tiles and scripts, which are put aside meanwhile.
std::shared_ptr<const LevelData> CopySettings(LevelData& level) {
    std::array<TileLayer, TILE_LAYERS.size()> tiles;
    RecordMap<Vector2Int, ObjectTileData> objectTiles;
    RecordMap<std::string, GameScript> scripts;
    auto swapAll = [&] {
        for (size_t n = 0; n < tiles.size(); ++n) std::swap(level.*TILE_LAYERS[n], tiles[n]);
        std::swap(level.objectTiles, objectTiles);
        std::swap(level.scripts, scripts);
    };
    // The locals start empty, so the first swap strips the level and the second gives everything
    // back. Without it the copy would include every tile.
    swapAll();
    auto copy = std::make_shared<const LevelData>(level);
    swapAll();
    return copy;
}

// What one list has that another lacks.
template <class T>
struct Difference {
    std::vector<T> changed;        // new, or others than before
    std::vector<Vector2Int> gone;  // without a record now

    Difference(const SharedPieces<T>& before, const SharedPieces<T>& after) {
        OrderedMap<Vector2Int, T> old;
        before.ForEachBeyond(after, [&](const T& record) { old.Set(CellOf(record), record); });
        // A piece can differ because of a single record, so records are compared too. With A1, B1,
        // C1 before and A1, B2 after, B2 is changed, A1 is not reported, and C1 is left in `old`
        // and so is gone.
        after.ForEachBeyond(before, [&](const T& record) {
            const T* known = old.Find(CellOf(record));
            if (!known || !(*known == record)) changed.push_back(record);
            old.Remove(CellOf(record));
        });
        for (const auto& [cell, record] : old) gone.push_back(cell);
    }

    std::vector<Vector2Int> Cells() const {
        std::vector<Vector2Int> cells = gone;
        for (const T& record : changed) cells.push_back(CellOf(record));
        return cells;
    }
};

// Most tiles stay where they are: to copy hundreds of thousands takes longer than a frame.
void Change(
    TileLayer& layer, const SharedPieces<StoredTile>& wanted, const Difference<StoredTile>& difference) {
    for (Vector2Int cell : difference.gone) layer.Remove(cell);
    for (const StoredTile& tile : difference.changed) {
        layer.Set(tile.cell, GenericTileData(tileIds.At(tile.kind)));
    }
    // From the first one that stands elsewhere on, all are put behind each other anew.
    auto next = layer.begin();
    bool isInOrder = true;
    wanted.ForEach([&](const StoredTile& tile) {
        // By now the layer has the same cells as `wanted`, so the iterator can't run past the end.
        // After the first mismatch it isn't touched again, as removing tiles could invalidate it.
        // With A, B, C in the layer and A, C, B wanted, A stays, then C and B are put at the end
        // in turn.
        isInOrder = isInOrder && (next++)->key == tile.cell;
        if (isInOrder) return;
        GenericTileData data = std::move(layer.At(tile.cell));
        layer.Remove(tile.cell);
        layer.Set(tile.cell, std::move(data));
    });
}

}

EditorLevelData::EditorLevelData(LevelData& level, const CellSet& selected, const EditorLevelData& earlier)
    : scripts(level.scripts), settings(CopySettings(level)) {
    for (size_t n = 0; n < layers.size(); ++n) {
        SharedPieces<StoredTile>::Builder builder(earlier.layers[n]);
        for (const auto& [cell, tile] : level.*TILE_LAYERS[n]) {
            builder.Add({cell, tileIds.NumberOf(tile.tileId)});
        }
        layers[n] = builder.Finish();
    }
    SharedPieces<StoredObjectTile>::Builder objectBuilder(earlier.objects);
    for (const auto& [cell, data] : level.objectTiles) objectBuilder.Add({cell, data});
    objects = objectBuilder.Finish();
    SharedPieces<Vector2Int>::Builder selectionBuilder(earlier.selection);
    for (Vector2Int cell : selected) selectionBuilder.Add(cell);
    selection = selectionBuilder.Finish();
}

EditorLevelData::Changes EditorLevelData::Restore(LevelData& level, CellSet& selected) const {
    // Built upon this step, so that unchanged pieces are shared and the comparisons below can pass
    // over them.
    const EditorLevelData now(level, selected, *this);
    Changes changes;

    std::array<TileLayer, TILE_LAYERS.size()> tiles;
    for (size_t n = 0; n < layers.size(); ++n) {
        tiles[n] = std::move(level.*TILE_LAYERS[n]);
        if (layers[n] == now.layers[n]) continue;
        const Difference difference(now.layers[n], layers[n]);
        Change(tiles[n], layers[n], difference);
        changes.tiles[n] = difference.Cells();
    }
    // Object tiles are compared by pointer, so a replaced one counts as changed even if its
    // content is equal.
    changes.objects = Difference(now.objects, objects).Cells();

    const std::string id = level.id;
    const int32_t version = level.version;
    std::vector<Color> colorPalette = std::move(level.colorPalette);
    // The settings were copied without tiles, so this would empty the layers if they hadn't been
    // moved out above. They return below, as do the id, version and palette, which the assignment
    // overwrites.
    static_cast<StoredLevelData&>(level) = *settings;
    level.id = id;
    level.version = version;
    level.colorPalette = std::move(colorPalette);
    for (size_t n = 0; n < layers.size(); ++n) level.*TILE_LAYERS[n] = std::move(tiles[n]);
    objects.ForEach([&](const StoredObjectTile& tile) { level.objectTiles.Set(tile.cell, tile.data); });
    static_cast<Scripts&>(level.scripts) = scripts;

    selected.Clear();
    selection.ForEach([&](Vector2Int cell) { selected.Add(cell); });
    return changes;
}

}
