// Operations on texts of any script, the same in every language.
#pragma once

#include <string>
#include <string_view>

namespace Brastel {

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
std::string_view Trim(std::string_view text);  // every kind of white space
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

char32_t LowerCase(char32_t character);
bool IsLetter(char32_t character);
bool IsDigit(char32_t character);

// Whether `a` comes first in a list that people read: accents and case decide only between texts that are
// otherwise equal, digits come before letters and signs before both. Sort stably with it.
bool IsBefore(std::string_view a, std::string_view b);

}
