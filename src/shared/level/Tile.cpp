/*
 * Looks up a tile's properties by name and compares properties for editing tiles together.
 */
#include "src/shared/level/Tile.h"

#include <algorithm>

namespace Brastel {

// The check has a direction: enum values A are compatible with A and B, but not the other way
// round. Default values and drag speeds don't count.
bool TileProperty::IsCompatible(const TileProperty& other) const {
    return name == other.name && type == other.type && min == other.min && max == other.max &&
           step == other.step && maxLength == other.maxLength && maxLinks == other.maxLinks &&
           std::ranges::all_of(enumValues, [&](const std::string& value) {
               return std::ranges::find(other.enumValues, value) != other.enumValues.end();
           });
}

const TileProperty* Tile::FindProperty(std::string_view propertyName) const {
    const auto found = std::ranges::find(properties, propertyName, &TileProperty::name);
    return found == properties.end() ? nullptr : &*found;
}

}
