/*
 * Answers what the game asks of a race document: who a player is, who wasn't ready, the best time,
 * the time left and which event item appears. The player lists are searched at each call. The
 * clock and the running events come in as arguments, so the same arguments and document give the
 * same answer.
 */
#include "src/shared/records/match/Race.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/match/RacePlayers.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

COMPILE_JSON(Race)

RacePlayer* Race::GetPlayerWithId(int playerId) { return FindBy(players, &RacePlayer::playerId, playerId); }

const RacePlayer* Race::GetPlayerWithId(int playerId) const {
    return FindBy(players, &RacePlayer::playerId, playerId);
}

// The pointers lead into players, so they must not outlive the race or a change of that list.
std::vector<const RacePlayer*> Race::GetUnreadyPlayers() const {
    std::vector<const RacePlayer*> unready;
    CollectUnready(players, unreadyPlayerIds, unready);
    return unready;
}

int64_t Race::GetBestTime() const { return BestTimeOf(players); }

int64_t Race::GetRemainingTimeMillis(float offsetSeconds, DateTime now) const {
    // The start date isn't used before the start: a race of 60 seconds reports 60000 however long
    // the wait lasts.
    if (state == RaceState::STARTING) return int64_t(durationSeconds) * 1000;
    if (state != RaceState::RUNNING) return 0;
    // With 60 seconds, a start 20 seconds ago and an offset of 2 seconds, 22 seconds have passed
    // and 38000 is left.
    return RemainingMillis(durationSeconds, startDate, offsetSeconds, now);
}

// Races that hide nothing leave before the events are looked at. Null entries in the list are
// skipped, and an event of the right type counts only while it is active.
bool Race::SpawnsItem(EventType type, const Events& events, DateTime now) const {
    if (!HidesItems()) return false;
    return std::ranges::any_of(
        events, [&](const auto& event) { return event && event->type == type && event->IsActive(now); });
}

// This and the three methods below differ only in the event type and in the part of the inventory
// that must be present.
bool Race::SpawnPirateKey(const Events& events, const UserInventory& inventory, DateTime now) const {
    return inventory.pirateEvent && SpawnsItem(EventType::PIRATE, events, now);
}
bool Race::SpawnHalloweenPumpkin(const Events& events, const UserInventory& inventory, DateTime now) const {
    return inventory.halloweenEvent && SpawnsItem(EventType::HALLOWEEN, events, now);
}
bool Race::SpawnChristmasCandyCane(const Events& events, const UserInventory& inventory, DateTime now) const {
    return inventory.christmasEvent && SpawnsItem(EventType::CHRISTMAS, events, now);
}
bool Race::SpawnEasterEgg(const Events& events, const UserInventory& inventory, DateTime now) const {
    return inventory.easterEvent && SpawnsItem(EventType::EASTER, events, now);
}

}
