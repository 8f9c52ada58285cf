// What levels can be made of: every kind of tile and object that the content has, and the textures that
// levels name.
//
// data/tiles and data/ravuPrefabs hold the kinds, each with its variants inside it. A variant has everything
// that its parent has but what it says itself. Properties that many kinds share stand at the top and are
// called by name.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "src/shared/level/Tile.h"
#include "src/shared/level/objects/RavuPrefab.h"

namespace Brastel {

class LevelCatalogue {
public:
    // Throws for a text that can't be read. Of two kinds with the same id the later one counts, and the log
    // says so.
    void ReadTiles(std::string_view json);
    void ReadRavuPrefabs(std::string_view json);
    void ReadTextures(std::string_view json);

    // Null for an unknown id.
    const Tile* FindTile(std::string_view id) const;
    const RavuPrefab* FindRavuPrefab(int32_t id) const;

    // Each kind is followed by its variants. They stay where they are for good.
    OrderedMap<std::string, std::shared_ptr<const Tile>> tiles;
    OrderedMap<int32_t, std::shared_ptr<const RavuPrefab>> ravuPrefabs;

    std::vector<std::vector<std::string>> patterns;         // addresses of the pictures, by the pattern's id
    OrderedMap<std::string, std::string> particleTextures;  // addresses by id

private:
    template <class Id, class Kind>
    void Register(
        OrderedMap<Id, std::shared_ptr<const Kind>>& kinds, const std::shared_ptr<Kind>& kind,
        std::string_view what);

    std::vector<std::shared_ptr<const void>> replaced;  // their variants still name them
};

// That of the content. Read when it is first asked for.
const LevelCatalogue& GetLevelCatalogue();

}
