/*
 * Turns dropdown positions into a lobby's settings and sends them to the lobby service. The shared
 * form fills its dropdowns from constant lists and reads a choice back by its index in the same
 * list. A click on submit checks the name and the level, then Submit calls the derived form's Send
 * and, after a success, its Finish. The derived forms differ in the service call, in what they
 * show when opened and in the smallest member count. Their Open first runs the shared one, then
 * sets its own values, and calls UpdateUI last.
 */
#include "src/features/lobbies/LobbyFormUI.h"

#include <algorithm>

#include "engine/base/Unicode.h"
#include "engine/data/Text.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(CreateLobbyUI)
REGISTER_COMPONENT(UpdateLobbyUI)

namespace {

using namespace Constants;

constexpr int FEWEST_MEMBERS = 2;

std::string ShowNumber(int value) { return std::to_string(value); }
std::string ShowDuration(int seconds) {
    return StringUtils::GetTimerString(seconds * 1000, TimerFormat::ALWAYS_SHOW_MINUTES, false, false);
}

// The options keep the order of the values, because Choose and Chosen translate between value and
// index by position. All three have to be given the same list for one dropdown.
template <class Values, class ShowValue>
void SetOptions(Dropdown& dropdown, const Values& values, ShowValue show) {
    std::vector<Dropdown::Option> options;
    for (const auto& value : values) options.push_back({show(value)});
    dropdown.SetOptions(std::move(options));
}

// A value that isn't offered leaves the choice as it was.
template <class Values, class T>
void Choose(Dropdown& dropdown, const Values& values, T value) {
    const auto found = std::ranges::find(values, value);
    if (found != values.end()) dropdown.SetIndexWithoutNotify(int(found - values.begin()));
}

template <class Values>
auto Chosen(const Dropdown& dropdown, const Values& values) {
    // A negative index counts as the first value, while at() throws for one beyond the end.
    return values.at(size_t(std::max(dropdown.Index(), 0)));
}

// Never less than FEWEST_MEMBERS, so the range from that number up to this one holds at least one
// choice.
int GetMostMembers() { return std::max(Session().ServerConstants->maxLobbySize, FEWEST_MEMBERS); }

template <class Params>
std::shared_ptr<Params> Make(const std::string& levelId, int levelVersion) {
    auto params = std::make_shared<Params>();
    params->levelId = levelId;
    params->levelVersion = levelVersion;
    return params;
}

}

// --- The form ---------------------------------------------------------------------------------------------

void LobbyFormUI::OnCreate() {
    const int most = GetMostMembers();
    gameModeDropdown->SetIndexWithoutNotify(0);
    // The index counts from FEWEST_MEMBERS: if the server allows 8 or more, this is 8 - 2 = 6, and
    // if it allows only 5, it is 3.
    memberCountDropdown->SetIndexWithoutNotify(std::min(8, most) - FEWEST_MEMBERS);
    Choose(*durationDropdown, RACE_DURATIONS_SECONDS, 120);
    Choose(*roundCountDropdown, ROUNDS_RACE_ROUND_COUNTS, 5);
    Choose(*roundDurationDropdown, ROUNDS_RACE_MAX_ROUND_DURATIONS_SECONDS, 30);
}

// The choices are named anew each time: the player may have changed the language.
void LobbyFormUI::Open() {
    BaseUI::Open();
    SetOptions(*gameModeDropdown, GAME_MODES, [](GameMode mode) { return GetText(mode); });
    std::vector<int> memberCounts;
    // Kept for as long as the form is open, because indexes count from it. Asking GetFewestMembers
    // again later could give another number once somebody has joined, and the same index would
    // then mean another member count.
    fewestMembers = GetFewestMembers();
    for (int count = fewestMembers; count <= GetMostMembers(); ++count) memberCounts.push_back(count);
    SetOptions(*memberCountDropdown, memberCounts, ShowNumber);
    SetOptions(*durationDropdown, RACE_DURATIONS_SECONDS, ShowDuration);
    SetOptions(*roundCountDropdown, ROUNDS_RACE_ROUND_COUNTS, ShowNumber);
    SetOptions(*roundDurationDropdown, ROUNDS_RACE_MAX_ROUND_DURATIONS_SECONDS, ShowDuration);
}

// The inverse of the list built in Open: with choices that begin at 3, index 2 means 5 members.
int LobbyFormUI::GetMaxMemberCount() const { return memberCountDropdown->Index() + fewestMembers; }
int LobbyFormUI::GetFewestMembers() const { return FEWEST_MEMBERS; }

void LobbyFormUI::UpdateUI() {
    const GameMode mode = Chosen(*gameModeDropdown, GAME_MODES);
    // Both timed races share one duration dropdown, while the rounds race has two dropdowns of its
    // own. For the other modes all three are hidden.
    durationGo->SetActive(mode == GameMode::RACE || mode == GameMode::TEAM_RACE);
    roundCountGo->SetActive(mode == GameMode::ROUNDS_RACE);
    roundDurationGo->SetActive(mode == GameMode::ROUNDS_RACE);
    levelId.empty() ? levelView->InitializeEmpty() : levelView->Initialize(levelId, levelVersion);
}

void LobbyFormUI::OnClickSelectLevel() {
    Dialogs::Get<LevelPickerUIBase>().Open([this](const std::string& id, int32_t version) {
        levelId = id;
        levelVersion = version;
        UpdateUI();
    });
}

// Builds the type that belongs to the chosen mode and reads only the dropdowns which that mode
// uses. An empty levelId is passed on as it is; OnClickSubmit refuses it beforehand.
std::shared_ptr<GameParams> LobbyFormUI::GetGameParams() const {
    switch (Chosen(*gameModeDropdown, GAME_MODES)) {
        case GameMode::RACE: {
            auto params = Make<RaceGameParams>(levelId, levelVersion);
            params->durationSeconds = Chosen(*durationDropdown, RACE_DURATIONS_SECONDS);
            return params;
        }
        case GameMode::TEAM_RACE: {
            auto params = Make<TeamRaceGameParams>(levelId, levelVersion);
            params->durationSeconds = Chosen(*durationDropdown, RACE_DURATIONS_SECONDS);
            return params;
        }
        case GameMode::TEAM_SURVIVAL_RACE:
            return Make<TeamSurvivalRaceGameParams>(levelId, levelVersion);
        case GameMode::ROUNDS_RACE: {
            auto params = Make<RoundsRaceGameParams>(levelId, levelVersion);
            params->roundCount = Chosen(*roundCountDropdown, ROUNDS_RACE_ROUND_COUNTS);
            params->maxRoundDurationSeconds =
                Chosen(*roundDurationDropdown, ROUNDS_RACE_MAX_ROUND_DURATIONS_SECONDS);
            return params;
        }
        default:
            return Make<PracticeGameParams>(levelId, levelVersion);
    }
}

void LobbyFormUI::SetGameParams(const GameParams& params) {
    Choose(*gameModeDropdown, GAME_MODES, params.gameMode);
    // Level and version are replaced together, since the one means nothing without the other. The
    // view is not refreshed here, so the caller has to run UpdateUI afterwards.
    std::tie(levelId, levelVersion) = params.GetLevelIdAndVersion();
    // Only the dropdowns of the given mode are touched. The others keep their choice, which shows
    // again when the player changes the mode.
    if (const auto* race = dynamic_cast<const RaceGameParams*>(&params)) {
        Choose(*durationDropdown, RACE_DURATIONS_SECONDS, race->durationSeconds);
    } else if (const auto* teams = dynamic_cast<const TeamRaceGameParams*>(&params)) {
        Choose(*durationDropdown, RACE_DURATIONS_SECONDS, teams->durationSeconds);
    } else if (const auto* rounds = dynamic_cast<const RoundsRaceGameParams*>(&params)) {
        Choose(*roundCountDropdown, ROUNDS_RACE_ROUND_COUNTS, rounds->roundCount);
        Choose(
            *roundDurationDropdown, ROUNDS_RACE_MAX_ROUND_DURATIONS_SECONDS, rounds->maxRoundDurationSeconds);
    }
}

void LobbyFormUI::OnClickSubmit() {
    const std::string name(Trim(nameInputField->Text()));
    // Counted in UTF-16 units after trimming: spaces at the ends do not count, and a character
    // beyond the basic plane, such as most emoji, counts as two.
    const int length = int(Unicode::ToUtf16(name).size());
    const auto refuse = [](const std::string& text) { ToastController::Instance().Show(text); };
    if (length < MIN_LOBBY_NAME_LENGTH || length > MAX_LOBBY_NAME_LENGTH) {
        return refuse(Localization::Get("invalid_name_length", MIN_LOBBY_NAME_LENGTH, MAX_LOBBY_NAME_LENGTH));
    }
    if (!CheckLobbyNameCharacters(name)) return refuse(Localization::Get("invalid_name_characters"));
    if (levelId.empty()) return refuse(Localization::Get("level_required"));
    Submit(name);
}

void LobbyFormUI::Submit(const std::string& name) {
    // Read before the request goes out, so that the event logged after the answer names the values
    // as they were when it was sent.
    const int maxMemberCount = GetMaxMemberCount();
    const GameMode gameMode = Chosen(*gameModeDropdown, GAME_MODES);
    Send(name, WhileCovered([=, this](LobbyServiceResult result) {
             const auto retry = [=, this] { Submit(name); };
             // Being in another lobby already is not shown as a problem. The player is asked
             // first, and on agreement leaves that lobby with retry as the continuation, which
             // sends the same name again.
             if (result == LobbyServiceResult::YOU_ARE_ALREADY_IN_LOBBY) {
                 return Ask("already_in_lobby_leave_confirm", [=] { Session().LeaveLobby(retry); });
             }
             if (result != LobbyServiceResult::SUCCESS) return ShowProblem(result, retry);
             Finish();
             Analytics::LogEvent(
                 Event(), {{"privateLobby", privateToggle->IsOn()},
                           {"maxMemberCount", maxMemberCount},
                           {"gameMode", gameMode}});
         }));
}

// --- A new lobby ------------------------------------------------------------------------------------------

void CreateLobbyUI::Open() {
    LobbyFormUI::Open();
    // Needed even when nothing was changed: it shows the dropdowns that fit the mode and draws the
    // chosen level, or the empty view.
    UpdateUI();
}

void CreateLobbyUI::Send(const std::string& name, Callback callback) {
    LobbyService::CreateLobby(name, privateToggle->IsOn(), GetMaxMemberCount(), GetGameParams(), callback);
}

void CreateLobbyUI::Finish() {
    Close();
    // The list may not be open, in which case there is nothing to close before the lobby itself is
    // shown.
    if (auto* list = Dialogs::FindOpen<LobbyListUIBase>()) list->Close();
    Dialogs::Get<LobbyUIBase>().Open();
}

const char* CreateLobbyUI::Event() const { return Analytics::EVENT_CREATE_LOBBY; }

// --- The host's settings ----------------------------------------------------------------------------------

void UpdateLobbyUI::Open() {
    // Has to come first, because it builds the member choices and sets fewestMembers, from which
    // the index below is counted.
    LobbyFormUI::Open();
    if (const auto& lobby = Session().Lobby) {
        nameInputField->SetTextWithoutNotify(lobby->name);
        privateToggle->SetOnWithoutNotify(lobby->privateLobby);
        const int last = int(memberCountDropdown->Options().size()) - 1;
        // With four members in a lobby for ten, the choices begin at 4 and the index is 10 - 4 =
        // 6. A value outside the choices goes to the nearest one. Nothing is notified here; the
        // UpdateUI at the end does the refresh once.
        memberCountDropdown->SetIndexWithoutNotify(
            std::clamp(lobby->maxMemberCount - fewestMembers, 0, last));
        if (lobby->gameParams) SetGameParams(*lobby->gameParams);
    }
    UpdateUI();
}

// Called by the shared Open through the virtual method. A lobby with five members offers 5 and
// more; without a lobby the shared minimum holds.
int UpdateLobbyUI::GetFewestMembers() const {
    const auto& lobby = Session().Lobby;
    return std::max(LobbyFormUI::GetFewestMembers(), lobby ? int(lobby->members.size()) : 0);
}

void UpdateLobbyUI::Send(const std::string& name, Callback callback) {
    LobbyService::UpdateLobby(name, privateToggle->IsOn(), GetMaxMemberCount(), GetGameParams(), callback);
}

const char* UpdateLobbyUI::Event() const { return Analytics::EVENT_UPDATE_LOBBY; }

}
