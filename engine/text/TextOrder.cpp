// How texts are sorted for readers: by letters first, then by accents, then by case.
#include <hb.h>

#include <tuple>

#include "engine/base/Unicode.h"
#include "engine/data/Text.h"

namespace Brastel {

namespace {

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
        char32_t lower = LowerCase(c);
        char32_t group = IsLetter(c) ? 2 : IsDigit(c) ? 1 : 0;
        letters += group << 24 | lower;
        accents += U'\0';
        cases += char32_t(c != lower);
    }
};

}

bool IsBefore(std::string_view a, std::string_view b) {
    OrderKey first(a), second(b);
    return std::tie(first.letters, first.accents, first.cases) <
           std::tie(second.letters, second.accents, second.cases);
}

}
