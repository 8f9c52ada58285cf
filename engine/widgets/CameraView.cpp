/*
 * Draws what the chosen camera sees into the widget's area, or nothing without one.
 */
#include "engine/widgets/CameraView.h"

#include "engine/opengl/Painter.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(CameraView)

void CameraView::Draw(Painter& painter) {
    if (camera) painter.DrawCamera(*camera, Area().Local(), radius);
}

}
