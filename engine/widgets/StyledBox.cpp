/*
 * Draws a themed box from back to front: shadow, lip, face, gloss. The look for the current state
 * comes from the theme and is compared with the resting look, which tells how far a pressed box
 * has sunk onto its lip. A colour set by code replaces that of the face, or of the line if the
 * style is only a frame.
 */
#include "engine/widgets/StyledBox.h"

#include <cmath>

#include "engine/opengl/Painter.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

REGISTER_COMPONENT(StyledBox)

namespace {

constexpr float LIP_SHADE = 0.65f;  // brightness of the lip of a box that code coloured

Color Shaded(Color color, float shade) {
    return {color.r * shade, color.g * shade, color.b * shade, color.a};
}

}

// The pointer can be kept across Theme::Load, which refills the same entry in place.
const BoxStyle& StyledBox::Style() const {
    if (!found) found = &Theme::Box(style);
    return found->For(state);
}

void StyledBox::SetStyle(std::string name) {
    style = std::move(name);
    found = nullptr;
}

void StyledBox::Draw(Painter& painter) {
    // The order matters: Style() fills `found`, which the second initializer uses.
    const BoxStyle &look = Style(), &resting = found->For({});
    const BoxStyle& form = shape.empty() ? resting : Theme::Box(shape).For({});
    float radius = shape.empty() ? look.radius : form.radius;
    // With a lip of 8 at rest and 2 when pressed the face sinks by 6. The lip below is drawn
    // before that shift, so its lower edge stays put.
    float sunk = look.lip < resting.lip ? std::max(form.lip - look.lip, 0.0f) : 0;
    // A frame has no face: the colour is that of its line.
    const bool isColored = color.a >= 0, isFrame = look.color.a == 0 && look.border > 0;
    Color base = isColored && !isFrame ? color : look.color;
    Rect place = Area().Local();
    if (look.shadow > 0) {
        Rect shadow = {place.x, place.y - look.shadowDrop, place.width, place.height};
        painter.DrawBox(shadow, BoxLook::Soft(look.shadowColor, radius, look.shadow));
    }
    if (look.lip > 0) {
        // Only its lower part: the rest would shine through a box that fades.
        const float height = std::min(place.height, 2 * (radius + form.lip));
        Rect lip{place.x, place.y - form.lip, place.width, height};
        painter.DrawBox(lip, BoxLook::Plain(isColored ? Shaded(color, LIP_SHADE) : look.lipColor, radius));
    }
    place.y -= sunk;
    // Without the blur, glass is a plain box.
    bool isDrawn = look.glass && painter.DrawGlass(place, radius, base);
    if (!isDrawn && (base.a > 0 || look.border > 0)) {
        BoxLook face = BoxLook::Gradient(base, Shaded(base, look.shade), radius);
        face.borderWidth = look.border;
        face.borderColor = isColored && isFrame ? color : look.borderColor;
        painter.DrawBox(place, face);
    }
    if (look.gloss > 0) {
        float inset = std::max(8.0f, place.height * 0.094f), height = place.height * 0.32f;
        Rect light{
            place.x + inset, place.y + place.height - inset * 0.65f - height, place.width - 2 * inset,
            height};
        painter.DrawBox(light, BoxLook::Plain(Color(1, 1, 1, look.gloss), height / 2));
    }
    if (sunk > 0) {
        // On whole pixels.
        float scale = std::max(object->WorldMatrix().yAxis.y, 0.01f);
        // Not popped here, so what is painted next sinks along with the face. A sunk of 3 at scale
        // 1.5 is 4.5 pixels, rounded to 5.
        Matrix move;
        move.origin.y = -std::round(sunk * scale) / scale;
        painter.Transform(move);
    }
}

}
