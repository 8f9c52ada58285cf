/*
 * Shows one ranking at a time, chosen by tab, user mode, region and season. A change of choice
 * sets a field and runs UpdateUI, which snapshots the fields as a LeaderboardView, finds or makes
 * the cached ranking under that view's key, and hands its pages to the list of users, teams or
 * clubs. The pages fetch through a callback built by Take, which turns the differing service
 * answers into rows and puts what else they tell into notes. The onShow handlers of the user and
 * club lists share those notes and fill in the previous winners and the player's or club's own
 * row.
 */
#include "src/features/leaderboards/LeaderboardUI.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "src/client/backend/calls/LeaderboardService.h"
#include "src/client/backend/calls/RankedService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

REGISTER_COMPONENT(LeaderboardUI)

using enum LeaderboardTab;
using enum UserLeaderboardMode;

// --- Which ranking ----------------------------------------------------------------------------------------

bool LeaderboardView::HasSeasons() const { return IsOfWorld() && tab != CLUB_LEAGUE && !IsOfUsers(RANKED); }

// Views with equal keys share one cached ranking, so only what changes the ranking goes in.
// Trophies in season 5 of the world give "USERS TROPHIES 5", the region gives "USERS TROPHIES
// region", and ranked levels give "USERS RANKED" whatever the season or region fields hold.
std::string LeaderboardView::Key() const {
    std::string key(EnumName(tab));
    if (tab == USERS) key += " " + std::string(EnumName(userMode));
    // Where there are no seasons the number is left out. Otherwise the same ranking would be
    // fetched again under a second key after the stepper had moved.
    if (HasSeasons()) key += " " + std::to_string(season);
    return IsOfWorld() ? key : key + " region";
}

// A copy by value, so a fetch keeps the choice it was made for even when the fields change before
// the answer comes. It needs a logged-in user, as User is dereferenced.
LeaderboardView LeaderboardUI::View() const {
    const DataController& data = Session();
    // The region of the club tabs is the club's country, which may differ from the player's.
    // Without a club they fall back to the player's country.
    const bool isOfClub = currentTab != USERS && data.ClubData;
    return {
        currentTab,
        currentUserMode,
        world,
        season,
        season == data.SeasonNumber(),
        isOfClub ? data.ClubData->club.country : data.User->country};
}

// --- Answers ----------------------------------------------------------------------------------------------

namespace {

// Take calls Note once for each extra argument of an answer, and the argument's type picks the
// overload. An answer without extras leaves the notes at their defaults.
void Note(LeaderboardNotes& notes, int32_t ownPosition) { notes.ownPosition = ownPosition; }
// Kept in the order of the answer, since ShowPrevWinners fills its items by index. The last value
// is false for a user and true for a club.
void Note(LeaderboardNotes& notes, const std::vector<LeaderboardUser>& winners) {
    for (const LeaderboardUser& user : winners) {
        notes.prevWinners.push_back({user.id, user.displayName, user.trophies, false});
    }
}
void Note(LeaderboardNotes& notes, const std::vector<ClubLeaderboardClub>& winners) {
    for (const ClubLeaderboardClub& club : winners) {
        notes.prevWinners.push_back({club.id, club.name, club.trophies, true});
    }
}

// The answers name their list differently, so the member is chosen at compile time by which one
// exists. The result refers into the ranking, which must outlive the loop over it.
template <class Ranking>
const auto& EntriesOf(const Ranking& ranking) {
    if constexpr (requires { ranking.teams; }) {
        return ranking.teams;
    } else if constexpr (requires { ranking.clubs; }) {
        return ranking.clubs;
    } else {
        return ranking.users;
    }
}

// Logs only the parameters that matter to the view: a club league ranking sends its mode and
// world, but no season, even though the view carries one.
void LogView(const LeaderboardView& view) {
    Analytics::Parameters parameters{{"mode", EnumName(view.tab)}};
    if (view.tab == USERS) parameters.emplace_back("userMode", EnumName(view.userMode));
    if (view.HasRegions()) parameters.emplace_back("world", view.world);
    if (view.HasSeasons()) parameters.emplace_back("season", view.season);
    Analytics::LogEvent(Analytics::EVENT_BROWSE_TROPHY_LEADERBOARD, parameters);
}

// Not every season of the rated queues has taken place: then there are no rows, and no alert.
template <class Result>
bool IsMissing(Result) {
    return false;
}
// For this exact type the plain function wins over the template. Results of other services go to
// the template, so their enums need no such value.
bool IsMissing(LeaderboardServiceResult result) {
    return result == LeaderboardServiceResult::LEADERBOARD_NOT_FOUND;
}

// A callback for any of the services. `makeRow` gets the position and the entry.
template <class P, class MakeRow>
auto Take(
    const LeaderboardView& view, std::shared_ptr<LeaderboardNotes> notes, typename Pages<P>::Answer answer,
    MakeRow makeRow) {
    // The captures are copies because the answer may come after the fetching function has
    // returned. The arguments are generic so that one body fits services with different results,
    // rankings and extras.
    return [=](auto result, auto ranking, auto... others) {
        std::vector<P> rows;
        // Without a ranking the notes stay as they are, nothing is logged, and the answer carries
        // no rows.
        if (ranking) {
            (Note(*notes, others), ...);
            // The size before the row is added is its position, counted from 0: the first entry
            // gets 0 and the third gets 2.
            for (const auto& entry : EntriesOf(*ranking)) rows.push_back(makeRow(int(rows.size()), entry));
            LogView(view);
        }
        const bool isOfRatedQueue = view.IsOfUsers(COMPETITIVE_1V1) || view.IsOfUsers(COMPETITIVE_2V2);
        // Only the two rated queues turn a missing leaderboard into an empty success; trophy and
        // club rankings pass it on as it came. The success value is taken from the result's own
        // type, as that differs between services.
        if (isOfRatedQueue && IsMissing(result)) result = decltype(result)::SUCCESS;
        answer(result, std::move(rows), true);
    };
}

// RANKED and COMPETITIVE_1V1 are tested before the region, because they have none while world may
// still be false from an earlier choice. COMPETITIVE_2V2 does not come here: UpdateUI sends it to
// the teams.
void FetchUsers(
    const LeaderboardView& view, std::shared_ptr<LeaderboardNotes> notes,
    Pages<LeaderboardUserItemData>::Answer answer) {
    auto take = Take<LeaderboardUserItemData>(view, notes, answer, [](int position, const auto& user) {
        return LeaderboardUserItemData(position, user);
    });
    if (view.userMode == RANKED) {
        RankedService::GetRankedLeaderboard(take);
    } else if (view.userMode == COMPETITIVE_1V1) {
        view.isCurrentSeason ? LeaderboardService::GetCompetitive1v1Leaderboard(take)
                             : LeaderboardService::GetPastCompetitive1v1Leaderboard(view.season, take);
    } else if (!view.world) {
        // A region has only its present ranking, so the season is ignored here, just as HasSeasons
        // is false for such a view.
        LeaderboardService::GetRegionLeaderboard(view.country, take);
    } else {
        view.isCurrentSeason ? LeaderboardService::GetWorldLeaderboard(take)
                             : LeaderboardService::GetPastLeaderboard(view.season, take);
    }
}

// There is no region branch, since HasRegions is false for this mode. Each row holds its own copy
// of the team, so it does not depend on the answer staying alive.
void FetchTeams(
    const LeaderboardView& view, std::shared_ptr<LeaderboardNotes> notes,
    Pages<Competitive2v2LeaderboardTeamItemData>::Answer answer) {
    using Row = Competitive2v2LeaderboardTeamItemData;
    auto take = Take<Row>(view, notes, answer, [](int position, const Competitive2v2LeaderboardTeam& team) {
        return Row{position, std::make_shared<Competitive2v2LeaderboardTeam>(team)};
    });
    view.isCurrentSeason ? LeaderboardService::GetCompetitive2v2Leaderboard(take)
                         : LeaderboardService::GetPastCompetitive2v2Leaderboard(view.season, take);
}

void FetchClubs(
    const LeaderboardView& view, std::shared_ptr<LeaderboardNotes> notes,
    Pages<LeaderboardClubItemData>::Answer answer) {
    // Decides both the service call and how each row is built. The league has a world and a region
    // ranking but no past ones, so its branch never looks at the season.
    const bool isOfLeague = view.tab == CLUB_LEAGUE;
    auto take = Take<LeaderboardClubItemData>(
        view, notes, answer, [=](int position, const ClubLeaderboardClub& club) {
            return LeaderboardClubItemData(position, club, isOfLeague);
        });
    if (isOfLeague) {
        view.world ? LeaderboardService::GetWorldClubLeagueLeaderboard(take)
                   : LeaderboardService::GetRegionClubLeagueLeaderboard(view.country, take);
    } else if (!view.world) {
        LeaderboardService::GetRegionClubLeaderboard(view.country, take);
    } else {
        view.isCurrentSeason ? LeaderboardService::GetWorldClubLeaderboard(take)
                             : LeaderboardService::GetPastClubLeaderboard(view.season, take);
    }
}

// The ranking of that view, made when it is first looked at.
template <class Rankings, class Fetch>
auto& Find(Rankings& rankings, const LeaderboardView& view, Fetch fetch) {
    // Indexing adds an empty entry when the key is new, and null pages are the sign of that.
    // Making the pages here is what lets a return to an earlier tab or season reuse its rows.
    auto& ranking = rankings[view.Key()];
    if (!ranking.pages) {
        using PagesOfIt = std::remove_reference_t<decltype(*ranking.pages)>;
        ranking.notes = std::make_shared<LeaderboardNotes>();
        // The fetch holds its own view and shares the notes of this ranking. An answer that
        // arrives after the cache was cleared therefore cannot write into the notes of a newer
        // ranking.
        ranking.pages = std::make_shared<PagesOfIt>(
            [=, notes = ranking.notes](const auto&, auto answer) { fetch(view, notes, answer); });
    }
    return ranking;
}

// The rows are handed over only once they are READY. Until then PositionOf gets null, which keeps
// "not known yet" apart from "not among the rows".
template <class P>
int PositionIn(const Pages<P>& pages, const std::string& id) {
    return PositionOf(id, pages.State() == PagesState::READY ? &pages.Rows() : nullptr);
}

}

// --- The dialog -------------------------------------------------------------------------------------------

void LeaderboardUI::OnCreate() {
    // The pools need the lists, which are not there yet at construction, so they are optionals
    // filled here. UpdateUI uses them unchecked and must not run before this.
    userPool.emplace(*userList);
    teamPool.emplace(*teamList);
    clubPool.emplace(*clubList);
}

// Without a user mode the one chosen last stays. ResetState has to come before UpdateUI, which
// would otherwise draw the old season and reuse rankings from the previous opening.
void LeaderboardUI::Open(LeaderboardTab tab, std::optional<UserLeaderboardMode> userMode) {
    LeaderboardUIBase::Open();
    std::vector<Dropdown::Option> modes;
    // The options follow the order of the enum, so an option's index is the enumerator's value.
    // OnChangeUsersMode casts it straight back.
    for (int n = 0; n < EnumCount<UserLeaderboardMode>(); ++n)
        modes.push_back({GetText(UserLeaderboardMode(n))});
    usersModeDropdown->SetOptions(std::move(modes));
    currentTab = tab;
    if (userMode) currentUserMode = *userMode;
    ResetState();
    UpdateUI();
}

void LeaderboardUI::ResetState() {
    world = true;
    season = Session().SeasonNumber();
    ClearCache();
}

void LeaderboardUI::ClearCache() {
    users.Clear();
    teams.Clear();
    clubs.Clear();
}

// Brings the controls in line with the fields, then shows the one list that belongs to the view.
// The controls are set without notifying, because their handlers call UpdateUI themselves.
void LeaderboardUI::UpdateUI() {
    const LeaderboardView view = View();
    const bool isOfTeams = view.IsOfUsers(COMPETITIVE_2V2);
    tabs->ChooseWithoutNotify(int(currentTab));
    usersModeDropdown->object->SetActive(currentTab == USERS);
    usersModeDropdown->SetIndexWithoutNotify(int(currentUserMode));
    regionTabs->object->SetActive(view.HasRegions());
    regionTabs->ChooseWithoutNotify(world ? 0 : 1);
    // Taken from the view rather than the user, so the flag changes to the club's country on the
    // club tabs.
    regionFlagIcon->SetSprite(Content::Current().Get<Sprite>(GetSprite(view.country)));
    usersGo->SetActive(currentTab == USERS && !isOfTeams);
    teamsGo->SetActive(isOfTeams);
    clubsGo->SetActive(currentTab != USERS);
    seasonStepper->object->SetActive(view.HasSeasons());
    seasonStepper->Show(season);
    // Only the list that is seen says whose winners stand beside it.
    userPool->onShow = nullptr;
    clubPool->onShow = nullptr;
    if (currentTab != USERS) return UpdateClubsUI();
    isOfTeams ? UpdateTeamsUI() : UpdateUsersUI();
}

// Region and season carry over to the new tab. If it has neither, the view ignores them, and they
// count again on going back.
void LeaderboardUI::OnChooseTab(int tab) {
    currentTab = LeaderboardTab(tab);
    UpdateUI();
}
void LeaderboardUI::OnChangeUsersMode(int mode) {
    currentUserMode = UserLeaderboardMode(mode);
    UpdateUI();
}
// The inverse of the index set in UpdateUI: 0 is the world, and 1 the country.
void LeaderboardUI::OnChooseRegion(int region) {
    world = region == 0;
    UpdateUI();
}

void LeaderboardUI::OnChooseSeason(int chosen) {
    season = chosen;
    UpdateUI();
}

void LeaderboardUI::ShowPrevWinners(const LeaderboardNotes& notes) {
    const LeaderboardView view = View();
    // Winners stand only beside the current world ranking of trophies or clubs. From season 2 on
    // there is an earlier season to have been won; in season 1 the panel is hidden.
    const bool hasThem = view.world && view.isCurrentSeason && season >= 2 &&
                         (currentTab == CLUBS || view.IsOfUsers(TROPHIES));
    prevWinnersGo->SetActive(hasThem);
    for (size_t n = 0; n < prevWinnersItems.size(); ++n) {
        // Items beyond the winners get an empty one, so that none keeps a name from another
        // ranking. With three items and two winners, the third is cleared.
        prevWinnersItems[n]->Initialize(
            n < notes.prevWinners.size() ? notes.prevWinners[n] : LeaderboardWinner());
    }
}

// --- Players ----------------------------------------------------------------------------------------------

void LeaderboardUI::UpdateUsersUI() {
    // A copy of the two shared pointers, not a reference into the map, so the handler's notes
    // survive a ClearCache.
    const auto ranking = Find(users, View(), FetchUsers);
    // Set before Show, so that whatever Show brings about already meets the handler of this
    // ranking. It computes the own row anew each time, as the position may become known later than
    // the rest.
    userPool->onShow = [this, notes = ranking.notes] {
        ShowPrevWinners(*notes);
        std::optional<LeaderboardUserItemData> own = MakeOwnUser();
        localUserItem->object->SetActive(own.has_value());
        if (!own) return;
        const auto& pages = *userPool->Shown();
        // Ranked levels take the position from the answer; the other modes search the rows by id.
        // A position still at -1, or pages that are not READY, give POSITION_NOT_READY.
        own->position = currentUserMode != RANKED ? PositionIn(pages, own->id)
                        : pages.State() == PagesState::READY && notes->ownPosition >= 0 ? notes->ownPosition
                                                                                        : POSITION_NOT_READY;
        localUserItem->Initialize(*own);
    };
    userPool->Show(ranking.pages);
}

void LeaderboardUI::UpdateTeamsUI() {
    // Teams have neither winners nor an own row. The empty notes clear the items, and the view
    // itself makes ShowPrevWinners hide the panel.
    ShowPrevWinners({});
    teamPool->Show(Find(teams, View(), FetchTeams).pages);
}

// Null when the player took no part.
std::optional<LeaderboardUserItemData> LeaderboardUI::MakeOwnUser() const {
    const DataController& data = Session();
    const User& user = *data.User;
    const LeaderboardView view = View();
    // Being off the current season is not enough. With season 3 of 5 chosen and then the region,
    // HasSeasons is false, so the present trophies are shown, matching the region's ranking.
    const bool isPast = view.HasSeasons() && !view.isCurrentSeason;
    std::optional<LeaderboardUserItemData> own;
    if (view.userMode == TROPHIES) {
        const UserSeason* past = isPast ? user.seasons.Find(season) : nullptr;
        if (isPast && !past) return {};
        LeaderboardUser entry;
        entry.trophies = past ? past->trophies : user.trophies;
        entry.league = past ? past->league : user.league;
        // The 0 is only a placeholder in each branch; the onShow handler sets the real position
        // before the row is drawn.
        own.emplace(0, entry);
    } else if (view.userMode == COMPETITIVE_1V1) {
        const UserCompetitive1v1Event& event = user.competitive1v1Event;
        const UserCompetitive1v1EventSeason* past = isPast ? event.seasons.Find(season) : nullptr;
        if (isPast && !past) return {};
        Competitive1v1LeaderboardUser entry;
        entry.elo = past ? past->elo : event.elo;
        entry.leagueNum = past ? past->leagueNum : event.leagueNum;
        own.emplace(0, entry);
    } else {
        // What is left is RANKED, as teams have no own row. Its points live in a record of their
        // own that may be absent, and then there is no row.
        if (!data.UserRanked) return {};
        RankedLeaderboardUser entry;
        entry.speedPoints = data.UserRanked->speedPoints;
        own.emplace(0, entry);
    }
    // The constructor got only the scores, so the identity is filled in here for all modes. The
    // position is searched by this id.
    own->id = user.id;
    own->displayName = user.displayName;
    own->clubName = user.clubName;
    own->playerIcon = user.playerIcon;
    own->skin = user.skin;
    own->isOwn = true;
    return own;
}

// --- Clubs ------------------------------------------------------------------------------------------------

void LeaderboardUI::UpdateClubsUI() {
    const auto ranking = Find(clubs, View(), FetchClubs);
    clubPool->onShow = [this, notes = ranking.notes] {
        ShowPrevWinners(*notes);
        std::optional<LeaderboardClubItemData> own = MakeOwnClub();
        localClubItem->object->SetActive(own.has_value());
        if (!own) return;
        // Clubs have no position in the notes that is read, so it is looked up by id for trophies
        // and league alike.
        own->position = PositionIn(*clubPool->Shown(), own->id);
        localClubItem->Initialize(*own);
    };
    clubPool->Show(ranking.pages);
}

// Null without a club, or when it took no part.
std::optional<LeaderboardClubItemData> LeaderboardUI::MakeOwnClub() const {
    const ClubData* data = Session().ClubData.get();
    if (!data) return {};
    const Club& club = data->club;
    const LeaderboardView view = View();
    // The club league has no seasons, so isPast is false there even when the stepper was left on
    // an earlier season.
    const bool isPast = view.HasSeasons() && !view.isCurrentSeason, isOfLeague = currentTab == CLUB_LEAGUE;
    const ClubSeason* past = isPast ? club.seasons.Find(season) : nullptr;
    // A past season without a record, or a league the club is not taking part in, leaves no row to
    // show.
    if ((isPast && !past) || (isOfLeague && !club.league.participating)) return {};
    // Only the member count and trophies come from the past season. Name, icon, country and league
    // number are the club's present ones.
    LeaderboardClubItemData own(
        0,
        {club.id, club.name, club.clubIcon, club.country, past ? past->memberCount : club.memberCount,
         past ? past->trophies : club.trophies, club.league.leagueNum},
        isOfLeague);
    own.isOwn = true;
    return own;
}

}
