// Every text that a player sees, in the player's language.
//
//     label->SetText(Localization::Get("reach_x_trophies", 500));
//
// A text holds places for arguments: "{0}" takes the first. A doubled brace stands for a brace.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/data/OrderedMap.h"
#include "src/core/Language.h"
#include "src/core/records/LocalizedTexts.h"

namespace Brastel {

// The tables of one language.
struct LanguageTables {
    Language language{};
    OrderedMap<std::string, std::string> strings;       // by key
    OrderedMap<std::string, std::string> countryNames;  // by code
};

namespace Localization {

void SetTables(LanguageTables tables);
Language GetLanguage();

std::string Format(std::string_view text, std::span<const std::string> arguments);

// Empty for an empty key; "[key]", and a line in the log, for one that the tables lack.
std::string GetText(std::string_view key, std::span<const std::string> arguments);
// The English text, and a line in the log, when a record doesn't speak the player's language.
std::string GetText(const LocalizedTexts& texts, std::span<const std::string> arguments);
std::string GetCountryName(std::string_view code);

namespace Detail {
template <class T>
std::string ToArgument(const T& value) {
    if constexpr (std::is_arithmetic_v<T>) {
        return std::to_string(value);
    } else {
        return std::string(value);
    }
}
}

template <class Key, class... Arguments>
std::string Get(const Key& key, const Arguments&... arguments) {
    const std::string texts[] = {Detail::ToArgument(arguments)..., ""};
    return GetText(key, std::span(texts, sizeof...(arguments)));
}

}
}
