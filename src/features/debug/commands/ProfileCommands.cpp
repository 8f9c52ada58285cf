// What the player is called, wears and has.
#include <algorithm>

#include "engine/base/Unicode.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/collection/LabUI.h"
#include "src/features/debug/commands/Cosmetics.h"
#include "src/features/debug/commands/DebugCommands.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/game/Game.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/players/Country.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

// Dereferences without a check, as do the two below, so the session must already hold a user, an
// inventory and a season when a command runs.
User& OwnUser() { return *Session().User; }
UserInventory& OwnInventory() { return *Session().UserInventory; }
int32_t CurrentSeason() { return Session().CurrentSeason->season; }

void UpdateHome() {
    if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
}

// --- What the player wears

using SetChoice = ServiceOperation<UserServiceResult, Takes<std::string>>;

// One row for each thing the player can choose; AddChoices makes a getter and a setter of it.
// `call` is a reference, so the operation must outlive the row. `wear` stays null for what has no
// place on the character, such as the player icon.
struct Choice {
    const char* command;
    const char* title;
    std::string User::* field;
    bool (*isKnown)(const std::string& id);
    const SetChoice& call;
    void (*wear)(CharacterEntityView& character, const User& user) = nullptr;
};

bool IsProfileBackground(const std::string& id) {
    return IsKnown(GetCatalogues().profileBackgrounds, id, "profile background");
}
bool IsPlayerIcon(const std::string& id) { return IsKnown(GetCatalogues().playerIcons, id, "player icon"); }
// Wrapped because `isKnown` points to a function of exactly one parameter, while IsTrail can take
// a second.
bool IsFirstTrail(const std::string& id) { return IsTrail(id); }
bool IsSecondaryTrail(const std::string& id) { return IsTrail(id, "secondary trail"); }

// Serves both trail rows: SetTrail takes the two together, so changing one has to hand over the
// other as well.
void WearTrails(CharacterEntityView& character, const User& user) {
    character.SetTrail(user.trail, user.secondaryTrail);
}

// The console's lambdas keep references to these rows, so the array has to stay static. The
// secondary trail must remain the last row, as removeSecondaryTrail finds it by that place.
const Choice CHOICES[] = {
    {"profileBackground", "profile background", &User::profileBackground, IsProfileBackground,
     UserService::SetProfileBackground},
    {"playerIcon", "player icon", &User::playerIcon, IsPlayerIcon, UserService::SetPlayerIcon},
    {"skin", "skin", &User::skin, IsSkin, UserService::SetSkin,
     [](CharacterEntityView& character, const User& user) { character.SetSkin(user.skin); }},
    {"gliderSkin", "glider skin", &User::gliderSkin, IsGliderSkin, UserService::SetGliderSkin,
     [](CharacterEntityView& character, const User& user) { character.SetGliderSkin(user.gliderSkin); }},
    {"hookSkin", "hook skin", &User::hookSkin, IsHookSkin, UserService::SetHookSkin,
     [](CharacterEntityView& character, const User& user) { character.SetHookSkin(user.hookSkin); }},
    {"trail", "trail", &User::trail, IsFirstTrail, UserService::SetTrail, WearTrails},
    {"secondaryTrail", "secondary trail", &User::secondaryTrail, IsSecondaryTrail,
     UserService::SetSecondaryTrail, WearTrails}};

// Wherever the player is seen at the moment.
void Show(const Choice& choice) {
    UpdateHome();
    if (auto* profile = Dialogs::FindOpen<ProfileUIBase>()) profile->UpdateHeaderUI();
    auto* character = GameScreen::Instance().game->object->GetInTree<CharacterEntityView>(true);
    if (character && choice.wear) choice.wear(*character, OwnUser());
}

// Sends the id and leaves the session alone until the callback runs. The callback copies `id` and
// `confirmation`, which may be gone by then, but can refer to `choice`, a row of the static table.
// The field is written before Show, because `wear` reads the new value from the user. Checking the
// id is up to the caller.
void Choose(const Choice& choice, const std::string& id, const std::string& confirmation) {
    choice.call(id, Done([&choice, id, confirmation] {
                    Log::Info(confirmation);
                    OwnUser().*choice.field = id;
                    Show(choice);
                }));
}

void AddChoices(LogConsole& console) {
    for (const Choice& choice : CHOICES) {
        const std::string title = choice.title;
        console.Add(choice.command, "Get the " + title, {}, [&choice] { return OwnUser().*choice.field; });
        // Has the getter's name and differs by its one parameter. The message is built from
        // `choice.title`, since the local `title` ends with this pass of the loop.
        console.Add(choice.command, "Set the " + title, {choice.command}, [&choice](const std::string& id) {
            if (choice.isKnown(id)) Choose(choice, id, std::string(choice.title) + " set to " + id);
        });
    }
    console.Add("removeSecondaryTrail", "Remove the secondary trail", {}, [] {
        // Takes the last row and goes straight to Choose, so `isKnown` isn't asked here.
        Choose(std::end(CHOICES)[-1], "", "secondary trail removed");
    });
}

// --- Name and country

void SetDisplayName(const std::string& text) {
    const std::string name(Trim(text));
    // Measures the trimmed name in characters; size() would count bytes, of which an é in UTF-8
    // has two. Both limits are themselves allowed.
    const int length = Unicode::Length(name);
    if (length < Constants::MIN_DISPLAY_NAME_LENGTH || length > Constants::MAX_DISPLAY_NAME_LENGTH) {
        return Log::Error(
            "displayName should be between " + std::to_string(Constants::MIN_DISPLAY_NAME_LENGTH) + " and " +
            std::to_string(Constants::MAX_DISPLAY_NAME_LENGTH) + " characters");
    }
    if (!Constants::CheckDisplayNameCharacters(name)) {
        return Log::Error(
            "displayName can only contain letters, numbers, spaces, apostrophes, hyphens and underscores");
    }
    UserService::SetDisplayName(name, true, Done([name] {
                                    Log::Info("displayName set to " + name);
                                    OwnUser().displayName = name;
                                    UpdateHome();
                                }));
}

void SetCountry(const std::string& text) {
    Country country{};
    if (!ParseCountry(text, country)) return;
    UserService::SetCountry(country, Done([country] {
                                Log::Info("country set to " + std::string(EnumName(country)));
                                OwnUser().country = country;
                            }));
}

// --- What the player has

int LeaguePlace(const std::string& id) {
    // The index in LEAGUES serves as the rank. An id that isn't listed gives the end, so with five
    // leagues it yields 5, above each real one; callers have to rule that out first.
    return int(std::ranges::find(Constants::LEAGUES, id, &League::id) - Constants::LEAGUES.begin());
}

// Current values follow the amount both ways, while the best ones only rise: with a best of 800,
// setting 500 makes `trophies` 500 and leaves `maxTrophies` at 800. `league` has to be set before
// the comparison with `maxLeague`.
void TakeTrophies(int32_t trophies) {
    User& user = OwnUser();
    user.trophies = trophies;
    user.trophiesUpdateDate = ServerTime::Now();
    user.league = Constants::GetLeagueFromTrophies(trophies);
    user.maxTrophies = std::max(user.maxTrophies, trophies);
    // An unlisted best league would rank above the rest in LeaguePlace and never be replaced, so
    // it is detected here and gives way to the current one.
    const bool isKnown = FindBy(Constants::LEAGUES, &League::id, user.maxLeague);
    if (!isKnown || LeaguePlace(user.maxLeague) < LeaguePlace(user.league)) user.maxLeague = user.league;
    OwnInventory().UpdateTrophyRoad(trophies, Session());
    UpdateHome();
}

void TakeTokens(int32_t tokens) {
    UserPass& own = OwnInventory().GetUserPass(CurrentSeason());
    own.tokens = tokens;
    // Comes after the tokens are stored, so that the step is worked out from the new amount.
    // Without a catalogue entry for the season the step isn't touched.
    if (const Pass* pass = GetCatalogues().passes.Find(CurrentSeason())) own.UpdateStep(*pass);
    UpdateHome();
}

void TakePlatinumTrophies(int32_t trophies) {
    OwnInventory().platinumTrophies = trophies;
    if (auto* shop = MenuTabs::FindOpen<ShopPanelBase>()) shop->UpdateUI();
}

void TakeSciencePoints(int32_t points) {
    OwnInventory().sciencePoints = points;
    if (auto* lab = Dialogs::FindOpen<LabUI>()) lab->UpdateUI();
}

// Stores through a function, unlike a Choice, because an amount can change more than one field:
// trophies also move the leagues and the trophy road.
struct Amount {
    const char* command;
    const char* title;
    int32_t (*get)();
    const ServiceOperation<UserServiceResult, Takes<int32_t>>& call;
    void (*take)(int32_t amount);  // into the session
};

const Amount AMOUNTS[] = {
    {"trophies", "trophies", [] { return OwnUser().trophies; }, UserService::SetTrophies, TakeTrophies},
    {"tokens", "tokens", [] { return OwnInventory().GetUserPass(CurrentSeason()).tokens; },
     UserService::SetTokens, TakeTokens},
    {"platinumTrophies", "platinum trophies", [] { return OwnInventory().platinumTrophies; },
     UserService::SetPlatinumTrophies, TakePlatinumTrophies},
    {"sciencePoints", "science points", [] { return OwnInventory().sciencePoints; },
     UserService::SetSciencePoints, TakeSciencePoints}};

void AddAmounts(LogConsole& console) {
    for (const Amount& amount : AMOUNTS) {
        const std::string title = amount.title;
        console.Add(amount.command, "Get the " + title, {}, amount.get);
        console.Add(amount.command, "Set the " + title, {amount.command}, [&amount](int32_t value) {
            // Zero passes, while -1 ends here and nothing is sent. For the rest the session
            // changes in the callback, through `take`.
            if (value < 0) return Log::Error(std::string(amount.title) + " should be >= 0");
            amount.call(value, Done([&amount, value] {
                            Log::Info(std::string(amount.title) + " set to " + std::to_string(value));
                            amount.take(value);
                        }));
        });
    }
}

}

// Name and country stand outside the tables because they need their own checks or parsing. The
// getters read the session, so they show a new value only once its setter's callback has run.
void AddProfileCommands(LogConsole& console) {
    console.Add("displayName", "Get the display name", {}, [] { return OwnUser().displayName; });
    console.Add("displayName", "Set the display name", {"displayName"}, SetDisplayName);
    console.Add("country", "Get the country", {}, [] { return std::string(EnumName(OwnUser().country)); });
    console.Add("country", "Set the country", {"country"}, SetCountry);
    AddChoices(console);
    AddAmounts(console);
}

}
