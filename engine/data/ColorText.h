// Colours as people and levels write them, and by hue.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Color.h"

namespace Brastel {

// "#" and 3, 4, 6 or 8 hexadecimal digits (red, green, blue and perhaps alpha), or a name that web pages
// know. The colour stays as it is when the text is neither.
bool TryParseColor(std::string_view text, Color& color);
Color ParseColor(std::string_view text, Color otherwise);

// "#RRGGBBAA".
std::string ColorText(Color color);

// Hue, saturation and value, each 0 to 1 for colours within 0 to 1. Nothing is clamped on the way back.
struct Hsv {
    float hue = 0, saturation = 0, value = 0;

    static Hsv Of(Color color);
    Color ToColor(float alpha = 1) const;
};

}
