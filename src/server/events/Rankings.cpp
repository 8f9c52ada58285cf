/*
 * Builds the rankings from ordered id lists in the store, and closes them when a season ends. Each
 * listing takes the best ids of a scope and copies what is shown from the current records, so
 * names and icons are up to date. EndRankings runs all four listings for one season, keeps the
 * results as JSON under the ids from FinalListId, and then hands out badges from those same
 * results. Later changes to players or clubs therefore don't alter a kept ranking.
 */
#include "src/server/events/Rankings.h"

#include <algorithm>

#include "src/server/Server.h"
#include "src/server/players/Badges.h"
#include "src/server/players/Players.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

// Descending order puts the best first, which the callers rely on: the index in the result is the
// place.
ListQuery BestOf(std::string scope) {
    return {.scope = std::move(scope), .limit = Constants::LEADERBOARD_ENTRY_COUNT, .descending = true};
}

// `position` counts from 0, so the winner's badge holds 0. Users who no longer exist are passed
// over, and nobody moves up into their place.
void GiveBadges(
    Server& server, const std::vector<std::string>& userIds, BadgeType type, int season, int position) {
    for (const std::string& userId : userIds) {
        if (!server.store.Find<User>(userId)) continue;
        AddBadge(server, userId, type, Json::Record({{"season", season}, {"position", position}}));
    }
}

}

// `season` only labels the result; `scope` decides who is listed. The two have to agree, which is
// up to the caller.
Leaderboard ListPlayers(Server& server, int season, const std::string& scope) {
    Leaderboard leaderboard{.season = season};
    for (const std::string& id : server.store.List("users.trophies", BestOf(scope))) {
        const User& user = server.store.Get<User>(id);
        leaderboard.users.push_back(
            {user.id, user.displayName, user.clubName, user.country, user.playerIcon, user.skin,
             user.trophies, user.league});
    }
    return leaderboard;
}

Competitive1v1Leaderboard ListDuelists(Server& server, int season) {
    Competitive1v1Leaderboard leaderboard{.season = season};
    for (const std::string& id : server.store.List("users.elo", BestOf(std::to_string(season)))) {
        const User& user = server.store.Get<User>(id);
        leaderboard.users.push_back(
            {user.id, user.displayName, user.clubName, user.country, user.playerIcon, user.skin,
             user.competitive1v1Event.elo, user.competitive1v1Event.leagueNum});
    }
    return leaderboard;
}

Competitive2v2Leaderboard ListTeams(Server& server, int season) {
    Competitive2v2Leaderboard leaderboard{.season = season};
    for (const std::string& id : server.store.List("competitiveTeams", BestOf(std::to_string(season)))) {
        // A copy, so that filling in the members below leaves the stored team as it is.
        Competitive2v2LeaderboardTeam team = server.store.Get<StoredTeam>(id);
        bool hasPlace = false;  // as long as one of them may stand in rankings
        for (Competitive2v2LeaderboardTeamUser& member : team.users) {
            const User* user = server.store.Find<User>(member.id);
            // A member who no longer exists keeps the details stored with the team, but doesn't
            // earn it a place.
            if (!user) continue;
            member = {user->id,      user->displayName, user->clubName,
                      user->country, user->playerIcon,  user->skin};
            // One member who isn't banned for ever is enough. A team drops out only if each member
            // is banned that way or gone.
            hasPlace |= !IsBannedForEver(*user);
        }
        // Teams are dropped after the limit was applied, so fewer may come back than were listed.
        if (hasPlace) leaderboard.teams.push_back(std::move(team));
    }
    return leaderboard;
}

// `list` picks the order, by trophies or by league rank. The entries have the same fields either
// way.
ClubLeaderboard ListClubs(Server& server, int season, const char* list, const std::string& scope) {
    ClubLeaderboard leaderboard{.season = season};
    for (const std::string& id : server.store.List(list, BestOf(scope))) {
        const Club& club = server.store.Get<Club>(id);
        leaderboard.clubs.push_back(
            {club.id, club.name, club.clubIcon, club.country, club.memberCount, club.trophies,
             club.league.leagueNum});
    }
    return leaderboard;
}

// For example "clubs.7" for the clubs of season 7. Readers and EndRankings both build the id here,
// so they can't drift apart.
std::string FinalListId(std::string_view kind, int season) {
    return std::string(kind) + "." + std::to_string(season);
}

// All four rankings are taken before anything is kept or given, so the badges match the kept
// lists. It has to run while the records still stand in the ending season.
void EndRankings(Server& server, int season) {
    const Leaderboard players = ListPlayers(server, season, std::to_string(season));
    const Competitive1v1Leaderboard duelists = ListDuelists(server, season);
    const Competitive2v2Leaderboard teams = ListTeams(server, season);
    const ClubLeaderboard clubs = ListClubs(server, season, "clubs.trophies", std::to_string(season));
    auto keep = [&](const char* kind, Json list) {
        server.store.Make<FinalList>(FinalListId(kind, season), {std::move(list)});
    };
    keep("players", ToJson(players));
    keep("duelists", ToJson(duelists));
    keep("teams", ToJson(teams));
    keep("clubs", ToJson(clubs));

    const int places = server.numbers["season"]["placesWithBadge"].ToInt32();
    const int ratedPlaces = server.numbers["competitive"]["placesWithBadge"].ToInt32();
    // The smaller number counts: 10 places and 4 players give four badges, at positions 0 to 3.
    for (int n = 0; n < std::min(places, int(players.users.size())); ++n) {
        GiveBadges(server, {players.users[n].id}, BadgeType::SEASON_WINNER, season, n);
    }
    for (int n = 0; n < std::min(ratedPlaces, int(duelists.users.size())); ++n) {
        GiveBadges(server, {duelists.users[n].id}, BadgeType::COMPETITIVE_1V1_WINNER, season, n);
    }
    for (int n = 0; n < std::min(ratedPlaces, int(teams.teams.size())); ++n) {
        // Team mates share one position, so each gets the same badge.
        std::vector<std::string> userIds;
        for (const Competitive2v2LeaderboardTeamUser& user : teams.teams[n].users) userIds.push_back(user.id);
        GiveBadges(server, userIds, BadgeType::COMPETITIVE_2V2_WINNER, season, n);
    }
}

}
