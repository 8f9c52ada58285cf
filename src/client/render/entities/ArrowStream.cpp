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
    Rect place = sprite->LocalRect();
    auto first = float(std::fmod(GetClock().time * speed, double(spacing)));
    float end = std::min(length, spacing * MOST_ARROWS);
    for (float way = first; way < end; way += spacing) {
        // They come out of the foot and go before the beam ends.
        float fadeIn = std::min(way / spacing, 1.0f);
        Color color(1, 1, 1, startAlpha * fadeIn * (1 - way / end));
        geometry.AddQuad({place.x, place.y + way, place.width, place.height}, {0, 0, 1, 1}, color);
    }
}

}
