// What the player's language says about numbers and dates. Only texts for people go by it.
#pragma once

#include <string_view>

namespace Brastel {

struct Culture {
    std::string_view language;  // "en"
    char decimalMark;
    std::string_view date, dateAndTime;  // patterns of DateTime::Format

    static const Culture& Current();
    // By the first two letters of a language; English for one that the game doesn't speak.
    static void Select(std::string_view language);
};

}
