// A race as the match server describes it. The server sends the whole document at every change.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/records/match/QueueType.h"
#include "src/shared/records/match/RaceResult.h"

namespace Brastel {

struct GameEvent;
enum class EventType : int32_t;
struct UserInventory;

DESCRIBED_ENUM(RaceState, STARTING, RUNNING, ENDED, CANCELED)

struct RacePlayer : Player {
    int trophies = 0;
    std::string league;
    int competitive1v1Elo = 0, competitive1v1League = 0;
    int position = 0;  // 0 is the first place; negative: none
    std::string runId;
    int64_t time = 0;  // milliseconds, 0 or less when there is none
    std::vector<int64_t> lapTimes;
    DateTime finishDate;
    bool bot = false;  // a recorded run
    bool disconnected = false;
    std::string groupId;
    std::optional<RacePlayerResult> result;
    std::optional<RacePlayerCompetitive1v1EventResult> competitive1v1EventResult;
    std::string emote;  // shown last; never travels

    int GetSortValue() const { return SortValueOf(position); }
};
DESCRIBE_DERIVED(
    RacePlayer, Player, trophies, league, competitive1v1Elo, competitive1v1League, position, runId, time,
    lapTimes, finishDate, bot, disconnected, groupId, result, competitive1v1EventResult)

struct Race {
    std::string id;
    std::string levelId;
    int levelVersion = 0;
    std::string webSocketUrl;
    RaceState state{};
    DateTime creationDate, startDate, endDate;
    QueueType queueType{};
    int durationSeconds = 0;
    bool easy = false;
    std::string lobbyId;  // set when a lobby started it
    std::vector<RacePlayer> players;
    std::vector<std::string> unreadyPlayerIds;  // users who didn't confirm that they were ready

    RacePlayer* GetPlayerWithId(int playerId);
    const RacePlayer* GetPlayerWithId(int playerId) const;
    std::vector<const RacePlayer*> GetUnreadyPlayers() const;
    int64_t GetBestTime() const;  // 0 when nobody has one
    int64_t GetRemainingTimeMillis(float offsetSeconds, DateTime now) const;

    // Every second race hides what collection events are about, and all its players agree on it.
    bool HidesItems() const { return creationDate.ToTimestamp() % 2 == 0; }
    // Whether this race hides the item that the running collection event is about.
    using Events = std::vector<std::shared_ptr<GameEvent>>;
    bool SpawnPirateKey(const Events& events, const UserInventory& inventory, DateTime now) const;
    bool SpawnHalloweenPumpkin(const Events& events, const UserInventory& inventory, DateTime now) const;
    bool SpawnChristmasCandyCane(const Events& events, const UserInventory& inventory, DateTime now) const;
    bool SpawnEasterEgg(const Events& events, const UserInventory& inventory, DateTime now) const;

private:
    bool SpawnsItem(EventType type, const Events& events, DateTime now) const;
};
DESCRIBE(
    Race, id, levelId, levelVersion, webSocketUrl, state, creationDate, startDate, endDate, queueType,
    durationSeconds, easy, lobbyId, players, unreadyPlayerIds)
JSON_COMPILED_ONCE(Race)

}
