/*
 * Sets up tile data from a catalogue entry and reads colour properties. A colour comes from the
 * tile's own text, then from the catalogue's default, and from the caller only if the catalogue
 * lacks the property.
 */
#include "src/shared/level/ObjectTileData.h"

#include "src/shared/level/Tile.h"

namespace Brastel {

GenericTileData::GenericTileData(const Tile& tile) : tileId(tile.id) {}

ObjectTileData::ObjectTileData(const Tile& tile, int32_t entityId, Vector2 offset)
    : tileId(tile.id), entityId(entityId), offset(offset) {}

const std::string* ObjectTileData::FindDefault(const Tile& tile, std::string_view name) {
    const TileProperty* property = tile.FindProperty(name);
    // Points into the tile's properties, so it is valid only as long as they are.
    return property ? &property->defaultValue : nullptr;
}

Color ObjectTileData::GetColorProperty(const Tile& tile, std::string_view name, Color otherwise) const {
    Color color = Color::White();
    const std::string* text = properties.Find(name);
    if (text && TryParse(*text, color)) return color;
    if (const std::string* text = FindDefault(tile, name)) {
        TryParse(*text, color);  // stays white when the text isn't a colour
        return color;
    }
    return otherwise;
}

}
