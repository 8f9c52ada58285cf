// The items of the collection events in a race. Whoever comes near one collects it, and the server is told
// until it has counted it: the player's own count never runs ahead.
//
// The match starts it with a level, once for each event that this race belongs to, and resets it before the
// level goes. It only reads the game.
#pragma once

#include <functional>
#include <vector>

#include "src/client/session/UntilHeard.h"
#include "src/features/match/items/EventCollectible.h"
#include "src/shared/records/GameEvent.h"

namespace Brastel {

class CharacterEntity;
class Game;
class GameScreen;
class Template;

class EventItemController final : public Component {
public:
    static constexpr float HIT_DISTANCE = 1;  // units

    // Places what the event hides in the level, which may be nothing.
    void Initialize(EventType type, const Game& game);
    void ResetState();
    // Without a character nothing is collected.
    void Check(const CharacterEntity* character);
    void Update() override;

private:
    DESCRIBED_PRIVATELY(EventItemController)
    struct Item {
        Ref<EventCollectible> view;
        std::function<void(Heard)> request;  // asks the server to count it
        std::function<void()> count;         // does the same here
    };

    EventCollectible& Add(
        const std::shared_ptr<Template>& prefab, Vector2 place, std::function<void(Heard)> request,
        std::function<void()> count);
    void AddBiscuits(const Game& game);
    Routine Credit(Item item);

    Ref<GameScreen> gameScreen;
    std::shared_ptr<Template> pirateKeyPrefab, halloweenPumpkinPrefab, candyCanePrefab, biscuitPrefab,
        easterEggPrefab;
    std::vector<EventType> events;  // that are placed
    std::vector<Item> items;
};
DESCRIBE(
    EventItemController, gameScreen, pirateKeyPrefab, halloweenPumpkinPrefab, candyCanePrefab, biscuitPrefab,
    easterEggPrefab)

}
