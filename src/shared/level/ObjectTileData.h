// What a tile level stores for each cell.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

struct Tile;

struct GenericTileData {
    GenericTileData() = default;
    explicit GenericTileData(std::string tileId) : tileId(std::move(tileId)) {}
    explicit GenericTileData(const Tile& tile);

    std::string tileId;
    bool operator==(const GenericTileData&) const = default;
};
DESCRIBE(GenericTileData, tileId)

// A tile that becomes an entity of the game.
struct ObjectTileData {
    ObjectTileData() = default;
    ObjectTileData(const Tile& tile, int32_t entityId, Vector2 offset);

    std::string tileId;
    int32_t entityId = 0;                             // what scripts and links call it
    Vector2 offset;                                   // from the centre of the cell
    OrderedMap<std::string, std::string> properties;  // texts by name

    // The tile's own value; if it has none, or one that can't be read, the catalogue's default; if there is
    // none either, the given one. A default of the catalogue that can't be read throws a FormatError, but
    // white stands in for a colour.
    bool GetBoolProperty(const Tile& tile, std::string_view name, bool otherwise) const {
        return Get(tile, name, otherwise);
    }
    int32_t GetIntProperty(const Tile& tile, std::string_view name, int32_t otherwise) const {
        return Get(tile, name, otherwise);
    }
    float GetFloatProperty(const Tile& tile, std::string_view name, float otherwise) const {
        return Get(tile, name, otherwise);
    }
    std::string GetStringProperty(const Tile& tile, std::string_view name, std::string otherwise) const {
        return Get(tile, name, std::move(otherwise));
    }
    std::vector<int32_t> GetIntListProperty(
        const Tile& tile, std::string_view name, std::vector<int32_t> otherwise) const {
        return Get(tile, name, std::move(otherwise));
    }
    template <DescribedEnum T>
    T GetEnumProperty(const Tile& tile, std::string_view name, T otherwise) const {
        return Get(tile, name, otherwise);
    }
    Color GetColorProperty(const Tile& tile, std::string_view name, Color otherwise) const;

private:
    static const std::string* FindDefault(const Tile& tile, std::string_view name);
    template <class T>
    T Get(const Tile& tile, std::string_view name, T otherwise) const {
        const std::string* text = properties.Find(name);
        T value{};
        if (text && TryParse(*text, value)) return value;
        if (const std::string* standard = FindDefault(tile, name)) return Parse<T>(*standard);
        return otherwise;
    }
};

}
