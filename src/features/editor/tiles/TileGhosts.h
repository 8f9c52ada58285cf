// What is seen of tiles while they are moved or pasted: pale copies that follow the finger.
//
// They are made once and hang on one object, so that moving them costs nothing, however many there are. The
// copies of objects never enter the game's own list.
#pragma once

#include "engine/renderers/TileMap.h"
#include "src/features/editor/tiles/CopiedTiles.h"

namespace Brastel {

class EditorScreen;
class Entity;
class Game;
class IEntityView;

class TileGhosts final : public Component {
public:
    // Of the layers that are switched on. Made anew only for other tiles than before.
    void UpdateDragSelection(
        const EditorScreen& editor, const std::shared_ptr<const CopiedTiles>& tiles, Vector2Int offset);
    void ClearDragSelection();
    bool AreShown() const { return bool(shown); }
    void SetTerrainColor(Color color) { dragTerrainTilemap->SetColor(color.WithAlpha(0.5f)); }

private:
    DESCRIBED_PRIVATELY(TileGhosts)
    void AddObject(Game& game, Vector2Int cell, const std::shared_ptr<ObjectTileData>& data);

    Ref<TileMap> dragUnderDecorationTilemap, dragBackgroundDecorationTilemap, dragTerrainTilemap,
        dragIceTilemap, dragFloatingZoneTilemap, dragForegroundDecorationTilemap;
    Ref<Object> dragObjectsTransform;

    std::shared_ptr<const CopiedTiles> shown;
};
DESCRIBE(
    TileGhosts, dragUnderDecorationTilemap, dragBackgroundDecorationTilemap, dragTerrainTilemap,
    dragIceTilemap, dragFloatingZoneTilemap, dragForegroundDecorationTilemap, dragObjectsTransform)

}
