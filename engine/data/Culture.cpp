/*
 * Keeps one current culture, a pointer into a constant table, so references from Current stay
 * valid after another Select.
 */
#include "engine/data/Culture.h"

#include <algorithm>

#include "engine/data/Text.h"

namespace Brastel {

namespace {

constexpr Culture CULTURES[] = {{"en", '.'}, {"fr", ','}, {"es", ','}, {"de", ','}, {"it", ','}, {"pt", ','}};

const Culture* current = &CULTURES[0];

}

const Culture& Culture::Current() { return *current; }

void Culture::Select(std::string_view language) {
    auto found = std::ranges::find_if(CULTURES, [&](const Culture& culture) {
        // "de-AT" finds "de"; an empty text finds nothing and selects English.
        return EqualsIgnoringCase(culture.language, language.substr(0, 2));
    });
    current = found == std::end(CULTURES) ? &CULTURES[0] : found;
}

}
