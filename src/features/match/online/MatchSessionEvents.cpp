// What members of a team do to each other's games: they revive each other, press buttons, set off scripts and
// hit enemies, and each of it happens in every game of the team.
//
// An event is told until the server knows it, and every event that comes in is acknowledged. It takes effect
// when the ghost of whoever did it is seen doing it.
#include "engine/base/Random.h"
#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchSession.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "src/shared/level/scripts/RavuScript.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

// The first sending goes out at once; this is the pause before each further one.
constexpr double BEFORE_EVENT_IS_REPEATED = 3;  // seconds

// One without a time is due: applying it then tells what is wrong with it.
bool IsDue(const Json& event, double time) {
    try {
        // Both times are on the clock of the sender's snapshots. An event of 12.0 waits while his
        // ghost is shown at 11.9 and is due from 12.0 on.
        return event["eventTime"].ToDouble() <= time;
    } catch (const JsonError&) {
        return true;
    }
}

// What the portal of the secret skin sees of the match.
class PortalRace final : public SecretSkinRace {
public:
    // Keeps a reference to the session, so it must not outlive it; the session owns it as
    // portalRace.
    explicit PortalRace(MatchSession& match) : match(match) {}

    // Asked anew at each call, so the portal sees the character of the moment and not one that has
    // been replaced.
    CharacterEntity* Character() const override { return match.gameScreen->Character.Get(); }
    std::vector<Ghost> Ghosts() const override {
        // Built afresh each time from the current ghosts. It holds plain pointers, so it is for
        // use at once and not for keeping.
        std::vector<Ghost> ghosts;
        for (const auto& [playerId, ghost] : match.Ghosts) {
            ghosts.push_back({ghost.character.Get(), ghost.interpolationEnabled});
        }
        return ghosts;
    }
    void DisableInput() override { match.gameScreen->input->Disabled = true; }
    void ChangeLevel(const SecretSkinStage& stage) override {
        // Changes nothing here yet. The event goes to the server, and the level changes when a
        // record names another one.
        match.SendGameEventMessage(
            GameEventType::CHANGE_LEVEL,
            Json::Record({{"levelId", stage.levelId}, {"levelVersion", stage.levelVersion}}));
    }

private:
    MatchSession& match;
};

}

// --- Sent -------------------------------------------------------------------------------------------------

void MatchSession::LevelBuilt() {
    // Spectators do nothing that a team-mate would have to hear of, so only players listen.
    if (!IsSpectator() && Mode() == GameMode::TEAM_SURVIVAL_RACE) Listen();
    InitializeEvents();
}

void MatchSession::Listen() {
    // Attached before the test for a character, so scripts are told even without one. The owner
    // given with each listener is what StopListening removes it by.
    gameScreen->game->OnActivateRavuScript.Add(this, [this](RavuScriptInstance& script) {
        // A script can be set off without a touch; then the id 0 is sent in place of an object.
        const RavuObjectRef* touched = script.context.collidedObjectRef;
        SendGameEventMessage(GameEventType::ACTIVATE_RAVU_SCRIPT,
                             Json::Record({{"scriptId", script.context.script->id},
                                           {"collidedObjectId", touched ? touched->id : 0}}));
    });
    CharacterEntity* character = gameScreen->Character.Get();
    if (!character) return;
    character->OnActivate.Add(this, [this](Entity& entity) {
        SendGameEventMessage(GameEventType::ACTIVATE, Json::Record({{"entityId", entity.id}}));
    });
    character->OnReviveAll.Add(this, [this](RevivePadEntity& pad) {
        SendGameEventMessage(GameEventType::REVIVE_ALL, Json::Record({{"entityId", pad.id}}));
    });
    character->OnDamage.Add(this, [this](UnitEntity& unit, float amount) {
        SendGameEventMessage(GameEventType::DAMAGE,
                             Json::Record({{"entityId", unit.id}, {"amount", amount}}));
    });
}

// The counterpart of Listen, in the same order. Whatever is attached there has to be removed here,
// or events would go on being sent.
void MatchSession::StopListening() {
    gameScreen->game->OnActivateRavuScript.Remove(this);
    CharacterEntity* character = gameScreen->Character.Get();
    if (!character) return;
    character->OnActivate.Remove(this);
    character->OnReviveAll.Remove(this);
    character->OnDamage.Remove(this);
}

void MatchSession::SendGameEventMessage(GameEventType type, Json data) {
    // Each event gets a routine of its own, so one that waits for its acknowledgement doesn't hold
    // up the next. They may therefore arrive in another order than they happened.
    Run(RepeatGameEvent(type, std::move(data)));
}

Routine MatchSession::RepeatGameEvent(GameEventType type, Json data) {
    // Made once, ahead of the loop: repeats carry the same id, by which ReceiveGameEvent knows
    // them as one event.
    const std::string id = Random::Guid();
    data.Set("eventId", id);
    data.Set("eventType", Json(type));
    // Also fixed before the loop. If it were set at each sending, a repeated event would seem to
    // have happened later than it did.
    data.Set("eventTime", snapshotTime);
    // Looked at again only after each pause: an acknowledgement that comes after 1 second ends the
    // routine at 3, with a single sending.
    while (!Contains(gameEventsReceivedByServer, id)) {
        while (!IsConnected()) co_await NextFrame();
        // Sent only with the line open, so an event that happens during a cut goes out as soon as
        // the line is back.
        connection->Send(SocketJsonMessageType::GAME_EVENT, data);
        co_await RealSeconds(BEFORE_EVENT_IS_REPEATED);
    }
}

// Whoever comes near a fallen team-mate helps him up.
void MatchSession::ReviveTeamMates() {
    const CharacterEntity* own = gameScreen->Character.Get();
    if (!own) return;
    for (auto& [playerId, ghost] : Ghosts) {
        const CharacterEntity& other = *ghost.character;
        // Compares squares and so needs no root: with a reach of 2, a distance of 1.5 counts, as
        // 2.25 is less than 4. A team-mate at exactly the reach isn't in it yet.
        const bool isInReach = other.object->IsActive() && other.logicState == CharacterLogicState::REVIVE &&
                               (other.pos - own->pos).LengthSquared() < REVIVE_DISTANCE * REVIVE_DISTANCE;
        // Told only on coming into reach, not in each step spent there. The flag falls when either
        // moves away or the team-mate is up again, so a later fall is told anew.
        if (isInReach && !ghost.localPlayerInReviveRadius) {
            SendGameEventMessage(GameEventType::REVIVE, Json::Record({{"targetPlayerId", playerId}}));
        }
        ghost.localPlayerInReviveRadius = isInReach;
    }
}

// --- The own death ----------------------------------------------------------------------------------------

bool MatchSession::IsDeathFinal() const {
    return Mode() == GameMode::TEAM_SURVIVAL_RACE || Mode() == GameMode::ROUNDS_RACE;
}

bool MatchSession::CanBeHelped() const {
    // Where revive pads are disabled, TellDeath doesn't make the character ready to be revived
    // either.
    return Mode() == GameMode::TEAM_SURVIVAL_RACE && !gameScreen->LevelData->disableRevivePads;
}

// Whoever has reached a checkpoint isn't out: the restart button leads back to it.
void MatchSession::TellDeath() {
    // Sets the flag and reads the old one in one go, so further calls for the same death do
    // nothing.
    if (std::exchange(isDeathTold, true)) return;
    if (CanBeHelped()) gameScreen->Character->ReadyToRevive();
    WatchOthers();
    // An id of 0 means that no checkpoint has been reached; only then does the team hear of a
    // death.
    if (gameScreen->Character->checkpointEntityId == 0) SendGameEventMessage(GameEventType::DEATH);
}

// --- Received ---------------------------------------------------------------------------------------------

void MatchSession::ReceiveGameEvent(const Json& message) {
    const std::string& id = message["eventId"].ToText();
    // Acknowledged even if the event is known already. A repeat may mean that the first
    // acknowledgement was lost, and without another one the sender would go on repeating.
    connection->Send(SocketJsonMessageType::GAME_EVENT_ACK, Json::Record({{"eventId", id}}));
    if (Contains(processedGameEvents, id)) return;
    // Noted before it is applied, so an event that fails isn't tried again when its repeat comes
    // in.
    processedGameEvents.push_back(id);
    auto ghost = Ghosts.find(message["playerId"].ToInt32());
    // With a ghost, the event waits until that ghost is shown at its time. Without one there is
    // nothing to wait for, and it is applied at once.
    if (ghost != Ghosts.end()) {
        ghost->second.gameEventQueue.push_back(message);
    } else {
        ProcessGameEvent(message);
    }
}

void MatchSession::ProcessDueEvents(OnlineGhost& ghost) {
    std::vector<Json>& queue = ghost.gameEventQueue;
    for (size_t n = 0; n < queue.size();) {
        // One that isn't due is stepped over and doesn't end the search, since the queue stands in
        // the order of arrival, not of time. If the first and third of three are due, both are
        // applied and the second stays.
        if (!IsDue(queue[n], ghost.interpolationTime)) {
            ++n;
            continue;
        }
        // First it goes: one that fails must not come again in every step.
        const Json event = std::move(queue[n]);
        // The next event moves into this place, so n stays as it is. The event itself is held in a
        // local by now, and nothing points into the queue while it is applied.
        queue.erase(queue.begin() + ptrdiff_t(n));
        try {
            ProcessGameEvent(event);
        } catch (...) {
            // The error stops here, so one bad event costs neither the others in the queue nor the
            // step of the game.
            Log::Error("can't apply an event of a team-mate: " + Log::CurrentException());
        }
    }
}

void MatchSession::ProcessGameEvent(const Json& message) {
    GameEventType type{};
    // An unknown type is refused before anything in the game is touched.
    if (!TryParseEnum(message["eventType"].ToText(), type))
        throw InvalidDataError("an unknown type of event");
    Game& game = *gameScreen->game;
    CharacterEntity* own = gameScreen->Character.Get();
    // A function and not a value, because only some types carry an entityId; it is read just in
    // the cases that need it.
    auto find = [&] { return game.GetEntityWithId(message["entityId"].ToInt32()); };
    switch (type) {
        case GameEventType::REVIVE:
            // The event reaches the whole team, but only the player it names gets up.
            if (own && message["targetPlayerId"].ToInt32() == Context::Instance()->playerId) own->Revive();
            break;
        case GameEventType::REVIVE_ALL:
            if (own) own->ReviveAtRevivePad(dynamic_cast<RevivePadEntity*>(find()));
            break;
        case GameEventType::ACTIVATE:
            // An entity that isn't there, or can't be activated, comes out of the cast as null and
            // is passed over.
            if (auto* entity = dynamic_cast<IActivatableEntity*>(find())) entity->Activate(nullptr);
            break;
        case GameEventType::ACTIVATE_RAVU_SCRIPT:
            game.ActivateScript(message["scriptId"].ToInt32(), message["collidedObjectId"].ToInt32());
            break;
        case GameEventType::DAMAGE:
            if (auto* unit = dynamic_cast<IDamageableEntity*>(find())) {
                unit->Damage(message["amount"].ToFloat());
            }
            break;
        case GameEventType::DEATH:
        case GameEventType::FINISH:
        case GameEventType::CHANGE_LEVEL:
            break;  // the record tells what comes of it
    }
}

// --- Things that are hidden in levels ---------------------------------------------------------------------

// The items of collection events that this race hides.
std::vector<EventType> MatchSession::FindEventItems() {
    const Context& context = *Context::Instance();
    // Only ranked races hide items by this rule; with another origin or without a race record the
    // list is empty.
    if (context.origin != ContextOrigin::RANKED || !context.race) return {};
    const DataController& data = DataController::Instance();
    const Race& race = *context.race;
    std::vector<EventType> items;
    // Takes the test as a pointer to a member of Race. That works because the four tests share one
    // signature, and a type is listed only if its test says yes.
    auto add = [&](bool (Race::*spawns)(const Race::Events&, const UserInventory&) const, EventType type) {
        if ((race.*spawns)(data.Events, *data.UserInventory)) items.push_back(type);
    };
    add(&Race::SpawnPirateKey, EventType::PIRATE);
    add(&Race::SpawnHalloweenPumpkin, EventType::HALLOWEEN);
    add(&Race::SpawnChristmasCandyCane, EventType::CHRISTMAS);
    add(&Race::SpawnEasterEgg, EventType::EASTER);
    return items;
}

void MatchSession::InitializeEvents() {
    const DataController& data = DataController::Instance();
    const Context& context = *Context::Instance();
    if (eventItems) {
        for (EventType type : FindEventItems()) eventItems->Initialize(type, *gameScreen->game);
        // The event races of Christmas always have theirs.
        const bool isEventRace =
            context.origin == ContextOrigin::EVENT && Mode() == GameMode::TEAM_SURVIVAL_RACE;
        // The list of events may hold empty entries, so each is tested before its type is read.
        const bool isChristmas = std::ranges::any_of(data.Events, [](const auto& event) {
            return event && event->type == EventType::CHRISTMAS && event->IsActive();
        });
        // Can't set up Christmas twice: the loop above finds items only for the origin RANKED,
        // while this asks for EVENT. The player's inventory must hold the Christmas event as well.
        if (isEventRace && isChristmas && data.UserInventory->christmasEvent) {
            eventItems->Initialize(EventType::CHRISTMAS, *gameScreen->game);
        }
    }

    const GameSettings& settings = *data.GameSettings;
    // The portal needs its controller, a running event and the one level that has it. In any other
    // level nothing is set up.
    if (!secretSkinEventController || !settings.IsSecretSkinEventActive() ||
        gameScreen->LevelData->id != settings.secretSkinPortalLevelId) {
        return;
    }
    const auto stage = SecretSkinStage::Find(settings, *data.ServerConstants);
    if (!stage) return;
    // The number of players has to match exactly: for a stage of 4, a team of 3 or of 5 finds the
    // portal shut. The controller is set up either way and only told whether it is open.
    const bool isOpen = context.origin == ContextOrigin::LOBBY && Mode() == GameMode::TEAM_SURVIVAL_RACE &&
                        context.teamSurvivalRace &&
                        int(context.teamSurvivalRace->players.size()) == stage->playerCount;
    // Made once and used again for later levels. The controller gets a reference to it, so it is
    // kept in the session and not made on the spot.
    if (!portalRace) portalRace = std::make_unique<PortalRace>(*this);
    secretSkinEventController->Initialize(*stage, isOpen, *gameScreen->game, *portalRace);
}

std::shared_ptr<const AudioPreset> MatchSession::PortalMusic() const {
    // Without a controller the portal counts as shut, and null tells the caller that it has no
    // music of its own to play.
    const bool isOpen = secretSkinEventController && secretSkinEventController->PortalActive();
    return isOpen ? portalActiveMusicAudioPreset : nullptr;
}

}
