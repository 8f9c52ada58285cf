/*
 * Shows the everyday settings and carries out each change as it is made. Open fills the controls
 * from LocalData and the session without raising their change handlers. Volumes and language go
 * into LocalData and are saved at once, while the country goes to the servers first and changes in
 * the session only after they have agreed. Both dropdowns answer with an index: for languages it
 * is the enum's value, for countries a place in the sorted list.
 */
#include "src/features/menu/SettingsUI.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/data/Text.h"
#include "engine/platform/Clipboard.h"
#include "src/client/audio/Audio.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/backend/platform/Consent.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Assets.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/start/StartController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/menu/AdvancedSettingsUI.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(SettingsUI)

namespace {

constexpr float STEPS = 10;

// In single precision: 0.7 is 7 steps.
int StepOf(float volume) { return int(volume * STEPS); }

// A stored 0.7 puts the slider on 7. Notifying would come back through Change and save what was
// only read.
void Show(Slider& slider, Label& label, float volume) {
    slider.SetValueWithoutNotify(float(StepOf(volume)));
    label.SetText(std::to_string(StepOf(volume)));
}

void Change(float& volume, Label& label, float value) {
    // Steps become a fraction: 7 gives 0.7, and anything beyond 10 stays at 1.
    volume = std::clamp(value / STEPS, 0.f, 1.f);
    label.SetText(std::to_string(int(value)));
    LocalData::Save();
}

LocalAudioSettings& Volumes() { return LocalData::Instance().settings.audio; }

}

void SettingsUI::OnCreate() {
    std::vector<Dropdown::Option> languages;
    // Open and OnChangeLanguage convert between index and Language directly, so the entries have
    // to come in the order of their values, from 0 without gaps.
    for (auto [name, language] : ENUM_ENTRIES<Language>)
        languages.push_back({std::string(GetName(language))});
    languageDropdown->SetOptions(std::move(languages));
}

// Their names are those of the player's language, which changes here.
void SettingsUI::ListCountries() {
    std::vector<std::pair<std::string, Country>> named;
    for (auto [code, country] : ENUM_ENTRIES<Country>) named.emplace_back(GetName(country), country);
    // Names that compare equal keep the order of the enum.
    std::ranges::stable_sort(named, [](const auto& a, const auto& b) { return IsBefore(a.first, b.first); });
    std::vector<Dropdown::Option> options;
    // Leftovers from an earlier Open would stand in front and answer to the indexes of the new
    // options.
    countries.clear();
    for (const auto& [name, country] : named) {
        // Both lists grow together, so that an option's index finds its country in countries.
        countries.push_back(country);
        options.push_back({name, Content::Current().Get<Sprite>(GetSprite(country))});
    }
    countryDropdown->SetOptions(std::move(options));
}

void SettingsUI::Open() {
    BaseUI::Open();
    ListCountries();
    const DataController& data = Session();
    Show(*sfxVolumeSlider, *sfxVolumeLabel, Volumes().sfxVolume);
    Show(*gameMusicVolumeSlider, *gameMusicVolumeLabel, Volumes().gameMusicVolume);
    Show(*menuMusicVolumeSlider, *menuMusicVolumeLabel, Volumes().menuMusicVolume);
    languageDropdown->SetIndexWithoutNotify(int(LocalData::Instance().settings.general.language));
    // The place in the sorted list, not the enum's value.
    countryDropdown->SetIndexWithoutNotify(
        int(std::ranges::find(countries, data.User->country) - countries.begin()));
    // Without a server there is no account.
    const bool hasAccount = !data.User->id.empty();
    linkGo->SetActive(hasAccount && Dialogs::Exists(LinkUIBase::VIEW));
    manageAccountGo->SetActive(hasAccount && Dialogs::Exists(ManageAccountUIBase::VIEW));
    userIdGo->SetActive(hasAccount);
    privacySettingsGo->SetActive(Consent::Instance().ArePrivacyOptionsRequired());
    userIdLabel->SetText(data.User->id);
}

void SettingsUI::OnChangeSfxVolume(float value) { Change(Volumes().sfxVolume, *sfxVolumeLabel, value); }

void SettingsUI::OnChangeGameMusicVolume(float value) {
    Change(Volumes().gameMusicVolume, *gameMusicVolumeLabel, value);
}

void SettingsUI::OnChangeMenuMusicVolume(float value) {
    Change(Volumes().menuMusicVolume, *menuMusicVolumeLabel, value);
    // Either volume at 0 stops the music. From there a step up has to start it again, since it was
    // stopped and not just turned down.
    if (Volumes().masterVolume == 0 || Volumes().menuMusicVolume == 0) {
        Audio::StopMusic();
    } else {
        Audio::PlayMusic(Assets::GetMenuMusic());
    }
}

void SettingsUI::OnChangeLanguage(int value) {
    // Set and saved before the restart, so that the new start finds it.
    LocalData::Instance().settings.general.language = Language(value);
    LocalData::Save();
    Close();
    StartController::Instance().Restart();
}

void SettingsUI::OnChangeCountry(int value) { SetCountry(countries.at(size_t(value))); }

void SettingsUI::SetCountry(Country country) {
    UserService::SetCountry(
        country, WhenAnswered(
                     [=, this] { SetCountry(country); },
                     [country] {
                         // Until this runs, the session keeps the old country, and a reopened page
                         // shows that one.
                         Session().User->country = country;
                         Analytics::LogEvent(Analytics::EVENT_SET_COUNTRY, {{"country", country}});
                     }));
}

void SettingsUI::OnClickLink() { Dialogs::Get<LinkUIBase>().Open(); }
void SettingsUI::OnClickManageAccount() { Dialogs::Get<ManageAccountUIBase>().Open(); }
void SettingsUI::OnClickAdvancedSettings() { Dialogs::Get<AdvancedSettingsUI>().Open(); }

void SettingsUI::OnClickPrivacySettings() {
    // The callback gets a problem only on failure; an empty one counts as success.
    Consent::Instance().ShowPrivacyOptions([](std::optional<Consent::Problem> problem) {
        if (!problem) return Log::Info("gdpr show options success");
        Log::Error(
            "gdpr show options error code=" + std::to_string(problem->code) + " message=" + problem->message);
    });
}

void SettingsUI::OnClickCopyUserId() {
    Clipboard::Set(Session().User->id);
    ShowToast("copied");
}

}
