/*
 * Sets one layout property of a rectangle to a mix of `from` and `to`, weighted by the curve's
 * value at the given progress. Each step computes its value afresh from the progress, so steps may
 * be skipped or repeated. Without a target nothing happens.
 */
#include "src/client/animation/RectangleAnims.h"

namespace Brastel {

REGISTER_COMPONENT(AnchoredPositionAnim)
REGISTER_COMPONENT(AnchoredPositionXAnim)
REGISTER_COMPONENT(AnchoredPositionYAnim)
REGISTER_COMPONENT(SizeAnim)
REGISTER_COMPONENT(PivotAnim)
REGISTER_COMPONENT(LayoutFlexibleSizeAnim)
REGISTER_COMPONENT(LayoutRebuildAnim)

void AnchoredPositionAnim::Animate(float progress) {
    if (target) target->SetPosition(Mix(from, to, curve.At(progress)));
}

void AnchoredPositionXAnim::Animate(float progress) {
    // The other axis is read back in every step, so an animation of x and one of y can move the
    // same target together.
    if (target) target->SetPosition({Mix(from, to, curve.At(progress)), target->Position().y});
}

void AnchoredPositionYAnim::Animate(float progress) {
    if (target) target->SetPosition({target->Position().x, Mix(from, to, curve.At(progress))});
}

void SizeAnim::Animate(float progress) {
    if (target) target->SetSize(Mix(from, to, curve.At(progress)));
}

void PivotAnim::Animate(float progress) {
    if (!target) return;
    // Changes a copy, so that the axis that isn't animated keeps its value.
    Vector2 pivot = target->Place().pivot;
    (yAxis ? pivot.y : pivot.x) = Mix(from, to, curve.At(progress));
    target->SetPivot(pivot);
}

void LayoutFlexibleSizeAnim::Animate(float progress) {
    if (!target) return;
    Vector2 flex = target->Flex();
    (yAxis ? flex.y : flex.x) = Mix(from, to, curve.At(progress));
    target->SetFlex(flex);
}

void LayoutRebuildAnim::Animate(float) {
    if (target) target->MarkLayout();
}

}
