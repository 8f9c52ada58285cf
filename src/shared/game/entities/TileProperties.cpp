/*
 * Joins the picture's two names into one property, reads it, splits the result back, and takes
 * "color" before "tint".
 */
#include "src/shared/game/entities/TileProperties.h"

#include "src/shared/graphics/GameSprite.h"

namespace Brastel {

const TileProperties& TileProperties::ReadPicture(
    std::string& atlasName, std::string& spriteName, Color& color) const {
    std::string picture = atlasName + "#" + spriteName;
    Read("sprite", picture);
    std::tie(atlasName, spriteName) = GameSprite::Split(picture);
    return Read(data.properties.Find("color") ? "color" : "tint", color);
}

}
