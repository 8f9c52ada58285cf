/*
 * Sets the opacity or the picture of a target from the progress of a tween. Opacity goes through
 * the curve: from 0.2 to 1, a curve value of 0.5 gives 0.6.
 */
#include "src/client/animation/ColorAnims.h"

namespace Brastel {

REGISTER_COMPONENT(AlphaAnim)
REGISTER_COMPONENT(ImageAlphaAnim)
REGISTER_COMPONENT(SpriteAlphaAnim)
REGISTER_COMPONENT(SpriteAnim)

namespace {

Color WithAlpha(Color color, float alpha) {
    color.a = alpha;
    return color;
}

}

void AlphaAnim::Animate(float progress) {
    if (target) target->alpha = Mix(from, to, curve.At(progress));
}

void ImageAlphaAnim::Animate(float progress) {
    if (target) target->SetColor(WithAlpha(target->GetColor(), Mix(from, to, curve.At(progress))));
}

void SpriteAlphaAnim::Animate(float progress) {
    if (target) target->SetColor(WithAlpha(target->GetColor(), Mix(from, to, curve.At(progress))));
}

void SpriteAnim::Animate(float progress) {
    // The exact comparison holds because Anim::Tick cuts the time to the duration, which makes the
    // last progress exactly 1.
    const std::shared_ptr<const Sprite>& sprite = progress == 1 ? to : from;
    if (image) image->SetSprite(sprite);
    if (spriteRenderer) spriteRenderer->SetSprite(sprite);
}

}
