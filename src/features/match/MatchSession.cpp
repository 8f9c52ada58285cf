/*
 * Answers questions about the match and passes requests on to the connection or to DataController.
 * What is asked about a player splits by id: the own one is read from the game on the screen,
 * another one from its entry in Ghosts. Messages go out as JSON records, and nothing here waits
 * for an answer.
 */
#include "src/features/match/MatchSession.h"

#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/records/GameParams.h"

namespace Brastel {

REGISTER_COMPONENT(MatchSession)

bool MatchSession::IsOnline() {
    // A practice counts as online when it was opened from the lobby; without game parameters
    // nothing does.
    const Context& context = *Context::Instance();
    return context.gameParams &&
           (context.gameParams->gameMode != GameMode::PRACTICE || context.origin == ContextOrigin::LOBBY);
}

void MatchSession::Reconnect() { connection->Reconnect(); }

void MatchSession::LeaveLobby(std::function<void()> callback) {
    DataController::Instance().LeaveLobby(std::move(callback));
}

void MatchSession::SendEmoteMessage(const std::string& emote) {
    connection->Send(SocketJsonMessageType::EMOTE, Json::Record({{"emote", emote}}));
}

void MatchSession::SendCupSpectateMessage(int division, int playerId) {
    connection->Send(SocketJsonMessageType::CUP_SPECTATE,
                     Json::Record({{"division", division}, {"playerId", playerId}}));
}

bool MatchSession::IsPlayerEnded(int playerId) const {
    if (playerId == Context::Instance()->playerId)
        return gameScreen->game->logicState == GameLogicState::ENDED;
    // A ghost is asked for ENDING, the own game for ENDED; an id without a ghost gives false.
    auto ghost = Ghosts.find(playerId);
    return ghost != Ghosts.end() && ghost->second.gameLogicState == GameLogicState::ENDING;
}

bool MatchSession::IsPlayerDead(int playerId) const {
    if (playerId == Context::Instance()->playerId) {
        // There may be no character at the moment, which counts as not dead.
        const CharacterEntity* character = gameScreen->Character.Get();
        return character && character->logicState == CharacterLogicState::DEAD &&
               character->logicStateDuration <= 0;
    }
    auto ghost = Ghosts.find(playerId);
    return ghost != Ghosts.end() && ghost->second.character &&
           ghost->second.character->logicState == CharacterLogicState::DEAD;
}

void MatchSession::UpdateFollowCamera() {}

}
