// A picture: a sprite, stretched or with borders that keep their widths, or a whole texture.
#pragma once

#include <memory>

#include "engine/draw/Sprite.h"
#include "engine/widgets/Widget.h"

namespace Brastel {

class Image final : public Widget {
public:
    const std::shared_ptr<const Sprite>& GetSprite() const { return sprite; }
    void SetSprite(std::shared_ptr<const Sprite> value);  // none: shows nothing
    void SetTexture(std::shared_ptr<Texture> value);      // in place of the sprite
    Color GetColor() const { return color; }
    void SetColor(Color value) { color = value; }
    void SetNativeSize();  // the element takes the picture's size: one unit for each pixel

    void Draw(Painter& painter) override;
    SizeWish Measure(Axis axis) override;
    bool IsSolid() const override { return solid; }
    void OnControlState(ControlState value) override { isOn = value.isOn; }

private:
    DESCRIBED_PRIVATELY(Image)
    Vector2 NativeSize() const;

    std::shared_ptr<const Sprite> sprite;
    std::shared_ptr<Texture> texture;
    Color color = Color::White();
    bool solid = true;        // false: touches go through it
    bool onlyWhenOn = false;  // seen only while the toggle that it stands on is on
    float borderScale = 1;    // of the borders, in units for each pixel
    bool isOn = false;
};
DESCRIBE(Image, sprite, texture, color, solid, onlyWhenOn, borderScale)

}
