/*
 * Keeps sprites by name and, when a limit is set, makes room before it stores another.
 */
#include "src/client/ui/images/SpriteCache.h"

namespace Brastel {

std::shared_ptr<const Sprite> SpriteCache::Find(std::string_view name) const {
    const auto* sprite = sprites.Find(name);
    return sprite ? *sprite : nullptr;
}

std::shared_ptr<const Sprite> SpriteCache::SetSprite(
    std::string_view name, std::shared_ptr<Texture> texture) {
    // Removed first, so that replacing needs no room: with a limit of 2 and "a", "b" stored, a new
    // "a" drops nothing and "b" becomes the oldest.
    sprites.Remove(name);
    if (maxSprites > 0 && sprites.Count() >= size_t(maxSprites)) sprites.Remove(sprites.begin()->key);
    std::shared_ptr<const Sprite> sprite = Sprite::Whole(std::move(texture));
    sprites.Set(name, sprite);
    return sprite;
}

}
