// Colours as people and levels write them.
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

}
