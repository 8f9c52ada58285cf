// Sprites made from textures, by name. What shows one keeps it when the cache lets go of it.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/data/OrderedMap.h"
#include "engine/draw/Sprite.h"

namespace Brastel {

class SpriteCache {
public:
    explicit SpriteCache(int maxSprites = 0) : maxSprites(maxSprites) {}  // 0: no limit

    // Null when it isn't there.
    std::shared_ptr<const Sprite> Find(std::string_view name) const;
    // Over the whole texture. Replaces one of that name; a full cache drops what was stored first.
    std::shared_ptr<const Sprite> SetSprite(std::string_view name, std::shared_ptr<Texture> texture);
    void RemoveSprite(std::string_view name) { sprites.Remove(name); }
    void Clear() { sprites.Clear(); }

private:
    int maxSprites;
    OrderedMap<std::string, std::shared_ptr<const Sprite>> sprites;  // in the order in which they were stored
};

}
