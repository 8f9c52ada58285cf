// Fills an entity's fields from its tile. What the tile doesn't say stays as it is.
//
//     TileProperties(tile, *tileData).Read("rotation", rotation).Read("direction", direction);
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "src/shared/level/ObjectTileData.h"
#include "src/shared/level/Tile.h"

namespace Brastel {

// Keeps only references to the tile and its data, so both must outlive it; it is meant to live for
// one chain of calls. Each Read passes the field's present value as the fallback and stores what
// comes back, so set the defaults before reading.
class TileProperties {
public:
    TileProperties(const Tile& tile, const ObjectTileData& data) : tile(tile), data(data) {}

    const TileProperties& Read(std::string_view name, bool& field) const {
        field = data.GetBoolProperty(tile, name, field);
        return *this;
    }
    const TileProperties& Read(std::string_view name, int32_t& field) const {
        field = data.GetIntProperty(tile, name, field);
        return *this;
    }
    const TileProperties& Read(std::string_view name, float& field) const {
        field = data.GetFloatProperty(tile, name, field);
        return *this;
    }
    const TileProperties& Read(std::string_view name, std::string& field) const {
        // The old text is handed over as the fallback by move, since the result overwrites the
        // field anyway.
        field = data.GetStringProperty(tile, name, std::move(field));
        return *this;
    }
    const TileProperties& Read(std::string_view name, std::vector<int32_t>& field) const {
        field = data.GetIntListProperty(tile, name, std::move(field));
        return *this;
    }
    const TileProperties& Read(std::string_view name, Color& field) const {
        field = data.GetColorProperty(tile, name, field);
        return *this;
    }
    // Taken only by described enums. A field of a type without its own overload, such as double,
    // fails to compile here instead of being converted.
    template <DescribedEnum T>
    const TileProperties& Read(std::string_view name, T& field) const {
        field = data.GetEnumProperty(tile, name, field);
        return *this;
    }

    // Pictures are written as "atlas#sprite"; older tiles keep the colour under another name.
    const TileProperties& ReadPicture(std::string& atlasName, std::string& spriteName, Color& color) const;

private:
    const Tile& tile;
    const ObjectTileData& data;
};

}
