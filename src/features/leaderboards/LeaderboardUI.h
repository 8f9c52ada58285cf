// The rankings of players and clubs, of the world or a country, of this season and past ones.
//
// A ranking is fetched when it is first looked at, and kept until the dialog opens again.
#pragma once

#include "engine/controls/Button.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/Toggle.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/features/leaderboards/LeaderboardItems.h"
#include "src/features/leaderboards/SeasonStepper.h"
#include "src/shared/records/players/Leaderboard.h"

namespace Brastel {

// Which ranking is meant.
struct LeaderboardView {
    LeaderboardTab tab{};
    UserLeaderboardMode userMode{};
    // May stay false while a ranking without regions is shown, so ask IsOfWorld() rather than this
    // field.
    bool world = true;
    int season = 0;
    // Kept beside the season so that choosing the service call needs no look at the session.
    bool isCurrentSeason = true;
    Country country{};  // whose ranking that of the region is

    bool IsOfUsers(UserLeaderboardMode mode) const {
        return tab == LeaderboardTab::USERS && userMode == mode;
    }
    // Club tabs have regions in both kinds of ranking; among the users only trophies do.
    bool HasRegions() const {
        return tab != LeaderboardTab::USERS || userMode == UserLeaderboardMode::TROPHIES;
    }
    // True for the rated queues and ranked levels whatever world says, which keeps their keys free
    // of a region.
    bool IsOfWorld() const { return world || !HasRegions(); }
    // False for a region, for the club league and for ranked levels: these have just one ranking,
    // and the season is then neither fetched by, logged nor part of the key.
    bool HasSeasons() const;
    std::string Key() const;
};

// Shared between the callback that fills it and the handler that draws from it. It is filled
// before the rows are handed over, so whoever sees the rows finds the notes complete.
struct LeaderboardNotes {
    int ownPosition = -1;  // of ranked levels
    std::vector<LeaderboardWinner> prevWinners;
};

class LeaderboardUI final : public LeaderboardUIBase {
public:
    // Leaves the last user mode in place when none is given.
    void Open(LeaderboardTab tab, std::optional<UserLeaderboardMode> userMode = {}) override;
    void ResetState();
    void ClearCache() override;
    void UpdateUI() override;

    void OnChooseTab(int tab);
    void OnChangeUsersMode(int mode);
    void OnChooseRegion(int region);  // 0: the world
    void OnChooseSeason(int chosen);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(LeaderboardUI)
    template <class P>
    struct Ranking {
        // Null only in an entry that Find has just added; it sets both pointers together.
        std::shared_ptr<Pages<P>> pages;
        // What the answer tells beside the rows.
        std::shared_ptr<LeaderboardNotes> notes;
    };
    template <class P>
    using Rankings = OrderedMap<std::string, Ranking<P>>;

    // Built anew from the fields at each call, so a stored view does not follow later choices.
    LeaderboardView View() const;
    void UpdateUsersUI();
    void UpdateTeamsUI();
    void UpdateClubsUI();
    void ShowPrevWinners(const LeaderboardNotes& notes);
    std::optional<LeaderboardUserItemData> MakeOwnUser() const;
    std::optional<LeaderboardClubItemData> MakeOwnClub() const;

    Ref<ToggleGroup> tabs, regionTabs;
    Ref<Dropdown> usersModeDropdown;
    Ref<Image> regionFlagIcon;
    Ref<SeasonStepper> seasonStepper;
    Ref<Object> usersGo, teamsGo, clubsGo, prevWinnersGo;
    std::vector<Ref<LeaderboardPrevWinnerItem>> prevWinnersItems;
    Ref<PagedListView> userList, teamList, clubList;
    Ref<LeaderboardUserItem> localUserItem;
    Ref<LeaderboardClubItem> localClubItem;

    // Empty until OnCreate, and dereferenced without a check after it.
    std::optional<PagedList<LeaderboardUserItem, LeaderboardUserItemData>> userPool;
    std::optional<PagedList<Competitive2v2LeaderboardTeamItem, Competitive2v2LeaderboardTeamItemData>>
        teamPool;
    std::optional<PagedList<LeaderboardClubItem, LeaderboardClubItemData>> clubPool;

    LeaderboardTab currentTab{};
    UserLeaderboardMode currentUserMode{};
    bool world = true;
    int season = 0;
    // Keyed by LeaderboardView::Key(). There is a map for each row type, and ClearCache must empty
    // all three.
    Rankings<LeaderboardUserItemData> users;
    Rankings<Competitive2v2LeaderboardTeamItemData> teams;
    Rankings<LeaderboardClubItemData> clubs;
};
DESCRIBE_DERIVED(
    LeaderboardUI, BaseUI, tabs, regionTabs, usersModeDropdown, regionFlagIcon, seasonStepper, usersGo,
    teamsGo, clubsGo, prevWinnersGo, prevWinnersItems, userList, teamList, clubList, localUserItem,
    localClubItem, OnChooseTab, OnChangeUsersMode, OnChooseRegion, OnChooseSeason)

}
