/*
 * Lays out text in a given width and checks line breaks, alignment, cutting, tags, fonts and
 * carets. Lines and Width both load their text into the one shared layout, so expectations on
 * layout speak of the latest call. The setting is shared too: alignment and the number of lines
 * stay as a test sets them, while Lines replaces the width. Offsets count bytes of the text left
 * after its tags are taken out.
 */
#include "engine/text/TextLayout.h"

#include <gtest/gtest.h>

#include "engine/draw/TextSprite.h"
#include "engine/text/Font.h"

namespace Brastel {

class TextLayoutTest : public testing::Test {
protected:
    // Cuts the text at the offsets where lines start, so blanks and line ends stay with the line
    // they close. "a\n\n  b" has lines at 0, 2 and 3, which gives "a\n", "\n" and "  b".
    std::vector<std::string> Lines(std::string_view text, float width, bool tags = true) {
        layout.SetText(text, font, tags);
        setting.width = width;
        layout.Set(setting);
        std::vector<std::string> lines;
        for (size_t n = 0; n < layout.Lines().size(); ++n) {
            size_t start = layout.Lines()[n].offset;
            size_t end = n + 1 < layout.Lines().size() ? layout.Lines()[n + 1].offset : layout.Text().size();
            lines.push_back(layout.Text().substr(start, end - start));
        }
        return lines;
    }
    // Measures the text and leaves it in the layout, so call Lines afterwards before looking at
    // lines or glyphs.
    float Width(std::string_view text) {
        layout.SetText(text, font, true);
        return layout.NaturalWidth(setting);
    }

    const Font& font = Font::Get("League Spartan", 800);
    TextLayout layout;
    TextSetting setting{20};
};

TEST_F(TextLayoutTest, BreaksLinesWhereWordsEnd) {
    float hello = Width("hello big");
    // The room is measured without the blank after "big", so a blank at the end of a line must not
    // count against the width.
    EXPECT_EQ(Lines("hello big world", hello), (std::vector<std::string>{"hello big ", "world"}));
    EXPECT_EQ(Lines("hello big", hello), (std::vector<std::string>{"hello big"}));
    EXPECT_EQ(Lines("a\n\n  b", 1000), (std::vector<std::string>{"a\n", "\n", "  b"}));
    EXPECT_EQ(Lines("well-known", Width("well-kn")), (std::vector<std::string>{"well-", "known"}));
    EXPECT_EQ(Lines("unbelievably", Width("unbel")).front(), "unbel");  // a word too long for any line
    EXPECT_EQ(Lines("", 100).size(), 1u);
    // Even an empty text keeps the height of its one line, 24 at a size of 20.
    EXPECT_FLOAT_EQ(layout.Size().y, 24);
    EXPECT_EQ(Lines("一二三。四", Width("一二三")).front(), "一二");  // no full stop begins a line
}

TEST_F(TextLayoutTest, AlignsLinesAndLeavesOutBlanksAtTheirEnds) {
    setting.alignment = TextAlignment::RIGHT;
    Lines("big  \nworld", 300);
    for (const TextLine& line : layout.Lines()) EXPECT_NEAR(line.left + line.width, layout.Size().x, 0.01);
    setting.alignment = TextAlignment::CENTER;
    Lines("a\nworld", 300);
    // Twice the left margin plus the width fills the whole only if both margins are equal.
    EXPECT_NEAR(layout.Lines()[0].left * 2 + layout.Lines()[0].width, layout.Size().x, 0.01);
}

TEST_F(TextLayoutTest, WhatIsTooLongEndsWithDots) {
    // Returns the text ahead of the first cut glyph, which is what remains to be read before the
    // dots.
    auto seen = [&] {
        size_t end = layout.Text().size();
        for (const TextGlyph& glyph : layout.Glyphs()) {
            if (glyph.isCut) end = std::min<size_t>(end, glyph.offset);
        }
        return layout.Text().substr(0, end);
    };
    const float room = Width("hello big");
    setting.lines = 2;
    for (auto [text, expected] : std::vector<std::pair<std::string, std::string>>{
             {"hello big world", "hello big world"},
             {"hello big wonderful world", "hello big wonde"},
             {"hello\nbig\nworld", "hello\nbig"},
             {"hello big ab <sprite name=\"coin\">150000000", "hello big ab"},
         }) {
        SetTextSprite("coin", {nullptr, 2});
        Lines(text, room);
        EXPECT_EQ(seen(), expected);
        EXPECT_EQ(layout.Lines().size(), 2u);
        EXPECT_LE(layout.Size().x, room + 0.1f);
        // Uncut, the last glyph is the last character: offset 14 for the 15 bytes of "hello big
        // world". When cut, the dots come last and take the offset of the first character left
        // out, 15 for "hello big wonde".
        EXPECT_EQ(layout.Glyphs().back().offset, expected.size() - (text == expected));
    }
    EXPECT_EQ(Lines("hello big wonderful world", 1000).size(), 1u);
    EXPECT_EQ(seen(), "hello big wonderful world");
    setting.lines = 1;
    Lines("hello", 2);  // not even the dots
    EXPECT_EQ(seen(), "");
}

TEST_F(TextLayoutTest, TagsColourAndScaleWhatTheyHold) {
    SetTextSprite("coin", {nullptr, 2});
    Lines("a<size=50%>b<color=\"#ff0000\">c</size>d</color>e<br><sprite name=\"coin\" tint=1>", 1000);
    // The break becomes a line end and the sprite a single U+FFFC. Both have a glyph, so the
    // sprite is number 6.
    EXPECT_EQ(layout.Text(), "abcde\n\uFFFC");
    auto spanAt = [&](size_t glyph) { return layout.Spans()[layout.Glyphs()[glyph].span]; };
    EXPECT_FLOAT_EQ(spanAt(1).scale, 0.5f);
    EXPECT_FALSE(spanAt(1).colored);
    EXPECT_EQ(spanAt(2).color, Color(1, 0, 0));
    // The tags overlap: size closes before color, so d is back at full scale but still coloured.
    EXPECT_FLOAT_EQ(spanAt(3).scale, 1);
    EXPECT_TRUE(spanAt(3).colored);
    EXPECT_FALSE(spanAt(4).colored);
    EXPECT_TRUE(spanAt(6).sprite && spanAt(6).tinted);
    EXPECT_FLOAT_EQ(layout.Glyphs()[6].advance, 2 * 1.1f * setting.size);
}

TEST_F(TextLayoutTest, BrokenTagsStayInTheText) {
    // A tag that is unknown, out of range, unfinished or closes nothing is shown as written.
    for (const char* text :
         {"a < b > c", "<size=0%>", "<size=99999%>", "<size=big>", "<color=red>", "<color=#12>", "</color>",
          "<b>x</b>", "<sprite name=\"nothing\">", "<sprite>", "<color=#ff0000", "<<br", "<>",
          "<color=\"#ff0000>"}) {
        Lines(text, 10000);
        EXPECT_EQ(layout.Text(), text);
    }
    // The stray bracket stays while the break after it is read; a valid color tag vanishes even if
    // it is never closed.
    Lines("<<br>x<color=#0f0f0f>", 1000);
    EXPECT_EQ(layout.Text(), "<\nx");
    Lines(EscapeTags("<br><size=900%>"), 1000);
    // Had the escaped tags been read, there would be two lines and a scale of 9.
    EXPECT_EQ(layout.Lines().size(), 1u);
    EXPECT_FLOAT_EQ(layout.Spans().back().scale, 1);
    Lines("<br>", 1000, false);
    EXPECT_EQ(layout.Text(), "<br>");
}

TEST_F(TextLayoutTest, OtherScriptsComeFromOtherFontsAndRunTheirWay) {
    Lines("ok мир שלום 世界", 1000);
    // Glyph 0 is what a font shows for characters it lacks.
    for (const TextGlyph& glyph : layout.Glyphs()) EXPECT_NE(glyph.glyph, 0u) << glyph.offset;
    // Gives the x of the glyph starting at the letter, or -1 if none starts there.
    auto placeOf = [&](std::string_view letter) {
        size_t offset = layout.Text().find(letter);
        for (const TextGlyph& glyph : layout.Glyphs()) {
            if (glyph.offset == offset) return glyph.position.x;
        }
        return -1.0f;
    };
    EXPECT_GT(placeOf("ש"), placeOf("ם"));  // the first letter of the word stands at its right
    // The word runs from right to left, but the line as a whole still runs from left to right.
    EXPECT_LT(placeOf("ש"), placeOf("世"));
    Lines("\xff\xfe half \xc3", 100);  // no UTF-8: harmless
}

TEST_F(TextLayoutTest, EmojiOfAllAgesAreColouredAndOtherSignsAreNot) {
    // Depends on the fonts of the machine, hence a skip and not a failure.
    if (!font.For(U'😀', true).IsColored()) GTEST_SKIP() << "no font with coloured emoji is installed";
    for (const char* emoji : {"😀", "⭐", "✅", "⚡", "❤️"}) {
        Lines(emoji, 1000);
        EXPECT_TRUE(layout.Glyphs()[0].font->IsColored()) << emoji;
    }
    // The heart is in both lists: above it is followed by the variation selector U+FE0F, which
    // asks for the emoji form, and here it stands alone.
    for (const char* sign : {"★", "✓", "❤", "→"}) {
        Lines(sign, 1000);
        EXPECT_FALSE(layout.Glyphs()[0].font->IsColored()) << sign;
    }
}

TEST_F(TextLayoutTest, CaretsStandBetweenCharacters) {
    Lines("aé\nbc", 1000);
    EXPECT_FLOAT_EQ(layout.CaretAt(0).x, 0);
    EXPECT_GT(layout.CaretAt(1).x, 0);
    EXPECT_GT(layout.CaretAt(3).x, layout.CaretAt(1).x);  // the end of the first line
    EXPECT_FLOAT_EQ(layout.CaretAt(4).x, 0);
    EXPECT_LT(layout.CaretAt(4).y, layout.CaretAt(3).y);
    // é takes bytes 1 and 2, so 2 lies inside a character and is left out. Each caret's place must
    // lead back to its own offset.
    for (size_t offset : {0, 1, 3, 4, 5, 6}) {
        EXPECT_EQ(layout.OffsetAt(layout.CaretAt(offset)), offset);
    }
    // Points outside the text go to its nearest end; y grows upwards, so -1000 is below the last
    // line.
    EXPECT_EQ(layout.OffsetAt({1000, -1000}), 6u);
    EXPECT_EQ(layout.OffsetAt({-5, 100}), 0u);
}

}
