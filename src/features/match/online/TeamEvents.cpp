/*
 * Carries what happens in a team's game between its players. Listen hooks into the own game and
 * character, and what they do goes through Send, which repeats it until Acknowledge has been given
 * its id. In the other direction Receive confirms an event, drops repeats and puts it in the queue
 * of the sender's ghost, from which ProcessDue applies it when that ghost's time has come. The own
 * death and the rescue by a team-mate also switch between the own character and watching.
 */
#include "src/features/match/online/TeamEvents.h"

#include "engine/base/Random.h"
#include "src/client/backend/MatchConnection.h"
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/SnapshotSender.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/EntityInterfaces.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "src/shared/level/scripts/RavuScript.h"

namespace Brastel {

REGISTER_COMPONENT(TeamEvents)

namespace {

constexpr double BEFORE_EVENT_IS_REPEATED = 3;  // seconds
constexpr float REVIVE_DISTANCE = 1;            // to a fallen team-mate

// One without a time is due: applying it then tells what is wrong with it.
bool IsDue(const Json& event, double time) {
    try {
        return event["eventTime"].ToDouble() <= time;
    } catch (const JsonError&) {
        return true;
    }
}

}

// --- Sent -------------------------------------------------------------------------------------------------

void TeamEvents::Listen() {
    gameScreen->game->OnActivateRavuScript.Add(this, [this](RavuScriptInstance& script) {
        // A script may run without a touched object, which is sent as id 0.
        const RavuObjectRef* touched = script.context.collidedObjectRef;
        Send(
            GameEventType::ACTIVATE_RAVU_SCRIPT,
            Json::Record(
                {{"scriptId", script.context.script->id}, {"collidedObjectId", touched ? touched->id : 0}}));
    });
    CharacterEntity* character = gameScreen->Character.Get();
    // Without an own character only the scripts of the game are listened to.
    if (!character) return;
    character->OnActivate.Add(this, [this](Entity& entity) {
        Send(GameEventType::ACTIVATE, Json::Record({{"entityId", entity.id}}));
    });
    character->OnReviveAll.Add(this, [this](RevivePadEntity& pad) {
        Send(GameEventType::REVIVE_ALL, Json::Record({{"entityId", pad.id}}));
    });
    character->OnDamage.Add(this, [this](UnitEntity& unit, float amount) {
        Send(GameEventType::DAMAGE, Json::Record({{"entityId", unit.id}, {"amount", amount}}));
    });
}

// Game and character are looked up anew, so this has to come before they are replaced; the old
// ones would keep their handlers otherwise.
void TeamEvents::StopListening() {
    gameScreen->game->OnActivateRavuScript.Remove(this);
    CharacterEntity* character = gameScreen->Character.Get();
    if (!character) return;
    character->OnActivate.Remove(this);
    character->OnReviveAll.Remove(this);
    character->OnDamage.Remove(this);
}

void TeamEvents::Send(GameEventType type, Json data) { Run(Repeat(type, std::move(data))); }

Routine TeamEvents::Repeat(GameEventType type, Json data) {
    // Id and time are set once, before the loop, so all repeats are the same event: the receiver
    // can tell them apart from new ones and apply the event at the moment it happened.
    const std::string id = Random::Guid();
    data.Set("eventId", id);
    data.Set("eventType", Json(type));
    data.Set("eventTime", match->snapshots->Time());
    // The check comes before each sending, so an acknowledgement that arrives during the pause
    // ends the routine when the pause is over.
    while (!Contains(acknowledged, id)) {
        while (!connection->IsConnected()) co_await NextFrame();
        connection->Send(SocketJsonMessageType::GAME_EVENT, data);
        co_await RealSeconds(BEFORE_EVENT_IS_REPEATED);
    }
}

// Whoever comes near a fallen team-mate helps them up.
void TeamEvents::ReviveTeamMates() {
    const CharacterEntity* own = gameScreen->Character.Get();
    if (!own) return;
    for (auto& [playerId, ghost] : match->ghosts->All) {
        const CharacterEntity& other = *ghost.character;
        const bool isInReach = other.object->IsActive() && other.logicState == CharacterLogicState::REVIVE &&
                               (other.pos - own->pos).LengthSquared() < REVIVE_DISTANCE * REVIVE_DISTANCE;
        // Only the step into reach sends an event; staying there sends no more. The flag falls
        // when either moves away or the team-mate is up again, so the next fall can be helped too.
        if (isInReach && !ghost.localPlayerInReviveRadius) {
            Send(GameEventType::REVIVE, Json::Record({{"targetPlayerId", playerId}}));
        }
        ghost.localPlayerInReviveRadius = isInReach;
    }
}

// --- The own death ----------------------------------------------------------------------------------------

// Whoever has reached a checkpoint isn't out: the restart button leads back to it.
void TeamEvents::TellDeath() {
    // Told once for each death: the flag stays set until ShowFrame finds the character back to
    // normal or the state is reset.
    if (std::exchange(isDeathTold, true)) return;
    if (match->CanBeHelped()) gameScreen->Character->ReadyToRevive();
    match->spectating->WatchOthers();
    // An id of 0 means that no checkpoint has been reached, and only then do the others hear of
    // the death.
    if (gameScreen->Character->checkpointEntityId == 0) Send(GameEventType::DEATH);
}

// --- Received ---------------------------------------------------------------------------------------------

void TeamEvents::Receive(const Json& message) {
    const std::string& id = message["eventId"].ToText();
    // Repeats are confirmed too, since one may come because the earlier confirmation didn't
    // arrive.
    connection->Send(SocketJsonMessageType::GAME_EVENT_ACK, Json::Record({{"eventId", id}}));
    if (Contains(processed, id)) return;
    processed.push_back(id);
    auto ghost = match->ghosts->All.find(message["playerId"].ToInt32());
    if (ghost != match->ghosts->All.end()) {
        ghost->second.gameEventQueue.push_back(message);
    } else {
        // Without a ghost there is no time to wait for, so the event is applied at once. An error
        // then goes to the caller, while ProcessDue catches and logs it.
        Process(message);
    }
}

void TeamEvents::ProcessDue(OnlineGhost& ghost) {
    std::vector<Json>& queue = ghost.gameEventQueue;
    // The level that follows a runner hears of it from the runner's own steps.
    const bool isKnown = match->ghosts->LeadGame() && match->ghosts->FindWatched() == &ghost;
    // The index moves on only past events that aren't due, because erasing shifts the next one
    // into its place. The queue needn't be in order: at time 4, of events for 5 and 3 the second
    // is applied and the first stays.
    for (size_t n = 0; n < queue.size();) {
        if (!IsDue(queue[n], ghost.interpolationTime)) {
            ++n;
            continue;
        }
        // First it goes: one that fails must not come again in every step.
        const Json event = std::move(queue[n]);
        queue.erase(queue.begin() + ptrdiff_t(n));
        // It has left the queue all the same, or it would be applied late, once somebody else is
        // watched.
        if (isKnown) continue;
        try {
            Process(event);
        } catch (...) {
            Log::Error("can't apply an event of a team-mate: " + Log::CurrentException());
        }
    }
}

void TeamEvents::Process(const Json& message) {
    GameEventType type{};
    if (!TryParseEnum(message["eventType"].ToText(), type))
        throw InvalidDataError("an unknown type of event");
    Game& game = *gameScreen->game;
    CharacterEntity* own = gameScreen->Character.Get();
    // The id is read only when a case asks for it, as some kinds of event carry none.
    auto find = [&] { return game.GetEntityWithId(message["entityId"].ToInt32()); };
    switch (type) {
        case GameEventType::REVIVE:
            // The event names one player, and everybody else ignores it.
            if (own && message["targetPlayerId"].ToInt32() == Context::Instance()->playerId) own->Revive();
            break;
        case GameEventType::REVIVE_ALL:
            if (own) own->ReviveAtRevivePad(dynamic_cast<RevivePadEntity*>(find()));
            break;
        case GameEventType::ACTIVATE:
            // An entity of another kind gives null in the cast, and the event passes without
            // effect. No activator is handed over, as the one who did it plays elsewhere.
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

void TeamEvents::Acknowledge(const std::string& id) {
    // Repeat looks for its id in this list. The ids stay until the reset, and a second
    // confirmation of the same event adds nothing.
    if (!Contains(acknowledged, id)) acknowledged.push_back(id);
}

void TeamEvents::ShowFrame() {
    const CharacterEntity* character = gameScreen->Character.Get();
    // Runs on after a told death until the character is back to normal, then gives the camera back
    // to it. Clearing the flag lets the next death be told.
    if (!isDeathTold || !character || character->logicState != CharacterLogicState::NORMAL) return;
    isDeathTold = false;  // a team-mate has come by
    match->spectating->FollowOwnCharacter();
}

void TeamEvents::ResetState() {
    // The routines stop before the lists are cleared: a Repeat that no longer found its id among
    // the acknowledged ones would go on sending an event of the match before.
    StopRoutines();
    StopListening();
    acknowledged.clear();
    processed.clear();
    isDeathTold = false;
}

}
