// Events: collections with a shop, races on one level, cups, and the seasons of the rated queues.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "src/shared/records/GameEvent.h"
#include "src/shared/records/match/QueueType.h"

namespace Brastel {

class Server;
struct TeamSurvivalRace;

using StoredEvent = std::shared_ptr<GameEvent>;

constexpr TimeSpan EVENTS_SEEN_AHEAD = TimeSpan::FromDays(14);  // in which players see what is to come

// Those that haven't ended, the next to end first.
std::vector<StoredEvent> GetRunningAndComing(Server& server);
// A page of those that ended before a date, the latest first. No cups for newer versions of the game.
std::vector<StoredEvent> GetPastEvents(Server& server, DateTime before, const std::string& appVersion);
// Null while none of that kind runs.
std::shared_ptr<GameEvent> FindActive(Server& server, EventType type);
// The event whose races that queue holds; also for the rated ones. Null for the main queue, and while none
// runs.
std::shared_ptr<GameEvent> FindEventOf(Server& server, QueueType queue);

// As clients get it: a cup's level stays secret until it starts.
StoredEvent ToSentEvent(Server& server, const StoredEvent& event);

// What "10-18" means in that year. An ArgumentError when there is no such day.
DateTime GetDay(int year, std::string_view text);
// The running or the next time of what comes every year: {"starts": "10-18", "days": 21}.
std::pair<DateTime, DateTime> GetNextTime(DateTime now, const Json& rules);

// The week in which a portal leads a team from one level into another one, where a secret skin is.
struct SecretSkinWeek {
    DateTime startDate, endDate;
};
SecretSkinWeek GetSecretSkinWeek(const Server& server, DateTime date);  // the running or the next one then
// Only from the portal's level may a team go elsewhere: with as many players as open the portal, and to no
// other level. Whoever is under way as the week ends still finds it open.
bool LeadsPortalTo(
    const Server& server, const TeamSurvivalRace& race, DateTime raceDate, const std::string& levelId,
    int levelVersion);
// What the `rewarded` users get for the level behind the portal, if they don't have it yet.
void RewardSecretLevel(Server& server, TeamSurvivalRace& race, const std::vector<std::string>& rewarded);

// Tells the host of levels in numbers.json that the game doesn't have: nothing leads to them.
void NameMissingLevels(const Server& server);
// Makes the events that the calendar has now or soon, and ends what is over. Again and again.
void RunCalendar(Server& server);
// Lets players into cups. Whoever has waited for one taps "Play" as soon as it begins: each second.
void StartCups(Server& server);

// What they get for a race that was won, a few times a day.
void RewardEventRace(Server& server, TeamSurvivalRace& race, const std::vector<std::string>& rewarded);

}
