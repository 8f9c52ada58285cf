// How the player's language writes numbers. Only texts for people go by it.
#pragma once

#include <string_view>

namespace Brastel {

struct Culture {
    std::string_view language;  // "en"
    char decimalMark;

    static const Culture& Current();
    // By the first two letters of a language; English for one that the game doesn't speak.
    static void Select(std::string_view language);
};

}
