// The everyday settings: volumes, language, country, and the ways to the account and to all others.
#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/controls/Slider.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/shared/records/players/Country.h"

namespace Brastel {

// Holds the controls of the page and the handlers for their changes. The volume handlers get steps
// and store fractions of 1, so 7 becomes 0.7. The country's handler gets a place in the list,
// which countries turns back into a country; the language's handler gets the enum's value itself.
// OnCreate has to run before Open, which selects an entry among the languages that OnCreate lists.
class SettingsUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/settings";

    void Open() override;

    // Volumes count from 0 to 10.
    void OnChangeSfxVolume(float value);
    void OnChangeGameMusicVolume(float value);
    void OnChangeMenuMusicVolume(float value);
    void OnChangeLanguage(int value);  // starts the game anew, in that language
    // An index into countries; one outside it throws.
    void OnChangeCountry(int value);
    void OnClickLink();
    void OnClickManageAccount();
    void OnClickPrivacySettings();
    void OnClickAdvancedSettings();
    void OnClickCopyUserId();
    void OnClickClose() { Back(); }

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(SettingsUI)
    void ListCountries();
    void SetCountry(Country country);

    Ref<Slider> sfxVolumeSlider, gameMusicVolumeSlider, menuMusicVolumeSlider;
    Ref<Label> sfxVolumeLabel, gameMusicVolumeLabel, menuMusicVolumeLabel;
    Ref<Dropdown> languageDropdown, countryDropdown;
    // Shown or hidden at each Open: all but the privacy settings need an account.
    Ref<Object> linkGo, manageAccountGo, privacySettingsGo, userIdGo;
    Ref<Label> userIdLabel;

    // Filled anew at each Open together with the dropdown's options, whose indexes it resolves.
    std::vector<Country> countries;  // in the order of their names
};
DESCRIBE_DERIVED(
    SettingsUI, BaseUI, sfxVolumeSlider, gameMusicVolumeSlider, menuMusicVolumeSlider, sfxVolumeLabel,
    gameMusicVolumeLabel, menuMusicVolumeLabel, languageDropdown, countryDropdown, linkGo, manageAccountGo,
    privacySettingsGo, userIdGo, userIdLabel, OnChangeSfxVolume, OnChangeGameMusicVolume,
    OnChangeMenuMusicVolume, OnChangeLanguage, OnChangeCountry, OnClickLink, OnClickManageAccount,
    OnClickPrivacySettings, OnClickAdvancedSettings, OnClickCopyUserId, OnClickClose)

}
