#include "engine/data/Text.h"

#include <hb.h>
#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <tuple>

#include "engine/base/Unicode.h"

namespace Brastel {

namespace {

// The one with case mappings for every script and no customs of any language.
locale_t Plain() {
    static locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

char32_t Upper(char32_t c) { return c < 0x80 ? toupper_l(int(c), Plain()) : towupper_l(c, Plain()); }
char32_t Lower(char32_t c) { return c < 0x80 ? tolower_l(int(c), Plain()) : towlower_l(c, Plain()); }

std::string Mapped(std::string_view text, char32_t (*map)(char32_t)) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) Unicode::Append(result, map(Unicode::TakeFirst(text)));
    return result;
}

bool IsSpace(char32_t c) {
    return (c >= 0x09 && c <= 0x0D) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
           c == 0x3000;
}

// What texts are compared by, the weightier first.
struct OrderKey {
    std::u32string letters, accents, cases;

    explicit OrderKey(std::string_view text) {
        while (!text.empty()) Add(Unicode::TakeFirst(text));
    }

private:
    void Add(char32_t c) {
        hb_codepoint_t base, accent;
        if (hb_unicode_decompose(hb_unicode_funcs_get_default(), c, &base, &accent)) {
            Add(base);
            if (accent != 0) accents.back() += accent;
            return;
        }
        char32_t lower = Lower(c);
        char32_t group = iswalpha_l(c, Plain()) ? 2 : iswdigit_l(c, Plain()) ? 1 : 0;
        letters += group << 24 | lower;
        accents += U'\0';
        cases += char32_t(c != lower);
    }
};

}

std::string ToUpper(std::string_view text) { return Mapped(text, Upper); }
std::string ToLower(std::string_view text) { return Mapped(text, Lower); }

std::string_view Trim(std::string_view text) {
    for (std::string_view rest = text; !rest.empty() && IsSpace(Unicode::TakeFirst(rest));) text = rest;
    size_t end = 0;
    for (std::string_view rest = text; !rest.empty();) {
        if (!IsSpace(Unicode::TakeFirst(rest))) end = text.size() - rest.size();
    }
    return text.substr(0, end);
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return ToLower(a) == ToLower(b); }

bool IsBefore(std::string_view a, std::string_view b) {
    OrderKey first(a), second(b);
    return std::tie(first.letters, first.accents, first.cases) <
           std::tie(second.letters, second.accents, second.cases);
}

}
