/*
 * Turns bytes into Base64 text and back, in groups of three bytes and four characters that meet in
 * one 24-bit number.
 */
#include "engine/files/Base64.h"

#include <array>

#include "engine/base/Error.h"

namespace Brastel {

namespace {

constexpr std::string_view ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr uint8_t NONE = 0xFF;

// The way back from character to value. Values end at 63, so NONE can't be one; "=" is NONE too,
// which makes padding in a wrong place an error.
constexpr auto VALUES = [] {
    std::array<uint8_t, 256> values{};
    values.fill(NONE);
    for (size_t n = 0; n < ALPHABET.size(); ++n) values[uint8_t(ALPHABET[n])] = uint8_t(n);
    return values;
}();

}

std::string ToBase64(ByteSpan bytes) {
    // Filled with "=" beforehand: the loop writes one character more than the group has bytes, and
    // the rest stays as padding. One byte 77 becomes "TQ==".
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    char* next = text.data();
    for (size_t n = 0; n < bytes.size(); n += 3) {
        size_t count = std::min<size_t>(bytes.size() - n, 3);
        uint32_t bits = bytes[n] << 16 | (count > 1 ? bytes[n + 1] << 8 : 0) | (count > 2 ? bytes[n + 2] : 0);
        for (size_t m = 0; m <= count; ++m) next[m] = ALPHABET[bits >> (18 - 6 * m) & 63];
        next += 4;
    }
    return text;
}

Bytes FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) throw FormatError("a Base64 text has a length that is not a multiple of 4");
    size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3);
    for (size_t n = 0; n < text.size(); n += 4) {
        // Only the last group can be padded: "TQ==" has 2 characters that count, and gives one
        // byte.
        size_t count = n + 4 < text.size() ? 4 : 4 - padding;
        uint32_t bits = 0;
        for (size_t m = 0; m < count; ++m) {
            uint8_t value = VALUES[uint8_t(text[n + m])];
            if (value == NONE) throw FormatError("a Base64 text holds a character that isn't Base64");
            bits |= uint32_t(value) << (18 - 6 * m);
        }
        bytes.push_back(uint8_t(bits >> 16));
        if (count > 2) bytes.push_back(uint8_t(bits >> 8));
        if (count > 3) bytes.push_back(uint8_t(bits));
    }
    return bytes;
}

}
