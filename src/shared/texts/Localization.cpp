#include "src/shared/texts/Localization.h"

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/data/Culture.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/Text.h"
#include "engine/data/TextFormat.h"
#include "engine/platform/Device.h"
#include "engine/widgets/Label.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/AlertController.h"
#include "src/shared/texts/Texts.h"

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

namespace {

struct State {
    LanguageTables tables;
    bool initialized = false;
    int loads = 0;  // only the newest may fill the tables
};

State& Current() {
    static State state;
    return state;
}
const LanguageTables& Tables() { return Current().tables; }

OrderedMap<std::string, std::string> ReadCountryNames(Language language) try {
    const std::string code = LowerCaseName(language);
    const auto text = Content::Current().Get<std::string>("CountryNames/" + code);
    if (!text) {
        Log::Error("missing country names file for language " + std::string(EnumName(language)));
        return {};
    }
    return FromJson<OrderedMap<std::string, std::string>>(
        Json::Parse(*text)["main"][code]["localeDisplayNames"]["territories"]);
} catch (const std::exception&) {
    Log::Error("can't read the country names: " + Log::CurrentException());
    return {};
}

bool TryRead(LanguageTables& tables, const std::string* text) try {
    if (!text) return false;
    FromJson(Json::Parse(*text), tables.strings);
    return true;
} catch (const std::exception&) {
    Log::Error("can't read the texts: " + Log::CurrentException());
    return false;
}

}

Language GetDefaultLanguage() {
    Language language{};
    return TryParseEnum(ToUpper(Device::Language()), language) ? language : Language::EN;
}

void InitializeSelectedLanguage() {
    LocalGeneralSettings& settings = LocalData::Instance().settings.general;
    if (settings.languageSet) return;
    settings.languageSet = true;
    settings.language = GetDefaultLanguage();
    LocalData::Save();
}

Routine Initialize() {
    Log::Info("initializing localization");
    Shutdown();
    const int load = Current().loads;
    LanguageTables tables{.language = LocalData::Instance().settings.general.language};
    tables.countryNames = ReadCountryNames(tables.language);

    auto request = Content::Current().Load<std::string>("localization/" + LowerCaseName(tables.language));
    Until completed([&] { return request.IsDone(); });
    co_await std::move(completed);
    const bool wasRead = TryRead(tables, request.Result().get());
    request.Release();
    if (load != Current().loads) co_return;
    if (wasRead) {
        Log::Info("localization loaded " + std::to_string(tables.strings.Count()) + " keys");
        SetTables(std::move(tables));
        Current().initialized = true;
        co_return;
    }

    auto retry = std::make_shared<bool>(false);  // the alert may outlive the routine
    const Json language(EnumName(tables.language));
    AlertButton button = AlertButton::Retry([retry] { *retry = true; });
    button.key = "";
    button.text = "Retry";
    AlertController::Instance().Open(
        FormatText("There has been an error loading the localization files ({0})", std::span(&language, 1)),
        {button});
    Until answered([retry] { return *retry; });
    co_await std::move(answered);
}

bool IsInitialized() { return Current().initialized; }

void Shutdown() {
    ++Current().loads;
    Current().initialized = false;
    Current().tables = {.language = Tables().language};
}

void SetTables(LanguageTables tables) {
    Culture::Select(EnumName(tables.language));
    Current().tables = std::move(tables);
    Label::SetTextSource(Tables().strings.IsEmpty() ? std::function<std::string(std::string_view)>()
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
    Log::Error("missing text for " + std::string(language) + " texts=" + ToJson(texts).ToString());
    const std::string* english = texts.Find("EN");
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
