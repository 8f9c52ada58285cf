/*
 * Turns words parted by single blanks into fractions: they start at the middle and later words
 * win, so "top left" gives 0 and 1; an unknown word answers false and leaves `alignment` as it
 * was.
 */
#include "engine/text/Alignment.h"

#include <algorithm>

namespace Brastel {

bool ParseField(std::string_view text, Alignment& alignment) {
    Vector2 at{0.5f, 0.5f};
    while (!text.empty()) {
        size_t end = std::min(text.find(' '), text.size());
        std::string_view word = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        if (word == "left") {
            at.x = 0;
        } else if (word == "right") {
            at.x = 1;
        } else if (word == "bottom") {
            at.y = 0;
        } else if (word == "top") {
            at.y = 1;
        } else if (word != "center") {
            return false;
        }
    }
    alignment.at = at;
    return true;
}

}
