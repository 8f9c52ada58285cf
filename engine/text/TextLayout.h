// A text taken apart, shaped and set in lines.
//
// Shaping and setting are apart: glyphs are shaped once for a text, at no size, and set anew when width or
// size change. Both reuse their memory, so a text that changes every frame allocates nothing.
#pragma once

#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Vector.h"
#include "engine/data/Describe.h"
#include "engine/draw/RichText.h"

namespace Brastel {

class Font;

enum class TextAlignment { LEFT, CENTER, RIGHT };  // of lines to each other
DESCRIBE_ENUM(TextAlignment, LEFT, CENTER, RIGHT)

// How shaped text is set in lines.
struct TextSetting {
    float size = 24;                                       // of the type, in units of the label
    float lineHeight = 1.2f;                               // of the size
    float letterSpacing = 0;                               // of the size
    float width = std::numeric_limits<float>::infinity();  // lines break here; words that are too long, too
    TextAlignment alignment = TextAlignment::LEFT;

    bool operator==(const TextSetting&) const = default;
};

struct TextGlyph {
    const Font* font;  // null where a picture or nothing stands
    uint32_t glyph;
    uint32_t offset;                        // of its first byte in Text()
    uint32_t span;                          // in Spans()
    float shapedAdvance, shapedX, shapedY;  // in em
    // Set in the line: the pen on the baseline, from the top-left corner, y upwards.
    Vector2 position;
    float advance = 0;
    uint8_t level = 0;  // odd: runs from right to left
    bool isSpace = false, isNewLine = false, breaksBefore = false, startsCharacter = true;
};

struct TextLine {
    uint32_t first, count;  // glyphs
    uint32_t offset;        // of its first byte
    float top, height, baseline, left, width;
};

class TextLayout {
public:
    // Shapes a text; with `tags`, of rich text. Nothing happens when it is the one it has.
    void SetText(std::string_view text, const Font& font, bool tags);
    void Set(const TextSetting& setting);

    float NaturalWidth(const TextSetting& setting) const;  // of the longest line that no width breaks
    float LongestWord(const TextSetting& setting) const;   // the narrowest width that breaks no word
    Vector2 Size() const { return size; }                  // as set

    const std::string& Text() const { return rich.text; }  // without tags
    std::span<const TextSpan> Spans() const { return rich.spans; }
    std::span<const TextGlyph> Glyphs() const { return glyphs; }
    std::span<const TextLine> Lines() const { return lines; }
    const TextSetting& Setting() const { return setting; }
    int Changes() const { return changes; }  // grows whenever glyphs or places change

    // For text fields. Where the caret stands before the byte at `offset`: left edge and baseline.
    Vector2 CaretAt(size_t offset) const;
    size_t LineAt(size_t offset) const;
    // The place between two characters that is nearest to a point.
    size_t OffsetAt(Vector2 point) const;

private:
    void Shape(const Font& font);
    void FindLevels();
    void AddRun(const Font& font, size_t start, size_t end, uint8_t level);
    void AddLine(uint32_t first, uint32_t end, float top);
    float AdvanceOf(const TextGlyph& glyph, const TextSetting& from) const;

    std::string source;
    const Font* font = nullptr;
    bool hasTags = false;
    RichText rich;
    std::vector<uint8_t> levels;  // of each character; empty while all run from left to right
    std::vector<TextGlyph> glyphs;
    std::vector<TextLine> lines;
    TextSetting setting;
    bool isSet = false;
    Vector2 size;
    int changes = 0;
};

}
