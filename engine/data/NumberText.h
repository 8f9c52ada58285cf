// Numbers as text and back, the same in every language unless told otherwise.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace Brastel {

// Sign, digits, decimal point and exponent, with blanks around: the whole text, and a finite value. The value
// stays as it is when the text doesn't fit.
bool TryParseNumber(std::string_view text, int32_t& value);
bool TryParseNumber(std::string_view text, int64_t& value);
bool TryParseNumber(std::string_view text, float& value);
bool TryParseNumber(std::string_view text, double& value);

// The general form, rounded to 7 digits or 15: 2.5, 3, 1.234568E+07, 1E-05, NaN, -Infinity.
std::string NumberText(float value);
std::string NumberText(double value);

// Patterns of zeros (always there) and # (only where needed): "0.0", "0.###", "00". Halves round away from
// zero, and nothing is ever -0. Appending takes no memory once the text has room.
void AppendNumber(std::string& text, float value, std::string_view pattern, char decimalMark = '.');
void AppendNumber(std::string& text, double value, std::string_view pattern, char decimalMark = '.');
void AppendNumber(std::string& text, int64_t value, std::string_view pattern, char decimalMark = '.');
template <class T>
std::string FormatNumber(T value, std::string_view pattern, char decimalMark = '.') {
    std::string text;
    if constexpr (std::integral<T>) {
        AppendNumber(text, int64_t(value), pattern, decimalMark);
    } else {
        AppendNumber(text, value, pattern, decimalMark);
    }
    return text;
}

// To that many decimals, halves to the even neighbour, and never -0.
float RoundHalfEven(float value, int decimals = 0);

}
