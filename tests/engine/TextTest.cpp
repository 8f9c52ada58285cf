/*
 * Checks tables of inputs and expected texts for numbers, numbered places, letter case, sorting
 * and colours. The functions are called directly and share no state, so a new case is one more
 * row. Reading is tested with bad input as well, which must be refused or replaced by the
 * fallback.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

#include "engine/data/ColorText.h"
#include "engine/data/NumberText.h"
#include "engine/data/Text.h"
#include "engine/data/TextFormat.h"

namespace Brastel {

TEST(NumberText, FollowsPatterns) {
    // Halves go away from zero, as -0.25 to -0.3, and a result of zero loses its minus. 0 in a
    // pattern forces a digit, # shows it only if needed. As a float 0.005 lies just below its
    // decimal value, yet gives 0.01: rounding goes by the decimal digits.
    for (auto [value, pattern, text] : std::initializer_list<std::tuple<float, std::string, std::string>>{
             {1, "0.###", "1"},
             {1 / 3.0f, "0.###", "0.333"},
             {0.15f, "0.#", "0.2"},
             {-0.25f, "0.0", "-0.3"},
             {-0.04f, "0.0", "0.0"},
             {9.96f, "0.0", "10.0"},
             {999.9996f, "0.###", "1000"},
             {0.5f, "0", "1"},
             {1234567, "0.0", "1234567.0"},
             {1e12f, "0", "1000000000000"},
             {7, "00", "07"},
             {0, "0.##", "0"},
             {0.004f, "0.##", "0"},
             {0.005f, "0.##", "0.01"},
             {0.0001f, "0.##", "0"}}) {
        EXPECT_EQ(FormatNumber(value, pattern), text) << value << " " << pattern;
    }
    EXPECT_EQ(FormatNumber(2.675, "0.##", ','), "2,68");
    // Its positive counterpart doesn't fit into int64_t, so simply negating the value would
    // overflow.
    EXPECT_EQ(FormatNumber(INT64_MIN, "0"), "-9223372036854775808");
}

TEST(NumberText, HasAGeneralForm) {
    // Seven significant digits are kept. 1234567 is still written out, while 12345678 needs an
    // exponent; among small numbers the change lies between 0.0001 and 0.00001.
    for (auto [value, text] : std::initializer_list<std::pair<float, std::string>>{
             {2.5f, "2.5"},
             {3, "3"},
             {12345678, "1.234568E+07"},
             {1234567, "1234567"},
             {0.00001f, "1E-05"},
             {0.0001f, "0.0001"},
             {-0.1f, "-0.1"},
             {-0.0f, "0"},
             {9999999.9f, "1E+07"},
             {1.5e20f, "1.5E+20"},
             {std::numeric_limits<float>::infinity(), "Infinity"}}) {
        EXPECT_EQ(NumberText(value), text);
    }
    EXPECT_EQ(NumberText(0.1 + 0.2), "0.3");
}

TEST(NumberText, IsReadStrictly) {
    float value = 7;
    for (auto [text, expected] : std::initializer_list<std::pair<std::string, float>>{
             {" 1.5\n", 1.5f}, {"+.5", 0.5f}, {"-1E+2", -100}, {"3.", 3}}) {
        EXPECT_TRUE(TryParseNumber(text, value)) << text;
        EXPECT_EQ(value, expected);
    }
    for (std::string bad : {"", " ", "1,5", "1 5", "inf", "nan", "0x10", "1e", "+-1", "1e99", "--1", "1f"}) {
        EXPECT_FALSE(TryParseNumber(bad, value)) << bad;
    }
    // Still the 3 from the last good text: a failed attempt leaves the value alone.
    EXPECT_EQ(value, 3);
    int32_t whole = 0;
    EXPECT_TRUE(TryParseNumber("-2147483648", whole));
    EXPECT_FALSE(TryParseNumber("2147483648", whole) || TryParseNumber("1.0", whole));
    // 0.0625 lies exactly between 0.062 and 0.063 and goes to the even digit, unlike in
    // FormatNumber.
    EXPECT_EQ(RoundHalfEven(0.0625f, 3), 0.062f);
    EXPECT_EQ(std::signbit(RoundHalfEven(-0.5f)), false);
}

TEST(TextFormat, FillsNumberedPlaces) {
    EXPECT_EQ(FormatText("{1} of {0}: {2:0.0}% {{x}}", {3, "two", 12.34f}), "two of 3: 12.3% {x}");
    EXPECT_EQ(FormatText("[{0,4}|{0,-4}|{1}]", {7, true}), "[   7|7   |True]");
    // A null argument fills in nothing; a place without an argument, a name or an unclosed bracket
    // stays as written.
    EXPECT_EQ(FormatText("{0} {1} { {x} {0", {nullptr}), " {1} { {x} {0");
}

TEST(Text, KnowsEveryScript) {
    // ß stays, since its capital form would be two letters.
    EXPECT_EQ(ToUpper("straße éЖ9"), "STRAßE ÉЖ9");
    EXPECT_EQ(ToLower("ISTANBUL ÀΣ"), "istanbul àσ");
    EXPECT_EQ(Trim("\u3000 \u00A0a b\u2029\n"), "a b");
    EXPECT_EQ(Trim(" \t"), "");
    std::vector<std::string> names{"Zoe", "zoe", "élan", "Elan", "elan", "élanx", "10", "_x", "eland"};
    std::ranges::stable_sort(names, IsBefore);
    // Accents and case count only between words that are otherwise equal, so élan comes before
    // eland. Accent outweighs case, and small letters precede capitals.
    EXPECT_THAT(
        names, testing::ElementsAre("_x", "10", "elan", "Elan", "élan", "eland", "élanx", "zoe", "Zoe"));
}

TEST(ColorText, IsReadAndWritten) {
    for (auto [text, written] : std::initializer_list<std::pair<std::string, std::string>>{
             {"#f00", "#FF0000FF"},
             {"#0f08", "#00FF0088"},
             {"#FF004a", "#FF004AFF"},
             {"#01020304", "#01020304"},
             {"Red", "#FF0000FF"}}) {
        Color color;
        EXPECT_TRUE(TryParseColor(text, color)) << text;
        EXPECT_EQ(ColorText(color), written);
    }
    for (std::string bad : {"", "#", "#12", "#12345", "#gg0000", "#-10000", "f00", "reddish"}) {
        EXPECT_EQ(ParseColor(bad, Color::White()), Color::White()) << bad;
    }
    // Channels are held between 0 and 1, and 0.5 * 255 = 127.5 is rounded up to 128, or 80 in hex.
    EXPECT_EQ(ColorText({2, -1, 0.5f, 1}), "#FF0080FF");
}

}
