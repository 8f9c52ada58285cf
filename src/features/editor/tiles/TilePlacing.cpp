/*
 * Puts tiles and objects into the level and keeps the running game in step with it. Generic tiles
 * are written to the level first and then drawn from it by ShowTile. Objects go the other way
 * round: their entity is made first, and the level takes the data only if that worked. Presses
 * fill whole squares through the single-tile methods, while ShowChanges redraws given cells from a
 * level that must already hold the new state.
 */
#include "src/features/editor/tiles/TilePlacing.h"

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/TileMap.h"
#include "src/client/audio/Audio.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

constexpr double MIN_TILE_SOUND_TIME = 0.05;  // seconds between two of them

// The layers that TILE_LAYERS lists.
enum : size_t { UNDER, BACKGROUND, TERRAIN, FLOATING_ZONE, FOREGROUND };

// The table follows the order of the enum's values, 0 to 2, which become layers 0, 1 and 4. A new
// value needs an entry here.
size_t LayerOf(DecorationLayer layer) {
    static constexpr size_t LAYERS[] = {UNDER, BACKGROUND, FOREGROUND};
    return LAYERS[size_t(layer)];
}

template <class Call>
void ForSquare(Vector2Int center, int32_t size, Call&& call) {
    // Size 1 gives a reach of 0 and a single cell; size 3 gives a reach of 1 and 9 cells.
    const int32_t reach = size / 2;
    for (int32_t x = -reach; x <= reach; ++x) {
        for (int32_t y = -reach; y <= reach; ++y) call(center + Vector2Int{x, y});
    }
}

}

// TERRAIN stands here twice, because its tiles are drawn on two maps, plain and ice. TileGhosts
// pairs its own maps with these entries by index, so both orders must change together.
const std::array<TilePicture, 6> TILE_PICTURES{{
    {UNDER, &Tile::decorationTile, &GameScenery::underDecorationTilemap},
    {BACKGROUND, &Tile::decorationTile, &GameScenery::backgroundDecorationTilemap},
    {TERRAIN, &Tile::tile, &GameScenery::terrainTilemap},
    {TERRAIN, &Tile::iceTile, &GameScenery::iceTilemap},
    {FLOATING_ZONE, &Tile::floatingZoneTile, &GameScenery::floatingZoneTilemap},
    {FOREGROUND, &Tile::decorationTile, &GameScenery::foregroundDecorationTilemap},
}};

std::shared_ptr<const Sprite> TilePicture::Of(const Tile& tile) const {
    const std::string& wanted = tile.*address;
    // A tile with both pictures shows only the ice: the terrain map gets null, and the ice map
    // gets the sprite.
    const bool isUnderIce = address == &Tile::tile && !tile.iceTile.empty();
    return wanted.empty() || isUnderIce ? nullptr : Content::Current().Get<Sprite>(wanted);
}

Vector2 CellCenter(Vector2Int cell) { return EditorCanvas::GetCellCorner(cell) + Game::TILE_SIZE * 0.5f; }

void DressCharacter(IEntityView* view) {
    // The cast gives null for a null view as well as for other kinds of view, so callers needn't
    // check first.
    auto* character = dynamic_cast<CharacterEntityView*>(view);
    if (!character) return;
    character->SetSkin("default");
    character->SetGliderSkin("default");
    character->SetHookSkin("default");
    character->SetTrail("default", "");
}

// --- What a press does ------------------------------------------------------------------------------------

void TilePlacing::SelectTile(const Tile& tile, bool subtile) {
    // A chosen subtile is remembered under its parent's id, and choosing the parent later brings
    // that subtile back. With `subtile` set, the tile must have a parent.
    if (subtile) {
        ActiveTile = &tile;
        preferredSubtiles.Set(tile.parentTile->id, &tile);
    } else {
        ActiveTile = preferredSubtiles.GetOr(tile.id, &tile);
    }
    editor.ChangeMode(EditorMode::PLACE_TILE, false);
}

Vector2 TilePlacing::GetTileOffset() const {
    static constexpr float COLUMNS[] = {0, -0.5f, 0.5f}, ROWS[] = {0, 0.5f, -0.5f};
    // Columns are the remainder by 3 and rows the quotient: 5 gives column 2 and row 1, thus {0.5,
    // 0.5}, and 0 gives no offset. Values must lie within 0 to 8.
    const int alignment = int(TileAlignment);
    return {COLUMNS[alignment % 3], ROWS[alignment / 3]};
}

void TilePlacing::PlaceTile(const Tile& tile, Vector2Int cell) {
    // Repeated calls within one cell do nothing; otherwise a resting pointer would keep replacing
    // objects with new ones under new ids. Erasing shares this memory of the last cell.
    if (lastTileGridPos == cell) return;
    lastTileGridPos = cell;
    const Vector2 offset = tile.usePlaceAlign ? GetTileOffset() : Vector2();
    ForSquare(cell, tile.usePlaceSize ? PlaceSize : 1, [&](Vector2Int place) {
        // Kinds without a prefab are plain tiles. With one, every cell of the square gets an
        // object with its own data and id.
        if (tile.prefab.empty()) {
            PlaceTile(GenericTileData(tile), place, DecorationLayer);
        } else {
            PlaceTile(std::make_shared<ObjectTileData>(tile, editor.game->GetNextEntityId(), offset), place);
        }
    });
    PlaySound();
}

void TilePlacing::EraseTileWithSize(Vector2Int cell) {
    if (lastTileGridPos == cell) return;
    lastTileGridPos = cell;
    ForSquare(cell, PlaceSize, [&](Vector2Int place) { EraseTile(place); });
    PlaySound();
}

void TilePlacing::PlaySound() {
    const double now = GetClock().realTime;
    // Counted from the last sound that was played: after one at 10.00, a try at 10.03 is silent
    // and one at 10.06 is heard.
    if (now - lastTileSoundTime <= MIN_TILE_SOUND_TIME) return;
    lastTileSoundTime = now;
    Audio::PlaySound(editor.placeTileAudioPreset);
}

// --- Single tiles -----------------------------------------------------------------------------------------

void TilePlacing::PlaceTile(
    const GenericTileData& data, Vector2Int cell, std::optional<Brastel::DecorationLayer> layer) {
    const Tile* tile = GetLevelCatalogue().FindTile(data.tileId);
    if (!tile) return;
    // One kind may fill several layers. Its decoration is placed only when the caller names a
    // layer.
    if (!tile->decorationTile.empty() && layer) SetTile(LayerOf(*layer), cell, data);
    if (!tile->tile.empty() || !tile->iceTile.empty()) SetTile(TERRAIN, cell, data);
    if (!tile->floatingZoneTile.empty()) SetTile(FLOATING_ZONE, cell, data);
}

void TilePlacing::SetTile(size_t layer, Vector2Int cell, const GenericTileData& data) {
    ((*editor.LevelData).*TILE_LAYERS[layer]).Set(cell, data);
    ShowTile(layer, cell);
}

void TilePlacing::PlaceTile(std::shared_ptr<ObjectTileData> data, Vector2Int cell) {
    auto& objects = editor.LevelData->objectTiles;
    // The old entity goes first, but the level keeps the old data until the new entity exists. If
    // making it fails, ShowObject clears what was begun and brings the old object back from the
    // level.
    RemoveEntity(cell);
    try {
        AddEntity(cell, data);
        objects.Set(cell, std::move(data));
    } catch (...) {
        Log::Error("an object can't be placed: " + Log::CurrentException());
        ToastController::Instance().Show(Localization::Get("place_object_error"), std::current_exception());
        ShowObject(cell);
    }
}

void TilePlacing::EraseTile(Vector2Int cell) {
    StoredLevelData& level = *editor.LevelData;
    for (size_t layer = 0; layer < TILE_LAYERS.size(); ++layer) {
        // Remove tells whether something was there, so empty cells aren't redrawn.
        if (editor.IsLayerActive(layer) && (level.*TILE_LAYERS[layer]).Remove(cell)) ShowTile(layer, cell);
    }
    if (editor.ObjectLayerActive && level.objectTiles.Remove(cell)) RemoveEntity(cell);
}

ObjectTileData& TilePlacing::EditObject(Vector2Int cell) {
    // Needs an object at the cell. Its data may be shared with a clipboard or another holder, so
    // the level gets a copy to change and the others keep the old state. The entity learns of the
    // change only through UpdateEntity.
    std::shared_ptr<ObjectTileData>& data = editor.LevelData->objectTiles.At(cell);
    data = std::make_shared<ObjectTileData>(*data);
    return *data;
}

// --- The game ---------------------------------------------------------------------------------------------

void TilePlacing::ShowTile(size_t layer, Vector2Int cell) {
    const GenericTileData* data = ((*editor.LevelData).*TILE_LAYERS[layer]).Find(cell);
    const Tile* tile = data ? GetLevelCatalogue().FindTile(data->tileId) : nullptr;
    // Sets every map of the layer, also with null. So when plain ground replaces ice, the ice
    // picture goes too.
    for (const TilePicture& picture : TILE_PICTURES) {
        if (picture.layer == layer) {
            ((*editor.game).*picture.map)->SetTile(cell, tile ? picture.Of(*tile) : nullptr);
        }
    }
}

void TilePlacing::ShowObject(Vector2Int cell) {
    RemoveEntity(cell);
    const auto* data = editor.LevelData->objectTiles.Find(cell);
    if (!data) return;
    try {
        AddEntity(cell, *data);
    } catch (...) {
        Log::Error("an object can't be shown: " + Log::CurrentException());
        // The entity may already be in the game when making its view fails, so it is taken out
        // again.
        RemoveEntity(cell);
    }
}

void TilePlacing::ShowChanges(const EditorLevelData::Changes& changes) {
    for (size_t layer = 0; layer < changes.tiles.size(); ++layer) {
        for (Vector2Int cell : changes.tiles[layer]) ShowTile(layer, cell);
    }
    for (Vector2Int cell : changes.objects) ShowObject(cell);
}

void TilePlacing::AddEntity(Vector2Int cell, const std::shared_ptr<ObjectTileData>& data) {
    const Tile* tile = GetLevelCatalogue().FindTile(data->tileId);
    // Throws instead of returning, so that PlaceTile keeps the data out of the level.
    if (!tile) throw MissingValueError("there is no tile " + data->tileId);
    const Entity* entity = editor.game->AddTileEntity(*tile, cell, data);
    IEntityView* view = editor.gameRenderer->AddEntityView(*entity);
    DressCharacter(view);
    if (view) view->ShowEditorInfo();
}

void TilePlacing::RemoveEntity(Vector2Int cell) {
    Entity* entity = editor.game->GetTileEntity(cell);
    if (!entity) return;
    // The view goes first, as it is looked up by the entity, which must still exist.
    editor.gameRenderer->RemoveEntityView(*entity);
    editor.game->DestroyEntity(*entity);
}

void TilePlacing::UpdateEntity(Vector2Int cell) {
    Entity* entity = editor.game->GetTileEntity(cell);
    const auto* data = editor.LevelData->objectTiles.Find(cell);
    const Tile* tile = data ? GetLevelCatalogue().FindTile((*data)->tileId) : nullptr;
    if (!entity || !tile) return;
    // Reloads the same entity instead of making a new one, so pointers to it stay valid. The
    // position is worked out from the cell again, so repeated edits don't add up offsets.
    entity->pos = CellCenter(cell) + (*data)->offset;
    entity->LoadTileData(*tile, *data);
    entity->Initialize(*editor.game);
    entity->InitializeTransform();
    if (IEntityView* view = editor.gameRenderer->GetEntityView(*entity)) view->ShowEditorInfo();
}

}
