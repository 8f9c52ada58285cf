/*
 * Lets the player fill in a club's settings, checks them and sends them to the server, for a new
 * club or for his own. Open builds the choices, Fill puts settings into the controls and Read gets
 * them back. OnClickSubmit checks what was read, and Submit hands it to Send, where the two forms
 * differ, as they do in CanPay and the button's text. The player's records in the session are
 * changed only when the server has answered, so a failed request leaves them as they were.
 */
#include "src/features/clubs/ClubFormUI.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Unicode.h"
#include "engine/content/Content.h"
#include "engine/data/Text.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/clubs/ClubIconUI.h"
#include "src/features/clubs/ClubMembership.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(CreateClubUI)
REGISTER_COMPONENT(UpdateClubUI)

namespace {

using namespace Constants;

// Gives 0 for a value that is not in the list, so the form falls back to the first choice.
template <class List, class T>
int PlaceOf(const List& list, const T& value) {
    const auto found = std::ranges::find(list, value);
    return found == list.end() ? 0 : int(found - list.begin());
}

Analytics::Parameters Describe(const ClubSettings& settings) {
    return {
        {"clubIcon", settings.clubIcon},
        {"joinType", settings.joinType},
        {"requiredTrophies", settings.requiredTrophies},
        {"country", settings.country}};
}

// Name and country cost something.
bool IsPaidChange(const ClubSettings& settings) {
    // False without a club in the session. Read trims the name, so spaces typed around an
    // unchanged name cost nothing.
    const auto& clubData = Session().ClubData;
    return clubData && (settings.name != clubData->club.name || settings.country != clubData->club.country);
}

}

// --- The form ---------------------------------------------------------------------------------------------

// The choices are named anew each time: the player may have changed the language.
void ClubFormUI::Open() {
    BaseUI::Open();
    std::vector<Dropdown::Option> joinTypes;
    for (const auto& [name, type] : ENUM_ENTRIES<ClubJoinType>) joinTypes.push_back({GetText(type)});
    joinTypeDropdown->SetOptions(std::move(joinTypes));
    // The slider moves over places in REQUIRED_TROPHIES, not over trophies: with five entries it
    // would run from 0 to 4.
    requiredTrophiesSlider->SetRange(0, float(REQUIRED_TROPHIES.size() - 1));

    countries.clear();
    for (const auto& [code, country] : ENUM_ENTRIES<Country>) countries.push_back(country);
    // Sorted by the names in the player's language. The options are made from `countries` in this
    // same order, since Read takes the dropdown's index as a place in that list.
    std::ranges::stable_sort(
        countries, [](Country a, Country b) { return IsBefore(GetName(a), GetName(b)); });
    std::vector<Dropdown::Option> names;
    for (Country country : countries) {
        names.push_back({GetName(country), Content::Current().Get<Sprite>(GetSprite(country))});
    }
    countryDropdown->SetOptions(std::move(names));
}

void ClubFormUI::Fill(const ClubSettings& settings) {
    // Needs the choices that Open has built, since the calls below read the whole form. The
    // controls are set without notice, so no handler sees a half-filled form; the trophies' label
    // and the button are therefore updated by hand.
    clubIcon = settings.clubIcon;
    clubIconView->Initialize(clubIcon);
    nameInputField->SetTextWithoutNotify(settings.name);
    descriptionInputField->SetTextWithoutNotify(settings.description);
    requiredTrophiesSlider->SetValueWithoutNotify(
        float(PlaceOf(REQUIRED_TROPHIES, settings.requiredTrophies)));
    OnChangeRequiredTrophies();
    // The value of the type serves as its index, which holds only while ClubJoinType counts from 0
    // without gaps, in the order of its entries.
    joinTypeDropdown->SetIndexWithoutNotify(int(settings.joinType));
    countryDropdown->SetIndexWithoutNotify(PlaceOf(countries, settings.country));
    infoLabel->SetText(Localization::Get("club_name_and_country_info", CHANGE_CLUB_NAME_OR_COUNTRY_COST));
    UpdateButton();
}

// An index below 0, with nothing chosen, is taken as the first choice. The slider's value is
// rounded to the nearest place, so 2.6 picks entry 3.
ClubSettings ClubFormUI::Read() const {
    return {
        std::string(Trim(nameInputField->Text())),
        std::string(Trim(descriptionInputField->Text())),
        clubIcon,
        ClubJoinType(std::max(joinTypeDropdown->Index(), 0)),
        REQUIRED_TROPHIES.at(size_t(std::lrint(requiredTrophiesSlider->Value()))),
        countries.at(size_t(std::max(countryDropdown->Index(), 0)))};
}

void ClubFormUI::OnChangeRequiredTrophies() {
    requiredTrophiesLabel->SetText(std::to_string(Read().requiredTrophies));
}

void ClubFormUI::OnClickChangeIcon() {
    Dialogs::Get<ClubIconUI>().Open([this](const std::string& icon) {
        // Kept in a field because the view only displays the icon; Read takes it from here.
        clubIcon = icon;
        clubIconView->Initialize(icon);
    });
}

void ClubFormUI::OnClickSubmit() {
    // A click can still arrive when the form has closed, and must not send it again.
    if (!IsOpen()) return;
    const ClubSettings settings = Read();
    // Lengths are counted in UTF-16 units, not in bytes: an accented letter such as "é" counts as
    // one, an emoji outside the basic plane as two. The checks stop at the first failure, so the
    // player gets one message at a time.
    const int length = int(Unicode::ToUtf16(settings.name).size());
    if (length < MIN_CLUB_NAME_LENGTH || length > MAX_CLUB_NAME_LENGTH) {
        ShowToast("invalid_name_length", MIN_CLUB_NAME_LENGTH, MAX_CLUB_NAME_LENGTH);
    } else if (!CheckClubNameCharacters(settings.name)) {
        ShowToast("invalid_name_characters");
    } else if (int(Unicode::ToUtf16(settings.description).size()) > MAX_CLUB_DESCRIPTION_LENGTH) {
        ShowToast("invalid_description_length", MAX_CLUB_DESCRIPTION_LENGTH);
    } else if (CanPay(settings)) {
        Submit(settings.name, settings.description);
    }
}

void ClubFormUI::SetSubmitText(const std::string& text) {
    submitButton->GetInTree<Label>(true)->SetText(text);
}

void ClubFormUI::Submit(const std::string& name, const std::string& description) {
    // A retry comes through here again: the name and description stay those of the first attempt,
    // while the other settings are read from the form once more.
    ClubSettings settings = Read();
    settings.name = name;
    settings.description = description;
    Send(settings, [=, this] { Submit(name, description); });
}

// --- A new club -------------------------------------------------------------------------------------------

void CreateClubUI::Open() {
    ClubFormUI::Open();
    // A new club starts with the star and the player's own country; the other fields have their
    // default values.
    Fill({.clubIcon = "star", .country = Session().User->country});
    SetSubmitText(
        "<size=75%>" + Localization::Get("create") + "</size><br><sprite name=\"coin\">" +
        std::to_string(CLUB_CREATION_COST));
}

bool CreateClubUI::CanPay(const ClubSettings&) const {
    // Checked before sending, to spare a request that the known balance can't pay for.
    if (Session().UserInventory->coins >= CLUB_CREATION_COST) return true;
    ShowToast("not_enough_coins");
    return false;
}

void CreateClubUI::Send(const ClubSettings& settings, std::function<void()> retry) {
    ClubService::CreateClub(
        settings.name, settings.description, settings.clubIcon, settings.joinType, settings.requiredTrophies,
        settings.country,
        ClubMembership::WhenEntered(std::move(retry), [=, this](std::shared_ptr<UserClub> userClub) {
            // The price is taken off the local balance only now that the club exists. The answer
            // may come without a club; then the coins are still taken off, but no club is entered.
            Session().UserInventory->coins -= CLUB_CREATION_COST;
            if (userClub) ClubMembership::Enter(*userClub, settings.name);
            Close();
            ClubMembership::ReopenPanel();
            if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->UpdateTopBar();
            Analytics::LogEvent(Analytics::EVENT_CREATE_CLUB, Describe(settings));
        }));
}

// --- The settings of the own one --------------------------------------------------------------------------

void UpdateClubUI::Open() {
    const auto& clubData = Session().ClubData;
    // Without a club there is nothing to edit, and the form stays closed.
    if (!clubData) return;
    ClubFormUI::Open();
    const Club& club = clubData->club;
    Fill({club.name, club.description, club.clubIcon, club.joinType, club.requiredTrophies, club.country});
}

// Compares the form with the club in the session, so the price disappears again when the player
// restores the old name and country.
void UpdateClubUI::UpdateButton() {
    SetSubmitText(
        IsPaidChange(Read()) ? "<sprite name=\"diamond\">" + std::to_string(CHANGE_CLUB_NAME_OR_COUNTRY_COST)
                             : Localization::Get("update"));
}

bool UpdateClubUI::CanPay(const ClubSettings& settings) const {
    // Changes to the other settings are free and need no diamonds. Name and country together cost
    // the same as one of them.
    if (!IsPaidChange(settings) || Session().UserInventory->diamonds >= CHANGE_CLUB_NAME_OR_COUNTRY_COST) {
        return true;
    }
    ShowToast("not_enough_diamonds");
    return false;
}

void UpdateClubUI::Send(const ClubSettings& settings, std::function<void()> retry) {
    const auto& known = Session().ClubData;
    // Worked out before sending, against the club as it is now; the callback gets copies of both
    // flags and of the settings. Compared after the update below, nothing would seem changed.
    const bool nameChange = known && known->club.name != settings.name,
               countryChange = known && known->club.country != settings.country;
    ClubService::UpdateClub(
        settings.name, settings.description, settings.clubIcon, settings.joinType, settings.requiredTrophies,
        settings.country, WhenAnswered(std::move(retry), [=, this] {
            DataController& data = Session();
            data.User->clubName = settings.name;
            if (nameChange || countryChange) data.UserInventory->diamonds -= CHANGE_CLUB_NAME_OR_COUNTRY_COST;
            // The club's data may have gone from the session while the request was under way.
            if (data.ClubData) {
                Club& club = data.ClubData->club;
                club.name = settings.name;
                club.description = settings.description;
                club.clubIcon = settings.clubIcon;
                club.joinType = settings.joinType;
                club.requiredTrophies = settings.requiredTrophies;
                club.country = settings.country;
            }
            Close();
            // Comes after the records are updated, so that the panel and the top bar show the new
            // values.
            if (auto* panel = MenuTabs::FindOpen<ClubPanelBase>()) panel->UpdateUI();
            if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->UpdateTopBar();
            Analytics::Parameters parameters = Describe(settings);
            parameters.push_back({"nameChange", nameChange});
            parameters.push_back({"countryChange", countryChange});
            Analytics::LogEvent(Analytics::EVENT_UPDATE_CLUB, parameters);
        }));
}

}
