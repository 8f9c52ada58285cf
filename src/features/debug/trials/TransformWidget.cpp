/*
 * Turns the drag of a handle into a move, turn or scaling of all targets. Attach and TakeStart
 * record where the targets are and the middle of their positions. A press picks the mode by the
 * handle under it, and each drag step applies the whole way since that press to the recorded
 * values, not to the last step's result. The release records anew, so the next gesture starts from
 * what this one left.
 */
#include "src/features/debug/trials/TransformWidget.h"

#include <cmath>
#include <numbers>

#include "engine/widgets/Canvas.h"
#include "src/client/ui/CanvasUtils.h"
#include "src/shared/core/ObjectExtensions.h"

namespace Brastel {

REGISTER_COMPONENT(TransformWidget)

void TransformWidget::Attach(std::vector<Object*> newTargets) {
    targets.clear();
    for (Object* target : newTargets) targets.push_back({target});
    parent = newTargets.front()->Parent();
    mode = TransformWidgetMode::NONE;
    TakeStart();
    object->SetActive(true);
    UpdatePosition();
}

void TransformWidget::TakeStart() {
    // The pivot is the mean of the local positions: targets at x 2 and 6 give 4. Their sizes don't
    // count.
    localPivot = {};
    for (Target& target : targets) {
        const Object& own = *target.object;
        target = {target.object, own.LocalPosition(), own.LocalEuler(), own.LocalScale()};
        localPivot += target.position * (1 / float(targets.size()));
    }
    pivot = parent->ToWorld(localPivot);
}

void TransformWidget::UpdatePosition() {
    // There is no parent until the first Attach, but Update may run before that.
    if (!parent) return;
    const Rectangle& canvas = object->GetInParents<Canvas>()->Area();
    Area().SetPosition(CanvasUtils::WorldToCanvas(canvas, pivot.XY(), *cameraRef));
    // The handles turn with the parent, and OnDrag takes its axes from this object, so a drag
    // along x follows the parent's x.
    object->SetAngle(parent->Angle());
}

// --- The gesture ------------------------------------------------------------------------------------------

TransformWidgetMode TransformWidget::FindHandle(const PointerEvent& event) const {
    const Ref<Object>* handles[] = {&xyTranslateTransform, &xTranslateTransform, &yTranslateTransform,
                                    &rotateTransform,      &xyScaleTransform,    &xScaleTransform,
                                    &yScaleTransform};
    // The handles stand in the order of TransformWidgetMode, whose first value is NONE, hence n +
    // 1: rotateTransform at 3 gives ROTATE, which is 4. Where handles overlap, the earlier one
    // wins.
    for (size_t n = 0; n < std::size(handles); ++n) {
        if (event.IsOn(**handles[n])) return TransformWidgetMode(n + 1);
    }
    return TransformWidgetMode::NONE;
}

void TransformWidget::OnPointerDown(PointerEvent& event) {
    // While one pointer holds a handle, a second press can't take the gesture over.
    if (mode != TransformWidgetMode::NONE) return;
    mode = FindHandle(event);
    pointer = event.pointer;
    pressPosition = event.position;
}

void TransformWidget::OnPotentialDrag(PointerEvent& event) {
    if (IsValidPointer(event)) event.useDragThreshold = useDragThreshold;
}

void TransformWidget::OnPointerUp(PointerEvent& event) {
    if (!IsValidPointer(event)) return;
    TakeStart();
    mode = TransformWidgetMode::NONE;
}

void TransformWidget::OnDrag(PointerEvent& event) {
    if (!IsValidPointer(event)) return;
    const Vector2 start = cameraRef->ScreenToWorld(pressPosition),
                  now = cameraRef->ScreenToWorld(event.position);
    // Moving and turning use world units, so the targets keep up with the pointer. Scaling uses
    // the way on the screen, so its speed doesn't depend on the zoom.
    const Vector2 way = now - start, travel = event.position - pressPosition;
    const Vector2 right = object->Right(), up = object->Up();
    switch (mode) {
        case TransformWidgetMode::NONE:
            break;
        case TransformWidgetMode::TRANSLATE:
            return Translate(way);
        case TransformWidgetMode::TRANSLATE_X:
            // Keeps just the part of the way along the axis: with right at (1, 0), a way of (3, 4)
            // becomes (3, 0).
            return Translate(right * Dot(way, right));
        case TransformWidgetMode::TRANSLATE_Y:
            return Translate(up * Dot(way, up));
        case TransformWidgetMode::ROTATE:
            // The difference may pass the half turn, as from 170 to -170 degrees. That gives -340,
            // which is the same turn as 20.
            return Rotate(AngleOf(now) - AngleOf(start));
        case TransformWidgetMode::SCALE: {
            const Vector2 diagonal = right + up;
            return Scale(diagonal / diagonal.Length(), travel, {1, 1, 0});
        }
        case TransformWidgetMode::SCALE_X:
            return Scale(right, travel, {1, 0, 0});
        case TransformWidgetMode::SCALE_Y:
            return Scale(up, travel, {0, 1, 0});
    }
}

void TransformWidget::Translate(Vector2 way) {
    // The positions are local, so the world way is brought into the parent's frame: under a parent
    // scaled by 2, a way of 4 becomes 2.
    const Vector3 local = parent->WorldMatrix().Inverse().Direction(Vector3(way));
    for (const Target& target : targets) target.object->SetLocalPosition(target.position + local);
    pivot = parent->ToWorld(localPivot + local);
}

float TransformWidget::AngleOf(Vector2 worldPosition) const {
    const Vector2 arm = worldPosition - pivot.XY();
    // A point right on the pivot has no direction and counts as 0 degrees.
    return arm.Length() > 0 ? std::atan2(arm.y, arm.x) * 180 / std::numbers::pi_v<float> : 0;
}

void TransformWidget::Rotate(float degrees) {
    for (const Target& target : targets) {
        // TurnAround adds to the present pose, so the recorded one is put back first; otherwise
        // each step would add the whole angle again.
        target.object->SetLocalPosition(target.position);
        target.object->SetLocalEuler(target.euler);
        target.object->TurnAround(pivot, {0, 0, 1}, degrees);
    }
}

// Against the axis they grow, along it they shrink.
void TransformWidget::Scale(Vector2 axis, Vector2 travel, Vector3 share) {
    // With a speed of 0.01, 50 pixels against the axis give a growth of 0.5 and a factor of 1.5,
    // and 50 along it give 0.5. Axes with a share of 0 keep the factor 1.
    const float growth = -scaleSpeed * Dot(axis, travel);
    for (const Target& target : targets) {
        target.object->SetLocalPosition(target.position);
        target.object->SetLocalScale(target.scale);
        ScaleAround(*target.object, localPivot, Vector3(1, 1, 1) + share * growth);
    }
}

}
