/*
 * Draws a row of equal pictures and keeps it around the camera: LateUpdate shifts the object by
 * whole picture widths, so the copies that Build lays out land where others stood.
 */
#include "src/client/render/Backdrop.h"

#include <cmath>

#include "engine/draw/Geometry.h"
#include "engine/renderers/SmoothMotion.h"

namespace Brastel {

REGISTER_COMPONENT(Backdrop)

void Backdrop::OnEnable() {
    Renderer::OnEnable();
    LateUpdate();
}

void Backdrop::LateUpdate() {
    if (!cameraRef) return;
    Vector3 place = object->Position();
    float width = size.x * object->WorldMatrix().xAxis.x;
    float way = SmoothMotion::DrawnMatrix(cameraRef->GetObject()).origin.x - place.x;
    // At a width of 100 and a camera 130 to the right, round(1.3) moves it by 100 and leaves 30;
    // up to 50 nothing moves.
    if (std::abs(way) > width / 2) {
        object->SetPosition(Vector3(place.x + width * std::round(way / width), place.y, place.z));
    }
}

Bounds Backdrop::LocalBounds() const {
    Vector2 half{size.x * (COPIES_ASIDE + 0.5f), size.y / 2};
    return Bounds(Vector3(-half), Vector3(half));
}

void Backdrop::Build(Geometry& geometry) const {
    if (!sprite) return;
    Paint paint = MakePaint(sprite->texture.get());
    paint.part = sprite->area;
    geometry.SetPaint(paint);
    // Its texture repeats: at the very edge, and a pixel beyond it, the last row would show beside the first.
    const float cut = ROWS_CUT / sprite->area.height;
    // The quads shrink along with the cut, so nothing is stretched: an area 200 high gives a cut
    // of 0.02 and a part 0.96 high.
    const Rect part{0, cut, 1, 1 - 2 * cut};
    for (int n = -COPIES_ASIDE; n <= COPIES_ASIDE; ++n) {
        geometry.AddQuad(
            {(float(n) - 0.5f) * size.x, (part.y - 0.5f) * size.y, size.x, part.height * size.y}, part);
    }
}

}
