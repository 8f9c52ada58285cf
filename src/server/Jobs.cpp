#include "src/server/Jobs.h"

#include "src/server/Server.h"
#include "src/server/events/Seasons.h"
#include "src/server/social/ClubLeagueSeasons.h"
#include "src/server/social/Lobbies.h"
#include "src/server/store/LevelCollections.h"

namespace Brastel {

namespace {

constexpr TimeSpan SESSIONS_LAST = TimeSpan::FromDays(90), ANSWERS_LAST = TimeSpan::FromHours(1),
                   MATERIAL_REQUESTS_LAST = TimeSpan::FromDays(1), RACES_LAST = TimeSpan::FromDays(30);

// Some of the oldest in a list that is sorted by date.
template <class T>
void RemoveOld(Store& store, const char* list, DateTime T::*date, DateTime before) {
    for (const std::string& id : store.List(list, {.limit = 100})) {
        if (store.Get<T>(id).*date >= before) return;
        store.Remove<T>(id);
    }
}

void CleanUp(Server& server) {
    const DateTime now = server.clock.Now();
    RemoveOld(server.store, "sessions", &Session::lastUse, now - SESSIONS_LAST);
    RemoveOld(server.store, "answers", &KeptAnswer::date, now - ANSWERS_LAST);
    RemoveOld(server.store, "clubMaterialRequests", &UserClubMaterialRequest::creationDate,
              now - MATERIAL_REQUESTS_LAST);
    RemoveOld(server.store, "races", &StoredMatch::date, now - RACES_LAST);
}

// Nobody is connected yet, and no match of before goes on.
void Begin(Server& server) {
    RunSeasons(server);
    RunClubLeague(server);
    ForgetGames(server);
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
    auto every = [&](TimeSpan interval, void (*work)(Server&)) {
        server.schedule.Every(interval, [&server, work] { server.store.Commit([&] { work(server); }); });
    };
    every(TimeSpan::FromSeconds(1), StartSeasonForOthers);
    every(TimeSpan::FromSeconds(1), ScoreClubLeague);
    every(TimeSpan::FromSeconds(10), RunClubLeague);
    every(TimeSpan::FromMinutes(1), RunSeasons);
    every(TimeSpan::FromMinutes(1), CleanUp);
    server.schedule.Every(TimeSpan::FromSeconds(10), [&server] { FindLostMembers(server); });
    server.schedule.Every(TimeSpan::FromSeconds(10), [&server] { server.Checkpoint(); });
}

}
