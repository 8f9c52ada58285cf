/*
 * Places the event items of a race and credits those that the player's character touches.
 * Initialize makes one item at the game's spawn point, plus the biscuits for Christmas, and stores
 * with each a request to the server and a change to the local inventory. Update passes the
 * character to Check, which explodes an item within reach and starts Credit; that makes the local
 * change only after the request has been heard. ResetState removes the items and forgets the
 * events, so that the next level can start afresh.
 */
#include "src/features/match/items/EventItemController.h"

#include <algorithm>

#include "engine/content/Template.h"
#include "src/client/backend/calls/EventChristmasService.h"
#include "src/client/backend/calls/EventEasterService.h"
#include "src/client/backend/calls/EventHalloweenService.h"
#include "src/client/backend/calls/EventPirateService.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

REGISTER_COMPONENT(EventItemController)

namespace {

UserInventory& Inventory() { return *Session().UserInventory; }

// Adds one to what the player has. By the time the server answers the inventory may be another one, without
// that event.
template <class Part>
std::function<void()> CountOne(std::optional<Part> UserInventory::* event, int32_t Part::* items) {
    // Only the two member pointers are captured; the inventory itself is looked up when the count
    // is made.
    return [=] {
        if (std::optional<Part>& own = Inventory().*event) ++((*own).*items);
    };
}

// The number in a tag such as "itemSpawn_7"; -1 for another tag.
int32_t FindBiscuitIndex(std::string_view tag) {
    const std::vector<std::string_view> parts = Split(tag, '_');
    int32_t index = -1;
    // "itemSpawn_7" splits into "itemSpawn" and "7" and gives 7; a tag without an underscore has a
    // single part and keeps the -1.
    if (parts.size() > 1 && parts[0] == "itemSpawn") TryParse(parts[1], index);
    return index;
}

}

void EventItemController::Initialize(EventType type, const Game& game) {
    // Without this a repeated call would put a second set of items on top of the first.
    if (std::ranges::find(events, type) != events.end()) return;
    events.push_back(type);
    // Biscuits take their places from the level's triggers, so they have to come before the return
    // for a game without a spawn point.
    if (type == EventType::CHRISTMAS) AddBiscuits(game);
    Vector2 place;
    if (!game.TryGetSpawnPoint(place)) return;

    switch (type) {
        case EventType::PIRATE:
            Add(
                pirateKeyPrefab, place, [](Heard heard) { EventPirateService::AddKey(heard); },
                CountOne(&UserInventory::pirateEvent, &UserPirateEvent::keys));
            break;
        case EventType::HALLOWEEN:
            Add(
                halloweenPumpkinPrefab, place, [](Heard heard) { EventHalloweenService::AddPumpkin(heard); },
                CountOne(&UserInventory::halloweenEvent, &UserHalloweenEvent::pumpkins));
            break;
        case EventType::CHRISTMAS:
            Add(
                candyCanePrefab, place, [](Heard heard) { EventChristmasService::AddCandyCane(heard); },
                CountOne(&UserInventory::christmasEvent, &UserChristmasEvent::candyCanes));
            break;
        case EventType::EASTER:
            Add(
                easterEggPrefab, place, [](Heard heard) { EventEasterService::AddEgg(heard); },
                CountOne(&UserInventory::easterEvent, &UserEasterEvent::eggs));
            break;
        default:
            break;  // the others hide nothing
    }
}

// Each can be found once in the whole event. What the level numbers beyond the event's own list isn't there.
void EventItemController::AddBiscuits(const Game& game) {
    if (!Inventory().christmasEvent) return;
    const std::vector<bool>& found = Inventory().christmasEvent->foundBiscuits;
    for (const TriggerEntity* trigger : game.GetEntitiesWithType<TriggerEntity>()) {
        const int32_t index = FindBiscuitIndex(trigger->triggerTag);
        // With 10 entries in the list the indices 0 to 9 pass; 10 and above are skipped, and so is
        // the -1 of a foreign tag.
        if (index < 0 || size_t(index) >= found.size()) continue;
        EventCollectible& biscuit = Add(
            biscuitPrefab, trigger->pos,
            [index](Heard heard) { EventChristmasService::AddBiscuit(index, heard); },
            [index] {
                std::optional<UserChristmasEvent>& own = Inventory().christmasEvent;
                // This runs after the server's answer, so the event and the length of its list are
                // checked again rather than taken from the time of placing.
                if (!own || size_t(index) >= own->foundBiscuits.size()) return;
                ++own->biscuits;
                own->foundBiscuits[size_t(index)] = true;
            });
        // A biscuit from an earlier race still stands in the level, but it counts as hit, so Check
        // passes over it.
        if (found[size_t(index)]) biscuit.SetFound();
    }
}

EventCollectible& EventItemController::Add(
    const std::shared_ptr<Template>& prefab, Vector2 place, std::function<void(Heard)> request,
    std::function<void()> count) {
    Object* made = prefab->Instantiate(*object);
    made->SetPosition(Vector3(place));
    items.push_back({made->Get<EventCollectible>(), std::move(request), std::move(count)});
    // The reference is to the component and not to the entry in the vector, so it stays good when
    // more items are added.
    return *items.back().view;
}

void EventItemController::Update() {
    if (gameScreen && !items.empty()) Check(gameScreen->Character.Get());
}

void EventItemController::Check(const CharacterEntity* character) {
    if (!character) return;
    for (const Item& item : items) {
        const Vector2 way = item.view->object->Position().XY() - character->pos;
        // Squares are compared to save the root: with a distance of 1 an offset of (0.6, 0.7)
        // gives 0.85 and is a hit, while exactly 1 is not.
        if (item.view->Hit || way.LengthSquared() >= HIT_DISTANCE * HIT_DISTANCE) continue;
        // Explode sets Hit at once, which keeps the next frames from starting another credit while
        // the server's answer is awaited.
        item.view->Explode();
        Run(Credit(item));
    }
}

// The item is taken by value, so the routine has its own copy of both functions while it waits,
// whatever happens to the vector.
Routine EventItemController::Credit(Item item) {
    Routine asking = UntilHeard(item.request);
    co_await std::move(asking);
    item.count();
}

void EventItemController::ResetState() {
    StopRoutines();
    for (const Item& item : items) item.view->object->Destroy();
    items.clear();
    events.clear();
}

}
