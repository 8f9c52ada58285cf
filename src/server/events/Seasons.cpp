#include "src/server/events/Seasons.h"

#include <algorithm>

#include "src/server/Server.h"
#include "src/server/events/Rankings.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

constexpr const char* DOUBT = "newSeason";  // when it was begun

// Part of what is above a line becomes another currency, so that everybody has a way to go again.
void ResetTrophies(Server& server, User& user, UserInventory& inventory) {
    const Json& reset = server.numbers["season"]["trophyReset"];
    const int above = user.trophies - reset["above"].ToInt32();
    const int lost = above > 0 ? int(above * reset["share"].ToFloat()) : 0;
    user.trophies -= lost;
    user.league = Constants::GetLeagueFromTrophies(user.trophies);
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

template <class Result>
void ForgetFrom(int season, OrderedMap<int, Result>& results) {
    std::vector<int> wrong;
    for (const auto& [number, result] : results) {
        if (number >= season) wrong.push_back(number);
    }
    for (int number : wrong) results.Remove(number);
}

// The season that they are in was begun by a wrong clock. They go on with what they had before.
void ReturnToSeason(Server& server, User& user, UserInventory& inventory) {
    const int season = user.season = server.SeasonNumber();
    const UserSeason* past = user.seasons.Find(season);
    if (past && past->trophies > user.trophies) {
        const Json& reset = server.numbers["season"]["trophyReset"];
        const int platinum = (past->trophies - user.trophies) * reset["platinumTrophiesForEach"].ToInt32();
        inventory.platinumTrophies = std::max(inventory.platinumTrophies - platinum, 0);
        std::erase_if(inventory.pendingRewards, [](const Reward& reward) {
            return reward.claimableRewardType == ClaimableRewardType::PLATINUM_TROPHIES;
        });
        user.trophies = past->trophies;
        user.league = past->league;
        user.trophiesUpdateDate = server.clock.Now();
    }
    UserCompetitive1v1Event& duels = user.competitive1v1Event;
    duels.season = season;
    if (const UserCompetitive1v1EventSeason* rating = duels.seasons.Find(season)) {
        duels.elo = rating->elo;
        duels.leagueNum = rating->leagueNum;
        duels.eloUpdateDate = server.clock.Now();
    }
    ForgetFrom(season, user.seasons);
    ForgetFrom(season, duels.seasons);
}

void ResetRating(const Json& rules, UserCompetitive1v1Event& duels) {
    const int start = rules["startRating"].ToInt32();
    duels.elo -= int((duels.elo - start) * rules["resetShare"].ToFloat());
    duels.leagueNum =
        Constants::GetLeagueNumFromElo(duels.elo, FromJson<std::vector<int>>(rules["leagueSteps"]));
    duels.eloUpdateDate = {};
}

// Until the server is there a day later as well, it may have been a wrong clock that began a season. If by
// the right one it is still to come, it is dropped. So is a first one from before there was this game:
// otherwise all the seasons since then would follow at once.
void DropDoubtfulSeasons(Server& server) {
    static const DateTime EARLIEST = DateTime::Of(2024, 1, 1);
    Store& store = server.store;
    const JobDate* begin = store.Find<JobDate>(DOUBT);
    if (!begin) return;
    const DateTime now = server.clock.Now();
    bool isCertain = now >= begin->date + TimeSpan::FromDays(1);
    for (const std::string& id : store.List("seasons", {.descending = true})) {
        const DateTime start = store.Get<Season>(id).startDate;
        if (start <= now && (start >= EARLIEST || now < EARLIEST)) break;
        store.Remove<Season>(id);
        isCertain = true;  // those before it
    }
    if (isCertain) store.Remove<JobDate>(DOUBT);
}

}

void RunSeasons(Server& server) {
    const DateTime now = server.clock.Now();
    const TimeSpan length = TimeSpan::FromDays(server.numbers["season"]["days"].ToInt32());
    DropDoubtfulSeasons(server);
    const auto ids = server.store.List("seasons", {.limit = 1, .descending = true});
    Season season =
        ids.empty() ? Season{1, now.Date(), now.Date() + length} : server.store.Get<Season>(ids[0]);
    const int known = ids.empty() ? 0 : season.season;
    while (season.endDate <= now) {
        EndRankings(server, season.season);
        season = {season.season + 1, season.endDate, season.endDate + length};
        server.store.Make<Season>(std::to_string(season.season), season);
    }
    if (ids.empty()) server.store.Make<Season>(std::to_string(season.season), season);
    if (season.season != known) server.store.Make<JobDate>(DOUBT, {now});
    server.season = season;
}

void StartSeasonFor(Server& server, User& user, UserInventory& inventory) {
    if (user.season > server.SeasonNumber()) ReturnToSeason(server, user, inventory);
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
    if (!inventory.passes.Has(pass)) inventory.GetUserPass(user.season).creationDate = server.clock.Now();
}

void StartSeasonFor(Server& server, Club& club) {
    if (club.season > server.SeasonNumber()) {  // one that a wrong clock had begun
        club.season = server.SeasonNumber();
        ForgetFrom(club.season, club.seasons);
    }
    for (; club.season < server.SeasonNumber(); ++club.season) {
        club.seasons.Set(club.season, {club.memberCount, club.trophies});
    }
}

bool StartSeasonForOthers(Server& server) {
    constexpr int CLUBS_AT_ONCE = 20, PLAYERS_AT_ONCE = 10;
    for (int past = server.SeasonNumber() - 1; past > 0; --past) {
        const std::string season = std::to_string(past);
        const auto clubs = server.store.List("clubs.trophies", {.scope = season, .limit = CLUBS_AT_ONCE});
        for (const std::string& id : clubs) StartSeasonFor(server, server.store.Edit<Club>(id));
        if (!clubs.empty()) return true;
    }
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
