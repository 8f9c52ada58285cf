/*
 * Sees to it that the inventory holds the player's record of a running event. WithPart leads from
 * the event's type to the call that makes the record and to the field that keeps it, and TakesPart
 * tells whether the field already holds the right one. TakePartInEvents asks for the missing ones
 * in the background, while TakePart covers the screen for a single event and goes on once its
 * record is there.
 */
#include "src/client/session/economy/CollectionEvents.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/EventChristmasService.h"
#include "src/client/backend/calls/EventEasterService.h"
#include "src/client/backend/calls/EventHalloweenService.h"
#include "src/client/backend/calls/EventPirateService.h"
#include "src/client/session/WhenAnswered.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

// Gives the field itself, not a copy, so that an answer can be written into it.
template <class Part>
std::optional<Part>& Own(std::optional<Part> UserInventory::* part) {
    return (*Session().UserInventory).*part;
}

// An event comes back every year, and each has a record of its own.
template <class Part>
bool TakesPart(const GameEvent& event, std::optional<Part> UserInventory::* part) {
    // A record left from an earlier event has another id. It counts as missing, and the new one
    // takes its place.
    return Own(part) && Own(part)->id == event.id;
}

// With the call that makes the record, and where it is kept. Other events have none.
template <class Work>
void WithPart(EventType type, Work work) {
    // Each case hands over another type of record, so `work` has to be a generic lambda.
    switch (type) {
        case EventType::PIRATE:
            return work(EventPirateService::InitializeEvent, &UserInventory::pirateEvent);
        case EventType::HALLOWEEN:
            return work(EventHalloweenService::InitializeEvent, &UserInventory::halloweenEvent);
        case EventType::CHRISTMAS:
            return work(EventChristmasService::InitializeEvent, &UserInventory::christmasEvent);
        case EventType::EASTER:
            return work(EventEasterService::InitializeEvent, &UserInventory::easterEvent);
        default:
            return;
    }
}

}

void TakePartInEvents() {
    const DataController& data = Session();
    if (data.FromCache) return;
    for (const auto& event : data.Events) {
        if (!event->IsActive(ServerTime::Now())) continue;
        WithPart(event->type, [&](const auto& begin, auto part) {
            if (TakesPart(*event, part)) return;
            // The event and the field are captured by value, because the answer comes when this
            // loop is long over.
            begin(event->id, [event, part](auto result, auto begun) {
                // Meanwhile the player may have opened the shop and bought something.
                if (result == decltype(result)::SUCCESS && begun && !TakesPart(*event, part))
                    Own(part) = *begun;
            });
        });
    }
}

// Calls `then` at once if the record is there. For types without a record it does nothing, and
// `then` isn't called.
void TakePart(const std::shared_ptr<GameEvent>& event, std::function<void()> then) {
    WithPart(event->type, [&](const auto& begin, auto part) {
        if (TakesPart(*event, part)) return then();
        begin(event->id, WhenAnswered(nullptr, [part, then](auto begun) {
                  // An answer can report success and still bring no record; that is shown as an
                  // error, and `then` doesn't run.
                  if (!begun) return ShowProblem(EventServiceResult::UNKNOWN_ERROR);
                  Own(part) = *begun;
                  then();
              }));
    });
}

}
