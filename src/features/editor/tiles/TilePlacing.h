// Puts tiles into the level and takes them out. The game shows every change at once, so that level and game
// agree at any moment.
#pragma once

#include <memory>
#include <optional>

#include "engine/draw/Sprite.h"
#include "src/features/editor/tiles/EditorLevelData.h"
#include "src/shared/game/GameScenery.h"
#include "src/shared/level/Tile.h"

namespace Brastel {

class EditorScreen;
class Entity;
class IEntityView;

// Where an object lies in its cell: row by row, each with its centre, left and right.
DESCRIBED_ENUM(
    TileAlignment, CENTER, LEFT, RIGHT, TOP_CENTER, TOP_LEFT, TOP_RIGHT, BOTTOM_CENTER, BOTTOM_LEFT,
    BOTTOM_RIGHT)

// Into which layer decoration goes.
DESCRIBED_ENUM(DecorationLayer, UNDER, BACKGROUND, FOREGROUND)

class TilePlacing {
public:
    explicit TilePlacing(EditorScreen& editor) : editor(editor) {}

    // --- What a press places and erases
    const Tile* ActiveTile = nullptr;  // null at first
    int32_t PlaceSize = 1;             // side of the square that a press covers: 1, 3 or 5
    Brastel::TileAlignment TileAlignment{};
    Brastel::DecorationLayer DecorationLayer = Brastel::DecorationLayer::BACKGROUND;

    // `subtile`: the player has chosen a variant, which stands for its family from then on.
    void SelectTile(const Tile& tile, bool subtile);
    Vector2 GetTileOffset() const;

    // In every frame of a press. Each time that it enters a cell counts once.
    void PlaceTile(const Tile& tile, Vector2Int cell);
    void EraseTileWithSize(Vector2Int cell);
    void EndPress() { lastTileGridPos.reset(); }

    // --- Single tiles
    void PlaceTile(
        const GenericTileData& data, Vector2Int cell, std::optional<Brastel::DecorationLayer> layer);
    // What can't be made is not placed, and what was there stays; a toast says so.
    void PlaceTile(std::shared_ptr<ObjectTileData> data, Vector2Int cell);
    void EraseTile(Vector2Int cell);  // in the layers that are switched on

    void SetTile(size_t layer, Vector2Int cell, const GenericTileData& data);
    // The object tile of a cell, to be changed: a copy in its place, as others hold on to the old one.
    ObjectTileData& EditObject(Vector2Int cell);

    // --- The game, made like the level again
    void ShowTile(size_t layer, Vector2Int cell);
    void ShowObject(Vector2Int cell);
    void ShowChanges(const EditorLevelData::Changes& changes);
    void UpdateEntity(Vector2Int cell);  // after its data has changed

private:
    void AddEntity(Vector2Int cell, const std::shared_ptr<ObjectTileData>& data);
    void RemoveEntity(Vector2Int cell);
    void PlaySound();

    EditorScreen& editor;
    std::optional<Vector2Int> lastTileGridPos;
    double lastTileSoundTime = -1;
    OrderedMap<std::string, const Tile*> preferredSubtiles;  // by the id of the family
};

// The sprite that a tile shows in one of the game's maps; null when it doesn't go there. Terrain is either
// ice or not.
struct TilePicture {
    size_t layer;
    std::string Tile::* address;
    Ref<TileMap> GameScenery::* map;

    std::shared_ptr<const Sprite> Of(const Tile& tile) const;
};
extern const std::array<TilePicture, 6> TILE_PICTURES;

Vector2 CellCenter(Vector2Int cell);

// Views of characters have nothing on until somebody dresses them.
void DressCharacter(IEntityView* view);

}
