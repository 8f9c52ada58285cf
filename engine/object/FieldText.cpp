/*
 * Turns text into numbers, vectors, rectangles, colours and the parts of a list. Single numbers go
 * straight to TryParseNumber; types made of several numbers gather them through ParseNumbers in a
 * local array and assign the result last. A colour without a leading # is looked up in one map
 * shared by the whole program, so SetNamedColor has to run before a text that uses the name is
 * parsed.
 */
#include "engine/object/FieldText.h"

#include <charconv>
#include <map>

#include "engine/data/NumberText.h"
#include "engine/data/Text.h"

namespace Brastel {

namespace {

// As many numbers as the text holds, up to `most`; 0 when anything else is in it.
template <class T>
int ParseNumbers(std::string_view text, T* values, int most) {
    int count = 0;
    for (text = Trim(text); !text.empty(); text = Trim(text)) {
        size_t end = std::min(text.find_first_of(" \t"), text.size());
        // A number too many fails the whole text, as a bad one does. Earlier numbers are already
        // written by then, so callers pass a scratch array.
        if (count == most || !TryParseNumber(text.substr(0, end), values[count])) return 0;
        ++count;
        text.remove_prefix(end);
    }
    return count;
}

std::map<std::string, Color, std::less<>>& NamedColors() {
    // Built on first use, so registration may come from any static initialiser; std::less<> lets
    // find take a string_view without making a string.
    static std::map<std::string, Color, std::less<>> colors;
    return colors;
}

}

bool ParseField(std::string_view text, bool& value) {
    text = Trim(text);
    if (text != "true" && text != "false") return false;
    value = text == "true";
    return true;
}

bool ParseField(std::string_view text, int32_t& value) { return TryParseNumber(text, value); }
bool ParseField(std::string_view text, int64_t& value) { return TryParseNumber(text, value); }
bool ParseField(std::string_view text, float& value) { return TryParseNumber(text, value); }
bool ParseField(std::string_view text, double& value) { return TryParseNumber(text, value); }

bool ParseField(std::string_view text, std::string& value) {
    value = text;
    return true;
}

bool ParseField(std::string_view text, Vector2& value) {
    float v[2];
    int count = ParseNumbers(text, v, 2);
    if (count == 0) return false;
    // With a single number v[1] was not written and must not be read: "2" gives (2, 2).
    value = {v[0], count == 1 ? v[0] : v[1]};
    return true;
}

bool ParseField(std::string_view text, Vector3& value) {
    float v[3] = {};
    if (ParseNumbers(text, v, 3) < 2) return false;
    value = {v[0], v[1], v[2]};
    return true;
}

bool ParseField(std::string_view text, Vector2Int& value) {
    int32_t v[2];
    if (ParseNumbers(text, v, 2) != 2) return false;
    value = {v[0], v[1]};
    return true;
}

bool ParseField(std::string_view text, Rect& value) {
    float v[4];
    if (ParseNumbers(text, v, 4) != 4) return false;
    value = {v[0], v[1], v[2], v[3]};
    return true;
}

bool ParseField(std::string_view text, Color& value) {
    text = Trim(text);
    if (!text.starts_with('#')) return FindNamedColor(text, value);
    text.remove_prefix(1);
    uint32_t bits = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    if (text.size() == 6) {
        // Six digits get an opaque alpha: ff004a becomes ff004aff. Checking the length also
        // rejects short forms and nine digits with leading zeros, which from_chars accepts.
        bits = bits << 8 | 0xff;
    } else if (text.size() != 8) {
        return false;
    }
    value = Color::FromBytes(uint8_t(bits >> 24), uint8_t(bits >> 16), uint8_t(bits >> 8), uint8_t(bits));
    return true;
}

std::vector<std::string_view> SplitFieldList(std::string_view text) {
    std::vector<std::string_view> parts;
    while (!Trim(text).empty()) {
        size_t comma = std::min(text.find(','), text.size());
        parts.push_back(Trim(text.substr(0, comma)));
        // Without a comma, comma + 1 would pass the end. "a,,b" yields an empty middle part, while
        // "a," yields just "a".
        text.remove_prefix(std::min(comma + 1, text.size()));
    }
    return parts;
}

void SetNamedColor(std::string name, Color color) { NamedColors()[std::move(name)] = color; }

bool FindNamedColor(std::string_view name, Color& color) {
    auto found = NamedColors().find(name);
    if (found == NamedColors().end()) return false;
    color = found->second;
    return true;
}

}
