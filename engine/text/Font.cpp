/*
 * Finds fonts through fontconfig, shapes text with HarfBuzz and draws glyphs with FreeType. Get
 * turns a family and weight into a file by FindFile and opens it by Face::Open, which keeps one
 * Font for each file; For goes the same way when a character needs another font. Shape measures in
 * em, while Draw sets the size of the shared FreeType face, so it changes state behind a const
 * method. The caches, the shaping buffer and the stroker are shared without locks, so calls belong
 * on one thread.
 */
#include "engine/text/Font.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb-ot.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <unordered_map>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/files/Folders.h"

namespace Brastel {

namespace {

// Opened at the first call; a throw leaves it unset, so the next call tries again. It isn't
// closed, so the faces that Open's static map frees at the program's end still have their library.
FT_Library FreeType() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) throw InvalidDataError("FreeType can't be started");
        return made;
    }();
    return library;
}

// The fonts of the system and of the program.
struct InstalledFonts {
    InstalledFonts() {
        FcInit();
        std::string own = Folders::Content() + "/fonts";
        if (std::filesystem::is_directory(own)) {
            FcConfigAppFontAddDir(nullptr, reinterpret_cast<const FcChar8*>(own.c_str()));
        }
    }
    ~InstalledFonts() { FcFini(); }
};

struct FontFile {
    std::string path, family;
    int index = 0;
};

// The installed file that suits best; with a character, only files that have it.
FontFile FindFile(const std::string& family, int weight, char32_t character, bool colored = false) {
    static const InstalledFonts INSTALLED;
    FcPattern* wanted = FcPatternCreate();
    if (!family.empty()) {
        FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    }
    FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>("sans-serif"));
    FcPatternAddInteger(wanted, FC_WEIGHT, FcWeightFromOpenType(weight));
    FcPatternAddBool(wanted, FC_SCALABLE, FcTrue);
    FcPatternAddBool(wanted, FC_COLOR, colored);
    if (character) {
        FcCharSet* characters = FcCharSetCreate();
        FcCharSetAddChar(characters, character);
        FcPatternAddCharSet(wanted, FC_CHARSET, characters);
        FcCharSetDestroy(characters);
    }
    // Both substitutions have to come before the match: the first applies the rules of the
    // configuration, the second fills in what the pattern leaves open.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FontFile file;
    FcChar8* text = nullptr;
    if (found && FcPatternGetString(found, FC_FILE, 0, &text) == FcResultMatch) {
        file.path = reinterpret_cast<const char*>(text);
        FcPatternGetInteger(found, FC_INDEX, 0, &file.index);
        if (FcPatternGetString(found, FC_FAMILY, 0, &text) == FcResultMatch) {
            file.family = reinterpret_cast<const char*>(text);
        }
    }
    if (found) FcPatternDestroy(found);
    FcPatternDestroy(wanted);
    return file;
}

constexpr float FIXED_POINT = 64;  // FreeType counts pixels in 64ths

// The average of the pixels that fall together. FreeType has them premultiplied, blue first.
std::vector<uint8_t> Shrink(const FT_Bitmap& bitmap, int width, int height) {
    std::vector<uint8_t> colors;
    // Pixel n of the result starts at n * from / length: 10 rows in 3 give the starts 0, 3 and 6
    // and the end 10. When the picture grows, a range can be empty, so `bottom` and `right` make
    // it at least one pixel.
    const auto first = [](int n, int length, unsigned from) { return int(int64_t(n) * from / length); };
    for (int y = 0; y < height; ++y) {
        const int top = first(y, height, bitmap.rows),
                  bottom = std::max(first(y + 1, height, bitmap.rows), top + 1);
        for (int x = 0; x < width; ++x) {
            const int left = first(x, width, bitmap.width),
                      right = std::max(first(x + 1, width, bitmap.width), left + 1);
            int blue = 0, green = 0, red = 0, alpha = 0;
            for (int row = top; row < bottom; ++row) {
                const uint8_t* pixel = bitmap.buffer + row * bitmap.pitch + left * 4;
                for (int column = left; column < right; ++column, pixel += 4) {
                    blue += pixel[0];
                    green += pixel[1];
                    red += pixel[2];
                    alpha += pixel[3];
                }
            }
            // Dividing the summed colour by the summed alpha undoes the premultiplication: an
            // opaque red pixel and a clear one give red 255 * 255 / 255 = 255 and alpha 255 / 2 =
            // 127, so edges fade without growing dark.
            for (const int part : {red, green, blue})
                colors.push_back(uint8_t(alpha > 0 ? std::min(part * 255 / alpha, 255) : 0));
            colors.push_back(uint8_t(alpha / ((bottom - top) * (right - left))));
        }
    }
    return colors;
}

}

struct Font::Face {
    FT_Face drawing = nullptr;
    hb_font_t* shaping = nullptr;
    float unitsPerEm = 1000;
    int weight = 400;
    float pixelSize = 0;  // the size at which `drawing` stands
    // Answers of For by character. Null in `pictures` means that no font has the character in
    // colours.
    mutable std::unordered_map<char32_t, const Font*> substitutes, pictures;

    ~Face() {
        hb_font_destroy(shaping);
        FT_Done_Face(drawing);
    }

    // One for each file, shared by all who ask for it.
    static const Font* Open(const FontFile& file, int weight) {
        static std::map<std::pair<std::string, int>, std::unique_ptr<Font>> open;
        // A file that can't be opened leaves an empty entry, so the next call tries it again.
        // Fonts stay in the map until the program ends, which is why plain pointers to them may be
        // kept.
        auto& font = open[{file.path, file.index}];
        if (font) return font.get();
        auto face = std::make_unique<Face>();
        if (FT_New_Face(FreeType(), file.path.c_str(), file.index & 0xffff, &face->drawing)) {
            Log::Error("the font file " + file.path + " can't be read");
            return nullptr;
        }
        hb_blob_t* blob = hb_blob_create_from_file(file.path.c_str());
        hb_face_t* shaped = hb_face_create(blob, static_cast<unsigned>(file.index));
        face->shaping = hb_font_create(shaped);
        face->unitsPerEm = static_cast<float>(hb_face_get_upem(shaped));
        face->weight = weight;
        hb_face_destroy(shaped);
        hb_blob_destroy(blob);
        font.reset(new Font(std::move(face)));
        return font.get();
    }
};

Font::Font(std::unique_ptr<Face> loaded) : face(std::move(loaded)) {
    if (!face) return;
    auto* table = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(face->drawing, FT_SFNT_OS2));
    // Without a height in this table the default of 0.7 em stays; a height of 1400 in 2000 units
    // gives the same.
    if (table && table->sCapHeight > 0) capHeight = static_cast<float>(table->sCapHeight) / face->unitsPerEm;
    // Colour alone isn't enough: DrawPicture needs pictures stored at fixed sizes.
    isColored = FT_HAS_COLOR(face->drawing) && FT_HAS_FIXED_SIZES(face->drawing);
}

Font::~Font() = default;

const Font& Font::Get(std::string_view family, int weight) {
    static std::map<std::pair<std::string, int>, const Font*> asked;
    // A reference into the map, so that setting `font` below stores the answer. If Open fails and
    // this throws, the entry stays null and the next call searches again.
    const Font*& font = asked[{std::string(family), weight}];
    if (font) return *font;
    FontFile file = FindFile(std::string(family), weight, 0);
    if (file.path.empty()) {
        static const Font NO_LETTERS = [] {
            Log::Error("no font is installed: texts stay empty");
            return Font(nullptr);
        }();
        return *(font = &NO_LETTERS);
    }
    // Fontconfig answers with some font even for an unknown family, so the names are compared. As
    // the answer is cached, the warning comes once for each family and weight.
    if (!family.empty() && file.family != family) {
        Log::Warning(
            "the font " + std::string(family) + " isn't installed; " + file.family + " takes its place");
    }
    font = Face::Open(file, weight);
    if (!font) throw FileError("the font file " + file.path + " can't be read");
    return *font;
}

bool Font::Has(char32_t character) const {
    hb_codepoint_t glyph;
    return face && hb_font_get_nominal_glyph(face->shaping, character, &glyph);
}

const Font& Font::For(char32_t character, bool asPicture) const {
    if (!face) return *this;
    if (asPicture) {
        auto [found, isNew] = face->pictures.try_emplace(character, nullptr);
        // Null is stored as well, so that a failed search isn't repeated each time the character
        // occurs.
        if (isNew) found->second = FindSubstitute(character, true);
        if (found->second) return *found->second;
    }
    if (Has(character)) return *this;
    auto [found, isNew] = face->substitutes.try_emplace(character, this);
    if (isNew) {
        // One that stood in before does so again, so that a text isn't set from ten fonts.
        for (const auto& [other, font] : face->substitutes) {
            if (font != this && font->Has(character)) return *(found->second = font);
        }
        const Font* font = FindSubstitute(character, false);
        if (!font) font = FindSubstitute(character, true);
        // No font was found that has it: the plain one then shows its box for a missing glyph.
        if (!font) font = Face::Open(FindFile("", face->weight, 0), face->weight);
        if (font) found->second = font;
    }
    return *found->second;
}

const Font* Font::FindSubstitute(char32_t character, bool colored) const {
    const FontFile file = FindFile("", face->weight, character, colored);
    const Font* font = file.path.empty() ? nullptr : Face::Open(file, face->weight);
    // The match is merely the nearest file, which may lack the character or the colours, so both
    // are checked here.
    return font && font->IsColored() == colored && font->Has(character) ? font : nullptr;
}

void Font::Shape(
    std::string_view text, size_t start, size_t length, bool rightToLeft,
    std::vector<ShapedGlyph>& glyphs) const {
    if (!face) return;
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // The whole text goes in, with the run as a part of it: letters at its edges then join as
    // their neighbours ask, and clusters count bytes from the start of the text.
    hb_buffer_add_utf8(
        buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(start),
        static_cast<int>(length));
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_shape(face->shaping, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    float em = 1 / face->unitsPerEm;
    for (unsigned n = 0; n < count; ++n) {
        // HarfBuzz gives glyphs from left to right. Read backwards, a run from right to left comes
        // in the order of the text: of 3 glyphs, number 2 first.
        unsigned at = rightToLeft ? count - 1 - n : n;
        glyphs.push_back(
            {infos[at].codepoint, infos[at].cluster, static_cast<float>(positions[at].x_advance) * em,
             static_cast<float>(positions[at].x_offset) * em,
             static_cast<float>(positions[at].y_offset) * em});
    }
}

// Fonts of pictures have them at one size.
GlyphMask Font::DrawPicture(uint32_t glyph, float pixelSize) const {
    GlyphMask mask;
    // `face` needs no check, as `isColored` is set just for fonts that have one. The size selected
    // below isn't noted in `pixelSize`, which Draw doesn't read for a coloured font.
    FT_Face drawing = face->drawing;
    if (FT_Select_Size(drawing, 0) || FT_Load_Glyph(drawing, glyph, FT_LOAD_COLOR)) return mask;
    const FT_Bitmap& bitmap = drawing->glyph->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width == 0 || bitmap.rows == 0) return mask;
    // From the stored size to the wanted one: a picture of 120 by 100 pixels, stored for size 100,
    // becomes 30 by 25 at size 25.
    const float scale = pixelSize / float(drawing->size->metrics.y_ppem);
    const auto scaled = [scale](float length) { return int(std::lround(length * scale)); };
    mask.width = std::max(scaled(float(bitmap.width)), 1);
    mask.height = std::max(scaled(float(bitmap.rows)), 1);
    mask.left = scaled(float(drawing->glyph->bitmap_left));
    mask.top = scaled(float(drawing->glyph->bitmap_top));
    mask.colors = Shrink(bitmap, mask.width, mask.height);
    return mask;
}

GlyphMask Font::Draw(uint32_t glyph, float pixelSize, float shift, float outline) const {
    if (isColored) return DrawPicture(glyph, pixelSize);
    GlyphMask mask;
    if (!face) return mask;
    FT_Face drawing = face->drawing;
    if (face->pixelSize != pixelSize) {
        // At 72 dots an inch a point is a pixel, so 12.5 pixels go in as 800.
        FT_Set_Char_Size(drawing, 0, std::lround(pixelSize * FIXED_POINT), 72, 72);
        face->pixelSize = pixelSize;
    }
    // Unhinted: letters keep their shapes and distances at every size.
    if (FT_Load_Glyph(drawing, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return mask;
    FT_Glyph drawn;
    // A copy of the glyph, so that stroking and rendering leave the slot of the face alone. It has
    // to be freed at the end, whatever it has become by then.
    if (FT_Get_Glyph(drawing->glyph, &drawn)) return mask;
    if (outline > 0) {
        static FT_Stroker stroker = [] {
            FT_Stroker made = nullptr;
            FT_Stroker_New(FreeType(), &made);
            return made;
        }();
        FT_Stroker_Set(
            stroker, std::lround(outline * FIXED_POINT), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
            0);
        // Takes the outer border and frees the glyph it replaces. Filled, that border is the
        // letter grown by the outline.
        FT_Glyph_StrokeBorder(&drawn, stroker, 0, 1);
    }
    FT_Vector origin{std::lround(shift * FIXED_POINT), 0};
    if (!FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, &origin, 1)) {
        auto* picture = reinterpret_cast<FT_BitmapGlyph>(drawn);
        const FT_Bitmap& bitmap = picture->bitmap;
        mask.width = static_cast<int>(bitmap.width);
        mask.height = static_cast<int>(bitmap.rows);
        mask.left = picture->left;
        mask.top = picture->top;
        mask.coverage.resize(static_cast<size_t>(mask.width) * static_cast<size_t>(mask.height));
        for (int row = 0; row < mask.height; ++row) {
            std::copy_n(
                bitmap.buffer + row * bitmap.pitch, mask.width, mask.coverage.begin() + row * mask.width);
        }
    }
    FT_Done_Glyph(drawn);
    return mask;
}

}
