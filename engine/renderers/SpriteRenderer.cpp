/*
 * Draws a sprite as one quad, or as a sliced one when it has a border and isn't at its own size.
 * Size and Place work out the rectangle about the pivot, which both LocalBounds and Build use.
 * Place needs a sprite, so its callers check first.
 */
#include "engine/renderers/SpriteRenderer.h"

#include "engine/draw/Geometry.h"

namespace Brastel {

REGISTER_COMPONENT(SpriteRenderer)

void SpriteRenderer::SetSprite(std::shared_ptr<const Sprite> value) {
    if (sprite == value) return;
    sprite = std::move(value);
    MarkChanged();
}

void SpriteRenderer::SetFlip(bool x, bool y) {
    if (flipX == x && flipY == y) return;
    flipX = x;
    flipY = y;
    MarkChanged();
}

void SpriteRenderer::SetSize(Vector2 value) {
    if (size == value) return;
    size = value;
    MarkChanged();
}

Vector2 SpriteRenderer::Size() const {
    Vector2 own = sprite ? sprite->Size() : Vector2();
    // A size of 0 on an axis means the sprite's own.
    return {size.x == 0 ? own.x : size.x, size.y == 0 ? own.y : size.y};
}

// Mirrored about the pivot.
Rect SpriteRenderer::Place() const {
    Vector2 drawn = Size(), pivot = sprite->pivot;
    if (flipX) pivot.x = 1 - pivot.x;
    if (flipY) pivot.y = 1 - pivot.y;
    // With pivot 0.25 and width 4 the left edge is at -1, flipped at -3.
    return {-pivot.x * drawn.x, -pivot.y * drawn.y, drawn.x, drawn.y};
}

Bounds SpriteRenderer::LocalBounds() const {
    if (!sprite) return {};
    Rect place = Place();
    return {Vector3(place.Min()), Vector3(place.Max())};
}

void SpriteRenderer::Build(Geometry& geometry) const {
    if (!sprite) return;
    Paint paint = MakePaint(sprite->texture.get());
    paint.part = sprite->area;
    geometry.SetPaint(paint);
    // A flipped axis reads the source from 1 back to 0.
    Rect place = Place(),
         source{flipX ? 1.0f : 0.0f, flipY ? 1.0f : 0.0f, flipX ? -1.0f : 1.0f, flipY ? -1.0f : 1.0f};
    const SpriteBorder& border = sprite->border;
    if (border.IsEmpty() || Size() == sprite->Size()) return geometry.AddQuad(place, source);

    float left = flipX ? border.right : border.left, right = flipX ? border.left : border.right;
    float bottom = flipY ? border.top : border.bottom, top = flipY ? border.bottom : border.top;
    Vector2 pixels = sprite->area.Size();
    float unit = 1 / sprite->pixelsPerUnit;
    // Borders go in twice, in units and as shares of the area: 8 pixels of 64, at 100 a unit, are
    // 0.08 and 0.125.
    geometry.AddSliced(
        place, {left * unit, bottom * unit, right * unit, top * unit}, source,
        {left / pixels.x, bottom / pixels.y, right / pixels.x, top / pixels.y});
}

}
