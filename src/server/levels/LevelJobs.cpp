/*
 * Keeps the level of the day, the hot scores and the calendar going without a request from a
 * player. StartLevelJobs puts the repeated work on the server's schedule, and long work is split
 * into portions that remember how far they have got. The JobDate record DAY tells whether today
 * has begun, so calling BeginDay again, or after a restart, doesn't feature a second level. The
 * change of day runs inside one commit: levels left without an author go first, then the daily
 * level changes, then the ranked levels are scored.
 */
#include "src/server/levels/LevelJobs.h"

#include <cmath>

#include "src/server/Server.h"
#include "src/server/events/Events.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/players/Players.h"

namespace Brastel {

namespace {

constexpr int LEVELS_THAT_CAN_BE_HOT = 500;  // the newest ones

class HotScores {
public:
    // Takes 50 levels per call and answers true while the round has more to do. The tenth call
    // reaches 500 and ends it, a shorter list ends it sooner. The reset at the end makes the next
    // round start from the newest level again.
    bool GoOn(Server& server) {
        constexpr int AT_ONCE = 50;
        server.store.Commit([&] {
            for (const std::string& id : levels.Next(server.store, AT_ONCE)) {
                StoredLevel& level = server.store.Edit<StoredLevel>(id);
                level.hotScore = GetHotScore(level.likes, level.creationDate, server.clock.Now());
            }
        });
        seen += AT_ONCE;
        if (seen < LEVELS_THAT_CAN_BE_HOT && !levels.IsThrough()) return true;
        *this = {};
        return false;
    }

private:
    ListWalk levels{"levels.creationDate", {.descending = true}};
    int seen = 0;
};

// Their authors have deleted themselves while the levels were needed.
void RemoveLeftLevels(Server& server) {
    for (const std::string& id : server.store.List("levels.own", {.scope = ""})) {
        if (!IsNeeded(server, server.store.Get<StoredLevel>(id))) DeleteLevel(server, id);
    }
}

// An author who is no longer in the store doesn't rule a level out, a permanent ban does.
bool MayBecomeDaily(Server& server, const std::string& levelId) {
    const StoredLevel& level = server.store.Get<StoredLevel>(levelId);
    if (level.privateLevel) return false;  // earlier versions have accepted such levels
    const DailyLevelSubmission* submission = server.store.Find<DailyLevelSubmission>(levelId);
    if (submission && submission->state == DailyLevelSubmissionState::REJECTED) return false;
    const User* author = server.store.Find<User>(level.author.id);
    return !author || !IsBannedForEver(*author);
}

// Empty when there is none. The others stay in the list.
std::string FindNextDaily(Server& server, ListWalk levels) {
    while (!levels.IsThrough()) {
        for (const std::string& id : levels.Next(server.store, 20)) {
            if (MayBecomeDaily(server, id)) return id;
        }
    }
    return "";
}

constexpr const char* DAY = "day";  // the one that has begun last

// Once a day, also when the server wasn't there at midnight.
void BeginDay(Server& server) {
    const DateTime today = server.clock.Now().Date();
    server.store.Commit([&] {
        const JobDate* last = server.store.Find<JobDate>(DAY);
        // A stored date later than today also counts as begun: after the clock was set back,
        // nothing would change until that date has passed. ReturnToToday removes the record for
        // this case.
        if (last && last->date >= today) return;
        server.store.Make<JobDate>(DAY, {today});
        // Yesterday's level still has its dailyFeature here, so IsNeeded keeps it for one more day
        // even if its author has left.
        RemoveLeftLevels(server);
        FeatureDailyLevel(server);
        ScoreRankedLevels(server);
    });
}

}

double GetHotScore(int likes, DateTime creationDate, DateTime now) {
    // 7 likes after 2 hours give 8 / 4^1.5 = 1, after 14 hours 8 / 16^1.5 = 0.125. The 1 added to
    // the likes lets new levels without any differ by age. A creation date in the future counts as
    // now, otherwise the base of the power could become zero or negative.
    return (likes + 1) / std::pow(std::max((now - creationDate).TotalHours(), 0.0) + 2, 1.5);
}

void FeatureDailyLevel(Server& server) {
    const DateTime now = server.clock.Now();
    // The old level steps down before another is looked for, so if none is found there is no level
    // of the day.
    if (const StoredLevel* old = FindDailyLevel(server)) {
        server.store.Edit<StoredLevel>(old->id).dailyFeature = false;
    }
    std::string next = FindNextDaily(server, ListWalk("dailyLevelSubmissions", {.scope = "QUEUED"}));
    if (!next.empty()) {
        server.store.Edit<DailyLevelSubmission>(next).state = DailyLevelSubmissionState::FEATURED;
    } else {
        next = FindNextDaily(server, ListWalk("levels.neverDaily", {.descending = true}));
    }
    if (next.empty()) return;
    StoredLevel& level = server.store.Edit<StoredLevel>(next);
    level.dailyFeature = true;
    level.dailyFeatureDate = now.Date();
}

void ReturnToToday(Server& server) {
    Store& store = server.store;
    const DateTime today = server.clock.Now().Date();
    store.Remove<JobDate>(DAY);
    // Starts at today's midnight with an id that sorts before all others, so that today's own
    // level is included.
    const ListQuery sinceToday{.after = std::pair(ListValue(Moment(today)), std::string())};
    for (const std::string& id : store.List("levels.dailyFeatureDate", sinceToday)) {
        StoredLevel& level = store.Edit<StoredLevel>(id);
        level.dailyFeature = level.dailyFeatureDate == today;
        if (level.dailyFeature) {
            // Today counts as begun again, and BeginDay won't replace this level. If no level has
            // today's date, DAY stays removed and the next BeginDay chooses one.
            store.Make<JobDate>(DAY, {today});
        } else {
            // Without clearing it, FindDailyLevel would go on finding this date as the newest and
            // miss today's level.
            level.dailyFeatureDate = {};
            const DailyLevelSubmission* submission = store.Find<DailyLevelSubmission>(id);
            if (submission && submission->state == DailyLevelSubmissionState::FEATURED)
                store.Edit<DailyLevelSubmission>(id).state = DailyLevelSubmissionState::QUEUED;
        }
    }
}

void StartLevelJobs(Server& server) {
    NameMissingLevels(server);
    server.store.Commit([&] { TakeShippedRankedLevels(server); });
    const auto keepTheDay = [&] {
        BeginDay(server);
        RunCalendar(server);
    };
    keepTheDay();  // the first player finds the events of today
    server.schedule.Every(TimeSpan::FromSeconds(10), keepTheDay);
    server.schedule.Every(
        TimeSpan::FromSeconds(1), [&server] { server.store.Commit([&] { StartCups(server); }); });
    // The shared pointer keeps one HotScores alive between the portions, since this function has
    // returned long before.
    server.schedule.InPortions(TimeSpan::FromHours(1), [&server, scores = std::make_shared<HotScores>()] {
        return scores->GoOn(server);
    });
}

}
