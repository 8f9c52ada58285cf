// Texts with numbered places: "{0} of {1}", "{0:0.0} u/s", "{0,5}".
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "engine/data/Json.h"

namespace Brastel {

// A place may give a width (negative: aligned to the left) and, behind a colon, a pattern for numbers; a
// doubled brace is a brace. A place without an argument stays as it is written.
std::string FormatText(std::string_view format, std::span<const Json> arguments);
inline std::string FormatText(std::string_view format, std::initializer_list<Json> arguments) {
    return FormatText(format, std::span(arguments.begin(), arguments.size()));
}
// For labels that change in every frame: takes no memory once the text has room.
void AppendFormatted(std::string& text, std::string_view format, std::span<const Json> arguments);

// How an argument looks without a pattern: "True", 2.5, RANKED, and nothing for null.
void AppendValue(std::string& text, const Json& value);

}
