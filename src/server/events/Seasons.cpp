/*
 * Moves the game from one season to the next, and brings players and clubs along afterwards.
 * RunSeasons closes the rankings of a season that is over, stores its successor and sets the
 * server's current season. Records carry their own season number, and the StartSeasonFor functions
 * step it forward one season at a time, saving results before they reset anything.
 * StartSeasonForOthers does this in small batches for records still listed under a past season.
 */
#include "src/server/events/Seasons.h"

#include "src/server/Server.h"
#include "src/server/events/Rankings.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

// Part of what is above a line becomes another currency, so that everybody has a way to go again.
void ResetTrophies(Server& server, User& user, UserInventory& inventory) {
    // With a line at 500, a share of 0.5 and 2 platinum for each trophy, 620 trophies are 120
    // above: 60 are lost, 560 stay, and 120 platinum are added. At or below the line nothing is
    // lost.
    const Json& reset = server.numbers["season"]["trophyReset"];
    const int above = user.trophies - reset["above"].ToInt32();
    const int lost = above > 0 ? int(above * reset["share"].ToFloat()) : 0;
    user.trophies -= lost;
    user.league = Constants::GetLeagueFromTrophies(user.trophies);
    // An unset date marks a season without results, so StartSeasonFor saves none for seasons that
    // are merely caught up on.
    user.trophiesUpdateDate = {};
    const int platinum = lost * reset["platinumTrophiesForEach"].ToInt32();
    if (platinum == 0) return;
    inventory.platinumTrophies += platinum;
    // Who comes back after several seasons is told once.
    Reward* waiting = FindBy(
        inventory.pendingRewards, &Reward::claimableRewardType, ClaimableRewardType::PLATINUM_TROPHIES);
    if (waiting && !waiting->items.empty()) {
        waiting->items.front().amount += platinum;
        return;
    }
    inventory.pendingRewards.push_back(
        {.id = MakeId(),
         .claimableRewardType = ClaimableRewardType::PLATINUM_TROPHIES,
         .items = {{RewardItemType::PLATINUM_TROPHIES, "", platinum}}});
}

void ResetRating(const Json& rules, UserCompetitive1v1Event& duels) {
    const int start = rules["startRating"].ToInt32();
    // Moves the rating towards the start from both sides. With a start of 1000 and a share of 0.5,
    // 1200 becomes 1100 and 900 becomes 950.
    duels.elo -= int((duels.elo - start) * rules["resetShare"].ToFloat());
    duels.leagueNum =
        Constants::GetLeagueNumFromElo(duels.elo, FromJson<std::vector<int>>(rules["leagueSteps"]));
    duels.eloUpdateDate = {};
}

}

void RunSeasons(Server& server) {
    const DateTime today = server.clock.Now().Date();
    const auto ids = server.store.List("seasons", {.limit = 1, .descending = true});
    Season season = ids.empty() ? Season() : server.store.Get<Season>(ids[0]);
    // The end date is exclusive: on that day the next season begins.
    if (season.endDate <= today) {
        // Number 0 stands for no season yet, which has no rankings to end. Otherwise they are
        // closed before the new season replaces the old one.
        if (season.season > 0) EndRankings(server, season.season);
        const TimeSpan length = TimeSpan::FromDays(server.numbers["season"]["days"].ToInt32());
        // Starts today rather than at the old end date, so a long standstill yields one new
        // season, not several.
        season = {season.season + 1, today, today + length};
        server.store.Make<Season>(std::to_string(season.season), season);
    }
    server.season = season;
}

void StartSeasonFor(Server& server, User& user, UserInventory& inventory) {
    // A player at season 3 while 6 runs passes through 3, 4 and 5, and is reset three times.
    // Results are saved first because the resets overwrite them.
    for (; user.season < server.SeasonNumber(); ++user.season) {
        if (user.trophiesUpdateDate != DateTime())
            user.seasons.Set(user.season, {user.trophies, user.league});
        UserCompetitive1v1Event& duels = user.competitive1v1Event;
        if (duels.eloUpdateDate != DateTime()) duels.seasons.Set(user.season, {duels.elo, duels.leagueNum});
        ResetTrophies(server, user, inventory);
        ResetRating(server.numbers["competitive"], duels);
        duels.season = user.season + 1;
    }
    const std::string pass = std::to_string(user.season);
    // Only the season reached gets a pass, not those skipped. The check keeps the creation date of
    // a pass that exists.
    if (!inventory.passes.Has(pass)) inventory.GetUserPass(user.season).creationDate = server.clock.Now();
}

void StartSeasonFor(Server& server, Club& club) {
    for (; club.season < server.SeasonNumber(); ++club.season) {
        // Clubs keep their trophies, so each skipped season gets the same values.
        club.seasons.Set(club.season, {club.memberCount, club.trophies});
    }
}

// Handles at most one batch for each call, clubs before players and the latest past season first.
// True means that a batch was found and there may be more; false, that nothing was left.
bool StartSeasonForOthers(Server& server) {
    constexpr int CLUBS_AT_ONCE = 20, PLAYERS_AT_ONCE = 10;
    for (int past = server.SeasonNumber() - 1; past > 0; --past) {
        const std::string season = std::to_string(past);
        const auto clubs = server.store.List("clubs.trophies", {.scope = season, .limit = CLUBS_AT_ONCE});
        for (const std::string& id : clubs) StartSeasonFor(server, server.store.Edit<Club>(id));
        if (!clubs.empty()) return true;
    }
    // Players are sought in the last two past seasons only: 5 and 4 while season 6 runs.
    for (int past = server.SeasonNumber() - 1; past > 0 && past > server.SeasonNumber() - 3; --past) {
        const std::string season = std::to_string(past);
        for (const char* list : {"users.trophies", "users.elo"}) {
            const auto ids = server.store.List(list, {.scope = season, .limit = PLAYERS_AT_ONCE});
            for (const std::string& id : ids) BringUpToDate(server, id);
            if (!ids.empty()) return true;
        }
    }
    return false;
}

}
