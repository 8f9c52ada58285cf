// Handles over a selection of objects, by which they are moved, turned and scaled together around their
// middle.
//
// A gesture belongs to one pointer from its press to its release. Each of its steps is reckoned from how the
// objects were at the press, so that a handle that comes back brings them back.
#pragma once

#include <vector>

#include "engine/renderers/Camera.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

DESCRIBED_ENUM(
    TransformWidgetMode, NONE, TRANSLATE, TRANSLATE_X, TRANSLATE_Y, ROTATE, SCALE, SCALE_X, SCALE_Y)

class TransformWidget final : public Widget {
public:
    // At least one; all are taken as children of the first one's parent. Shows the widget; whoever has
    // nothing left to select hides it.
    void Attach(std::vector<Object*> targets);

    TransformWidgetMode Mode() const { return mode; }

    void Update() override { UpdatePosition(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    DESCRIBED_PRIVATELY(TransformWidget)
    struct Target {
        Ref<Object> object;
        Vector3 position, euler, scale;  // at the press, in the parent's frame
    };

    void TakeStart();  // of the next gesture
    void UpdatePosition();
    bool IsValidPointer(const PointerEvent& event) const {
        return mode != TransformWidgetMode::NONE && event.pointer == pointer;
    }
    TransformWidgetMode FindHandle(const PointerEvent& event) const;
    void Translate(Vector2 way);
    void Rotate(float degrees);
    void Scale(Vector2 axis, Vector2 travel, Vector3 share);
    float AngleOf(Vector2 worldPosition) const;  // as seen from the pivot

    Ref<Camera> cameraRef;
    Ref<Object> xyTranslateTransform, xTranslateTransform, yTranslateTransform, rotateTransform,
        xyScaleTransform, xScaleTransform, yScaleTransform;
    float scaleSpeed = 0.01f;  // for each pixel
    bool useDragThreshold = true;

    std::vector<Target> targets;
    Ref<Object> parent;
    Vector3 localPivot, pivot;  // in the parent's frame, and in the world
    TransformWidgetMode mode{};
    int pointer = 0;
    Vector2 pressPosition;
};
DESCRIBE(
    TransformWidget, cameraRef, xyTranslateTransform, xTranslateTransform, yTranslateTransform,
    rotateTransform, xyScaleTransform, xScaleTransform, yScaleTransform, scaleSpeed, useDragThreshold)

}
