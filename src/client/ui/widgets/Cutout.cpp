/*
 * Draws a dark cover with a hole, and opens, places and closes it. The controller moves the mask,
 * and the image reads the mask's place, size and angle at each drawing.
 */
#include "src/client/ui/widgets/Cutout.h"

#include "engine/opengl/Painter.h"

namespace Brastel {

REGISTER_COMPONENT(CutoutImage)
REGISTER_COMPONENT(CutoutController)

void CutoutImage::Draw(Painter& painter) {
    // Goes through world coordinates, as the mask may have another parent.
    const Vector2 center = object->ToLocal(mask->object->ToWorld(mask->Local().Center()));
    painter.DrawCover(Area().Local(), center, mask->Size(), radius, mask->object->LocalAngle(), color);
}

void CutoutController::Show(Vector2 position, Vector2 size) {
    isOpen = true;
    animController->PlayAnimation("Open");
    maskTransform->SetPosition(position);
    maskTransform->SetSize(size);
}

void CutoutController::Hide() {
    isOpen = false;
    animController->PlayAnimation("Close", true);
}

}
