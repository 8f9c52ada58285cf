// The picture of a level sprite, which levels name by atlas and sprite: "shapes_decoration#square".
#pragma once

#include <string>
#include <string_view>

#include "engine/renderers/SpriteRenderer.h"

namespace Brastel {

class GameSprite final : public Component {
public:
    // Shows the picture at once, or what stands for a missing one. Its outlines are there without a display.
    void Initialize(std::string_view atlasName, std::string_view spriteName);

    static std::string GetAddress(
        std::string_view atlasName,
        std::string_view spriteName);  // empty: no such atlas
    // The picker leaves it out; levels that have it still show it.
    static bool IsDeprecated(std::string_view atlasName, std::string_view spriteName);
    // Atlas and sprite of a text in a level. Without a "#" there is no sprite.
    static std::pair<std::string, std::string> Split(std::string_view text);

    Ref<SpriteRenderer> spriteRenderer;
};
DESCRIBE(GameSprite, spriteRenderer)

}
