/*
 * Lays a text out in two steps. SetText shapes it once, into glyphs in em and in the order of the
 * text, with the places where a line may end; Set breaks these into lines for a size and width and
 * gives them positions, with y falling from 0 at the top. NaturalWidth and LongestWord need just
 * the first step, LineAt, CaretAt and OffsetAt both. Behind the first `ownGlyphs` glyphs stands at
 * most the "…" of a cut text. Static working buffers are shared by the layouts, so they belong on
 * one thread.
 */
#include "engine/text/TextLayout.h"

#include <fribidi.h>
#include <hb.h>

#include <algorithm>

#include "engine/base/Unicode.h"
#include "engine/draw/TextSprite.h"
#include "engine/text/Font.h"

namespace Brastel {

namespace {

constexpr char32_t OBJECT_CHARACTER = 0xFFFC;
constexpr float SPRITE_HEIGHT = 1.1f;  // of the size of the type
constexpr float SPRITE_GAP = 0.3f;     // in em: to what is written beside it, with a blank between or without

bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || (c >= 0x2000 && c <= 0x200B); }

// Scripts without spaces: a line may end before and after each character.
bool IsIdeographic(char32_t c) {
    return (c >= 0x2E80 && c <= 0x9FFF) || (c >= 0xAC00 && c <= 0xD7A3) || (c >= 0xF900 && c <= 0xFAFF) ||
           (c >= 0xFF00 && c <= 0xFFEF) || (c >= 0x20000 && c <= 0x3FFFF);
}
// Holds back just the break that ideographic text would allow; after a blank, these characters may
// still begin a line.
bool MayNotBeginLine(char32_t c) {
    return std::u32string_view(U"、。，．・：；？！）」』】〕》〉ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ")
               .find(c) != std::u32string_view::npos;
}

// These stay in the font of the character before them: an emoji and its mark 0xFE0F have to reach
// HarfBuzz in one run to be shaped together.
bool JoinsPrevious(char32_t c) {
    hb_unicode_general_category_t category = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
    return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_FORMAT || IsSpace(c);
}

// The letters of the Hebrew and Arabic kind, and the marks that turn the direction.
bool RunsRightToLeft(char32_t c) {
    return (c >= 0x590 && c <= 0x8FF) || (c >= 0xFB1D && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFC) ||
           (c >= 0x10800 && c <= 0x10FFF) || (c >= 0x1E800 && c <= 0x1EFFF) || c == 0x200F || c == 0x202B ||
           c == 0x202E || c == 0x2067;
}

// Emoji, and older signs that are followed by the mark that asks for one: ❤️.
bool IsPicture(char32_t c, std::string_view rest) {
    // Older signs that are emoji without that mark, too, as Unicode lists them.
    static constexpr std::u32string_view OLDER =
        U"⌚⌛⏩⏪⏫⏬⏰⏳◽◾☔☕♈♉♊♋♌♍♎♏♐♑♒♓♿⚓⚡⚪⚫⚽⚾⛄⛅⛎⛔⛪⛲⛳⛵⛺⛽"
        U"✅✊✋✨❌❎❓❔❕❗➕➖➗➰➿⬛⬜⭐⭕";
    return (c >= 0x1F000 && c <= 0x1FAFF) || OLDER.find(c) != OLDER.npos ||
           (!rest.empty() && Unicode::TakeFirst(rest) == 0xFE0F);
}

char32_t CharacterAt(std::string_view text, size_t offset) {
    text.remove_prefix(offset);
    return Unicode::TakeFirst(text);
}

}

void TextLayout::SetText(std::string_view text, const Font& newFont, bool tags) {
    if (font == &newFont && hasTags == tags && source == text) return;
    source = text;
    font = &newFont;
    hasTags = tags;
    if (tags) {
        ParseTags(source, rich);
    } else {
        rich.text = source;
        rich.spans.assign(1, {});
    }
    Shape(newFont);
    // Makes the next Set work even if its setting is the one from before.
    isSet = false;
}

void TextLayout::FindLevels() {
    levels.clear();
    std::vector<FriBidiChar> characters;
    // Without a character that runs right to left the levels stay empty, which Shape reads as 0.
    // Once one is found, the inner loop takes the whole text from its start and thereby ends both
    // loops.
    for (std::string_view rest = rich.text; !rest.empty();) {
        if (RunsRightToLeft(Unicode::TakeFirst(rest))) {
            for (rest = rich.text; !rest.empty();) characters.push_back(Unicode::TakeFirst(rest));
        }
    }
    if (characters.empty()) return;
    auto count = static_cast<FriBidiStrIndex>(characters.size());
    std::vector<FriBidiCharType> types(characters.size());
    std::vector<FriBidiBracketType> brackets(characters.size());
    std::vector<FriBidiLevel> found(characters.size());
    fribidi_get_bidi_types(characters.data(), count, types.data());
    fribidi_get_bracket_types(characters.data(), count, types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_ON;
    // The answer is the highest level plus one, or 0 on failure; above 1, some character has a
    // level. Even levels run left to right, odd ones right to left.
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, found.data()) >
        1) {
        levels.assign(found.begin(), found.end());
    }
}

// Cuts the text into runs of one font, level and script, as HarfBuzz takes one of each at a time.
// `index` counts characters, as FindLevels does, while offsets count bytes. New lines and objects
// end a run and become glyphs without a font.
void TextLayout::Shape(const Font& primary) {
    glyphs.clear();
    FindLevels();
    std::string_view rest = rich.text;
    const Font* runFont = &primary;
    hb_script_t runScript = HB_SCRIPT_COMMON;
    uint8_t runLevel = 0;
    size_t runStart = 0;
    for (size_t index = 0; !rest.empty(); ++index) {
        size_t offset = rich.text.size() - rest.size();
        auto first = static_cast<uint8_t>(rest.front());
        char32_t c = Unicode::TakeFirst(rest);
        size_t end = rich.text.size() - rest.size();
        uint8_t level = levels.empty() ? 0 : levels[index];
        if (c == '\n' || c == OBJECT_CHARACTER) {
            AddRun(*runFont, runStart, offset, runLevel);
            runStart = end;
            glyphs.push_back({nullptr, 0, static_cast<uint32_t>(offset), 0, 0, 0, 0, {}});
            glyphs.back().isNewLine = c == '\n';
            glyphs.back().breaksBefore = c != '\n';
            glyphs.back().level = level;
            continue;
        }
        const Font* characterFont = runFont;
        hb_script_t script = HB_SCRIPT_COMMON;
        if (first < 0x80) {
            // A blank stays in the font of its run, so that it doesn't split it; after pictures it
            // goes back to the primary font.
            if (!IsSpace(c) || runFont->IsColored()) characterFont = &primary;
            if (isalpha(first)) script = HB_SCRIPT_LATIN;
        } else if (offset == runStart || !JoinsPrevious(c)) {
            characterFont = &primary.For(c, IsPicture(c, rest));
            script = hb_unicode_script(hb_unicode_funcs_get_default(), c);
            if (script == HB_SCRIPT_INHERITED) script = HB_SCRIPT_COMMON;
        }
        // Characters of no script, such as commas and digits, don't part a run: in "abc, где" the
        // new one starts at "г", not at the comma.
        bool newScript = script != runScript && script != HB_SCRIPT_COMMON && runScript != HB_SCRIPT_COMMON;
        if (characterFont != runFont || level != runLevel || newScript) {
            AddRun(*runFont, runStart, offset, runLevel);
            runStart = offset;
            runScript = HB_SCRIPT_COMMON;
        }
        runFont = characterFont;
        runLevel = level;
        if (script != HB_SCRIPT_COMMON) runScript = script;
    }
    AddRun(*runFont, runStart, rich.text.size(), runLevel);
    ownGlyphs = static_cast<uint32_t>(glyphs.size());

    // What stands where: spans, spaces, places where a line may end.
    uint32_t span = 0;
    char32_t previous = 0;
    for (size_t n = 0; n < glyphs.size(); ++n) {
        // Offsets rise with the glyphs, so one walk along the spans is enough. Glyphs of one
        // offset, such as a letter and its accent, are one character: the first alone may begin a
        // line and takes the letter spacing.
        TextGlyph& glyph = glyphs[n];
        while (span + 1 < rich.spans.size() && rich.spans[span + 1].offset <= glyph.offset) ++span;
        glyph.span = span;
        glyph.startsCharacter = n == 0 || glyphs[n - 1].offset != glyph.offset;
        if (!glyph.startsCharacter) {
            glyph.isSpace = glyphs[n - 1].isSpace;
            continue;
        }
        char32_t c = CharacterAt(rich.text, glyph.offset);
        glyph.isSpace = IsSpace(c);
        // A gap between an object and the text beside it. A blank there gets the width of the gap
        // in place of its own; otherwise the glyph grows by it. Running left to right, the glyph
        // also moves, as the gap has to lie on its left; running right to left, the added width
        // already lies on its right.
        if ((c == OBJECT_CHARACTER) != (previous == OBJECT_CHARACTER) && c >= ' ' && previous >= ' ') {
            if (glyph.isSpace || IsSpace(previous)) {
                glyphs[glyph.isSpace ? n : n - 1].shapedAdvance = SPRITE_GAP;
            } else {
                glyph.shapedAdvance += SPRITE_GAP;
                if (!(glyph.level & 1)) glyph.shapedX += SPRITE_GAP;
            }
        }
        if (c < ' ') glyph.font = nullptr;
        // `|=` keeps the break before an object that was set above. In "a-b" the break comes
        // before the b, so that the hyphen ends the line.
        glyph.breaksBefore |= !glyph.isSpace && previous != 0 &&
                              (IsSpace(previous) || previous == '-' || previous == OBJECT_CHARACTER ||
                               ((IsIdeographic(c) || IsIdeographic(previous)) && !MayNotBeginLine(c)));
        previous = c;
    }
}

void TextLayout::AddRun(const Font& runFont, size_t start, size_t end, uint8_t level) {
    if (start >= end) return;
    static std::vector<ShapedGlyph> shaped;
    shaped.clear();
    runFont.Shape(rich.text, start, end - start, level & 1, shaped);
    for (const ShapedGlyph& glyph : shaped) {
        glyphs.push_back({&runFont, glyph.glyph, glyph.offset, 0, glyph.advance, glyph.x, glyph.y, {}});
        glyphs.back().level = level;
    }
}

float TextLayout::AdvanceOf(const TextGlyph& glyph, const TextSetting& from) const {
    const TextSpan& span = rich.spans[glyph.span];
    float em = from.size * span.scale;
    // At size 20 a sprite twice as wide as high takes 20 * 1.1 * 2 = 44, or 50 with a gap.
    if (span.sprite) return em * (SPRITE_HEIGHT * span.sprite->aspect + glyph.shapedAdvance);
    if (!glyph.font) return 0;
    return em * (glyph.shapedAdvance + (glyph.startsCharacter ? from.letterSpacing : 0));
}

float TextLayout::NaturalWidth(const TextSetting& from) const {
    float widest = 0, width = 0;
    for (const TextGlyph& glyph : std::span(glyphs).first(ownGlyphs)) {
        if (glyph.isNewLine) width = 0;
        // Blanks at the end count here, while AddLine leaves them out of the width of a line.
        width += AdvanceOf(glyph, from);
        widest = std::max(widest, width);
    }
    return widest;
}

float TextLayout::LongestWord(const TextSetting& from) const {
    float longest = 0, width = 0;
    for (const TextGlyph& glyph : std::span(glyphs).first(ownGlyphs)) {
        if (glyph.isNewLine || glyph.breaksBefore) width = 0;
        width += AdvanceOf(glyph, from);
        if (!glyph.isSpace) longest = std::max(longest, width);
    }
    return longest;
}

void TextLayout::Set(const TextSetting& wanted) {
    if (isSet && setting == wanted) return;
    setting = wanted;
    isSet = true;
    ++changes;
    lines.clear();
    size = {};
    glyphs.erase(glyphs.begin() + ownGlyphs, glyphs.end());
    // A hair of room, so that a label as wide as its text doesn't break it.
    float room = setting.width + 0.01f;
    uint32_t first = 0, lastBreak = 0;
    float width = 0, top = 0;
    auto finish = [&](uint32_t end) {
        AddLine(first, end, top);
        top -= lines.back().height;
        first = lastBreak = end;
        width = 0;
    };
    bool isCut = false;
    for (uint32_t n = 0; n < ownGlyphs && !isCut; ++n) {
        TextGlyph& glyph = glyphs[n];
        glyph.advance = AdvanceOf(glyph, setting);
        glyph.isCut = false;
        // Blanks may hang over the edge, a character stays whole, and `n > first` gives a line its
        // first glyph even where the room is too narrow for it, so that the loop gets on.
        const bool isFull =
            width + glyph.advance > room && n > first && !glyph.isSpace && glyph.startsCharacter;
        // A limit of 0 lines never equals the sum, which is at least 1, so it means no limit. A
        // new line cuts here as well, as what follows it has no line left.
        if ((isFull || glyph.isNewLine) && lines.size() + 1 == static_cast<size_t>(setting.lines)) {
            AddCutLine(first, n, top);
            top -= lines.back().height;
            isCut = true;
            continue;
        }
        if (glyph.isNewLine) {
            finish(n);
            // The new line itself belongs to no line. One at the end of the text leaves an empty
            // line behind it, where a caret can stand.
            first = lastBreak = n + 1;
            continue;
        }
        if (glyph.breaksBefore) lastBreak = n;
        if (isFull) {
            // Ends the line at the last allowed place, or within the word if it has none, then
            // measures what moves down. With room for 5 equal letters, "aa bbb" is full at its
            // last b: the line ends before index 3, and the next starts with two letters carried
            // over.
            finish(lastBreak > first ? lastBreak : n);
            for (uint32_t carried = first; carried < n; ++carried) width += glyphs[carried].advance;
        }
        width += glyph.advance;
    }
    // An empty text gets a line here too; LineAt relies on there being one.
    if (!isCut) finish(ownGlyphs);

    size.y = -top;
    if (setting.alignment == TextAlignment::LEFT) return;
    float share = setting.alignment == TextAlignment::CENTER ? 0.5f : 1;
    for (TextLine& line : lines) {
        // Aligned within the widest line, not within the wanted width: beside a widest line of
        // 100, a centred one of 60 starts at 20.
        line.left = (size.x - line.width) * share;
        for (uint32_t n = line.first; n < line.first + line.count; ++n) glyphs[n].position.x += line.left;
    }
}

void TextLayout::AddLine(uint32_t first, uint32_t end, float top) {
    TextLine line{first, end - first, 0, top, 0, 0, 0, 0};
    line.offset = first < glyphs.size() ? glyphs[first].offset : static_cast<uint32_t>(rich.text.size());
    float scale = first == end ? 1 : 0;
    for (uint32_t n = first; n < end; ++n) scale = std::max(scale, rich.spans[glyphs[n].span].scale);
    float em = setting.size * scale;
    line.height = em * setting.lineHeight;
    // Capital letters stand in the middle of the line, so that text looks centred where it is.
    line.baseline = top - (line.height + em * font->CapHeight()) / 2;

    static std::vector<uint32_t> order;
    order.clear();
    uint8_t highest = 0;
    for (uint32_t n = first; n < end; ++n) {
        order.push_back(n);
        highest = std::max(highest, glyphs[n].level);
    }
    // From the order of the text to that on the screen: from the highest level down, each stretch
    // of that level or more is turned round. The levels 0 1 1 2 2 give the order 0 1 2 4 3 and
    // then 0 3 4 2 1, so a number within Hebrew reads forwards again.
    for (uint8_t level = highest; level > 0; --level) {
        auto isIn = [&](uint32_t n) { return glyphs[n].level >= level; };
        for (auto run = order.begin(); run != order.end();) {
            run = std::find_if(run, order.end(), isIn);
            auto runEnd = std::find_if_not(run, order.end(), isIn);
            std::reverse(run, runEnd);
            run = runEnd;
        }
    }
    uint32_t visible = end;  // blanks at the end of a line take no room
    while (visible > first && glyphs[visible - 1].isSpace) --visible;
    float pen = 0;
    for (uint32_t n : order) {
        TextGlyph& glyph = glyphs[n];
        float ownEm = setting.size * rich.spans[glyph.span].scale;
        glyph.position = {pen + glyph.shapedX * ownEm, line.baseline + glyph.shapedY * ownEm};
        pen += glyph.advance;
        if (n < visible) line.width = std::max(line.width, pen);
    }
    size.x = std::max(size.x, line.width);
    lines.push_back(line);
}

// The last line there may be: as much of it as leaves room for "…".
void TextLayout::AddCutLine(uint32_t first, uint32_t end, float top) {
    static constexpr std::string_view DOTS = "…";
    static std::vector<ShapedGlyph> shaped;
    shaped.clear();
    const Font& dotsFont = font->For(U'…');
    dotsFont.Shape(std::string(DOTS), 0, DOTS.size(), false, shaped);
    const float dots = setting.size * shaped.front().advance;
    float width = dots;
    for (uint32_t n = first; n < end; ++n) width += glyphs[n].advance;
    auto endsWell = [&] {
        // The dots follow a whole character and no blank. They don't follow a sprite either, as
        // they take over the span of the glyph before them and AdvanceOf would measure them as a
        // sprite.
        return width <= setting.width && glyphs[end].startsCharacter && !glyphs[end - 1].isSpace &&
               !rich.spans[glyphs[end - 1].span].sprite;
    };
    while (end > first && !endsWell()) width -= glyphs[--end].advance;
    for (uint32_t n = end; n < ownGlyphs; ++n) {
        // Cut glyphs stay in the line without width, so that CaretAt still finds their offsets.
        glyphs[n].advance = 0;
        glyphs[n].isCut = true;
    }
    if (end > first) {
        TextGlyph last{
            &dotsFont,
            shaped.front().glyph,
            glyphs[end].offset,
            glyphs[end - 1].span,
            shaped.front().advance,
            shaped.front().x,
            shaped.front().y,
            {}};
        last.advance = AdvanceOf(last, setting);
        // With the level of its neighbour it is turned round together with it, and so stands on
        // the left where the text runs right to left.
        last.level = glyphs[end - 1].level;
        glyphs.push_back(last);
    }
    AddLine(first, static_cast<uint32_t>(glyphs.size()), top);
}

size_t TextLayout::LineAt(size_t offset) const {
    // Set has to come before, as this needs at least one line. An offset at which a line was
    // broken belongs to the later line.
    size_t line = lines.size() - 1;
    while (line > 0 && lines[line].offset > offset) --line;
    return line;
}

Vector2 TextLayout::CaretAt(size_t offset) const {
    const TextLine& line = lines[LineAt(offset)];
    float end = line.left;
    for (uint32_t n = line.first; n < line.first + line.count; ++n) {
        const TextGlyph& glyph = glyphs[n];
        bool rightToLeft = glyph.level & 1;
        // An offset inside a ligature has no glyph of its own and gets the place of the next one.
        // The caret stands where reading enters the glyph: on its left, or on its right when it
        // runs right to left.
        if (glyph.offset >= offset) {
            return {glyph.position.x + (rightToLeft ? glyph.advance : 0), line.baseline};
        }
        end = glyph.position.x + (rightToLeft ? 0 : glyph.advance);
    }
    return {end, line.baseline};
}

size_t TextLayout::OffsetAt(Vector2 point) const {
    size_t index = 0;
    while (index + 1 < lines.size() && point.y < lines[index].top - lines[index].height) ++index;
    const TextLine& line = lines[index];
    size_t best = line.offset;
    float nearest = std::numeric_limits<float>::infinity();
    auto offer = [&](size_t offset) {
        float distance = std::abs(CaretAt(offset).x - point.x);
        // The offset behind a broken line is the start of the next, and its caret stands there, so
        // it isn't offered for this line: with "aa bb" broken before offset 3, a point far to the
        // right gives 2.
        if (distance < nearest && LineAt(offset) == index) {
            nearest = distance;
            best = offset;
        }
    };
    for (uint32_t n = line.first; n < line.first + line.count; ++n) {
        if (glyphs[n].startsCharacter) offer(glyphs[n].offset);
    }
    // Behind the last character: its new line, or the end of the text.
    uint32_t end = line.first + line.count;
    offer(end < glyphs.size() ? glyphs[end].offset : rich.text.size());
    return best;
}

}
