// Rankings of players, teams and clubs: the running season as it stands, past ones as they ended.
#include "src/shared/records/calls/LeaderboardCalls.h"
#include "src/server/Call.h"
#include "src/server/events/Rankings.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/RankedCalls.h"

namespace Brastel {

namespace {

using enum LeaderboardServiceResult;

// The season comes first, then a dot and the country's enum name: season 7 gives "7." followed by
// that name. World rankings use the season number alone as their scope.
std::string ScopeOf(int season, Country country) {
    return std::to_string(season) + "." + std::string(EnumName(country));
}

// The season before counts as empty when there was none.
Json GetWinners(Call& call, const char* kind, const char* members) {
    // Entries keep the order in which EndRankings stored them, best first, so the first `places`
    // are the winners. `members` is the key that holds the entries in that kind's JSON, "users" or
    // "clubs".
    Json winners = Json::List();
    const FinalList* last = call.store.Find<FinalList>(FinalListId(kind, call.server.SeasonNumber() - 1));
    const int places = call.server.numbers["season"]["placesWithBadge"].ToInt32();
    if (!last) return winners;
    for (const Json& entry : last->leaderboard[members].GetElements()) {
        // With 3 places and 100 entries the first three are taken; with only 2 entries, both are.
        if (int(winners.GetElements().size()) < places) winners.Add(entry);
    }
    return winners;
}

// As it ended.
template <const char* kind>
Json GetPast(Call& call, int season) {
    // Null when nothing was kept under that number, so the pointer is followed only after the
    // check below.
    const FinalList* list = call.store.Find<FinalList>(FinalListId(kind, season));
    // While season 5 runs, 1 to 4 pass if their list was kept. Season 5 itself is refused because
    // its ranking still changes, and so are 0 and negative numbers.
    if (season < 1 || season >= call.server.SeasonNumber() || !list) throw Refusal(LEADERBOARD_NOT_FOUND);
    return list->leaderboard;
}
// Named arrays, because a string literal can't be a template argument for GetPast. Their text has
// to equal the kinds that EndRankings hands to FinalListId, or past rankings are not found.
constexpr char PLAYERS[] = "players", DUELISTS[] = "duelists", TEAMS[] = "teams", CLUBS[] = "clubs";

std::pair<Leaderboard, Json> GetWorldLeaderboard(Call& call) {
    const int season = call.server.SeasonNumber();
    // The ranking is built anew from the store for each call, while the winners come from the list
    // kept at the end of the season before.
    return {ListPlayers(call.server, season, std::to_string(season)), GetWinners(call, PLAYERS, "users")};
}
Leaderboard GetRegionLeaderboard(Call& call, Country country) {
    const int season = call.server.SeasonNumber();
    return ListPlayers(call.server, season, ScopeOf(season, country));
}
Competitive1v1Leaderboard GetDuelists(Call& call) {
    return ListDuelists(call.server, call.server.SeasonNumber());
}
Competitive2v2Leaderboard GetTeams(Call& call) { return ListTeams(call.server, call.server.SeasonNumber()); }

std::pair<ClubLeaderboard, Json> GetWorldClubLeaderboard(Call& call) {
    const int season = call.server.SeasonNumber();
    return {
        ListClubs(call.server, season, "clubs.trophies", std::to_string(season)),
        GetWinners(call, CLUBS, "clubs")};
}
ClubLeaderboard GetRegionClubLeaderboard(Call& call, Country country) {
    const int season = call.server.SeasonNumber();
    return ListClubs(call.server, season, "clubs.trophies", ScopeOf(season, country));
}
ClubLeaderboard GetWorldClubLeagueLeaderboard(Call& call) {
    // League ranks are not listed by season, unlike trophies, so the scope carries none. The
    // season number passed here only labels the answer.
    return ListClubs(call.server, call.server.SeasonNumber(), "clubs.leagueRank", "");
}
ClubLeaderboard GetRegionClubLeagueLeaderboard(Call& call, Country country) {
    // The scope is the country's name alone, not what ScopeOf makes, for the same reason.
    return ListClubs(
        call.server, call.server.SeasonNumber(), "clubs.leagueRank", std::string(EnumName(country)));
}

// --- Speed points -----------------------------------------------------------------------------------------

std::pair<RankedLeaderboard, int> GetRankedLeaderboard(Call& call) {
    RankedLeaderboard leaderboard;
    const ListQuery query{.limit = Constants::LEADERBOARD_ENTRY_COUNT, .descending = true};
    // The ids in this list are user ids, and they also lead to the StoredRanked with the speed
    // points.
    for (const std::string& userId : call.store.List("userRanked", query)) {
        const User* user = call.store.Find<User>(userId);
        // A user who no longer exists is left out without a replacement, so the answer can be
        // shorter than the limit.
        if (!user) continue;
        leaderboard.users.push_back(
            {user->id, user->displayName, user->clubName, user->country, user->playerIcon, user->skin,
             call.store.Get<StoredRanked>(userId).speedPoints});
    }
    // The caller's position is asked for separately, so it doesn't depend on the caller being
    // among the entries above.
    return {std::move(leaderboard), GetRankedPosition(call.server, call.userId)};
}

std::tuple<RankedLevels, std::vector<RankedLevelParams>, UserRanked> InitializeRanked(Call& call) {
    // Without the feature the levels stay empty, the loops below add nothing, and the player still
    // gets a valid answer instead of a refusal.
    const bool isOpen = Contains(call.GetInventory().features, Feature::RANKED_LEVELS);
    const RankedLevels levels = isOpen ? GetRankedLevels(call.server) : RankedLevels();
    // One flat list for all packs, in the order of packs and then of levels: packs of 3 and 2
    // levels give five entries, the fourth for the first level of the second pack.
    std::vector<RankedLevelParams> params;
    for (const RankedLevelPack& pack : levels.packs) {
        for (const RankedLevel& level : pack.levels)
            params.push_back(GetRankedLevelParams(call.server, level));
    }
    // Someone without a stored record gets default values, and none is created by asking.
    const StoredRanked* own = call.store.Find<StoredRanked>(call.userId);
    return {levels, params, own ? UserRanked(*own) : UserRanked()};
}

}

// Ties each declared call to the function that answers it. The four calls for past rankings share
// GetPast and differ only in the kind they look up.
void AddLeaderboardCalls(Routes& routes) {
    using Calls = LeaderboardCalls<Served>;
    routes.Add(Calls::GetWorldLeaderboard, GetWorldLeaderboard);
    routes.Add(Calls::GetRegionLeaderboard, GetRegionLeaderboard);
    routes.Add(Calls::GetPastLeaderboard, GetPast<PLAYERS>);
    routes.Add(Calls::GetCompetitive1v1Leaderboard, GetDuelists);
    routes.Add(Calls::GetPastCompetitive1v1Leaderboard, GetPast<DUELISTS>);
    routes.Add(Calls::GetCompetitive2v2Leaderboard, GetTeams);
    routes.Add(Calls::GetPastCompetitive2v2Leaderboard, GetPast<TEAMS>);
    routes.Add(Calls::GetWorldClubLeaderboard, GetWorldClubLeaderboard);
    routes.Add(Calls::GetRegionClubLeaderboard, GetRegionClubLeaderboard);
    routes.Add(Calls::GetPastClubLeaderboard, GetPast<CLUBS>);
    routes.Add(Calls::GetWorldClubLeagueLeaderboard, GetWorldClubLeagueLeaderboard);
    routes.Add(Calls::GetRegionClubLeagueLeaderboard, GetRegionClubLeagueLeaderboard);
    routes.Add(RankedCalls<Served>::GetRankedLeaderboard, GetRankedLeaderboard);
    routes.Add(RankedCalls<Served>::InitializeRanked, InitializeRanked);
}

}
