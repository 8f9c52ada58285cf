#include "src/server/TimeKeeping.h"

#include "src/server/Server.h"
#include "src/server/events/Events.h"
#include "src/server/events/Seasons.h"
#include "src/server/levels/LevelJobs.h"
#include "src/server/social/ClubLeagues.h"
#include "src/shared/records/economy/DailyLimit.h"

namespace Brastel {

namespace {

constexpr const char *NOW = "clock", *GIVEN = "clock.given";

TimeSpan Days(const Json& number) { return TimeSpan::FromDays(number.ToInt32()); }

// The clock was ahead by mistake: the next cup is announced anew, and what has begun too early began today.
// Other events follow the calendar, and keep what players have collected in them, as cups keep their winners:
// it may also be now that the clock is wrong. Requests for materials are over, as their owners could ask for
// nothing until those days.
void GoBack(Server& server) {
    Store& store = server.store;
    const DateTime now = server.clock.Now(), today = now.Date();
    for (const StoredEvent& event : GetRunningAndComing(server)) {
        const auto* cup = dynamic_cast<const CupEvent*>(event.get());
        if (cup && cup->startDate > now && cup->winners.IsEmpty()) store.Remove<StoredEvent>(cup->id);
    }
    for (const std::string& id : store.List("seasons", {.limit = 1, .descending = true})) {
        if (store.Get<Season>(id).startDate <= now) continue;
        store.Edit<Season>(id).startDate = today;
    }
    for (const std::string& id : store.List("clubLeagueSeasons", {.limit = 1, .descending = true})) {
        const ClubLeagueSeason& season = store.Get<ClubLeagueSeason>(id);
        if (season.startDate <= now) continue;
        const TimeSpan period = Days(server.numbers["clubs"]["league"]["seasonDays"]);
        const bool isToCome = season.state == ClubLeagueSeasonState::NOT_STARTED;
        store.Edit<ClubLeagueSeason>(id).startDate =
            isToCome ? GetNextDate(season.startDate, period, now) : today;
    }
    const ListQuery fromFuture{
        .after = std::pair(ListValue(Moment(now + TimeSpan::FromDays(1))), std::string())};
    for (const std::string& id : store.List("clubMaterialRequests", fromFuture))
        store.Remove<UserClubMaterialRequest>(id);
    ReturnToToday(server);
}

// Nothing is older than the first season. When the machine's clock says so, or that one began while no clock
// was set, the very first date was wrong, and there is nothing yet to hold against a better one.
void CorrectFirstDate(Server& server) {
    const DateTime machine = server.clock.Machine();
    const Season* first = server.store.Find<Season>("1");
    if (!first || server.store.Find<Season>("2") || !IsClockSet(machine)) return;
    if (IsClockSet(first->startDate) && first->startDate < machine + TimeSpan::FromDays(2)) return;
    server.store.Edit<Season>("1").startDate = machine.Date();
    server.clock.GoOnFrom(machine, machine);
}

// A season that seems to have ended in a gap lasts for another week: after a mistake it goes on as it was,
// and nobody who comes back finds it gone.
DateTime GetEnd(const ServerClock& clock, DateTime planned, DateTime end) {
    if (clock.Now() < planned) return planned;
    const bool isMissed = end == planned && clock.BackSince() >= planned;
    return isMissed ? clock.Now().Date() + TimeSpan::FromDays(7) : end;
}

template <class T>
void KeepEnd(Server& server, const char* list, const Json& days) {
    for (const std::string& id : server.store.List(list, {.limit = 1, .descending = true})) {
        const T& season = server.store.Get<T>(id);
        const DateTime end = GetEnd(server.clock, season.startDate + Days(days), season.endDate);
        if (end != season.endDate) server.store.Edit<T>(id).endDate = end;
    }
}

}

bool IsClockSet(DateTime date) {
    static const DateTime EARLIEST = DateTime::Of(2026, 1, 1);
    return date >= EARLIEST;
}

void StartTime(Server& server) {
    const JobDate *now = server.store.Find<JobDate>(NOW), *given = server.store.Find<JobDate>(GIVEN);
    if (now && given) return server.clock.GoOnFrom(now->date, given->date);
    // Older versions didn't keep them: the last record was written when they ended, unless a clock was ahead.
    const DateTime written = DateTime::FromTimestamp(server.store.LastVersion());
    if (written < server.clock.Now() || !IsClockSet(server.clock.Now()))
        server.clock.GoOnFrom(written, written);
}

void KeepTime(Server& server) {
    Store& store = server.store;
    CorrectFirstDate(server);
    server.clock.Look();
    const DateTime now = server.clock.Now();
    const JobDate* kept = store.Find<JobDate>(NOW);
    if (!kept || now.Date() < kept->date.Date()) GoBack(server);
    if (!kept || now < kept->date || now >= kept->date + TimeSpan::FromMinutes(1)) {
        store.Make<JobDate>(NOW, {now});
        store.Make<JobDate>(GIVEN, {server.clock.Given()});
    }
    KeepEnd<Season>(server, "seasons", server.numbers["season"]["days"]);
    KeepEnd<ClubLeagueSeason>(server, "clubLeagueSeasons", server.numbers["clubs"]["league"]["runningDays"]);
    RunSeasons(server);
}

}
