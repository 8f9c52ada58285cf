/*
 * Finds the current season and marks runs that count in the club league. Both season lookups share
 * one short list of the newest seasons. CountInClubLeague writes its marks into the run it is
 * given and leaves a note on the server that the group needs scoring; the points themselves are
 * not worked out here.
 */
#include "src/server/social/ClubLeagues.h"

#include "src/server/Server.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/levels/Run.h"

namespace Brastel {

namespace {

std::vector<ClubLeagueSeason> GetNewest(Server& server) {
    std::vector<ClubLeagueSeason> seasons;
    for (const std::string& id : server.store.List("clubLeagueSeasons", {.limit = 2, .descending = true})) {
        seasons.push_back(server.store.Get<ClubLeagueSeason>(id));
    }
    return seasons;
}

}

ClubLeagueSeason GetClubLeagueSeason(Server& server) {
    const std::vector<ClubLeagueSeason> seasons = GetNewest(server);
    // If the newest season has not started and the one before it runs, the loop passes over the
    // first and returns the second. The fallback covers a league that is still waiting for its
    // first season.
    for (const ClubLeagueSeason& season : seasons) {
        if (season.state != ClubLeagueSeasonState::NOT_STARTED) return season;
    }
    return seasons.empty() ? ClubLeagueSeason() : seasons.front();
}

ClubLeagueSeason GetNextClubLeagueSeason(Server& server) {
    const std::vector<ClubLeagueSeason> seasons = GetNewest(server);
    return seasons.empty() ? ClubLeagueSeason() : seasons.front();
}

bool CanParticipate(const User& user, const Club& club, const ClubLeagueSeason& season) {
    return club.GetClubLeagueData(season.season).participating && user.club.joinDate < season.startDate;
}

void CountInClubLeague(Server& server, Run& run) {
    const User& user = server.store.Get<User>(run.user.id);
    const Club* club = user.club.clubId.empty() ? nullptr : server.store.Find<Club>(user.club.clubId);
    const ClubLeagueSeason season = GetClubLeagueSeason(server);
    const ClubLeagueLevel* level = FindBy(season.levels, &ClubLeagueLevel::id, run.levelId);
    if (season.state != ClubLeagueSeasonState::RUNNING || !level || level->version != run.levelVersion ||
        !club || !CanParticipate(user, *club, season)) {
        return;
    }
    // League and group are copied as they stand now, so the run stays with this club and group
    // even if the player changes clubs later.
    run.clubLeagueSeason = season.season;
    run.clubLeagueNum = club->league.leagueNum;
    run.clubLeagueGroup = club->league.group;
    run.clubLeagueClubId = club->id;
    run.clubLeagueClubName = club->name;
    ScoreClubLeagueGroupSoon(server, club->league.leagueNum, club->league.group);
}

void ScoreClubLeagueGroupSoon(Server& server, int leagueNum, int group) {
    server.clubLeagueGroupsToScore.emplace(leagueNum, group);
}

}
