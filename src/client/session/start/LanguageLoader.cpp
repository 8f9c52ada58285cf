/*
 * Picks the player's language and fills the tables of texts from the game's content.
 * InitializeSelectedLanguage has to run first, since Initialize takes the language from the
 * settings. Initialize then reads the country names at once and the texts asynchronously, and
 * hands both over together. The load counter shared with Shutdown lets an overtaken load notice
 * that it no longer counts.
 */
#include "src/client/session/start/LanguageLoader.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/Text.h"
#include "engine/data/TextFormat.h"
#include "engine/platform/Device.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/texts/Texts.h"

namespace Brastel::Localization {

namespace {

bool initialized = false;
bool isChoiceNew = false;  // the first start's language, not yet saved
int loads = 0;             // only the newest may fill the tables

// A missing or broken file costs only the country names: the result is empty, and the load of the
// texts goes on.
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
    // A device that reports "en" gives EN, and so does one whose language the enum doesn't have.
    return TryParseEnum(ToUpper(Device::Language()), language) ? language : Language::EN;
}

void InitializeSelectedLanguage() {
    LocalGeneralSettings& settings = LocalData::Instance().settings.general;
    if (settings.languageSet) return;
    settings.languageSet = true;
    settings.language = GetDefaultLanguage();
    isChoiceNew = true;
}

Routine Initialize() {
    Log::Info("initializing localization");
    Shutdown();
    // Taken after Shutdown has raised the counter: the first load holds 1, and a second call makes
    // it 2, so the first gives up below.
    const int load = loads;
    LanguageTables tables{.language = LocalData::Instance().settings.general.language};
    tables.countryNames = ReadCountryNames(tables.language);

    auto request = Content::Current().Load<std::string>("localization/" + LowerCaseName(tables.language));
    Until completed([&] { return request.IsDone(); });
    co_await std::move(completed);
    const bool wasRead = TryRead(tables, request.Result().get());
    // Released before the check for a newer load, so that an overtaken one lets go of its content
    // too.
    request.Release();
    if (load != loads) co_return;
    if (wasRead) {
        Log::Info("localization loaded " + std::to_string(tables.strings.Count()) + " keys");
        SetTables(std::move(tables));
        initialized = true;
        // Not before: when it fails, the player is told in words.
        if (std::exchange(isChoiceNew, false)) LocalData::Save();
        co_return;
    }

    auto retry = std::make_shared<bool>(false);  // the alert may outlive the routine
    const Json language(EnumName(tables.language));
    AlertButton button = AlertButton::Retry([retry] { *retry = true; });
    // The label is plain text without a key, as the tables that would translate it are just what
    // is missing.
    button.key = "";
    button.text = "Retry";
    AlertController::Instance().Open(
        FormatText("There has been an error loading the localization files ({0})", std::span(&language, 1)),
        {button});
    Until answered([retry] { return *retry; });
    co_await std::move(answered);
}

bool IsInitialized() { return initialized; }

// What is still on the screen keeps its texts until there are new ones.
void Shutdown() {
    ++loads;
    initialized = false;
}

}
