// The dialogs and overlays that one feature opens of another, each as far as the others call it. The feature
// derives its dialog from the class here and writes the view that is named here; nobody wires anything:
//
//     Dialogs::Get<ProfileUIBase>().Open(profile, false);                      // any feature
//     if (auto* open = Dialogs::FindOpen<ProfileUIBase>()) open->UpdateUI();   // only when it is shown
//
//     class ProfileUI final : public ProfileUIBase { ... };                    // in features/profile
//     DESCRIBE_DERIVED(ProfileUI, BaseUI, nameLabel, OnClickReport)
//
// A dialog that only its own feature opens stands in that feature alone. The menu's tabs are in MenuTabs.h.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Describe.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/shared/records/levels/RunData.h"

namespace Brastel {

struct Club;
struct GameEvent;
struct Lobby;
struct LevelData;
struct Reward;
struct User;
struct UserPenalty;
struct UserProfile;
struct UserRoom;
enum class UserLeaderboardMode : int32_t;

// A dialog that is opened without anything.
#define BRASTEL_PLAIN_DIALOG(Type, view)                        \
    class Type : public BaseUI {                                \
    public:                                                     \
        static constexpr std::string_view VIEW = "views/" view; \
    };

// --- People ------------------------------------------------------------------------------------------------

DESCRIBED_ENUM(ProfileTab, STATS, RANKED, LEVELS)
DESCRIBED_ENUM(ProfileRankedSubtab, STATS, LEVELS)

class ProfileUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/profile";
    using BaseUI::Open;
    virtual void Open(
        std::shared_ptr<Brastel::UserProfile> userProfile, bool fromHome, ProfileTab tab = ProfileTab::STATS,
        ProfileRankedSubtab rankedSubtab = ProfileRankedSubtab::STATS) = 0;
    virtual void ClearCache() = 0;
    virtual void UpdateUI() = 0;
    virtual void UpdateHeaderUI() = 0;

    std::shared_ptr<Brastel::UserProfile> UserProfile;  // the one it shows
};

class ClubInfoUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/club_info";
    using BaseUI::Open;
    virtual void Open(const Club& club, const std::vector<User>& members) = 0;
};

DESCRIBED_ENUM(FriendsTab, GROUP, LOBBY, FRIENDS, REQUESTS)
DESCRIBED_ENUM(FriendsGroupTab, CHAT, MEMBERS)

class FriendsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/friends";
    virtual void UpdateUI() = 0;

    FriendsTab CurrentTab{};
    FriendsGroupTab CurrentGroupTab{};
};

DESCRIBED_ENUM(LobbyTab, CHAT, MEMBERS)
DESCRIBED_ENUM(LobbySideTab, CHAT, MEMBERS)

// The room of the lobby that the player is in.
class LobbyUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/lobby";
    virtual void ResetLastGameId() = 0;  // the next game is joined even if it was just left
    virtual void GoToGame(const Lobby& lobby, std::shared_ptr<LevelData> levelData) = 0;

    LobbyTab CurrentTab{};
};

// The same beside a running game.
class LobbySideUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/lobby_side";

    LobbySideTab CurrentTab{};
};

BRASTEL_PLAIN_DIALOG(LobbyListUIBase, "lobby_list")
BRASTEL_PLAIN_DIALOG(PlayerIconUIBase, "player_icon")

// --- Accounts and moderation -------------------------------------------------------------------------------

BRASTEL_PLAIN_DIALOG(LinkUIBase, "link")
BRASTEL_PLAIN_DIALOG(LoginUIBase, "login")
BRASTEL_PLAIN_DIALOG(ManageAccountUIBase, "manage_account")

class ReportsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/reports";
    virtual void Renew() = 0;  // after something has changed
};

class EmailPasswordUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/email_password";
    using Callback = std::function<void(const std::string& email, const std::string& password)>;
    using BaseUI::Open;
    // `login`: with an account that exists, else the account gets them.
    virtual void Open(bool login, Callback callback) = 0;
};

class PenaltyUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/penalty";
    using BaseUI::Open;
    virtual void Open(const UserPenalty& penalty) = 0;
};

class ManagePenaltiesUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/manage_penalties";
    using BaseUI::Open;
    virtual void Open(const User& user) = 0;
};

class UserReportUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/user_report";
    using BaseUI::Open;
    virtual void Open(
        const std::string& userId, const std::string& runId = "", const std::string& raceId = "",
        const std::string& eventId = "", const std::string& messageText = "") = 0;
};

class LevelReportUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/level_report";
    using BaseUI::Open;
    virtual void Open(const std::string& levelId) = 0;
};

class ClubReportUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/club_report";
    using BaseUI::Open;
    virtual void Open(const std::string& clubId) = 0;
};

// --- Levels, runs and leaderboards -------------------------------------------------------------------------

BRASTEL_PLAIN_DIALOG(LevelListUIBase, "level_list")
BRASTEL_PLAIN_DIALOG(LevelSubmissionListUIBase, "level_submission_list")
BRASTEL_PLAIN_DIALOG(DailyLevelSubmissionListUIBase, "daily_level_submission_list")
BRASTEL_PLAIN_DIALOG(BroadcastLevelsUIBase, "broadcast_levels")

// Levels of players.
class LevelBrowserUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/level_browser";
    virtual void ClearCache() = 0;
    virtual void UpdateUI() = 0;
};

class LevelPickerUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/level_picker";
    using BaseUI::Open;
    virtual void Open(std::function<void(const std::string& levelId, int32_t levelVersion)> callback) = 0;
    virtual void SelectLevel(const std::string& levelId, int32_t levelVersion) = 0;  // what its rows call
};

class LevelMedalsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/level_medals";
    using BaseUI::Open;
    virtual void Open(
        const std::string& levelId, int32_t levelVersion, int64_t silverMedalTime, int64_t goldMedalTime,
        int64_t authorTime) = 0;
};

class RunBrowserUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/run_browser";
    using Runs = std::vector<std::shared_ptr<RunData>>;
    using BaseUI::Open;
    // To choose one run; null when the player switches the practice ghost off.
    virtual void Open(
        const RunBrowserData& data, bool practiceGhost,
        std::function<void(std::shared_ptr<RunData>)> callback) = 0;
    // To choose several.
    virtual void Open(
        const RunBrowserData& data, Runs selectedRuns, std::shared_ptr<RunData> baseRun,
        std::function<void(Runs)> callback) = 0;
    virtual void ClearCache() = 0;
    virtual void UpdateUI() = 0;

    RunBrowserData Data;
};

// Runs that were made in the editor.
class EditorRunBrowserUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/editor_run_browser";
    using BaseUI::Open;
    virtual void Open(
        const std::string& levelId, bool practiceGhost,
        std::function<void(std::shared_ptr<RunData>)> callback) = 0;
};

class TeamSurvivalRunBrowserUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/team_survival_run_browser";
    using BaseUI::Open;
    virtual void Open(
        const TeamSurvivalRunBrowserData& data,
        std::function<void(std::vector<std::shared_ptr<RunData>>)> callback) = 0;
    virtual void ClearCache() = 0;

    TeamSurvivalRunBrowserData Data;
};

DESCRIBED_ENUM(LeaderboardTab, USERS, CLUBS, CLUB_LEAGUE)

class LeaderboardUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/leaderboard";
    using BaseUI::Open;
    virtual void Open(LeaderboardTab tab, std::optional<UserLeaderboardMode> userMode = {}) = 0;
    virtual void ClearCache() = 0;
    virtual void UpdateUI() = 0;
};

// --- Rewards, shop, passes ---------------------------------------------------------------------------------

// Opens the reward before the player's eyes. It then takes it from the pending ones, there and here.
class RewardUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/reward";
    using BaseUI::Open;
    virtual void Open(const Reward& reward) = 0;
};

class ChooseMaterialUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/choose_material";
    using BaseUI::Open;
    virtual void Open(int amount, std::function<void(const std::string& materialId)> callback) = 0;
};

class TrophyResetUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/trophy_reset";
    using BaseUI::Open;
    virtual void Open(const Reward& reward) = 0;
};

// The shops of the collection events.
#define BRASTEL_EVENT_SHOP(Type, view)                           \
    class Type : public BaseUI {                                 \
    public:                                                      \
        static constexpr std::string_view VIEW = "views/" view;  \
        using BaseUI::Open;                                      \
        virtual void Open(std::shared_ptr<GameEvent> event) = 0; \
    };

BRASTEL_EVENT_SHOP(PirateShopUIBase, "pirate_shop")
BRASTEL_EVENT_SHOP(HalloweenShopUIBase, "halloween_shop")
BRASTEL_EVENT_SHOP(ChristmasShopUIBase, "christmas_shop")
BRASTEL_EVENT_SHOP(EasterShopUIBase, "easter_shop")

BRASTEL_PLAIN_DIALOG(PassUIBase, "pass")
BRASTEL_PLAIN_DIALOG(TrophyRoadUIBase, "trophy_road")
BRASTEL_PLAIN_DIALOG(LabUIBase, "lab")
BRASTEL_PLAIN_DIALOG(RankedInfoUIBase, "ranked_info")

// --- What the menu shows by itself, each when it is time ---------------------------------------------------

class PromptUI : public BaseUI {
public:
    virtual bool ShouldShow() = 0;
};

#define BRASTEL_PROMPT(Type, view)                              \
    class Type : public PromptUI {                              \
    public:                                                     \
        static constexpr std::string_view VIEW = "views/" view; \
    };

BRASTEL_PROMPT(ClaimPassRewardsUIBase, "claim_pass_rewards")
BRASTEL_PROMPT(NewSeasonUIBase, "new_season")
BRASTEL_PROMPT(AdsUpdateUIBase, "ads_update")
BRASTEL_PROMPT(PreregistrationUIBase, "preregistration")
BRASTEL_PROMPT(JoinDiscordUIBase, "join_discord")
BRASTEL_PROMPT(FreeStuffUIBase, "free_stuff")

class EnableNotificationsUIBase : public PromptUI {
public:
    static constexpr std::string_view VIEW = "views/enable_notifications";
    virtual bool ShouldShowAfterClaimDailyOffer() = 0;  // which the shop asks
};

// --- Matches -----------------------------------------------------------------------------------------------

// The wait for a race: covers all, also across a change of screens.
class QueueUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/queue";
    virtual void GoToGame(const UserRoom& userRoom, std::shared_ptr<LevelData> levelData) = 0;
};

BRASTEL_PLAIN_DIALOG(JoiningGameUIBase, "joining_game")

#undef BRASTEL_PLAIN_DIALOG
#undef BRASTEL_PROMPT
#undef BRASTEL_EVENT_SHOP

}
