// A picture: a sprite, stretched or with borders that keep their widths, or a whole texture.
//
// It fills its element as it is, keeps its form inside of it (SCALE_DOWN: without growing beyond its pixels),
// or covers it and loses what stands out. Its corners can be round, all of them or those on one side: where
// it ends at the edge of a card or a row.
#pragma once

#include <memory>

#include "engine/draw/Sprite.h"
#include "engine/widgets/Widget.h"

namespace Brastel {

enum class PictureFit { STRETCH, INSIDE, SCALE_DOWN, COVER };
DESCRIBE_ENUM(PictureFit, STRETCH, INSIDE, SCALE_DOWN, COVER)
enum class RoundSide { ALL, LEFT, RIGHT, TOP, BOTTOM };
DESCRIBE_ENUM(RoundSide, ALL, LEFT, RIGHT, TOP, BOTTOM)

class Image final : public Widget {
public:
    const std::shared_ptr<const Sprite>& GetSprite() const { return sprite; }
    void SetSprite(std::shared_ptr<const Sprite> value);  // null: shows nothing
    void SetTexture(std::shared_ptr<Texture> value);      // in place of the sprite
    Color GetColor() const { return color; }
    void SetColor(Color value) { color = value; }
    PictureFit GetFit() const { return fit; }
    void SetFit(PictureFit value) { fit = value; }
    void SetNativeSize();  // the element takes the picture's size: one unit for each pixel

    void Draw(Painter& painter) override;
    SizeWish Measure(Axis axis) override;
    bool IsSolid() const override { return solid; }
    void OnControlState(ControlState value) override { isOn = value.isOn; }

private:
    DESCRIBED_PRIVATELY(Image)
    Vector2 NativeSize() const;
    void DrawRound(Painter& painter, Rect place);

    std::shared_ptr<const Sprite> sprite;
    std::shared_ptr<Texture> texture;
    Color color = Color::White();
    bool solid = true;        // false: touches go through it
    bool onlyWhenOn = false;  // seen only while the toggle that it stands on is on
    float borderScale = 1;    // of the borders, in units for each pixel
    PictureFit fit = PictureFit::STRETCH;
    float radius = 0;  // of the corners
    RoundSide roundSide = RoundSide::ALL;
    bool isOn = false;
};
DESCRIBE(Image, sprite, texture, color, solid, onlyWhenOn, borderScale, fit, radius, roundSide)

}
