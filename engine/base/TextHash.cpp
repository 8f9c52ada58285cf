/*
 * Hashes the UTF-16 units at even and odd places separately, up to the first zero, then mixes both
 * halves.
 */
#include "engine/base/TextHash.h"

#include "engine/base/Unicode.h"

namespace Brastel {

int32_t TextHash(std::string_view text) {
    uint32_t even = 5381, odd = 5381;
    std::u16string units = Unicode::ToUtf16(text);
    for (size_t n = 0; n < units.size() && units[n] != 0; ++n) {
        uint32_t& half = n % 2 == 0 ? even : odd;
        half = (half * 33) ^ units[n];
    }
    return int32_t(even + odd * 1566083941u);
}

}
