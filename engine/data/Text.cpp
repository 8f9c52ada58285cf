/*
 * Takes texts apart character by character and maps or tests each one with a single fixed locale.
 * ToUpper and ToLower build a new string through Mapped, while Trim only cuts the view it was
 * given, so its result lives no longer than that text.
 */
#include "engine/data/Text.h"

#include <locale.h>
#include <wctype.h>

#include "engine/base/Unicode.h"

namespace Brastel {

namespace {

// The one with case mappings for every script and no customs of any language.
locale_t Plain() {
    // Made at the first call and kept until the program ends.
    static locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

char32_t Upper(char32_t c) { return c < 0x80 ? toupper_l(int(c), Plain()) : towupper_l(c, Plain()); }

// One character becomes exactly one other, so a letter whose capital form is two letters can't
// grow.
std::string Mapped(std::string_view text, char32_t (*map)(char32_t)) {
    std::string result;
    // Only a first guess: a mapped character may take more bytes than its source.
    result.reserve(text.size());
    while (!text.empty()) Unicode::Append(result, map(Unicode::TakeFirst(text)));
    return result;
}

bool IsSpace(char32_t c) {
    return (c >= 0x09 && c <= 0x0D) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
           c == 0x3000;
}

}

char32_t LowerCase(char32_t c) { return c < 0x80 ? tolower_l(int(c), Plain()) : towlower_l(c, Plain()); }
bool IsLetter(char32_t c) { return iswalpha_l(c, Plain()); }
bool IsDigit(char32_t c) { return iswdigit_l(c, Plain()); }

std::string ToUpper(std::string_view text) { return Mapped(text, Upper); }
std::string ToLower(std::string_view text) { return Mapped(text, LowerCase); }

std::string_view Trim(std::string_view text) {
    // TakeFirst has already cut the character from `rest`, so `text` follows only after white
    // space and keeps its first other character.
    for (std::string_view rest = text; !rest.empty() && IsSpace(Unicode::TakeFirst(rest));) text = rest;
    // The offset behind the last character that isn't white space: for "a b " it goes 1, 1, 3, 3.
    // It stays 0 when nothing else is there.
    size_t end = 0;
    for (std::string_view rest = text; !rest.empty();) {
        if (!IsSpace(Unicode::TakeFirst(rest))) end = text.size() - rest.size();
    }
    return text.substr(0, end);
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return ToLower(a) == ToLower(b); }

}
