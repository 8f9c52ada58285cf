// Texts with tags: `<color=#RRGGBB>`, `<color=#RRGGBBAA>` and `<size=75%>`, each with its closing tag;
// `<br>`; and `<sprite name="coin">`, a picture among the letters, which with `tint=1` takes the colour of
// the text around it.
//
// A tag that is broken or unknown stays in the text as it was written.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"

namespace Brastel {

struct TextSprite;

// How the text looks from `offset` on, until the next span begins.
struct TextSpan {
    uint32_t offset = 0;
    float scale = 1;       // of the size of the type
    bool colored = false;  // has its own colour instead of the label's
    Color color;
    const TextSprite* sprite = nullptr;  // this span is one character, in whose place the picture stands
    bool tinted = true;                  // the picture takes the text's colour

    bool operator==(const TextSpan&) const = default;
};

struct RichText {
    std::string text;             // without its tags
    std::vector<TextSpan> spans;  // at least one, from offset 0 on
};

// Reuses the memory of `result`.
void ParseTags(std::string_view source, RichText& result);

// For texts of players inside a text with tags: it shows as written, whatever it holds.
std::string EscapeTags(std::string_view text);

}
