/*
 * Decides, once a level is built, which event items and which portal the match gets, and hands
 * them to the two controllers. Find covers the ranked races; LevelBuilt adds the Christmas event
 * races and then looks at the settings for the secret skin. PortalRace is the narrow view of the
 * match through which the portal controller reads characters and asks for changes. ResetState has
 * to come between two levels, because both controllers ignore a start for what they already have
 * running.
 */
#include "src/features/match/items/HiddenItems.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/render/GameInput.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/TeamEvents.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(HiddenItems)

namespace {

// What the portal of the secret skin sees of the match.
class PortalRace final : public SecretSkinRace {
public:
    explicit PortalRace(MatchSession& match) : match(match) {}

    CharacterEntity* Character() const override { return match.gameScreen->Character.Get(); }
    std::vector<Ghost> Ghosts() const override {
        std::vector<Ghost> ghosts;
        for (const auto& [playerId, ghost] : match.ghosts->All) {
            // A ghost without a character goes into the list as null; the portal controller tests
            // for that before it uses one.
            ghosts.push_back({ghost.character.Get(), ghost.interpolationEnabled});
        }
        return ghosts;
    }
    void DisableInput() override { match.gameScreen->input->Disabled = true; }
    void ChangeLevel(const SecretSkinStage& stage) override {
        // The level isn't changed here: its id and version go out as a team event.
        match.teamEvents->Send(
            GameEventType::CHANGE_LEVEL,
            Json::Record({{"levelId", stage.levelId}, {"levelVersion", stage.levelVersion}}));
    }

private:
    // HiddenItems keeps this object once it is made, so the match has to outlive it.
    MatchSession& match;
};

}

// The items of collection events that this race hides.
std::vector<EventType> HiddenItems::Find() {
    const Context& context = *Context::Instance();
    if (context.origin != ContextOrigin::RANKED || !context.race) return {};
    const DataController& data = Session();
    const Race& race = *context.race;
    std::vector<EventType> items;
    // The four events differ only in the member function of Race that decides, so that function is
    // the parameter; each gets the same events, inventory and kind of time.
    auto add = [&](bool (Race::*spawns)(const Race::Events&, const UserInventory&, DateTime) const,
                   EventType type) {
        if ((race.*spawns)(data.Events, *data.UserInventory, ServerTime::Now())) items.push_back(type);
    };
    add(&Race::SpawnPirateKey, EventType::PIRATE);
    add(&Race::SpawnHalloweenPumpkin, EventType::HALLOWEEN);
    add(&Race::SpawnChristmasCandyCane, EventType::CHRISTMAS);
    add(&Race::SpawnEasterEgg, EventType::EASTER);
    return items;
}

void HiddenItems::LevelBuilt() {
    const DataController& data = Session();
    const Context& context = *Context::Instance();
    if (eventItems) {
        for (EventType type : Find()) eventItems->Initialize(type, *gameScreen->game);
        // The event races of Christmas always have theirs.
        const bool isEventRace =
            context.origin == ContextOrigin::EVENT && MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE;
        const bool isChristmas = std::ranges::any_of(data.Events, [](const auto& event) {
            // Entries of the list can be null, hence the test before the type is read.
            return event && event->type == EventType::CHRISTMAS && event->IsActive(ServerTime::Now());
        });
        // Find returns nothing for an event race, as its origin isn't ranked, so Christmas is
        // started here without asking the race. A player without a Christmas record gets no items.
        if (isEventRace && isChristmas && data.UserInventory->christmasEvent) {
            eventItems->Initialize(EventType::CHRISTMAS, *gameScreen->game);
        }
    }

    const GameSettings& settings = *data.GameSettings;
    // The portal needs its controller, an active event and the one level named in the settings; if
    // one of them is lacking, the level stays without it.
    if (!secretSkinEventController || !settings.IsSecretSkinEventActive(ServerTime::Now()) ||
        gameScreen->LevelData->id != settings.secretSkinPortalLevelId) {
        return;
    }
    const auto stage = SecretSkinStage::Find(settings, *data.ServerConstants);
    if (!stage) return;
    // The number of players has to match exactly: if the stage wants 3, a lobby with 2 or with 4
    // gets the closed portal.
    const bool isOpen = context.origin == ContextOrigin::LOBBY &&
                        MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE && context.teamSurvivalRace &&
                        int(context.teamSurvivalRace->players.size()) == stage->playerCount;
    // Made on first use and then kept, because the controller stores only a pointer to it.
    if (!portalRace) portalRace = std::make_unique<PortalRace>(*match);
    secretSkinEventController->Initialize(*stage, isOpen, *gameScreen->game, *portalRace);
}

std::shared_ptr<const AudioPreset> HiddenItems::PortalMusic() const {
    // The controller's ResetState clears this flag, so after it no portal music is given.
    const bool isOpen = secretSkinEventController && secretSkinEventController->PortalActive();
    return isOpen ? portalActiveMusicAudioPreset : nullptr;
}

void HiddenItems::ResetState() {
    if (secretSkinEventController) secretSkinEventController->ResetState();
    if (eventItems) eventItems->ResetState();
}

}
