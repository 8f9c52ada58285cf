/*
 * Turns numbers into decimal text and back, independent of the system's language. For writing,
 * Decimal takes the digits from std::to_chars, and Append rounds them to the pattern's decimals
 * and lays them out; General chooses between that plain form and one with an exponent. Infinities
 * and NaN must be split off before a Decimal is made, as they have no digits. Reading is one
 * template over std::from_chars that sets the result only when the whole text fits.
 */
#include "engine/data/NumberText.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Brastel {

namespace {

constexpr int FLOAT_DIGITS = 7, DOUBLE_DIGITS = 15;

// A number by its decimal digits: 0.0123 has the digits 123 and the exponent -2.
struct Decimal {
    // The longest content is the 19 digits of an int64_t.
    char digits[24];
    int count = 0, exponent = 0;
    bool negative = false;

    // With 7 digits 0.0123 comes as 1.230000e-02: the digits 1230000 and the exponent -2, then
    // DropZeros leaves 123.
    Decimal(double value, int precision) {
        char text[40];
        char* end =
            std::to_chars(text, std::end(text), value, std::chars_format::scientific, precision - 1).ptr;
        const char* at = text;
        if (*at == '-') negative = true, ++at;
        for (; *at != 'e'; ++at) {
            if (*at != '.') digits[count++] = *at;
        }
        ++at;
        // std::from_chars accepts a minus but no plus.
        if (*at == '+') ++at;
        std::from_chars(at, end, exponent);
        DropZeros();
    }
    explicit Decimal(int64_t value) {
        char text[24];
        char* end = std::to_chars(text, std::end(text), value).ptr;
        negative = value < 0;
        // Skips the sign in the text instead of negating the value, which the smallest int64_t
        // wouldn't survive.
        for (const char* at = text + negative; at != end; ++at) digits[count++] = *at;
        exponent = count - 1;
        DropZeros();
    }

    // The digit before the point at place 0, after it at -1, and so on.
    char DigitAt(int place) const {
        int index = exponent - place;
        return index >= 0 && index < count ? digits[index] : '0';
    }

    // Keeps that many decimals.
    void Round(int decimals) {
        // How many digits survive: 0.0123 to two decimals keeps -2 + 1 + 2 = 1, which gives 0.01.
        int kept = exponent + 1 + decimals;
        if (kept >= count) return;
        // With none kept the first digit still decides: 0.06 to one decimal becomes 0.1. With
        // fewer than none, as for 0.006, nothing remains.
        bool up = kept >= 0 && digits[kept] >= '5';
        count = std::max(kept, 0);
        if (up) {
            while (count > 0 && digits[count - 1] == '9') --count;
            if (count > 0) {
                ++digits[count - 1];
            } else {
                // Only nines were kept: 9.96 to one decimal leaves 99, which becomes a 1 one place
                // higher, so 10.
                digits[count++] = '1';
                ++exponent;
            }
        }
        DropZeros();
    }

    void DropZeros() {
        while (count > 0 && digits[count - 1] == '0') --count;
        // Zero has one form, without digits or sign, so -0.04 rounded to one decimal isn't written
        // as -0.0.
        if (count == 0) {
            exponent = 0;
            negative = false;
        }
    }
};

bool AppendSpecial(std::string& text, double value) {
    if (std::isfinite(value)) return false;
    text += std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
    return true;
}

// 2.5 in the pattern "00.0##" has at least two whole places and one decimal, so it becomes 02.5.
void Append(std::string& text, Decimal number, std::string_view pattern, char decimalMark) {
    size_t point = std::min(pattern.find('.'), pattern.size());
    std::string_view decimals = pattern.substr(std::min(point + 1, pattern.size()));
    int fewestWhole = int(std::ranges::count(pattern.substr(0, point), '0'));
    int fewestDecimals = int(std::ranges::count(decimals, '0'));
    number.Round(int(decimals.size()));
    if (number.negative) text += '-';
    for (int place = std::max(number.exponent, fewestWhole - 1); place >= 0; --place) {
        text += number.DigitAt(place);
    }
    // The second term is the place of the last digit after the point: 2 for 1.25, and negative for
    // 1200, which then needs no mark.
    int shown = std::max(fewestDecimals, number.count - 1 - number.exponent);
    if (shown > 0) text += decimalMark;
    for (int place = 1; place <= shown; ++place) text += number.DigitAt(-place);
}

std::string General(double value, int precision) {
    std::string text;
    if (AppendSpecial(text, value)) return text;
    Decimal number(value, precision);
    // So 0.0001 is written plainly and 0.00001 as 1E-05; with 7 digits 1234567 is plain and
    // 12345678 is 1.234568E+07.
    if (number.exponent > -5 && number.exponent < precision) {
        Append(text, number, "0.####################", '.');
        return text;
    }
    if (number.negative) text += '-';
    text += number.digits[0];
    if (number.count > 1) text.append(".").append(number.digits + 1, number.count - 1);
    text += number.exponent < 0 ? "E-" : "E+";
    AppendNumber(text, int64_t(std::abs(number.exponent)), "00");
    return text;
}

template <class T>
bool TryParse(std::string_view text, T& value) {
    constexpr std::string_view BLANKS = " \t\n\v\f\r";
    text.remove_prefix(std::min(text.find_first_not_of(BLANKS), text.size()));
    // For blanks alone npos + 1 wraps to 0, and the text ends up empty.
    text = text.substr(0, text.find_last_not_of(BLANKS) + 1);
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        // Without this "+-5" would pass as -5 once its plus is gone.
        if (text.starts_with('-')) return false;
    }
    // Words such as "inf" aren't numbers here.
    if (text.empty() || text.find_first_not_of("0123456789+-.eE") != std::string_view::npos) return false;
    T read{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    // The end must be reached, so "2.5" is refused for an integer.
    if (error != std::errc() || end != text.data() + text.size()) return false;
    value = read;
    return true;
}

}

bool TryParseNumber(std::string_view text, int32_t& value) { return TryParse(text, value); }
bool TryParseNumber(std::string_view text, int64_t& value) { return TryParse(text, value); }
bool TryParseNumber(std::string_view text, float& value) { return TryParse(text, value); }
bool TryParseNumber(std::string_view text, double& value) { return TryParse(text, value); }

// Seven digits hide what widening to double brings out: 0.1f stays 0.1.
std::string NumberText(float value) { return General(value, FLOAT_DIGITS); }
std::string NumberText(double value) { return General(value, DOUBLE_DIGITS); }

void AppendNumber(std::string& text, float value, std::string_view pattern, char decimalMark) {
    if (!AppendSpecial(text, value)) Append(text, Decimal(value, FLOAT_DIGITS), pattern, decimalMark);
}
void AppendNumber(std::string& text, double value, std::string_view pattern, char decimalMark) {
    if (!AppendSpecial(text, value)) Append(text, Decimal(value, DOUBLE_DIGITS), pattern, decimalMark);
}
void AppendNumber(std::string& text, int64_t value, std::string_view pattern, char decimalMark) {
    Append(text, Decimal(value), pattern, decimalMark);
}

float RoundHalfEven(float value, int decimals) {
    double scale = 1;
    while (decimals-- > 0) scale *= 10;
    // In the default rounding mode 2.5 gives 2 and 3.5 gives 4. Adding 0 turns the -0 that comes
    // of -0.4 into 0.
    return float(std::nearbyint(double(value) * scale) / scale) + 0.0f;
}

}
