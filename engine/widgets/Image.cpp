#include "engine/widgets/Image.h"

#include <algorithm>

#include "engine/draw/Painter.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(Image)

void Image::SetSprite(std::shared_ptr<const Sprite> value) {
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
    return {0, length, 0};
}

void Image::Draw(Painter& painter) {
    if ((onlyWhenOn && !isOn) || (!sprite && !texture)) return;
    Rect place = Area().Local();
    if (fit == PictureFit::INSIDE) {
        Vector2 size = NativeSize();
        size *= std::min(place.width / std::max(size.x, 1.0f), place.height / std::max(size.y, 1.0f));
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
    // The box goes on beyond the sides without round corners, and the picture with it.
    Rect box = place;
    float left = roundSide == RoundSide::RIGHT ? radius : 0,
          right = roundSide == RoundSide::LEFT ? radius : 0;
    float below = roundSide == RoundSide::TOP ? radius : 0,
          above = roundSide == RoundSide::BOTTOM ? radius : 0;
    Vector2 scale{part.area.width / std::max(place.width, 1.0f),
                  part.area.height / std::max(place.height, 1.0f)};
    if (fit == PictureFit::COVER) {
        scale = Vector2{1, 1} * std::min(scale.x, scale.y);
        Vector2 center = part.area.Center(), seen = place.Size() * scale.x;
        part.area = {center.x - seen.x / 2, center.y - seen.y / 2, seen.x, seen.y};
    }
    if (roundSide != RoundSide::ALL) {
        painter.Push();
        painter.Clip(place);
        box = {place.x - left, place.y - below, place.width + left + right, place.height + below + above};
        part.area = {part.area.x - left * scale.x, part.area.y - below * scale.y, box.width * scale.x,
                     box.height * scale.y};
    }
    painter.DrawBox(box, {.color = color, .radius = radius, .picture = &part});
    if (roundSide != RoundSide::ALL) painter.Pop();
    part.texture = nullptr;
}

}
