// Every text that a player sees, in the player's language.
//
//     label->SetText(Localization::Get("reach_x_trophies_for_clubs", 500));
//     label->SetText(Localization::Get("remaining_x", TaggedText{"<sprite name=\"coin\"> 5"}));
//
// Views write keys too: <Label text="friends"/>. The texts stand in content/localization, a file for each
// language. They hold places for arguments, as engine/data/TextFormat.h describes them.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "engine/draw/RichText.h"
#include "src/shared/texts/Language.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

// The tables of one language.
struct LanguageTables {
    Language language{};
    OrderedMap<std::string, std::string> strings;       // by key
    OrderedMap<std::string, std::string> countryNames;  // by code
};

std::string_view GetName(Language language);  // as its speakers call it

// An argument with tags of our own. Other texts show as they are written: players may have typed them.
struct TaggedText {
    std::string text;
};

namespace Localization {

// Those that all texts are taken from; without strings, views show their keys.
void SetTables(LanguageTables tables);
Language GetLanguage();

// Empty for an empty key; "[key]", and a line in the log, for one that the tables lack.
std::string GetText(std::string_view key, std::span<const Json> arguments);
// The English text, and a line in the log, when a record doesn't speak the player's language.
std::string GetText(const LocalizedTexts& texts, std::span<const Json> arguments);
std::string GetCountryName(std::string_view code);

template <class T>
Json ArgumentOf(const T& value) {
    if constexpr (std::is_same_v<T, TaggedText>) {
        return Json(value.text);
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        return Json(EscapeTags(value));
    } else {
        return Json(value);
    }
}

template <class Key, class... Arguments>
std::string Get(const Key& key, const Arguments&... arguments) {
    const Json list[] = {ArgumentOf(arguments)..., nullptr};
    return GetText(key, std::span(list, sizeof...(arguments)));
}

}
}
