/*
 * Draws its points as one line, counted from the element's lower left corner, because the painter
 * is moved there first; fewer than two points draw nothing.
 */
#include "engine/widgets/Polyline.h"

#include "engine/opengl/Painter.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(Polyline)

void Polyline::Draw(Painter& painter) {
    if (points.size() < 2) return;
    Matrix corner;
    corner.origin = Vector3(Area().Local().Min());
    painter.Push();
    painter.Transform(corner);
    painter.DrawLine(points, thickness, color);
    painter.Pop();
}

}
