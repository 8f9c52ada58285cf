/*
 * Shows a sprite or a texture: setting one clears the other and marks the layout, as the picture's
 * size is what Measure() reports. Draw() first settles the place from the fit, then picks the
 * painter's call. Round corners and COVER go through DrawRound(), where a sprite's borders play no
 * part.
 */
#include "engine/widgets/Image.h"

#include <algorithm>

#include "engine/opengl/Painter.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(Image)

void Image::SetSprite(std::shared_ptr<const Sprite> value) {
    // The same sprite is no reason to stop while a texture is set: SetSprite(null) must still take
    // that texture away.
    if (sprite == value && !texture) return;
    sprite = std::move(value);
    texture = nullptr;
    MarkLayout();
}

void Image::SetTexture(std::shared_ptr<Texture> value) {
    if (texture == value && !sprite) return;
    texture = std::move(value);
    sprite = nullptr;
    MarkLayout();
}

Vector2 Image::NativeSize() const {
    if (sprite) return sprite->area.Size();
    return texture ? Vector2{float(texture->Size().x), float(texture->Size().y)} : Vector2();
}

void Image::SetNativeSize() { Area().SetSize(NativeSize()); }

SizeWish Image::Measure(Axis axis) {
    float length = axis == Axis::X ? NativeSize().x : NativeSize().y;
    // The minimum is 0, so pictures give way where a row or column is short of room.
    return {0, length, 0};
}

void Image::Draw(Painter& painter) {
    if ((onlyWhenOn && !isOn) || (!sprite && !texture)) return;
    Rect place = Area().Local();
    if (fit == PictureFit::INSIDE || fit == PictureFit::SCALE_DOWN) {
        Vector2 size = NativeSize();
        // A picture of 200 x 100 in a place of 100 x 100 gets the scale 0.5 and stands in the
        // middle as 100 x 50. One of 50 x 50 grows to 100 x 100 with INSIDE, but keeps its size
        // with SCALE_DOWN. The 1 keeps an empty picture from dividing by zero.
        const float scale =
            std::min(place.width / std::max(size.x, 1.0f), place.height / std::max(size.y, 1.0f));
        size *= fit == PictureFit::INSIDE ? scale : std::min(scale, 1.0f);
        place = {place.Center().x - size.x / 2, place.Center().y - size.y / 2, size.x, size.y};
    }
    if (radius > 0 || fit == PictureFit::COVER) {
        DrawRound(painter, place);
    } else if (texture) {
        painter.DrawTexture(place, *texture, color);
    } else if (sprite->border.IsEmpty()) {
        painter.DrawSprite(place, *sprite, color);
    } else {
        painter.DrawSliced(place, *sprite, color, borderScale);
    }
}

void Image::DrawRound(Painter& painter, Rect place) {
    static Sprite part;  // what of the picture is seen; its memory is used again
    part.texture = texture ? texture : sprite->texture;
    part.area = texture ? Rect{0, 0, NativeSize().x, NativeSize().y} : sprite->area;
    if (fit == PictureFit::COVER) {
        // The smaller ratio fills the place on both axes: of 400 x 200 pixels, a place of 100 x
        // 100 shows the middle 200 x 200.
        const float scale = std::min(
            part.area.width / std::max(place.width, 1.0f), part.area.height / std::max(place.height, 1.0f));
        const Vector2 center = part.area.Center(), seen = place.Size() * scale;
        part.area = {center.x - seen.x / 2, center.y - seen.y / 2, seen.x, seen.y};
    }
    auto draw = [&](float corners) {
        painter.DrawBox(place, {.color = color, .radius = corners, .picture = &part});
    };
    if (roundSide == RoundSide::ALL) {
        draw(radius);
    } else {
        // The strip with the round corners, then the rest without any.
        const bool isUpright = roundSide == RoundSide::TOP || roundSide == RoundSide::BOTTOM;
        // y grows upwards, so the bottom is where a length starts, like the left.
        const bool isFirst = roundSide == RoundSide::LEFT || roundSide == RoundSide::BOTTOM;
        const float length = isUpright ? place.height : place.width, strip = std::min(radius, length);
        // Each stretch draws the whole box and lets the clip cut it, so the picture runs on across
        // the seam. With TOP, a height of 100 and a radius of 20, the stretch from 80 to 100 is
        // round and 0 to 80 is square.
        auto drawStretch = [&](float from, float to, float corners) {
            painter.Push();
            painter.Clip(
                isUpright ? Rect{place.x, place.y + from, place.width, to - from}
                          : Rect{place.x + from, place.y, to - from, place.height});
            draw(corners);
            painter.Pop();
        };
        drawStretch(isFirst ? 0 : length - strip, isFirst ? strip : length, radius);
        drawStretch(isFirst ? strip : 0, isFirst ? length : length - strip, 0);
    }
    // The static sprite would otherwise keep the texture in memory after the image is gone.
    part.texture = nullptr;
}

}
