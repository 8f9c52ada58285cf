// Rankings of players, teams and clubs: the running season as it stands, past ones as they ended.
#include "src/server/Call.h"
#include "src/server/events/Rankings.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ServiceResults.h"

namespace Brastel {

namespace {

using enum LeaderboardServiceResult;

Json Send(Json leaderboard) { return Json::Record({{"leaderboard", std::move(leaderboard)}}); }

std::string GetCountryScope(const Call& call) {
    return std::to_string(call.server.SeasonNumber()) + "." +
           std::string(EnumName(call.Get<Country>("country")));
}

// The season before counts as empty when there was none.
Json GetWinners(Call& call, const char* kind, const char* members) {
    Json winners = Json::List();
    const FinalList* last = call.store.Find<FinalList>(FinalListId(kind, call.server.SeasonNumber() - 1));
    const int places = call.server.numbers["season"]["placesWithBadge"].ToInt32();
    if (!last) return winners;
    for (const Json& entry : last->leaderboard[members].GetElements()) {
        if (int(winners.GetElements().size()) < places) winners.Add(entry);
    }
    return winners;
}

Json SendPast(Call& call, const char* kind) {
    const int season = call.Get<int>("season");
    const FinalList* list = call.store.Find<FinalList>(FinalListId(kind, season));
    if (season < 1 || season >= call.server.SeasonNumber() || !list) throw Refusal(LEADERBOARD_NOT_FOUND);
    return Send(list->leaderboard);
}

Json GetWorldLeaderboard(Call& call) {
    const int season = call.server.SeasonNumber();
    Json answer = Send(ToJson(ListPlayers(call.server, season, std::to_string(season))));
    answer.Set("prevWinners", GetWinners(call, "players", "users"));
    return answer;
}
Json GetRegionLeaderboard(Call& call) {
    return Send(ToJson(ListPlayers(call.server, call.server.SeasonNumber(), GetCountryScope(call))));
}
Json GetPastLeaderboard(Call& call) { return SendPast(call, "players"); }

Json GetCompetitive1v1Leaderboard(Call& call) {
    return Send(ToJson(ListDuelists(call.server, call.server.SeasonNumber())));
}
Json GetPastCompetitive1v1Leaderboard(Call& call) { return SendPast(call, "duelists"); }
Json GetCompetitive2v2Leaderboard(Call& call) {
    return Send(ToJson(ListTeams(call.server, call.server.SeasonNumber())));
}
Json GetPastCompetitive2v2Leaderboard(Call& call) { return SendPast(call, "teams"); }

Json SendClubs(Call& call, const char* list, const std::string& scope) {
    return Send(ToJson(ListClubs(call.server, call.server.SeasonNumber(), list, scope)));
}

Json GetWorldClubLeaderboard(Call& call) {
    Json answer = SendClubs(call, "clubs.trophies", std::to_string(call.server.SeasonNumber()));
    answer.Set("prevWinners", GetWinners(call, "clubs", "clubs"));
    return answer;
}
Json GetRegionClubLeaderboard(Call& call) { return SendClubs(call, "clubs.trophies", GetCountryScope(call)); }
Json GetPastClubLeaderboard(Call& call) { return SendPast(call, "clubs"); }

Json GetWorldClubLeagueLeaderboard(Call& call) { return SendClubs(call, "clubs.leagueRank", ""); }
Json GetRegionClubLeagueLeaderboard(Call& call) {
    return SendClubs(call, "clubs.leagueRank", std::string(EnumName(call.Get<Country>("country"))));
}

// --- Speed points -----------------------------------------------------------------------------------------

Json GetRankedLeaderboard(Call& call) {
    RankedLeaderboard leaderboard;
    const ListQuery query{.limit = Constants::LEADERBOARD_ENTRY_COUNT, .descending = true};
    for (const std::string& userId : call.store.List("userRanked", query)) {
        const User* user = call.store.Find<User>(userId);
        if (!user) continue;
        leaderboard.users.push_back({user->id, user->displayName, user->clubName, user->country,
                                     user->playerIcon, user->skin,
                                     call.store.Get<StoredRanked>(userId).speedPoints});
    }
    Json answer = Send(ToJson(leaderboard));
    answer.Set("position", GetRankedPosition(call.server, call.userId));
    return answer;
}

Json InitializeRanked(Call& call) {
    const bool isOpen = Contains(call.GetInventory().features, Feature::RANKED_LEVELS);
    const RankedLevels levels = isOpen ? GetRankedLevels(call.server) : RankedLevels();
    std::vector<RankedLevelParams> params;
    for (const RankedLevelPack& pack : levels.packs) {
        for (const RankedLevel& level : pack.levels)
            params.push_back(GetRankedLevelParams(call.server, level));
    }
    const StoredRanked* own = call.store.Find<StoredRanked>(call.userId);
    return Json::Record({{"rankedLevels", ToJson(levels)},
                         {"allRankedLevelParams", ToJson(params)},
                         {"userRanked", ToJson(own ? UserRanked(*own) : UserRanked())}});
}

}

void AddLeaderboardCalls(Routes& routes) {
    routes.Add("leaderboard/getWorldLeaderboard", GetWorldLeaderboard);
    routes.Add("leaderboard/getRegionLeaderboard", GetRegionLeaderboard);
    routes.Add("leaderboard/getPastLeaderboard", GetPastLeaderboard);
    routes.Add("leaderboard/getCompetitive1v1Leaderboard", GetCompetitive1v1Leaderboard);
    routes.Add("leaderboard/getPastCompetitive1v1Leaderboard", GetPastCompetitive1v1Leaderboard);
    routes.Add("leaderboard/getCompetitive2v2Leaderboard", GetCompetitive2v2Leaderboard);
    routes.Add("leaderboard/getPastCompetitive2v2Leaderboard", GetPastCompetitive2v2Leaderboard);
    routes.Add("leaderboard/getWorldClubLeaderboard", GetWorldClubLeaderboard);
    routes.Add("leaderboard/getRegionClubLeaderboard", GetRegionClubLeaderboard);
    routes.Add("leaderboard/getPastClubLeaderboard", GetPastClubLeaderboard);
    routes.Add("leaderboard/getWorldClubLeagueLeaderboard", GetWorldClubLeagueLeaderboard);
    routes.Add("leaderboard/getRegionClubLeagueLeaderboard", GetRegionClubLeagueLeaderboard);
    routes.Add("ranked/getRankedLeaderboard", GetRankedLeaderboard);
    routes.Add("ranked/initializeRanked", InitializeRanked);
}

}
