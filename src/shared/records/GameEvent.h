// Events that last for a while: collection events with a shop of their own, races on one level, cups and the
// seasons of the rated queues.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/economy/Shop.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

struct UserInventory;

DESCRIBED_ENUM(
    EventType, PIRATE, HALLOWEEN, HALLOWEEN_RACE, CHRISTMAS, CHRISTMAS_RACE, EASTER, SPACE_RACE, CUP,
    COMPETITIVE_1V1, COMPETITIVE_2V2)

std::string GetSprite(EventType type);
bool IsSpecialEvent(EventType type);  // all but the collection events

// The member type tells which of the records below it is.
struct GameEvent {
    std::string id;
    EventType type{};
    DateTime startDate, endDate;

    virtual ~GameEvent() = default;

    bool IsActive(DateTime now) const { return startDate < now && endDate >= now; }
    bool IsUpcoming(DateTime now) const { return startDate >= now; }
    bool IsPast(DateTime now) const { return endDate < now; }
    bool IsUnlocked(const UserInventory& inventory) const;

    virtual std::string GetText() const { return ""; }
    virtual std::string GetDescription() const;
    virtual std::string GetNotificationTitle() const { return GetText(); }
    virtual std::string GetNotificationText() const { return ""; }
    virtual DateTime GetNotificationTime() const { return startDate; }
};
DESCRIBE(GameEvent, id, type, startDate, endDate)
HAS_JSON_FAMILY(GameEvent)

// Races hide something to collect, and a shop takes it.
struct CollectionEvent : GameEvent {
    EventShop shop;

    std::string GetText() const override;
    std::string GetNotificationText() const override;
};
DESCRIBE_DERIVED(CollectionEvent, GameEvent, shop)

struct PirateEvent : CollectionEvent {};
DESCRIBE_DERIVED(PirateEvent, CollectionEvent)
struct HalloweenEvent : CollectionEvent {};
DESCRIBE_DERIVED(HalloweenEvent, CollectionEvent)
struct ChristmasEvent : CollectionEvent {};
DESCRIBE_DERIVED(ChristmasEvent, CollectionEvent)
struct EasterEvent : CollectionEvent {};
DESCRIBE_DERIVED(EasterEvent, CollectionEvent)

// Teams race on one level.
struct RaceEvent : GameEvent {
    std::string levelId;
    int levelVersion = 0;
    int teamSize = 0;
    int winnerTeamCount = 0;

    std::string GetText() const override;
    std::string GetDescription() const override;
    std::string GetNotificationText() const override;
};
DESCRIBE_DERIVED(RaceEvent, GameEvent, levelId, levelVersion, teamSize, winnerTeamCount)

struct HalloweenRaceEvent : RaceEvent {};
DESCRIBE_DERIVED(HalloweenRaceEvent, RaceEvent)
struct ChristmasRaceEvent : RaceEvent {};
DESCRIBE_DERIVED(ChristmasRaceEvent, RaceEvent)
struct SpaceRaceEvent : RaceEvent {};
DESCRIBE_DERIVED(SpaceRaceEvent, RaceEvent)

// Events that come back under the next number: cups and the seasons of the rated queues.
struct NumberedEvent : GameEvent {
    int ordinal = 0;

    std::string GetText() const override;
    std::string GetNotificationTitle() const override;
    std::string GetNotificationText() const override;
};
DESCRIBE_DERIVED(NumberedEvent, GameEvent, ordinal)

struct Competitive1v1Event : NumberedEvent {};
DESCRIBE_DERIVED(Competitive1v1Event, NumberedEvent)
struct Competitive2v2Event : NumberedEvent {};
DESCRIBE_DERIVED(Competitive2v2Event, NumberedEvent)

struct CupEvent : NumberedEvent {
    std::string levelId;
    int levelVersion = 0;
    std::string levelName, levelThumbnail, levelAuthorId, levelAuthorDisplayName;
    int qualificationDuration = 0, qualificationEndDuration = 0;  // seconds
    int roundDuration = 0, roundEndDuration = 0;
    int divisionSize = 0;
    int maxPlayers = 0;
    std::vector<int> eliminationSteps, eliminationAmounts;
    std::string webSocketUrl;
    OrderedMap<int, std::vector<CupPlayer>> winners;  // by division
    std::string requiredAppVersion;

    std::string GetNotificationText() const override;
    DateTime GetNotificationTime() const override;  // while there is time to get ready
};
DESCRIBE_DERIVED(
    CupEvent, NumberedEvent, levelId, levelVersion, levelName, levelThumbnail, levelAuthorId,
    levelAuthorDisplayName, qualificationDuration, qualificationEndDuration, roundDuration, roundEndDuration,
    divisionSize, maxPlayers, eliminationSteps, eliminationAmounts, webSocketUrl, winners, requiredAppVersion)

// The trophy season.
struct Season {
    int season = 0;
    DateTime startDate, endDate;
};
DESCRIBE(Season, season, startDate, endDate)

}
