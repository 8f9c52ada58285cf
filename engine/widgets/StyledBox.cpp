#include "engine/widgets/StyledBox.h"

#include <cmath>

#include "engine/draw/Painter.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(StyledBox)

namespace {

Color Shaded(Color color, float shade) {
    return {color.r * shade, color.g * shade, color.b * shade, color.a};
}

}

const BoxStyle& StyledBox::Style() const {
    if (!found) found = &Theme::Box(style);
    return found->For(state);
}

void StyledBox::SetStyle(std::string name) {
    style = std::move(name);
    found = nullptr;
}

void StyledBox::Draw(Painter& painter) {
    const BoxStyle& look = Style();
    Color base = color.a >= 0 ? color : look.color;
    Rect place = Area().Local();
    if (look.shadow > 0) {
        Rect shadow = {place.x, place.y - look.shadowDrop, place.width, place.height};
        painter.DrawBox(shadow, BoxLook::Soft(look.shadowColor, look.radius, look.shadow));
    }
    if (look.lip > 0) {
        place.height -= look.lip;
        painter.DrawBox(place, BoxLook::Plain(Shaded(base, look.lipShade), look.radius));
        place.y += look.lip - look.sink;
    }
    // Without the blur, glass is a plain box.
    bool isDrawn = look.glass && painter.DrawGlass(place, look.radius, base);
    if (!isDrawn && (base.a > 0 || look.border > 0)) {
        BoxLook face = BoxLook::Gradient(base, Shaded(base, look.shade), look.radius);
        face.borderWidth = look.border;
        face.borderColor = look.borderColor;
        painter.DrawBox(place, face);
    }
    if (look.gloss > 0) {
        float inset = std::min(look.radius * 0.4f, place.width * 0.1f), height = place.height * 0.32f;
        Rect light{place.x + inset, place.y + place.height - inset * 0.6f - height, place.width - 2 * inset,
                   height};
        painter.DrawBox(light,
                        BoxLook::Plain(Color(1, 1, 1, look.gloss), std::min(look.radius * 0.6f, height / 2)));
    }
    // What is on the box stays in the middle of its face, on whole pixels.
    if (look.lip > 0 || look.sink > 0) {
        float scale = std::max(object->WorldMatrix().yAxis.y, 0.01f);
        Matrix move;
        move.origin.y = std::round((look.lip / 2 - look.sink) * scale) / scale;
        painter.Transform(move);
    }
}

}
