// Objects that are selected with taps and then changed with the handles of the transform widget.
//
//     brastel -trial transform_widget
#pragma once

#include "engine/draw/DrawMaterial.h"
#include "src/features/debug/trials/CameraMovementHandler.h"
#include "src/features/debug/trials/TransformWidget.h"

namespace Brastel {

// What a tap does.
enum class TransformWidgetTestMode { CAMERA, SELECT_SET, SELECT_ADD };

class TransformWidgetTestController final : public Component {
public:
    void OnClickCamera() { ChangeMode(TransformWidgetTestMode::CAMERA); }
    void OnClickSelectSet() { ChangeMode(TransformWidgetTestMode::SELECT_SET); }
    void OnClickSelectAdd() { ChangeMode(TransformWidgetTestMode::SELECT_ADD); }
    void OnClickReset();
    void Select(Vector2 worldPos);  // the object there

    void OnStart() override;

private:
    DESCRIBED_PRIVATELY(TransformWidgetTestController)
    struct Start {
        Vector3 position, euler, scale;
    };

    void ChangeMode(TransformWidgetTestMode newMode);
    Object* FindAt(Vector2 worldPos) const;
    void ShowSelection();
    void EnableOutline(Object& target, int32_t order) const;
    static void DisableOutline(Object& target);

    Ref<Camera> cameraRef;
    Ref<CameraMovementHandler> cameraMovementHandler;
    Ref<PointerHandlerZone> pointerHandlerZone;
    Ref<TransformWidget> transformWidget;
    Ref<Object> targetContainer;
    Ref<Object> cameraSelectedGo, selectSetSelectedGo, selectAddSelectedGo;
    std::shared_ptr<const DrawMaterial> outlineMaterial;
    Color outlineColor = Color::White();

    TransformWidgetTestMode mode{};
    std::vector<Start> starts;      // of each target
    std::vector<Object*> selected;  // in the order in which they were picked
};
DESCRIBE(
    TransformWidgetTestController, cameraRef, cameraMovementHandler, pointerHandlerZone, transformWidget,
    targetContainer, cameraSelectedGo, selectSetSelectedGo, selectAddSelectedGo, outlineMaterial,
    outlineColor, OnClickCamera, OnClickSelectSet, OnClickSelectAdd, OnClickReset)

}
