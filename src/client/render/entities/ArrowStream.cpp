/*
 * One quad per arrow is built along the local y axis, from 0 up to the length. Positions come from
 * the clock alone, so no arrow has a state of its own, and the mesh is marked as changed in each
 * update to keep them moving.
 */
#include "src/client/render/entities/ArrowStream.h"

#include <cmath>

#include "engine/draw/Geometry.h"
#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(ArrowStream)

void ArrowStream::SetLength(float value) {
    if (length == value) return;
    length = value;
    MarkChanged();
}

Bounds ArrowStream::LocalBounds() const {
    float half = sprite ? sprite->Size().x / 2 : 0;
    return Bounds(Vector3(-half, 0, 0), Vector3(half, std::max(length, 0.0f), 0));
}

void ArrowStream::Build(Geometry& geometry) const {
    if (!sprite || !(spacing > 0)) return;
    Paint paint = MakePaint(sprite->texture.get());
    paint.part = sprite->area;
    geometry.SetPaint(paint);
    // Beams are stretched to any width; the arrows keep their form, and don't grow beyond a size.
    const Matrix& world = object->WorldMatrix();
    const float wide = world.xAxis.Length(), high = world.yAxis.Length();
    // The sizes below are divided by these, so a beam scaled to nothing draws nothing.
    if (!(wide > 0 && high > 0)) return;
    const float size = std::min(wide, LARGEST);
    Rect place = sprite->LocalRect();
    place = {
        place.x * size / wide, place.y * size / high, place.width * size / wide, place.height * size / high};
    // Large arrows are set further apart, at least half their scaled size.
    const float distance = spacing * std::max(size / high / 2, 1.0f);
    // Wrapping back to 0 doesn't show: each arrow takes the place of the next, and the new one
    // starts with no alpha.
    auto first = float(std::fmod(GetClock().time * speed, double(distance)));
    float end = std::min(length, distance * MOST_ARROWS);
    for (float way = first; way < end; way += distance) {
        // They come out of the foot and go before the beam ends.
        float fadeIn = std::min(way / distance, 1.0f);
        Color color(1, 1, 1, startAlpha * fadeIn * (1 - way / end));
        geometry.AddQuad({place.x, place.y + way, place.width, place.height}, {0, 0, 1, 1}, color);
    }
}

}
