#include "engine/widgets/Image.h"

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
    if (onlyWhenOn && !isOn) return;
    Rect place = Area().Local();
    if (texture) {
        painter.DrawTexture(place, *texture, color);
    } else if (sprite && sprite->border.IsEmpty()) {
        painter.DrawSprite(place, *sprite, color);
    } else if (sprite) {
        painter.DrawSliced(place, *sprite, color, borderScale);
    }
}

}
