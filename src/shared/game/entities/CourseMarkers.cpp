/*
 * Registers the course markers as components and fills each from its level tile: the base class
 * loads first, then the properties of the marker's own kind are read.
 */
#include "src/shared/game/entities/CourseMarkers.h"

#include "src/shared/game/entities/TileProperties.h"

namespace Brastel {

REGISTER_COMPONENT(CheckpointEntity)
REGISTER_COMPONENT(EndFlagEntity)
REGISTER_COMPONENT(PointEntity)

void CheckpointEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("rotation", rotation).Read("restoreVelocity", restoreVelocity);
}

void EndFlagEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("scaleX", scale.x).Read("scaleY", scale.y).Read("rotation", rotation);
    // Has to follow the reading of scaleX and scaleY, as it works against the scale the tile has
    // set.
    CancelScale(unscaleTransform, scale);
}

void PointEntity::LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> data) {
    Entity::LoadTileData(tile, data);
    TileProperties(tile, *data).Read("tag", pointTag);
}

}
