/*
 * Places a hand at a target, with a label if there is text, and starts the animation for its pose.
 * Open can be called again while the hand is shown, and Close does nothing unless it is open.
 */
#include "src/client/ui/popups/HandController.h"

#include "engine/widgets/Canvas.h"
#include "src/client/ui/CanvasUtils.h"

namespace Brastel {

REGISTER_COMPONENT(HandController)

void HandController::Open(
    const Object& target, const std::string& text, const Object* labelTarget, HandAnim handAnim) {
    isOpen = true;
    animController->PlayAnimation("Open");
    const Rectangle& canvas = object->GetInParents<Canvas>()->Area();
    // A target outside this canvas is converted through the camera; without cameraRef the hand
    // stays where it was.
    if (target.IsInside(*canvas.object)) {
        handTransform->object->SetPosition(target.Position().XY());
    } else if (cameraRef) {
        handTransform->SetPosition(CanvasUtils::WorldToCanvas(canvas, target.Position().XY(), *cameraRef));
    }
    label->SetText(text);
    labelTransform->object->SetActive(!text.empty());
    if (!text.empty() && labelTarget) labelTransform->object->SetPosition(labelTarget->Position().XY());
    autoAnim->SetAnimation(GetAnimName(handAnim));
}

std::string HandController::GetAnimName(HandAnim handAnim) {
    static constexpr const char* NAMES[] = {"Point", "Hold", "Release"};
    // A value past the last name gives an empty string instead of a read beyond the array.
    return size_t(handAnim) < std::size(NAMES) ? NAMES[size_t(handAnim)] : "";
}

void HandController::Close() {
    if (!isOpen) return;
    isOpen = false;
    animController->PlayAnimation("Close", true);
}

}
