/*
 * Keeps the stored events in step with what the numbers and the season say, and answers what runs,
 * what comes and what is over. RunCalendar builds the wanted calendar afresh, and Announce matches
 * it with the store, so that an event keeps its id when its dates change. Cups are handled apart,
 * as their levels are chosen once and they end with winners: AnnounceCup plans them and StartCups
 * opens their matches. Races end with badges from EndRaces, while RewardEventRace and
 * RewardSecretLevel book what single races bring. The server's clock may have been wrong for a
 * while, which is why much here can be taken up again or made good.
 */
#include "src/server/events/Events.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/NumberText.h"
#include "src/server/Server.h"
#include "src/server/economy/Rewards.h"
#include "src/server/levels/Levels.h"
#include "src/server/match/Matches.h"
#include "src/server/players/Badges.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/players/Players.h"
#include "src/server/store/Collections.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

namespace {

constexpr TimeSpan CUP_LENGTH = TimeSpan::FromHours(1);
constexpr int CUP_HOUR = 18;

// Joins the queue, the event and the badge of a race. It is searched by queue when races are
// planned and by event when they end, so a queue given to AddRaces must have a row here.
struct RaceKind {
    QueueType queue;
    EventType event;
    BadgeType badge;
};
constexpr RaceKind RACES[] = {
    {QueueType::HALLOWEEN, EventType::HALLOWEEN_RACE, BadgeType::HALLOWEEN_RACE_WINNER},
    {QueueType::CHRISTMAS, EventType::CHRISTMAS_RACE, BadgeType::CHRISTMAS_RACE_WINNER},
    {QueueType::SPACE, EventType::SPACE_RACE, BadgeType::SPACE_RACE_WINNER}};

// Makes the record that belongs to the type, which is why callers can cast it to the derived
// event. The id is new; Announce replaces it if the event is already known.
StoredEvent MakeEvent(EventType type, DateTime start, DateTime end) {
    StoredEvent event = FamilyOf(std::type_identity<GameEvent>{}).Make(type);
    event->id = MakeId();
    event->type = type;
    event->startDate = start;
    event->endDate = end;
    return event;
}

// Those that end after a date, the next to end first.
std::vector<StoredEvent> GetEventsUntilAfter(Server& server, DateTime date) {
    std::vector<StoredEvent> events;
    // The list is ordered by end date, so the search can begin at the date and needn't read older
    // events.
    const ListQuery query{.after = std::pair(ListValue(Moment(date)), std::string())};
    for (const std::string& id : server.store.List("events", query)) {
        events.push_back(server.store.Get<StoredEvent>(id));
    }
    return events;
}

// What the calendar says now, for some days more than players see.
using Calendar = std::vector<StoredEvent>;

// The same one as players know it: it may have other dates since numbers.json was changed. One that is over
// is taken up again only if there is no other.
StoredEvent FindAnnounced(Server& server, const GameEvent& event) {
    // Several races of one type follow each other within one event, so for them the level must
    // match too.
    const auto* race = dynamic_cast<const RaceEvent*>(&event);
    StoredEvent found;
    for (const StoredEvent& other : GetEventsUntilAfter(server, event.startDate)) {
        // The times must overlap, not just touch: one from the 1st to the 3rd is not the same as
        // one from the 3rd to the 5th.
        const bool isThen = other->startDate < event.endDate && other->endDate > event.startDate;
        if (other->type != event.type || !isThen) continue;
        if (race && dynamic_cast<const RaceEvent&>(*other).levelId != race->levelId) continue;
        // One that is over is kept while the search goes on, and the first that isn't over ends
        // it.
        found = other;
        if (other->endDate > server.clock.Now()) break;
    }
    return found;
}

// Whether another race of its kind has begun since a race ended: else it was only cut short, by a calendar
// that was without it for a while.
bool IsFollowed(Server& server, const GameEvent& race) {
    // Looks for an event of the same type that began at or after the end of this race and not
    // later than now.
    return std::ranges::any_of(GetEventsUntilAfter(server, race.endDate), [&](const StoredEvent& other) {
        return other->type == race.type && other->startDate >= race.endDate &&
               other->startDate <= server.clock.Now();
    });
}

// One level after the other, each for its share of the days that are left. What has begun keeps its days;
// only the last one lasts as long as all of it.
void AddRaces(Server& server, QueueType queue, DateTime start, DateTime end, Calendar& calendar) {
    const Json& rules = server.numbers["eventRaces"];
    std::vector<const StockLevel*> levels;
    // Levels that the game doesn't have are passed over, and their days go to the others.
    // NameMissingLevels warns of them.
    for (const Json& id : rules["levels"][EnumName(queue)].GetElements()) {
        if (const StockLevel* level = GetCatalogues().levels.Find(id.ToText())) levels.push_back(level);
    }
    for (int left = int(levels.size()); left > 0; --left) {
        const StockLevel& level = *levels[levels.size() - size_t(left)];
        // The share is worked out anew for each level from what is left. With 9 days and 3 levels
        // each gets 3; if the first has begun and keeps 5, the other two share 4 and get 2 each.
        const TimeSpan share = TimeSpan::FromDays((end - start).Days() / left);
        const StoredEvent event =
            MakeEvent(FindBy(RACES, &RaceKind::queue, queue)->event, start, left > 1 ? start + share : end);
        auto& race = dynamic_cast<RaceEvent&>(*event);
        race.levelId = level.id;
        race.levelVersion = level.version;
        race.teamSize = rules["teamSize"].ToInt32();
        race.winnerTeamCount = rules["winnerTeamCount"].ToInt32();
        // The last race isn't looked up: it reaches to the end in either case.
        const StoredEvent old = left > 1 ? FindAnnounced(server, race) : nullptr;
        const DateTime now = server.clock.Now();
        // The old end holds for a race that has begun, if it still runs or another has followed
        // it. One that is over with none after it was cut short, and gets its new share instead.
        if (old && old->startDate <= now && (old->endDate > now || IsFollowed(server, *old)))
            race.endDate = std::min(old->endDate, end);
        // The next race begins where this one really ends, so that kept days leave neither a gap
        // nor an overlap.
        start = race.endDate;
        calendar.push_back(event);
    }
}

void AddCollections(Server& server, Calendar& calendar) {
    const int year = server.clock.Now().GetParts().year;
    for (const Json::Member& kind : server.numbers["events"].GetMembers()) {
        // Last year's has to be looked at, as an event may run past New Year: one that starts on
        // December 20 for 25 days still runs on January 5. Next year's is needed for what is
        // coming.
        for (int n : {year - 1, year, year + 1}) {
            const DateTime start = GetDay(n, kind.value["starts"].ToText());
            // At the latest it ends as the next one begins: that is a new one, with a new shop.
            const DateTime end = std::min(
                start + TimeSpan::FromDays(kind.value["days"].ToInt32()),
                GetDay(n + 1, kind.value["starts"].ToText()));
            if (end <= server.clock.Now()) continue;
            // Every kind named in these numbers must be an event with a shop, as the cast below
            // demands it.
            const StoredEvent event = MakeEvent(FromJson<EventType>(Json(kind.name)), start, end);
            FromJson(kind.value["shop"], dynamic_cast<CollectionEvent&>(*event).shop);
            calendar.push_back(event);
            QueueType queue{};
            // A kind whose name is also a queue, such as HALLOWEEN, gets races over the same days;
            // the others have only their collection.
            if (TryParseEnum(kind.name, queue)) AddRaces(server, queue, start, end, calendar);
        }
    }
}

// The rated queues are open all season long.
void AddDuels(Server& server, Calendar& calendar) {
    // Takes the season's dates as they are, so a season that is changed moves its duels too.
    const Season& season = server.season;
    for (EventType type : {EventType::COMPETITIVE_1V1, EventType::COMPETITIVE_2V2}) {
        const StoredEvent event = MakeEvent(type, season.startDate, season.endDate);
        dynamic_cast<NumberedEvent&>(*event).ordinal = season.season;
        calendar.push_back(event);
    }
}

// Stores what is new or has changed. What has begun goes on under its id, from its start: what players have
// collected and run in it counts.
void Announce(Server& server, const Calendar& calendar) {
    // Works in two passes. The first stores what the calendar has, under the old id where there is
    // one; the second takes away what it no longer has. The calendar must therefore be complete
    // when it comes here, or events that are missing from it would be ended.
    const DateTime now = server.clock.Now();
    std::vector<std::string> ids;
    for (const StoredEvent& event : calendar) {
        // Drops what is over, and also what has no length, as may happen to races whose days were
        // used up by those before.
        if (event->endDate <= std::max(event->startDate, now)) continue;
        const StoredEvent old = FindAnnounced(server, *event);
        if (old) event->id = old->id;
        // Only one that has begun keeps its start; one still to come moves to the new date.
        if (old && old->startDate <= now) event->startDate = old->startDate;
        // What runs may seem to be far away while the clock is wrong: it keeps its id.
        if (!old && event->startDate > now + EVENTS_SEEN_AHEAD) continue;
        // The second pass spares the ids gathered here.
        ids.push_back(event->id);
        server.store.Make<StoredEvent>(event->id, event);
    }
    for (const StoredEvent& event : GetRunningAndComing(server)) {
        // Cups are never in the calendar, so without this exception each would be taken away.
        if (event->type == EventType::CUP || Contains(ids, event->id)) continue;
        if (event->startDate > now) {
            // What nobody has seen begin can go altogether. What has begun is only ended, as
            // records of players name its id.
            server.store.Remove<StoredEvent>(event->id);
        } else {
            server.store.Edit<StoredEvent>(event->id)->endDate = now;
        }
    }
}

// What a cup needs to know of its level, wherever that comes from. An empty id means that none was
// found.
struct CupLevel {
    std::string id, name, thumbnail, authorId, authorDisplayName;
    int version = 0;
};

// Past levels of the day that are fit for races, the oldest first, each once, as they were then: nobody has
// judged what their authors have made of them since. After them those that come with the game.
CupLevel ChooseCupLevel(Server& server, int ordinal) {
    // Every stored cup counts here, however old, so a player's level is used for one cup at most.
    std::vector<std::string> used;
    for (const std::string& id : server.store.List("events")) {
        const auto* cup = dynamic_cast<const CupEvent*>(server.store.Get<StoredEvent>(id).get());
        if (cup) used.push_back(cup->levelId);
    }
    for (const std::string& id : server.store.List("levels.dailyFeatureDate")) {
        StoredLevel stored = server.store.Get<StoredLevel>(id);
        if (stored.dailyFeature || stored.privateLevel || Contains(used, id) ||
            !Contains(stored.tags, Constants::LEVEL_TAG_RACE))
            continue;
        // The submission holds the version and the name from the time it was handed in. They are
        // put into the copy before ToSentLevel makes the level from it.
        if (const auto* submission = server.store.Find<DailyLevelSubmission>(id)) {
            stored.version = submission->levelVersion;
            stored.name = submission->levelName;
        }
        const Level level = ToSentLevel(server, stored);
        return {id, level.name, level.thumbnail, level.author.id, level.author.displayName, level.version};
    }
    std::vector<const StockLevel*> shipped;
    for (const auto& [season, levels] : GetCatalogues().levels.seasonLevels) {
        for (const StockLevel& level : levels) shipped.push_back(&level);
    }
    // The medium official levels serve only if the game has no season levels.
    if (shipped.empty()) {
        for (const auto& [generation, levels] : GetCatalogues().levels.officialLevels) {
            for (const StockLevel& level : levels.mediumLevels) shipped.push_back(&level);
        }
    }
    if (shipped.empty()) return {};
    // Goes round the list by the cup's number: with 10 levels, cup 12 gets the one at index 2.
    // Unlike players' levels, these can come again.
    const StockLevel& level = *shipped[size_t(ordinal) % shipped.size()];
    return {level.id, level.name, "", "", level.authorDisplayName, level.version};
}

void SetRules(const Server& server, CupEvent& cup) {
    // A copy, so that taking a member out leaves the server's numbers as they are.
    Json rules = server.numbers["cup"];
    rules.Remove("winners");  // how many there are: the event's are the players
    // Emptied before they are read, so that nothing of earlier rules stays in them.
    cup.eliminationSteps.clear();
    cup.eliminationAmounts.clear();
    FromJson(rules, cup);
}

// Every Saturday evening.
void AnnounceCup(Server& server) {
    static const DateTime FIRST = DateTime::Of(2024, 1, 6, CUP_HOUR);  // a Saturday
    const int64_t week = 7 * TimeSpan::TICKS_PER_DAY;
    // Counts whole weeks since the first cup ended, plus one, which gives the cup that isn't over
    // yet. A week after the first, at 18:30, 6 days and 23.5 hours have passed since that end: 0
    // weeks, so number 1, the cup of that evening. At 19:00 it is a full week, and number 2 is
    // next.
    const int64_t number = (server.clock.Now() - FIRST - CUP_LENGTH).ticks / week + 1;
    const DateTime start = FIRST + TimeSpan{number * week};
    // A cup without winners that runs or is to come blocks a new one, so two are never open at
    // once. While it is still to come it follows changed rules, but its level stays.
    for (const StoredEvent& other : GetRunningAndComing(server)) {
        const auto* cup = dynamic_cast<const CupEvent*>(other.get());
        if (!cup || !cup->winners.IsEmpty()) continue;
        if (cup->IsUpcoming(server.clock.Now()))
            SetRules(server, dynamic_cast<CupEvent&>(*server.store.Edit<StoredEvent>(other->id)));
        return;
    }
    int ordinal = 1;
    for (const std::string& id : server.store.List("events")) {
        const auto* cup = dynamic_cast<const CupEvent*>(server.store.Get<StoredEvent>(id).get());
        if (!cup) continue;
        // Reached when this week's cup was won, or ended early, before its hour was up: the number
        // above still means the same evening, and a second cup must not be made for it.
        if (cup->startDate == start && start <= server.clock.Now()) return;  // this week's is over
        // One more than the highest so far, so numbers go on even if weeks were left out.
        ordinal = std::max(ordinal, cup->ordinal + 1);
    }
    const CupLevel level = ChooseCupLevel(server, ordinal);
    // Without a level there is no cup; the next run of the calendar tries again.
    if (level.id.empty()) return;
    const StoredEvent event = MakeEvent(EventType::CUP, start, start + CUP_LENGTH);
    auto& cup = dynamic_cast<CupEvent&>(*event);
    // Read first, so that the members set below have the last word over the rules.
    SetRules(server, cup);
    cup.ordinal = ordinal;
    cup.levelId = level.id;
    cup.levelVersion = level.version;
    cup.levelName = level.name;
    cup.levelThumbnail = level.thumbnail;
    cup.levelAuthorId = level.authorId;
    cup.levelAuthorDisplayName = level.authorDisplayName;
    server.store.Make<StoredEvent>(event->id, event);
}

// One for each event, the best: it may have seemed to be over before.
void AddRaceBadge(
    Server& server, const std::string& userId, BadgeType type, const std::string& eventId, int position) {
    // Looks for a badge of this type for the same event before adding one. Positions count from 0,
    // so the lower one is better: a badge with 2 becomes 0 if the player's team is now first.
    for (UserBadge& badge : server.store.Edit<User>(userId).badges) {
        const Json* ofEvent = badge.type == type ? badge.data.Find("eventId") : nullptr;
        if (!ofEvent || *ofEvent != Json(eventId)) continue;
        badge.data.Set("position", std::min(badge.data["position"].ToInt32(), position));
        return;
    }
    AddBadge(server, userId, type, Json::Record({{"position", position}, {"eventId", eventId}}));
}

// The best teams of an event's races get their badges once it is over.
void EndRaces(Server& server) {
    // Looks only at the 20 events that ended last. Each finished one leaves a JobDate under its
    // id, which keeps the badges from being given at every run.
    const DateTime now = server.clock.Now();
    const ListQuery ended{
        .limit = 20, .descending = true, .after = std::pair(ListValue(Moment(now)), std::string())};
    for (const std::string& id : server.store.List("events", ended)) {
        const StoredEvent& event = server.store.Get<StoredEvent>(id);
        const RaceKind* kind = FindBy(RACES, &RaceKind::event, event->type);
        const std::string job = "event." + id;
        const JobDate* done = server.store.Find<JobDate>(job);
        // With a date to come it was done by mistake, while others could still win. With one before the end,
        // the event was lengthened when it was over.
        if (!kind || (done && done->date >= event->endDate && done->date < now + TimeSpan::FromDays(1)))
            continue;
        // What seems to have ended in a gap may not be over at all: it waits for the next start, or for a
        // month.
        const bool isMissed = server.clock.BackSince() > event->endDate;
        if (isMissed && now < event->endDate + TimeSpan::FromDays(30)) continue;
        // The time of this run is what the check above compares next time with the event's end.
        server.store.Make<JobDate>(job, {now});
        const auto& race = dynamic_cast<const RaceEvent&>(*event);
        // The best runs on this version of the level, best first. A level may return in another
        // year, so the list can hold runs of other events.
        const ListQuery best{.scope = LevelVersion(race.levelId, race.levelVersion) + ".event"};
        int position = 0;
        // The rank also holds the date of the run, so runs from outside the event are skipped
        // before they are loaded. They take no place: with 3 winning teams, the first three runs
        // within the dates get 0, 1 and 2.
        for (const auto& [rank, runId] : server.store.ListValues("teamSurvivalRuns", best)) {
            if (position == race.winnerTeamCount) break;
            const DateTime date = DateOfTimeRank(std::get<int64_t>(rank));
            if (date < race.startDate || date > race.endDate) continue;  // of earlier years
            const TeamSurvivalRun& run = server.store.Get<TeamSurvivalRun>(runId);
            for (const std::string& userId : run.userIds) {
                // An account may be gone by now. The team keeps its place, and the others still
                // get their badge.
                if (server.store.Find<User>(userId)) AddRaceBadge(server, userId, kind->badge, id, position);
            }
            ++position;
        }
    }
}

}

std::vector<StoredEvent> GetRunningAndComing(Server& server) {
    return GetEventsUntilAfter(server, server.clock.Now());
}

// The next page starts before the last date: what shares it comes along.
std::vector<StoredEvent> GetPastEvents(Server& server, DateTime before, const std::string& appVersion) {
    // A page may be longer than the usual count: once it is full, it still takes those that end at
    // the same moment as its last one. Otherwise the next page, which starts before that date,
    // would miss them. Cups that need a newer game are left out and don't count.
    std::vector<StoredEvent> events;
    const ListQuery query{.descending = true, .after = std::pair(ListValue(Moment(before)), std::string())};
    for (const std::string& id : server.store.List("events", query)) {
        const StoredEvent& event = server.store.Get<StoredEvent>(id);
        const auto* cup = dynamic_cast<const CupEvent*>(event.get());
        if (cup && IsOlderVersion(appVersion, cup->requiredAppVersion)) continue;
        if (int(events.size()) >= Constants::PAST_EVENTS_LOAD_MORE_COUNT &&
            events.back()->endDate != event->endDate)
            break;
        events.push_back(event);
    }
    return events;
}

// If several of a type are active, the one that ends first is taken. Callers must expect null.
StoredEvent FindActive(Server& server, EventType type) {
    for (const StoredEvent& event : GetRunningAndComing(server)) {
        if (event->type == type && event->IsActive(server.clock.Now())) return event;
    }
    return nullptr;
}

// The queues of the races are named differently from their events and go through the table. Any
// other queue is matched by name, and one whose name is no event type has no event.
StoredEvent FindEventOf(Server& server, QueueType queue) {
    if (const RaceKind* kind = FindBy(RACES, &RaceKind::queue, queue)) return FindActive(server, kind->event);
    EventType type{};
    return TryParseEnum(EnumName(queue), type) ? FindActive(server, type) : nullptr;
}

// Reads two digits for the month, skips one character and takes the rest as the day: "12-20" gives
// December 20. A month below 10 needs its zero.
DateTime GetDay(int year, std::string_view text) {
    int month = 0, day = 0;
    if (text.size() < 4 || !TryParseNumber(text.substr(0, 2), month) || !TryParseNumber(text.substr(3), day))
        throw ArgumentError("no day: " + std::string(text));
    return DateTime::Of(year, month, day);
}

// Gives the time that runs now or, if none does, the next one. It begins with last year, as a time
// may reach past New Year: 7 days from December 28 still run on January 2. The loop ends at the
// first whose end is still to come.
std::pair<DateTime, DateTime> GetNextTime(DateTime now, const Json& rules) {
    const TimeSpan length = TimeSpan::FromDays(rules["days"].ToInt32());
    for (int year = now.GetParts().year - 1;; ++year) {
        const DateTime start = GetDay(year, rules["starts"].ToText());
        if (start + length > now) return {start, start + length};
    }
}

SecretSkinWeek GetSecretSkinWeek(const Server& server, DateTime date) {
    const auto [startDate, endDate] = GetNextTime(date, server.numbers["secretSkin"]);
    return {startDate, endDate};
}

// All must fit: the level and its version, the level of the race, the number of players and the
// week. The week is looked up for the date of the race, not for now, so a race from its last
// minutes still leads there after it is over.
bool LeadsPortalTo(
    const Server& server, const TeamSurvivalRace& race, DateTime raceDate, const std::string& levelId,
    int levelVersion) {
    const Json& rules = server.numbers["secretSkin"];
    const StockLevel* level = GetCatalogues().levels.Find(levelId);
    return level && level->version == levelVersion && levelId == rules["levelId"].ToText() &&
           race.levelId == rules["portalLevelId"].ToText() &&
           int(race.players.size()) == rules["players"].ToInt32() &&
           GetSecretSkinWeek(server, raceDate).startDate <= server.clock.Now();
}

// Must come before RewardEventRace: it starts a new result for the player, while that one adds to
// a result it finds.
void RewardSecretLevel(Server& server, TeamSurvivalRace& race, const std::vector<std::string>& rewarded) {
    const ClaimableReward reward = ReadReward(server.numbers["secretSkin"]["reward"]);
    for (TeamSurvivalRacePlayer& player : race.players) {
        if (!Contains(rewarded, player.id) || !server.store.Find<UserInventory>(player.id)) continue;
        UserInventory& inventory = server.store.Edit<UserInventory>(player.id);
        // A player who owns the reward already gets nothing, and no result from here either.
        if (!reward.IsOwned(inventory))
            player.result.emplace().rewards.push_back(Give(server, inventory, reward));
    }
}

// Only cups are changed for sending, and in a copy, as the stored record is shared. Other events
// go out as they are.
StoredEvent ToSentEvent(Server& server, const StoredEvent& event) {
    const auto* stored = dynamic_cast<const CupEvent*>(event.get());
    if (!stored) return event;
    auto cup = std::make_shared<CupEvent>(*stored);
    // The address is given only while there is a match to join.
    if (server.matches->Find(cup->id)) cup->webSocketUrl = MATCH_ADDRESS;
    if (!cup->IsUpcoming(server.clock.Now())) return cup;
    // Until the cup begins, clients aren't told which level it is on.
    cup->levelId = cup->levelName = cup->levelThumbnail = cup->levelAuthorId = cup->levelAuthorDisplayName =
        "";
    cup->levelVersion = 0;
    return cup;
}

void StartCups(Server& server) {
    auto& matches = *server.matches;
    for (const StoredEvent& event : GetRunningAndComing(server)) {
        const auto* cup = dynamic_cast<const CupEvent*>(event.get());
        // A cup that has its winners or whose match is already there is left alone, so this can be
        // called again and again.
        if (!cup || !cup->IsActive(server.clock.Now()) || !cup->winners.IsEmpty() || matches.Find(cup->id))
            continue;
        const DateTime qualified = cup->startDate + TimeSpan::FromSeconds(cup->qualificationDuration);
        if (server.clock.Now() < qualified) {
            matches.StartCup(*cup);
        } else {  // the server wasn't there while it was played
            // Too late to qualify, so the cup ends now, without winners. AnnounceCup then finds
            // its start taken and waits for next week. The change is made in a copy that replaces
            // the stored record.
            auto ended = std::make_shared<CupEvent>(*cup);
            ended->endDate = server.clock.Now();
            server.store.Make<StoredEvent>(cup->id, ended);
        }
    }
}

// Changes nothing and only warns: AddRaces passes over such levels silently.
void NameMissingLevels(const Server& server) {
    const auto check = [](const std::string& missing, const std::string& levelId) {
        if (GetCatalogues().levels.Find(levelId)) return;
        Log::Warning("numbers.json: " + missing + " " + levelId + ", as there is no such level of the game");
    };
    for (const RaceKind& kind : RACES) {
        const std::string event(EnumName(kind.queue));
        for (const Json& id : server.numbers["eventRaces"]["levels"][event].GetElements())
            check(event + " has no race on", id.ToText());
    }
    check("secretSkin has no portal to", server.numbers["secretSkin"]["levelId"].ToText());
}

// The order counts. Announce needs the whole calendar, as it ends what is missing from it, and
// EndRaces comes last, when the dates of the events are up to date. The space races take the first
// 7 days of the season.
void RunCalendar(Server& server) {
    server.store.Commit([&] {
        Calendar calendar;
        AddCollections(server, calendar);
        const DateTime seasonStart = server.season.startDate;
        AddRaces(server, QueueType::SPACE, seasonStart, seasonStart + TimeSpan::FromDays(7), calendar);
        AddDuels(server, calendar);
        Announce(server, calendar);
        AnnounceCup(server);
        EndRaces(server);
    });
}

// Every player gets a result, even an empty one, but only those named and known to the store get a
// reward.
void RewardEventRace(Server& server, TeamSurvivalRace& race, const std::vector<std::string>& rewarded) {
    const Json& rules = server.numbers["eventRaces"];
    const DateTime today = server.clock.Now().Date();
    for (TeamSurvivalRacePlayer& player : race.players) {
        if (!player.result) player.result.emplace();  // else it has what was behind the portal
        if (!Contains(rewarded, player.id) || !server.store.Find<UserInventory>(player.id)) continue;
        PlayerLedger& ledger = EditLedger(server.store, player.id);
        // The count belongs to the date beside it and starts again on the first race of another
        // day.
        if (ledger.eventRaceDate != today) ledger.eventRaces = 0;
        ledger.eventRaceDate = today;
        // Counts first and compares then: with 3 rewarded races a day, the third still pays, and
        // the fourth is counted but brings nothing.
        if (++ledger.eventRaces > rules["rewardedRacesADay"].ToInt32()) continue;
        player.result->rewards.push_back(
            Give(server, server.store.Edit<UserInventory>(player.id), ReadReward(rules["reward"])));
    }
}

}
