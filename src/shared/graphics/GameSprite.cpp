/*
 * Turns the atlas and sprite names of a level into a content address by a fixed table of folders,
 * and puts the sprite found there on the renderer. Being deprecated has no influence on the
 * address or on what is shown.
 */
#include "src/shared/graphics/GameSprite.h"

#include "engine/content/Content.h"

namespace Brastel {

REGISTER_COMPONENT(GameSprite)

void GameSprite::Initialize(std::string_view atlasName, std::string_view spriteName) {
    if (!spriteRenderer) return;
    spriteRenderer->SetSprite(Content::Current().Get<Sprite>(GetAddress(atlasName, spriteName)));
}

// "shapes_decoration" and "square" give "textures/decoration/shapes/square". Only the atlas is
// checked; an unknown sprite still gets an address.
std::string GameSprite::GetAddress(std::string_view atlasName, std::string_view spriteName) {
    static constexpr std::pair<std::string_view, std::string_view> FOLDERS[] = {
        {"skins", "textures/ui/skins/"},
        {"colors_decoration", "textures/decoration/colors/"},
        {"shapes_decoration", "textures/decoration/shapes/"},
        {"halloween_decoration", "textures/decoration/halloween/"},
        {"christmas_decoration", "textures/decoration/christmas/"},
    };
    for (auto [atlas, folder] : FOLDERS) {
        if (atlas == atlasName) return std::string(folder).append(spriteName);
    }
    return "";
}

bool GameSprite::IsDeprecated(std::string_view atlasName, std::string_view spriteName) {
    return atlasName == "shapes_decoration" &&
           (spriteName == "gradient_linear" || spriteName == "gradient_radial");
}

// Cuts at the first mark only: "a#b#c" gives "a" and "b#c".
std::pair<std::string, std::string> GameSprite::Split(std::string_view text) {
    size_t mark = text.find('#');
    if (mark == std::string_view::npos) return {std::string(text), ""};
    return {std::string(text.substr(0, mark)), std::string(text.substr(mark + 1))};
}

}
