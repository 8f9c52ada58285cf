/*
 * Makes sprites out of whole textures and works out the rectangle and outline of a sprite in units
 * around its pivot.
 */
#include "engine/draw/Sprite.h"

namespace Brastel {

std::shared_ptr<const Sprite> Sprite::Whole(std::shared_ptr<Texture> texture, float pixelsPerUnit) {
    auto sprite = std::make_shared<Sprite>();
    // Has to come before the next line, which moves the pointer away.
    sprite->area = {0, 0, float(texture->Size().x), float(texture->Size().y)};
    sprite->texture = std::move(texture);
    sprite->pixelsPerUnit = pixelsPerUnit;
    return sprite;
}

const std::shared_ptr<const Sprite>& Sprite::Missing() {
    static const auto MISSING = Whole(Texture::Missing(), 16);
    return MISSING;
}

Rect Sprite::LocalRect() const {
    Vector2 units = Size();
    // An area of 200 × 100 pixels at 100 pixels per unit, with its pivot in the centre, gives {-1,
    // -0.5, 2, 1}.
    return {-pivot.x * units.x, -pivot.y * units.y, units.x, units.y};
}

std::vector<std::vector<Vector2>> Sprite::Outlines() const {
    if (!outlines.empty()) return outlines;
    Rect rect = LocalRect();
    Vector2 min = rect.Min(), max = rect.Max();
    return {{min, {max.x, min.y}, max, {min.x, max.y}}};
}

}
