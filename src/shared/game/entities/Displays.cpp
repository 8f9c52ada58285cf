/*
 * Fills pictures and texts from the properties of their tile. The base class reads its part first;
 * then a chain of reads pairs each property name with the field that takes it, and the field
 * starts from the default in its class. A picture takes one step more in Initialize, where its
 * atlas and sprite names go on to its GameSprite.
 */
#include "src/shared/game/entities/Displays.h"

#include "src/shared/game/entities/TileProperties.h"
#include "src/shared/graphics/GameSprite.h"

namespace Brastel {

REGISTER_COMPONENT(SpriteEntity)
REGISTER_COMPONENT(TextEntity)

void SpriteEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data)
        .ReadPicture(atlasName, spriteName, color)
        .Read("blendMode", blendMode)
        .Read("scaleX", scale.x)
        .Read("scaleY", scale.y)
        .Read("rotation", rotation)
        .Read("flipX", flipX)
        .Read("flipY", flipY)
        .Read("layer", layer)
        .Read("orderInLayer", orderInLayer)
        .Read("staticColor", isStaticColor);
}

void SpriteEntity::Initialize(Game& owner) {
    TintedEntity::Initialize(owner);
    UpdateSprite();
}

void SpriteEntity::UpdateSprite() {
    // An entity without a GameSprite keeps the names and shows nothing by them. With one, this has
    // to run again after either name changes, as both are plain fields.
    if (gameSprite) gameSprite->Initialize(atlasName, spriteName);
}

void TextEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data)
        .Read("text", text)
        .Read("color", color)
        .Read("width", width)
        .Read("height", height)
        .Read("fontSize", fontSize)
        .Read("rotation", rotation)
        .Read("layer", layer)
        .Read("orderInLayer", orderInLayer)
        .Read("staticColor", isStaticColor);
}

}
