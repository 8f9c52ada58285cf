/*
 * Holds the tables of one language and fills the arguments into their texts. SetTables has to come
 * first: until then each key that isn't empty returns as "[key]" with a line in the log. Both
 * GetText functions find a text, by key or by language, and let Format replace its numbered
 * places.
 */
#include "src/ui/Localization.h"

#include <charconv>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"

namespace Brastel::Localization {

namespace {

LanguageTables& Tables() {
    static LanguageTables tables;
    return tables;
}

}

void SetTables(LanguageTables tables) { Tables() = std::move(tables); }
Language GetLanguage() { return Tables().language; }

// Copies the text up to each brace, then decides what the brace means. Arguments go straight into
// the result and are not searched, so braces inside them stay as they are.
std::string Format(std::string_view text, std::span<const std::string> arguments) {
    std::string result;
    while (!text.empty()) {
        size_t brace = text.find_first_of("{}");
        // Without a brace this takes all that is left, as substr cuts npos down to the end.
        result += text.substr(0, brace);
        if (brace == std::string_view::npos) break;
        text.remove_prefix(brace);
        size_t index = 0;
        auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), index);
        // A place is a brace, a number and a closing brace, nothing else. `end` is compared with
        // the end of the text before it is read, since the text may stop after the digits.
        bool isPlace =
            text[0] == '{' && error == std::errc() && end != text.data() + text.size() && *end == '}';
        if (isPlace) {
            // A place without an argument disappears from the text.
            if (index < arguments.size()) result += arguments[index];
            text.remove_prefix(end + 1 - text.data());
        } else {
            result += text[0];
            // A doubled brace stands for one, a lone brace for itself: "{{0}}" becomes "{0}", and
            // no argument is filled in.
            text.remove_prefix(text.size() > 1 && text[1] == text[0] ? 2 : 1);
        }
    }
    return result;
}

std::string GetText(std::string_view key, std::span<const std::string> arguments) {
    if (key.empty()) return "";
    if (const std::string* text = Tables().strings.Find(key)) return Format(*text, arguments);
    Log::Error("missing string for " + std::string(key));
    return "[" + std::string(key) + "]";
}

std::string GetText(const LocalizedTexts& texts, std::span<const std::string> arguments) {
    if (texts.IsEmpty()) return "";
    std::string_view language = EnumName(GetLanguage());
    if (const std::string* text = texts.Find(language)) return Format(*text, arguments);
    Log::Error("missing text for " + std::string(language) + " texts=" + ToJson(texts).ToString());
    // English stands in for the missing language; without it the result is empty.
    const std::string* english = texts.Find("EN");
    return english ? Format(*english, arguments) : "";
}

std::string GetCountryName(std::string_view code) {
    if (code.empty()) return "";
    if (const std::string* name = Tables().countryNames.Find(code)) return *name;
    Log::Error("missing country for " + std::string(code));
    return "";
}

}
