/*
 * Builds half-transparent copies of tiles and objects that are being dragged. Everything is placed
 * at the cells it was copied from, and the offset is applied to the one parent object, so a drag
 * step after the first only sets a position. The snapshot's pointer tells whether the ghosts must
 * be rebuilt, and ClearDragSelection forgets it along with the pictures.
 */
#include "src/features/editor/tiles/TileGhosts.h"

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/renderers/SortingGroup.h"
#include "engine/renderers/SpriteRenderer.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

REGISTER_COMPONENT(TileGhosts)

void TileGhosts::UpdateDragSelection(
    const EditorScreen& editor, const std::shared_ptr<const CopiedTiles>& tiles, Vector2Int offset) {
    // Compares pointers, not contents: a new snapshot means new ghosts. The switched-on layers are
    // looked at only here too, so switching one during a drag has no effect on ghosts already
    // made.
    if (shown != tiles) {
        ClearDragSelection();
        shown = tiles;
        // Must keep the order of TILE_PICTURES, as the loop pairs both lists by index. Terrain and
        // ice stand for the same layer, whose cells are therefore walked twice, once for each
        // picture.
        const std::array maps{dragUnderDecorationTilemap, dragBackgroundDecorationTilemap,
                              dragTerrainTilemap,         dragIceTilemap,
                              dragFloatingZoneTilemap,    dragForegroundDecorationTilemap};
        for (size_t n = 0; n < maps.size(); ++n) {
            const TilePicture& picture = TILE_PICTURES[n];
            if (!editor.IsLayerActive(picture.layer)) continue;
            for (const auto& [cell, data] : tiles->tiles[picture.layer]) {
                const Tile* tile = GetLevelCatalogue().FindTile(data.tileId);
                if (tile) maps[n]->SetTile(cell, picture.Of(*tile));
            }
        }
        if (editor.ObjectLayerActive) {
            for (const auto& [cell, data] : tiles->objects) AddObject(*editor.game, cell, data);
        }
    }
    object->SetPosition(Vector2(float(offset.x), float(offset.y)));
}

// One that can't be made just isn't seen: placing it will say why.
void TileGhosts::AddObject(Game& game, Vector2Int cell, const std::shared_ptr<ObjectTileData>& data) {
    const Tile* tile = GetLevelCatalogue().FindTile(data->tileId);
    if (!tile) return;
    Object* ghost = nullptr;
    try {
        ghost = Content::Current().Get<Template>(tile->prefab)->Instantiate(*dragObjectsTransform);
        auto* entity = ghost->GetInTree<Entity>(true);
        if (!entity) throw MissingValueError("the template " + tile->prefab + " holds no entity");
        // Cell and position are set before the entity loads its data and its transform is
        // initialized, in the same order as in TilePlacing::UpdateEntity.
        entity->gridPos = cell;
        entity->pos = CellCenter(cell) + data->offset;
        entity->LoadTileData(*tile, data);
        entity->Initialize(game);
        entity->InitializeTransform();
        if (auto* view = entity->object->Get<IEntityView>()) {
            view->Initialize();
            DressCharacter(view);
            view->ShowEditorInfo();
        }
    } catch (...) {
        Log::Warning("a dragged object isn't shown: " + Log::CurrentException());
        // The ghost already hangs on the parent if the failure came after Instantiate, and would
        // stay visible half-made. It is null if Instantiate itself threw.
        if (ghost) ghost->Destroy();
        return;
    }
    const SortingLayer layer = SortingLayer::Named("DragObjects");
    std::vector<SpriteRenderer*> renderers;
    ghost->CollectInTree(renderers, true);
    for (SpriteRenderer* renderer : renderers) {
        Color color = renderer->GetColor();
        // Halves what is there instead of setting 0.5, so a part with alpha 0.8 gets 0.4 and an
        // invisible one stays invisible.
        color.a *= 0.5f;
        renderer->SetColor(color);
        renderer->SetSortingLayer(layer);
    }
    std::vector<SortingGroup*> groups;
    ghost->CollectInTree(groups, true);
    for (SortingGroup* group : groups) group->SetSortingLayer(layer);
}

void TileGhosts::ClearDragSelection() {
    if (!shown) return;
    shown = nullptr;
    object->SetPosition(Vector2());
    for (const Ref<TileMap>& map :
         {dragUnderDecorationTilemap, dragBackgroundDecorationTilemap, dragTerrainTilemap, dragIceTilemap,
          dragFloatingZoneTilemap, dragForegroundDecorationTilemap}) {
        map->ClearTiles();
    }
    // A list of its own, so that the loop doesn't depend on what Destroy does to the parent's
    // children.
    const std::vector<Object*> ghosts(
        dragObjectsTransform->Children().begin(), dragObjectsTransform->Children().end());
    for (Object* ghost : ghosts) ghost->Destroy();
}

}
