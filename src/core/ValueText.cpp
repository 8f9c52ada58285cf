/*
 * Turns text into values and values into text. The parsers return whether the text could be read;
 * the writers have a fixed form, such as True for a bool and #RRGGBBAA for a colour. Lists of
 * numbers go through Split and the parser for a single number.
 */
#include "src/core/ValueText.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "engine/object/FieldText.h"

namespace Brastel {

static std::string_view Trim(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r\n");
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

// The second text must already be in lower case, as only the first is converted.
static bool EqualsIgnoringCase(std::string_view a, std::string_view lower) {
    return std::ranges::equal(a, lower,
                              [](char x, char y) { return std::tolower(static_cast<uint8_t>(x)) == y; });
}

bool TryParse(std::string_view text, bool& value) {
    text = Trim(text);
    const bool yes = EqualsIgnoringCase(text, "true");
    if (!yes && !EqualsIgnoringCase(text, "false")) return false;
    value = yes;
    return true;
}

bool TryParse(std::string_view text, int32_t& value) { return ParseField(text, value); }
bool TryParse(std::string_view text, float& value) { return ParseField(text, value); }

bool TryParse(std::string_view text, Color& value) {
    // So #F80 is read as #FF8800, and #F80C as #FF8800CC.
    if (text.starts_with('#') && (text.size() == 4 || text.size() == 5)) {  // each digit stands for two
        std::string doubled = "#";
        for (char digit : text.substr(1)) doubled.append(2, digit);
        return ParseField(doubled, value);
    }
    return ParseField(text, value);
}

bool TryParse(std::string_view text, std::vector<int32_t>& values) {
    // Collected apart from the result, so that values keeps its old content when a part can't be
    // read.
    std::vector<int32_t> read;
    for (std::string_view part : Split(text, ',')) {
        // Empty parts don't count: "1,,2" gives 1 and 2, and an empty text gives an empty list.
        if (part.empty()) continue;
        if (!TryParse(part, read.emplace_back())) return false;
    }
    values = std::move(read);
    return true;
}

std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(int32_t value) { return std::to_string(value); }

std::string ToText(float value) {
    std::array<char, 32> text;
    const auto end =
        std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::general, 7).ptr;
    // The exponent is written with a capital letter: 1e+10 becomes 1E+10.
    std::replace(text.data(), end, 'e', 'E');
    return {text.data(), end};
}

std::string ToText(Color value) {
    std::string text = "#";
    for (float channel : {value.r, value.g, value.b, value.a}) {
        // Halves go to the even neighbour. What is no number counts as 0.
        const int byte = static_cast<int>(std::nearbyint(std::clamp(channel, 0.0f, 1.0f) * 255));
        // The high half of the byte comes first: a channel of 0.5 gives 128, written as 80.
        text += "0123456789ABCDEF"[byte >> 4 & 15];
        text += "0123456789ABCDEF"[byte & 15];
    }
    return text;
}

std::string ToText(const std::vector<int32_t>& values) {
    std::string text;
    for (int32_t value : values) text += (text.empty() ? "" : ",") + std::to_string(value);
    return text;
}

// There is one part more than there are separators, so "a," gives "a" and an empty part. The parts
// are views into the text, which must outlive them.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1)) {
        parts.push_back(text.substr(0, end));
    }
    parts.push_back(text);
    return parts;
}

}
