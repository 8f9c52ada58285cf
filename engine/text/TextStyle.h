// How type looks, by name: "title", "body". The theme supplies the styles.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Color.h"
#include "engine/data/Describe.h"

namespace Brastel {

class Font;

struct TextStyle {
    std::string family;  // of the font; empty: the system's own
    int weight = 400;    // 100 to 900
    float size = 24;     // of the em
    Color color = Color::White();
    float lineHeight = 1.2f;  // this and all below are fractions of the size
    float letterSpacing = 0;
    float outline = 0;
    Color outlineColor = Color::Black();
    float shadow = 0;  // how far below the letters
    Color shadowColor = Color::Black();

    const Font& GetFont() const;

private:
    friend void SetTextStyle(std::string name, TextStyle style);
    mutable const Font* font = nullptr;  // once it was asked for
};
DESCRIBE(
    TextStyle, family, weight, size, color, lineHeight, letterSpacing, outline, outlineColor, shadow,
    shadowColor)

void SetTextStyle(std::string name, TextStyle style);
// An unknown name gives the style "" and a line in the log. Styles stay where they are.
const TextStyle& FindTextStyle(std::string_view name);
bool HasTextStyle(std::string_view name);

}
