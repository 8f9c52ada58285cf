/*
 * Marks the stored runs of a player once their penalties have changed, a few at a time. JudgeRuns
 * renews the ranked ban at once and leaves a dated JudgedRunner record. Each call of GoOn takes
 * the first such record, handles the next runs of that player and removes the record when the walk
 * is through. The date in the record ties the walk to one change, so a later change starts it
 * afresh.
 */
#include "src/server/levels/BannedRuns.h"

#include "src/server/Server.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/players/Players.h"
#include "src/server/social/ClubLeagues.h"
#include "src/server/store/LevelCollections.h"

namespace Brastel {

void JudgeRuns(Server& server, const std::string& userId) {
    RenewRankedBan(server, userId);
    server.store.Make<JudgedRunner>(userId, {server.clock.Stamp()});
}

void JudgeOldBans(Server& server) {
    constexpr const char* DONE = "oldBans";
    if (server.store.Find<JobDate>(DONE)) return;
    for (const std::string& userId : server.store.List("users.banned")) JudgeRuns(server, userId);
    server.store.Make<JobDate>(DONE, {server.clock.Now()});
}

bool JudgedRunsJob::GoOn(Server& server) {
    constexpr int AT_ONCE = 20;
    Store& store = server.store;
    const std::vector<std::string> next = store.List("judgedRunners", {.limit = 1});
    if (next.empty()) return false;
    const std::string& userId = next.front();
    const DateTime changed = store.Get<JudgedRunner>(userId).date;
    if (changed != date) {  // anew, also when it changes once more meanwhile
        date = changed;
        runs = ListWalk("runs.user", {.scope = userId});
    }
    const User* user = store.Find<User>(userId);
    // A player who is no longer stored counts as banned, so their runs are marked too.
    const bool isBanned = !user || IsBannedForEver(*user);
    for (const std::string& id : runs.Next(store, AT_ONCE)) {
        // Runs that already carry the right mark stay untouched, so a walk that starts anew edits
        // just what differs.
        if (store.Get<StoredRun>(id)._isOfBanned == isBanned) continue;
        StoredRun& run = store.Edit<StoredRun>(id);
        run._isOfBanned = isBanned;
        if (run.clubLeagueSeason > 0)
            ScoreClubLeagueGroupSoon(server, run.clubLeagueNum, run.clubLeagueGroup);
    }
    if (runs.IsThrough()) store.Remove<JudgedRunner>(userId);
    return true;
}

}
