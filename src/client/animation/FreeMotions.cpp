/*
 * Moves a property of the own object along a curve. OnStart stores the present state, and each
 * Update sets that state plus the offset times the curve's value. Steps build on the stored state,
 * not on the last one, so nothing adds up over time, and what others set meanwhile is overwritten
 * unless MoveFromHere stores it anew.
 */
#include "src/client/animation/FreeMotions.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "engine/renderers/SpriteRenderer.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(AnimatePosition)
REGISTER_COMPONENT(AnimateAnchoredPosition)
REGISTER_COMPONENT(AnimateRotation)
REGISTER_COMPONENT(AnimateScale)
REGISTER_COMPONENT(AnimateImageAlpha)
REGISTER_COMPONENT(AnimateSpriteAlpha)

double FreeMotion::Now() const {
    const Clock& clock = GetClock();
    return useTimeScale ? clock.time : clock.realTime;
}

void FreeMotion::OnStart() {
    Remember();
    startTime = Now();
    initialized = true;
}

// With a duration of 2, 3 seconds after the start ask the curve for 1.5. A duration of 0 holds the
// curve's value at 0 and spares the division.
void FreeMotion::Update() { Apply(curve.At(duration > 0 ? float((Now() - startTime) / duration) : 0)); }

void FreeMotion::OnDisable() {
    // Before OnStart no state is remembered, and applying 0 would set the default one.
    if (initialized && resetOnDisable) Apply(0);
}

void AnimateAnchoredPosition::Remember() {
    if (auto* area = Rectangle::Of(*object)) startPosition = area->Position();
}

void AnimateAnchoredPosition::Apply(float k) {
    if (auto* area = Rectangle::Of(*object)) area->SetPosition(startPosition + offset * k);
}

namespace {

template <class Picture>
float AlphaOf(const Object& object) {
    auto* picture = object.Get<Picture>();
    return picture ? picture->GetColor().a : 1;
}

template <class Picture>
void SetAlpha(const Object& object, float alpha) {
    auto* picture = object.Get<Picture>();
    if (!picture) return;
    Color color = picture->GetColor();
    color.a = alpha;
    picture->SetColor(color);
}

}

void AnimateImageAlpha::Remember() { startAlpha = AlphaOf<Image>(*object); }
void AnimateImageAlpha::Apply(float k) {
    SetAlpha<Image>(*object, startAlpha + offset * std::clamp(k, 0.0f, 1.0f));
}

void AnimateSpriteAlpha::Remember() { startAlpha = AlphaOf<SpriteRenderer>(*object); }
void AnimateSpriteAlpha::Apply(float k) {
    // The curve can't overshoot, and the sum stays at 0 or above: from 0.5 with an offset of -1,
    // full progress gives 0, not -0.5.
    SetAlpha<SpriteRenderer>(*object, std::max(startAlpha + offset * std::clamp(k, 0.0f, 1.0f), 0.0f));
}

}
