// Faces of type: what FreeType and HarfBuzz know of a font file, at no particular size.
//
// Fonts are asked for by family and weight and live until the program ends. Where a font lacks a character,
// another installed one that has it steps in.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Brastel {

// One glyph of a shaped run, measured in em: multiply by the size of the type.
struct ShapedGlyph {
    uint32_t glyph;   // its number in the font
    uint32_t offset;  // of the first byte of its character, or group of characters, in the text
    float advance, x, y;
};

// A pixel mask of a glyph, or its picture. `left` and `top` lead from the pen on the baseline to its top-left
// pixel.
struct GlyphMask {
    int width = 0, height = 0, left = 0, top = 0;
    std::vector<uint8_t> coverage;  // a byte a pixel, the top row first
    std::vector<uint8_t> colors;    // in its place: red, green, blue and alpha
};

class Font {
public:
    // The font of that family nearest to the weight (100 to 900). With no such family, the nearest in looks
    // and one line in the log. Where no font is installed at all, one without any letters.
    static const Font& Get(std::string_view family, int weight);

    // This font if it has the character, else the nearest that has it. When none does, one that shows a box.
    // With `asPicture`, an emoji comes from a font that has it in colours, if one is installed.
    const Font& For(char32_t character, bool asPicture = false) const;
    bool Has(char32_t character) const;

    bool IsColored() const { return isColored; }   // its glyphs are pictures, such as 🔥
    float CapHeight() const { return capHeight; }  // of a capital letter, in em

    // Shapes text.substr(start, length), which uses one script and direction, and appends its glyphs in the
    // order of the text.
    void Shape(
        std::string_view text, size_t start, size_t length, bool rightToLeft,
        std::vector<ShapedGlyph>& glyphs) const;

    // Draws a glyph at a size in pixels, `shift` of a pixel to the right; with an outline, the glyph grown by
    // that many pixels on all sides.
    GlyphMask Draw(uint32_t glyph, float pixelSize, float shift, float outline) const;

    ~Font();
    Font(const Font&) = delete;

private:
    struct Face;
    explicit Font(std::unique_ptr<Face> face);
    const Font* FindSubstitute(char32_t character, bool colored) const;
    GlyphMask DrawPicture(uint32_t glyph, float pixelSize) const;

    std::unique_ptr<Face> face;
    float capHeight = 0.7f;
    bool isColored = false;
};

}
