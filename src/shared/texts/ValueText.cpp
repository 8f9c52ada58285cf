/*
 * Reads and writes single values and lists of whole numbers as text. Most overloads hand the work
 * to the engine's parsers and formatters. Lists go through Split and the overload for one number.
 */
#include "src/shared/texts/ValueText.h"

#include "engine/data/ColorText.h"
#include "engine/data/NumberText.h"
#include "engine/data/Text.h"

namespace Brastel {

bool TryParse(std::string_view text, bool& value) {
    text = Trim(text);
    const bool yes = EqualsIgnoringCase(text, "true");
    // Neither word leaves `value` untouched.
    if (!yes && !EqualsIgnoringCase(text, "false")) return false;
    value = yes;
    return true;
}

bool TryParse(std::string_view text, int32_t& value) { return TryParseNumber(text, value); }
bool TryParse(std::string_view text, float& value) { return TryParseNumber(text, value); }
bool TryParse(std::string_view text, Color& value) { return TryParseColor(text, value); }

bool TryParse(std::string_view text, std::vector<int32_t>& values) {
    // Filled apart from `values`, so a bad part halfway leaves the caller's list as it was.
    std::vector<int32_t> read;
    for (std::string_view part : Split(text, ',')) {
        // An element is added only for a part that isn't empty: "1,,2" gives 1 and 2, and an empty
        // text gives an empty list.
        if (!part.empty() && !TryParse(part, read.emplace_back())) return false;
    }
    values = std::move(read);
    return true;
}

std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(int32_t value) { return std::to_string(value); }
std::string ToText(float value) { return NumberText(value); }
std::string ToText(Color value) { return ColorText(value); }

std::string ToText(const std::vector<int32_t>& values) {
    std::string text;
    for (int32_t value : values) text += (text.empty() ? "" : ",") + std::to_string(value);
    return text;
}

// The pieces are views into `text`, so its characters must outlive them.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1)) {
        parts.push_back(text.substr(0, end));
    }
    // What follows the last separator is a piece as well: "1," gives "1" and "", and an empty text
    // gives one empty piece.
    parts.push_back(text);
    return parts;
}

}
