// The looks of the interface, by name. Views say style="panel", never numbers.
//
//     <Theme>
//         <Color name="violet" value="#7f2aff"/>
//         <Text name="title" family="League Spartan" weight="800" size="27" color="white"/>
//         <Box name="button" color="violet" radius="18" lip="6" lipColor="#5500d4"/>
//         <Box name="button pressed" base="button" lip="2"/>
//         <Spacing name="list" padding="16" spacing="12"/>
//     </Theme>
//
// A name followed by "hovered", "pressed", "disabled" or "on", or "on" and one of the others, is how the
// style looks on a control in that state; what is missing looks like the state before it. `base` is an
// earlier style to start from. A later theme replaces entries of the same name; the engine's own plain one
// comes first.
#pragma once

#include <string>
#include <string_view>

#include "engine/text/TextStyle.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

struct BoxStyle {
    Color color = Color::White();
    float shade = 1;  // brightness of the colour at the lower edge
    float radius = 0;
    float border = 0;  // width of a line inside the edge
    Color borderColor = Color::White();
    // How far an edge of its own colour hangs out below the element: the box stands out by it. A pressed box
    // with a smaller one gives way, with all that is on it.
    float lip = 0;
    Color lipColor = Color::Black();
    float gloss = 0;       // light on the upper part, 0 to 1
    bool glass = false;    // shows what lies behind the interface, blurred, under the colour
    float shadow = 0;      // width of a soft shadow around the box
    float shadowDrop = 0;  // how far below it
    Color shadowColor{0, 0, 0, 0.5f};
    float alpha = 1;  // of the box and all that is on it
};
DESCRIBE(
    BoxStyle, color, shade, radius, border, borderColor, lip, lipColor, gloss, glass, shadow, shadowDrop,
    shadowColor, alpha)

struct SpacingStyle {
    Insets padding;
    Vector2 spacing;
};
DESCRIBE(SpacingStyle, padding, spacing)

// One style for each state of a control.
template <class Style>
struct StateStyles {
    const Style* styles[2][4] = {};
    const Style& For(ControlState state) const { return *styles[state.isOn][state.touch]; }
};

namespace Theme {

// Throws FormatError, which names the entry.
void Load(std::string_view xml);

// They stay where they are, also when a theme is loaded later. An unknown name is white and has a line in the
// log.
const StateStyles<BoxStyle>& Box(std::string_view name);
const StateStyles<TextStyle>& Text(std::string_view name);
const SpacingStyle& Spacing(std::string_view name);

bool HasBox(std::string_view name);
bool HasSpacing(std::string_view name);

}
}
