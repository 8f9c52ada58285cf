#include "src/server/Jobs.h"

#include "src/server/Server.h"
#include "src/server/TimeKeeping.h"
#include "src/server/events/Seasons.h"
#include "src/server/levels/BannedRuns.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/levels/Runs.h"
#include "src/server/players/OldCopies.h"
#include "src/server/social/ClubLeagueSeasons.h"
#include "src/server/social/Lobbies.h"
#include "src/server/store/LevelCollections.h"

namespace Brastel {

namespace {

constexpr TimeSpan SESSIONS_LAST = TimeSpan::FromDays(90), ANSWERS_LAST = TimeSpan::FromHours(1),
                   MATERIAL_REQUESTS_LAST = TimeSpan::FromDays(1), RACES_LAST = TimeSpan::FromDays(30);

template <class T>
void Remove(Server& server, const std::string& id) {
    server.store.Remove<T>(id);
}

// Some of the oldest in a list that is sorted by date. Whether there may be more.
template <class T>
bool RemoveOld(
    Server& server, const char* list, DateTime T::* date, DateTime before,
    void (*remove)(Server& server, const std::string& id) = Remove<T>) {
    constexpr int AT_ONCE = 5;
    const std::vector<std::string> ids = server.store.List(list, {.limit = AT_ONCE});
    for (const std::string& id : ids) {
        if (server.store.Get<T>(id).*date >= before) return false;
        remove(server, id);
    }
    return int(ids.size()) == AT_ONCE;
}

bool CleanUp(Server& server) {
    const DateTime now = server.clock.Now();
    // After a gap everybody has a day to come back, and a clock that is ahead by mistake signs nobody out.
    const bool isCertain = now > server.clock.BackSince() + TimeSpan::FromDays(1);
    return (isCertain && RemoveOld(server, "sessions", &AuthSession::lastUse, now - SESSIONS_LAST)) ||
           RemoveOld(server, "answers", &KeptAnswer::date, now - ANSWERS_LAST) ||
           RemoveOld(
               server, "clubMaterialRequests", &UserClubMaterialRequest::creationDate,
               now - MATERIAL_REQUESTS_LAST) ||
           RemoveOld(server, "races", &StoredMatch::date, now - RACES_LAST, RemoveRace);
}

// Nobody is connected yet, and no match of before goes on.
void Begin(Server& server) {
    KeepTime(server);
    FoundClubLeague(server);
    ForgetGames(server);
    JudgeOldBans(server);
    for (const std::string& userId : server.store.List("userPresences.online")) {
        UserPresence& presence = server.store.Edit<UserPresence>(userId);
        presence.state = PresenceState::OFFLINE;
        presence.date = server.clock.Now();
        presence.data = {};
    }
}

}

void StartJobs(Server& server) {
    server.store.Commit([&] { Begin(server); });
    // Each portion is a transaction of its own, and takes a few milliseconds.
    auto inPortions = [&](TimeSpan interval, std::function<bool(Server&)> work) {
        server.schedule.InPortions(interval, [&server, work = std::move(work)] {
            bool isMoreLeft = false;
            server.store.Commit([&] { isMoreLeft = work(server); });
            return isMoreLeft;
        });
    };
    // For jobs that remember how far they are: when the disk is full they begin again, as after a start, and
    // pass over nobody.
    auto inStages = [&]<class Job>(TimeSpan interval, std::shared_ptr<Job> job) {
        server.schedule.InPortions(interval, [&server, job = std::move(job)] {
            bool isMoreLeft = false;
            try {
                server.store.Commit([&] { isMoreLeft = job->GoOn(server); });
            } catch (const DatabaseError&) {
                *job = {};
                throw;
            }
            return isMoreLeft;
        });
    };
    inPortions(TimeSpan::FromSeconds(1), StartSeasonForOthers);
    inPortions(TimeSpan::FromSeconds(1), ScoreClubLeague);
    inStages(TimeSpan::FromSeconds(1), std::make_shared<RankedScoring>());
    inStages(TimeSpan::FromSeconds(10), std::make_shared<ClubLeagueCourse>());
    inStages(TimeSpan::FromSeconds(1), std::make_shared<OldCopiesJob>());
    inStages(TimeSpan::FromSeconds(1), std::make_shared<JudgedRunsJob>());
    inPortions(TimeSpan::FromSeconds(1), DeleteRunsOfDeletedLevels);
    inPortions(TimeSpan::FromMinutes(1), CleanUp);
    server.schedule.Every(
        TimeSpan::FromSeconds(10), [&server] { server.store.Commit([&] { KeepTime(server); }); });
    server.schedule.Every(TimeSpan::FromSeconds(10), [&server] { FindLostMembers(server); });
    server.schedule.Every(TimeSpan::FromSeconds(10), [&server] { server.Checkpoint(); });
}

}
