/*
 * Reads colours from names or hexadecimal digits and writes them back as eight digits. Names
 * ignore case and are searched one after the other, so their order in the table is free. Reading
 * checks the whole text before it touches the result, and ParseColor builds on that to keep its
 * fallback.
 */
#include "engine/data/ColorText.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/data/Text.h"

namespace Brastel {

namespace {

constexpr std::pair<std::string_view, uint32_t> NAMES[] = {
    {"aqua", 0x00FFFF},    {"black", 0x000000},    {"blue", 0x0000FF},      {"brown", 0xA52A2A},
    {"cyan", 0x00FFFF},    {"darkblue", 0x00008B}, {"fuchsia", 0xFF00FF},   {"gray", 0x808080},
    {"green", 0x008000},   {"grey", 0x808080},     {"lightblue", 0xADD8E6}, {"lime", 0x00FF00},
    {"magenta", 0xFF00FF}, {"maroon", 0x800000},   {"navy", 0x000080},      {"olive", 0x808000},
    {"orange", 0xFFA500},  {"purple", 0x800080},   {"red", 0xFF0000},       {"silver", 0xC0C0C0},
    {"teal", 0x008080},    {"white", 0xFFFFFF},    {"yellow", 0xFFFF00}};

int DigitValue(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

}

bool TryParseColor(std::string_view text, Color& color) {
    if (!text.starts_with('#')) {
        auto found =
            std::ranges::find_if(NAMES, [&](auto& entry) { return EqualsIgnoringCase(entry.first, text); });
        if (found == std::end(NAMES)) return false;
        uint32_t rgb = found->second;
        color = Color::FromBytes(uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb));
        return true;
    }
    text.remove_prefix(1);
    if (text.size() != 3 && text.size() != 4 && text.size() != 6 && text.size() != 8) return false;
    if (std::ranges::any_of(text, [](char c) { return DigitValue(c) < 0; })) return false;
    size_t width = text.size() > 4 ? 2 : 1;
    uint8_t channels[4] = {0, 0, 0, 255};
    for (size_t n = 0; n * width < text.size(); ++n) {
        // With one digit for each channel, high and low are the same character: "#F80" gives 255,
        // 136 and 0, as "#FF8800" does. Alpha stays 255 unless a fourth channel is there.
        int high = DigitValue(text[n * width]), low = DigitValue(text[n * width + width - 1]);
        channels[n] = uint8_t(high * 16 + low);
    }
    color = Color::FromBytes(channels[0], channels[1], channels[2], channels[3]);
    return true;
}

Color ParseColor(std::string_view text, Color otherwise) {
    // `otherwise` is a copy of its own, and a failed reading leaves it as it came.
    TryParseColor(text, otherwise);
    return otherwise;
}

std::string ColorText(Color color) {
    std::string text = "#";
    for (float channel : {color.r, color.g, color.b, color.a}) {
        // The limits keep both table indices below 16. The comparison is false for NaN as well,
        // which becomes 0; 0.5 becomes 127.5, then 128, written "80".
        int byte = channel > 0 ? int(std::nearbyint(std::min(channel, 1.0f) * 255)) : 0;
        text += "0123456789ABCDEF"[byte >> 4];
        text += "0123456789ABCDEF"[byte & 15];
    }
    return text;
}

}
