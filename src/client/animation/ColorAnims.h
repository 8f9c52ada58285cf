// Tweens of what is seen of a target: how opaque it is, and which picture it shows.
#pragma once

#include "engine/renderers/SpriteRenderer.h"
#include "engine/widgets/FadeGroup.h"
#include "engine/widgets/Image.h"
#include "src/client/animation/Anim.h"

namespace Brastel {

// Fades an element with everything in it.
class AlphaAnim final : public Anim {
public:
    Ref<FadeGroup> target;
    Curve curve;
    float from = 0, to = 1;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(AlphaAnim, Anim, target, curve, from, to)

class ImageAlphaAnim final : public Anim {
public:
    Ref<Image> target;
    Curve curve;
    float from = 0, to = 1;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(ImageAlphaAnim, Anim, target, curve, from, to)

class SpriteAlphaAnim final : public Anim {
public:
    Ref<SpriteRenderer> target;
    Curve curve;
    float from = 0, to = 1;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(SpriteAlphaAnim, Anim, target, curve, from, to)

// Shows another picture once the end is reached.
class SpriteAnim final : public Anim {
public:
    Ref<Image> image;
    Ref<SpriteRenderer> spriteRenderer;
    std::shared_ptr<const Sprite> from, to;

    void Animate(float progress) override;
};
DESCRIBE_DERIVED(SpriteAnim, Anim, image, spriteRenderer, from, to)

}
