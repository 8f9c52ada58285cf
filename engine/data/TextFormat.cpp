/*
 * Copies a format piece by piece and puts arguments where its numbered places stand.
 * AppendFormatted finds the braces, ReadPlace reads what is between them, AppendArgument writes
 * the value and Align then pads what was just written. All of them append to the caller's string,
 * so what it held before stays untouched.
 */
#include "engine/data/TextFormat.h"

#include "engine/base/Unicode.h"
#include "engine/data/NumberText.h"

namespace Brastel {

namespace {

// What "{0,5:0.0}" says: index 0, width 5, pattern "0.0". The pattern is a view into the format.
struct Place {
    int32_t index = 0, width = 0;
    std::string_view pattern;
};

// What stands between two braces.
bool ReadPlace(std::string_view text, Place& place) {
    // The colon is looked for first, so that a comma within the pattern isn't taken for the start
    // of a width.
    size_t colon = text.find(':');
    if (colon != std::string_view::npos) {
        place.pattern = text.substr(colon + 1);
        text = text.substr(0, colon);
    }
    size_t comma = text.find(',');
    if (comma != std::string_view::npos) {
        // Widened to 64 bits because the lowest int32_t has no positive counterpart. The limit
        // keeps a format from asking for endless blanks.
        if (!TryParseNumber(text.substr(comma + 1), place.width) || std::abs(int64_t(place.width)) > 1000) {
            return false;
        }
        text = text.substr(0, comma);
    }
    return TryParseNumber(text, place.index) && place.index >= 0;
}

void AppendArgument(std::string& text, const Json& value, std::string_view pattern) {
    // A pattern without a '0' counts as none, and values that aren't numbers ignore theirs.
    if (pattern.find('0') == std::string_view::npos) return AppendValue(text, value);
    switch (value.GetKind()) {
        case Json::Kind::INTEGER:
            return AppendNumber(text, value.ToInt64(), pattern);
        case Json::Kind::FLOAT:
            return AppendNumber(text, value.ToFloat(), pattern);
        case Json::Kind::DOUBLE:
            return AppendNumber(text, value.ToDouble(), pattern);
        default:
            AppendValue(text, value);
    }
}

void Align(std::string& text, size_t start, int width) {
    // Counts only what stands from `start` on. With "42" and width 5, three blanks go in front of
    // it, and with -5 behind it. A longer text is never cut.
    int missing = std::abs(width) - Unicode::Length(std::string_view(text).substr(start));
    if (missing > 0) text.insert(width > 0 ? start : text.size(), size_t(missing), ' ');
}

}

void AppendValue(std::string& text, const Json& value) {
    switch (value.GetKind()) {
        case Json::Kind::NONE:
            break;
        case Json::Kind::BOOL:
            text += value.ToBool() ? "True" : "False";
            break;
        case Json::Kind::INTEGER:
            AppendNumber(text, value.ToInt64(), "0");
            break;
        case Json::Kind::FLOAT:
            text += NumberText(value.ToFloat());
            break;
        case Json::Kind::DOUBLE:
            text += NumberText(value.ToDouble());
            break;
        case Json::Kind::TEXT:
            text += value.ToText();
            break;
        default:
            text += value.ToString();
    }
}

void AppendFormatted(std::string& text, std::string_view format, std::span<const Json> arguments) {
    while (!format.empty()) {
        // Without a further brace this is the whole rest, which is copied before the loop ends.
        size_t brace = std::min(format.find_first_of("{}"), format.size());
        text += format.substr(0, brace);
        format.remove_prefix(brace);
        if (format.empty()) return;
        if (format.starts_with("{{") || format.starts_with("}}")) {
            text += format[0];
            format.remove_prefix(2);
            continue;
        }
        size_t end = format.find('}');
        Place place;
        if (end != std::string_view::npos && ReadPlace(format.substr(1, end - 1), place) &&
            size_t(place.index) < arguments.size()) {
            // Remembered so that Align measures this argument alone.
            size_t start = text.size();
            AppendArgument(text, arguments[size_t(place.index)], place.pattern);
            Align(text, start, place.width);
            format.remove_prefix(end + 1);
        } else {
            // Only one character is copied, and the search goes on right behind it, so a place
            // further on is still found.
            text += format[0];
            format.remove_prefix(1);
        }
    }
}

std::string FormatText(std::string_view format, std::span<const Json> arguments) {
    std::string text;
    AppendFormatted(text, format, arguments);
    return text;
}

}
