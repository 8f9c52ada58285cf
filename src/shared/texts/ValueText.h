// Values as texts, in the forms that tile levels, scripts and catalogues store: "True", "12", "0.5", "1,2,3",
// "#FF004AFF" and the names of enumerations. The same on every machine, whatever its language.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Error.h"
#include "engine/data/Describe.h"

namespace Brastel {

// Each answers whether the whole text is a value of that type, and leaves the value alone when not.
bool TryParse(std::string_view text, bool& value);  // in any letter case
bool TryParse(std::string_view text, int32_t& value);
bool TryParse(std::string_view text, float& value);
bool TryParse(std::string_view text, Color& value);  // "#" and 3, 4, 6 or 8 digits, or the name of a colour
bool TryParse(
    std::string_view text,
    std::vector<int32_t>& values);  // parted by commas; empty parts are skipped
inline bool TryParse(std::string_view text, std::string& value) {
    value = text;
    return true;
}
// By name, or as a number.
template <DescribedEnum T>
bool TryParse(std::string_view text, T& value) {
    int32_t number = 0;
    if (TryParseEnum(text, value)) return true;
    if (!TryParse(text, number)) return false;
    value = static_cast<T>(number);
    return true;
}

template <class T>
T Parse(std::string_view text) {
    T value{};
    if (!TryParse(text, value)) throw FormatError("Can't read the value \"" + std::string(text) + "\"");
    return value;
}

std::string ToText(bool value);
std::string ToText(int32_t value);
std::string ToText(float value);  // with at most 7 digits that count
std::string ToText(Color value);
std::string ToText(const std::vector<int32_t>& values);
inline std::string ToText(const std::string& value) { return value; }
template <DescribedEnum T>
std::string ToText(T value) {
    return EnumName(value).empty() ? ToText(static_cast<int32_t>(value)) : std::string(EnumName(value));
}

// The pieces between the separators, empty ones included.
std::vector<std::string_view> Split(std::string_view text, char separator);

}
