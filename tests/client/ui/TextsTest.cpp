// Whether every text that the program and its views show exists in every language.
#include <gmock/gmock.h>

#include <filesystem>
#include <set>
#include <sstream>

#include "engine/content/Content.h"
#include "engine/content/ContentCheck.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/object/ComponentType.h"
#include "engine/object/Runtime.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/scripts/GameScriptAction.h"
#include "src/shared/records/players/Country.h"
#include "src/shared/texts/Language.h"
#include "src/shared/texts/StringUtils.h"
#include "src/shared/texts/Texts.h"
#include "tests/SourceFolder.h"

namespace Brastel {

namespace {

using Texts = OrderedMap<std::string, std::string>;

// Loads the texts of each language and holds them against all that asks for them: the other
// languages, calls in the source code, stored views, the level editors' names and the list of
// countries. HasKey looks in English only, which is enough because the first test demands the same
// keys of the other languages. Source code is searched as plain text by KeysIn, whose keys may end
// with a star, and HasKey understands that star as the start of a key. The runtime is a member, so
// it exists before the constructor's body asks for content.
struct AllTexts : testing::Test {
    AllTexts() {
        for (auto [name, language] : EnumEntries(std::type_identity<Language>{})) {
            texts.Set(
                language, FromJson<Texts>(Json::Parse(
                              *Content::Current().Get<std::string>("localization/" + ToLower(name)))));
        }
    }
    // "queue_*" stands for any key that begins so.
    bool HasKey(std::string_view key) const {
        const Texts& english = texts.At(Language::EN);
        if (!key.ends_with('*')) return english.Has(key);
        key.remove_suffix(1);
        // One matching entry is enough: which endings the program will really add can't be known
        // here.
        return std::ranges::any_of(english, [&](const auto& entry) { return entry.key.starts_with(key); });
    }

    Runtime runtime;
    OrderedMap<Language, Texts> texts;
};

// "{0}", "{1}" as "01".
std::string PlacesIn(const std::string& text) {
    // A set drops repeats and sorts, so a translation may move or repeat its places: "{1} of {0},
    // {1}" still gives "01". Only the first character after the bracket counts.
    std::set<char> places;
    for (size_t at = text.find('{'); at != std::string::npos; at = text.find('{', at + 1)) {
        places.insert(text[at + 1]);
    }
    return {places.begin(), places.end()};
}

// The keys in the first argument of a call whose bracket opens at `start`. One that something is added to
// ends with "*".
std::vector<std::string> KeysIn(const std::string& code, size_t start) {
    std::vector<std::string> keys;
    char previous = ' ';
    // The opening bracket at `start` is already counted, so depth 0 means that its partner is
    // reached. A comma counts as the end of the argument only at depth 1, not within an inner
    // call.
    for (size_t at = start + 1, depth = 1; at < code.size(); ++at) {
        if (code[at] == '(') ++depth;
        if (code[at] == ')' && --depth == 0) break;
        if (code[at] == ',' && depth == 1) break;
        if (code[at] == '"') {
            const size_t end = code.find('"', at + 1);
            // Literals of inner calls are not keys of this one, and a literal after a plus is only
            // the tail of a key. From ("queue_" + name + "_long", 1) comes just "queue_*", while
            // (won ? "a" : "b") gives both "a" and "b".
            if (depth == 1 && previous != '+') {
                // The plus must follow after exactly one space, as the code is formatted.
                const bool isPrefix = std::string_view(code).substr(end + 1).starts_with(" +");
                keys.push_back(code.substr(at + 1, end - at - 1) + (isPrefix ? "*" : ""));
            }
            // Jumping to the closing quote keeps brackets and commas within the text from being
            // counted.
            at = end;
        }
        // Blanks and line breaks are passed over, so a plus at the end of one line is still seen
        // by a literal on the next.
        if (code[at] != ' ' && code[at] != '\n') previous = code[at];
    }
    return keys;
}

}

TEST_F(AllTexts, AreInEveryLanguage) {
    const Texts& english = texts.At(Language::EN);
    for (const auto& [language, translated] : texts) {
        // The loop below walks through the English keys and can't notice one that only the
        // translation has; the count does.
        EXPECT_EQ(translated.Count(), english.Count()) << EnumName(language);
        for (const auto& [key, text] : english) {
            const std::string* own = translated.Find(key);
            if (!own) {
                ADD_FAILURE() << EnumName(language) << " lacks " << key;
            } else {
                // English is compared with itself too, so an empty English text is also found.
                EXPECT_FALSE(own->empty()) << EnumName(language) << " " << key;
                EXPECT_EQ(PlacesIn(*own), PlacesIn(text)) << EnumName(language) << " " << key;
            }
        }
    }
}

TEST_F(AllTexts, HoldWhatTheProgramAsksFor) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceFolder() + "/src")) {
        if (!entry.is_regular_file()) continue;
        const std::string code = Files::ReadText(entry.path());
        const std::string_view call = "Localization::Get(";
        for (size_t at = code.find(call); at != std::string::npos; at = code.find(call, at + 1)) {
            // The searched text ends with the bracket, so its last character is where KeysIn has
            // to start. A key that arrives in a variable yields nothing and isn't checked. A call
            // within another one's argument is found by the search itself.
            for (const std::string& key : KeysIn(code, at + call.size() - 1)) {
                EXPECT_TRUE(HasKey(key)) << key << " in " << entry.path().filename();
            }
        }
    }
}

TEST_F(AllTexts, HoldWhatViewsAskFor) {
    // A set names each missing key once, however many views use it.
    std::set<std::string> missing;
    // The callback serves only to visit the fields: it returns an empty string on both ways out
    // and gathers its findings in `missing`.
    CheckContent(
        Content::Current(),
        [&](const ComponentType& type, std::string_view field, std::string_view text) -> std::string {
            const bool isKey = type.name == "Label" && field == "text" && !text.empty();
            if (isKey && !HasKey(text)) missing.emplace(text);
            if (field != "tabTexts") return "";
            std::istringstream keys{std::string(text)};
            // Skipping blanks before each key lets "a, b" give "a" and "b". A comma at the very
            // end adds no empty key, since nothing is left to read.
            for (std::string key; std::getline(keys >> std::ws, key, ',');) {
                if (!HasKey(key)) missing.insert(key);
            }
            return "";
        });
    EXPECT_THAT(missing, testing::IsEmpty());
}

// By the names under which levels store it all.
TEST_F(AllTexts, NameWhatTheEditorsShow) {
    std::set<std::string> missing;
    const auto need = [&](const char* kind, std::string_view name) {
        const std::string key = kind + StringUtils::CamelToSlug(name);
        if (!HasKey(key)) missing.insert(key);
    };
    const auto needAll = [&](std::string_view property, const auto& choices) {
        need("property_", property);
        // Choices share one prefix whatever property they belong to, so two properties with a
        // choice of the same name share its text.
        for (std::string_view choice : choices) need("choice_", choice);
    };
    for (const auto& [id, tile] : GetLevelCatalogue().tiles) {
        for (const TileProperty& property : tile->properties) needAll(property.name, property.enumValues);
    }
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        for (const RavuPrefabProperty* property : prefab->properties) {
            needAll(EnumName(property->id), property->enumValues);
        }
    }
    for (auto [name, type] : EnumEntries(std::type_identity<GameScriptActionType>{})) {
        need("action_", name);
        // An action is created only to ask for its list of properties.
        for (const auto& property : Create(type)->GetSpec().properties) {
            needAll(property.name, property.enumValues);
        }
    }
    EXPECT_THAT(missing, testing::IsEmpty());
}

TEST_F(AllTexts, NameEveryCountry) {
    for (auto [name, language] : EnumEntries(std::type_identity<Language>{})) {
        const std::string code = ToLower(name);
        const Json document = Json::Parse(*Content::Current().Get<std::string>("CountryNames/" + code));
        const auto names = FromJson<Texts>(document["main"][code]["localeDisplayNames"]["territories"]);
        // These two are extra forms beside the plain codes, and the loop over the countries
        // wouldn't miss them.
        EXPECT_TRUE(names.Has("HK-alt-short") && names.Has("PS-alt-short")) << name;
        for (auto [country, value] : EnumEntries(std::type_identity<Country>{})) {
            // A name that merely repeats the country's code counts as missing.
            EXPECT_TRUE(names.Has(country) && names.At(country) != country) << name << " " << country;
        }
    }
}

}
