/*
 * Keeps the tables of the current language and answers every request for a text from them.
 * SetTables replaces them as a whole and brings number formats and the views' text source in line.
 * The lookups then find a text by key, language or country code and, for texts with places, pass
 * it through FormatText with the arguments. A failed lookup is logged and still returns something
 * to show.
 */
#include "src/shared/texts/Localization.h"

#include "engine/base/Log.h"
#include "engine/data/Culture.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/TextFormat.h"
#include "engine/data/TextSource.h"

namespace Brastel {

std::string_view GetName(Language language) {
    switch (language) {
        case Language::EN:
            return "English";
        case Language::FR:
            return "Français";
        case Language::ES:
            return "Español";
        case Language::DE:
            return "Deutsch";
        case Language::IT:
            return "Italiano";
        case Language::PT:
            return "Português";
    }
    return "";
}

namespace Localization {

// Built at the first call, so that code running during static initialization can use it too.
static LanguageTables& Tables() {
    static LanguageTables tables;
    return tables;
}

void SetTables(LanguageTables tables) {
    Culture::Select(EnumName(tables.language));
    Tables() = std::move(tables);
    // The lambda captures nothing: GetText looks into the current tables at each call. Without
    // strings an empty function is set instead, since GetText would turn every key into "[key]"
    // and log it.
    TextSource::Set(
        Tables().strings.IsEmpty() ? std::function<std::string(std::string_view)>()
                                   : [](std::string_view key) { return GetText(key, {}); });
}
Language GetLanguage() { return Tables().language; }

std::string GetText(std::string_view key, std::span<const Json> arguments) {
    if (key.empty()) return "";
    if (const std::string* text = Tables().strings.Find(key)) return FormatText(*text, arguments);
    Log::Error("missing string for " + std::string(key));
    return "[" + std::string(key) + "]";
}

std::string GetText(const LocalizedTexts& texts, std::span<const Json> arguments) {
    if (texts.IsEmpty()) return "";
    std::string_view language = EnumName(GetLanguage());
    if (const std::string* text = texts.Find(language)) return FormatText(*text, arguments);
    // All the texts go into the log, which shows the record that lacks the language.
    Log::Error("missing text for " + std::string(language) + " texts=" + ToJson(texts).ToString());
    const std::string* english = texts.Find("EN");
    // Without English either, the result is empty.
    return english ? FormatText(*english, arguments) : "";
}

std::string GetCountryName(std::string_view code) {
    if (code.empty()) return "";
    if (const std::string* name = Tables().countryNames.Find(code)) return *name;
    Log::Error("missing country for " + std::string(code));
    return "";
}

}
}
