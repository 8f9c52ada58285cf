/*
 * Decodes, checks and writes UTF-8. Decode judges one character, and TakeFirst builds on it to
 * move through a text, turning each bad byte into REPLACEMENT. The functions that measure, cut,
 * repair or convert walk with TakeFirst, so they agree on how invalid text is counted.
 */
#include "engine/base/Unicode.h"

#include <algorithm>

namespace Brastel::Unicode {

namespace {

bool IsContinuation(char c) { return (uint8_t(c) & 0xC0) == 0x80; }

bool IsSurrogate(char32_t c) { return c >= 0xD800 && c <= 0xDFFF; }

int UnitsOf(char32_t c) { return c > 0xFFFF ? 2 : 1; }

// The number of bytes at the start of the text that a walk by units may take without a closer look.
size_t PlainLength(std::string_view text) {
    // ASCII bytes are one unit each, so their count is also their length in UTF-16.
    return std::ranges::find_if(text, [](char c) { return uint8_t(c) >= 0x80; }) - text.begin();
}

// The character and its length in bytes; a length of 0 where there is no valid one.
std::pair<char32_t, size_t> Decode(std::string_view text) {
    // The text must not be empty.
    uint8_t lead = uint8_t(text[0]);
    if (lead < 0x80) return {lead, 1};
    size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    // Leads below 0xC2 are continuation bytes or could only start overlong forms; those above 0xF4
    // lie beyond 0x10FFFF.
    if (lead < 0xC2 || lead > 0xF4 || text.size() < length) return {0, 0};
    // The mask keeps the lead's payload: 0x0F for three bytes. E2 82 AC gives 2, then 0x82, then
    // 0x20AC.
    char32_t character = lead & (0x7F >> length);
    for (size_t n = 1; n < length; ++n) {
        if (!IsContinuation(text[n])) return {0, 0};
        character = character << 6 | (uint8_t(text[n]) & 0x3F);
    }
    static constexpr char32_t SMALLEST[] = {0, 0, 0x80, 0x800, 0x10000};
    // Rejects overlong forms: E0 80 80 decodes to 0, but three bytes must give at least 0x800.
    if (character < SMALLEST[length] || character > 0x10FFFF || IsSurrogate(character)) return {0, 0};
    return {character, length};
}

}

char32_t TakeFirst(std::string_view& text) {
    auto [character, length] = Decode(text);
    // An invalid byte is taken off too, or the loops of the callers would never end.
    text.remove_prefix(std::max<size_t>(length, 1));
    return length == 0 ? REPLACEMENT : character;
}

void Append(std::string& text, char32_t c) {
    if (c > 0x10FFFF || IsSurrogate(c)) c = REPLACEMENT;
    if (c < 0x80) {
        text += char(c);
    } else if (c < 0x800) {
        text += {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
    } else if (c < 0x10000) {
        text += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
    } else {
        text +=
            {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)),
             char(0x80 | (c & 0x3F))};
    }
}

bool IsValid(std::string_view text) {
    for (text.remove_prefix(PlainLength(text)); !text.empty();) {
        size_t length = Decode(text).second;
        if (length == 0) return false;
        text.remove_prefix(length);
    }
    return true;
}

std::string Repaired(std::string text) {
    if (IsValid(text)) return text;
    std::string repaired;
    for (std::string_view rest = text; !rest.empty();) Append(repaired, TakeFirst(rest));
    return repaired;
}

int Length(std::string_view text) {
    size_t plain = PlainLength(text);
    int units = int(plain);
    for (text.remove_prefix(plain); !text.empty();) units += UnitsOf(TakeFirst(text));
    return units;
}

std::string_view Part(std::string_view text, int first, int count) {
    int skipped = 0;
    while (!text.empty() && skipped < first) skipped += UnitsOf(TakeFirst(text));
    // If first falls inside a pair, the whole character is skipped and its second unit is charged
    // to count: first = 1 before a two-unit character leaves count - 1.
    int64_t left = int64_t(count) - (skipped - first);
    std::string_view rest = text;
    while (!rest.empty()) {
        std::string_view next = rest;
        left -= UnitsOf(TakeFirst(next));
        if (left < 0) break;
        rest = next;
    }
    return text.substr(0, text.size() - rest.size());
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // Enough for any input: no character has more units than bytes.
    units.reserve(text.size());
    while (!text.empty()) {
        char32_t c = TakeFirst(text);
        if (c > 0xFFFF) {
            // 0x1F600 less 0x10000 is 0xF600, which gives the pair D83D DE00.
            units += char16_t(0xD800 + ((c - 0x10000) >> 10));
            units += char16_t(0xDC00 + ((c - 0x10000) & 0x3FF));
        } else {
            units += char16_t(c);
        }
    }
    return units;
}

}
