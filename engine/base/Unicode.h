// UTF-8 text, and the UTF-16 units in which the game counts lengths: a character beyond 0xFFFF counts twice.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Brastel::Unicode {

inline constexpr char32_t REPLACEMENT = 0xFFFD;

// Takes the first character off the text. Invalid bytes give REPLACEMENT, one for each.
char32_t TakeFirst(std::string_view& text);
void Append(std::string& text, char32_t character);

bool IsValid(std::string_view text);
// The same text, with REPLACEMENT where it wasn't valid UTF-8.
std::string Repaired(std::string text);

// In UTF-16 units.
int Length(std::string_view text);
// The part from unit `first` on, of at most `count` units; it never holds half a character.
std::string_view Part(std::string_view text, int first, int count = INT32_MAX);

std::u16string ToUtf16(std::string_view text);

}
