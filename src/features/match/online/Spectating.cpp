/*
 * Decides whom the player watches and points the camera and the display at them. In a cup a choice
 * goes to the server after a delay, and CupChoice shows it until the record's word is taken over.
 * In the other modes FollowedPlayerId is set directly and the camera follows at once. Stepping
 * through the players goes through FollowNext in both cases, and changes end in ShowWatched to
 * refresh the display.
 */
#include "src/features/match/online/Spectating.h"

#include "engine/object/Runtime.h"
#include "src/client/render/GameCamera.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Player.h"
#include "src/shared/records/social/Lobby.h"

namespace Brastel {

REGISTER_COMPONENT(Spectating)

namespace {

void ShowWatched() {
    if (auto* display = Dialogs::FindOpen<GameUI>()) display->UpdateSpectateUI();
}

// Whoever is no longer in the lobby won't come back to its game.
bool HasLeft(int playerId) {
    // Leaving counts only for a match that came from a lobby, and only while that lobby is in its
    // game. Otherwise nobody is taken for gone, even if no lobby is known.
    const Lobby* lobby = Session().Lobby.get();
    return Context::Instance()->origin == ContextOrigin::LOBBY && lobby && lobby->InGame() &&
           !FindBy(lobby->members, &LobbyMember::playerId, playerId);
}

// The place before or after that one, round and round; without one the first or the last.
int Next(int index, int step, int count) {
    // Adding the count keeps the remainder from turning negative: of 4 places, 0 with step -1
    // gives 3, and 3 with step 1 gives 0. The count must not be 0.
    if (index < 0) return step > 0 ? 0 : count - 1;
    return (index + step + count) % count;
}

}

// In modes in which one waits for the others, whoever is out watches them.
bool Spectating::IsOn() const {
    if (match->IsSpectator()) return true;
    const CharacterEntity* character = gameScreen->Character.Get();
    if (!character) return false;
    const CharacterLogicState state = character->logicState;
    // A fallen team-mate watches already while help may still come, and in a race of rounds so
    // does one who has finished.
    switch (MatchSession::Mode()) {
        case GameMode::TEAM_SURVIVAL_RACE:
            return state == CharacterLogicState::DEAD || state == CharacterLogicState::REVIVE;
        case GameMode::ROUNDS_RACE:
            return state == CharacterLogicState::WON || state == CharacterLogicState::DEAD;
        default:
            return false;
    }
}

int Spectating::GetPlayerId() const {
    const Context& context = *Context::Instance();
    // In a cup the record answers and not CupChoice, so this may differ from what the display
    // shows until the server has followed. Elsewhere the answer is 0 without a spectator in the
    // context, even if FollowedPlayerId is set.
    if (MatchSession::Mode() == GameMode::CUP) {
        return context.cup && context.cup->spectatedPlayer ? context.cup->spectatedPlayer->playerId : 0;
    }
    return context.spectator ? FollowedPlayerId : 0;
}

void Spectating::UpdateCamera() {
    GameCamera& camera = *gameScreen->gameCamera;
    if (FollowedPlayerId == 0) {
        camera.StopFollow();
        camera.SetCharacter(nullptr);
        // The camera lets go of its character first, so that nothing pulls at it while it moves
        // freely.
        return camera.free.Start(true);
    }
    const auto& ghosts = match->ghosts->All;
    auto ghost = ghosts.find(FollowedPlayerId);
    const bool isOwn = FollowedPlayerId == Context::Instance()->playerId;
    camera.free.Stop();
    // The own character comes from the game screen, the others from the ghosts. Somebody without a
    // ghost leaves the camera without a character until this is called again.
    camera.SetCharacter(
        isOwn                   ? gameScreen->Character.Get()
        : ghost != ghosts.end() ? ghost->second.character.Get()
                                : nullptr);
    camera.StartFollow();
}

// The camera isn't touched, so it stays where it is at first. From the own id, FollowNext steps to
// the neighbours in the list of players.
void Spectating::WatchOthers() {
    FollowedPlayerId = Context::Instance()->playerId;
    ShowWatched();
}

void Spectating::FollowOwnCharacter() {
    // Here 0 only means that nobody else is followed. UpdateCamera would take it for the free
    // camera, so the own character is set by hand.
    FollowedPlayerId = 0;
    GameCamera& camera = *gameScreen->gameCamera;
    camera.free.Stop();
    camera.SetCharacter(gameScreen->Character.Get());
    camera.StartFollow();
    ShowWatched();
}

// --- Choosing ---------------------------------------------------------------------------------------------

void Spectating::LetGoOfWhoLeft() {
    if (FollowedPlayerId != 0 && HasLeft(FollowedPlayerId)) Follow(0);
}

void Spectating::Follow(int playerId) {
    FollowedPlayerId = playerId;
    UpdateCamera();
    ShowWatched();
}

void Spectating::FollowNext(int step) {
    if (MatchSession::Mode() == GameMode::CUP) {
        // The cup is used without a check here and in FollowNextDivision, so the context has to
        // have one.
        const Cup& cup = *Context::Instance()->cup;
        const int count = int(cup.spectateList.size());
        if (count == 0) return;
        const auto* chosen =
            CupChoice ? FindBy(cup.spectateList, &CupPlayerSpectateInfo::playerId, CupChoice->playerId)
                      : nullptr;
        // The chosen player is looked up by id, since the list may have changed since. Without a
        // choice, or if the player is gone from it, -1 makes Next start at one end.
        const int index = chosen ? int(chosen - cup.spectateList.data()) : -1;
        return Choose(cup.division, &cup.spectateList[size_t(Next(index, step, count))]);
    }
    // The free camera stands before the first player.
    std::vector<int> ids{0};
    for (const Player& player : MatchRecord::GetPlayers(*Context::Instance())) {
        if (!HasLeft(player.playerId)) ids.push_back(player.playerId);
    }
    const auto found = std::ranges::find(ids, FollowedPlayerId);
    int index = int(found - ids.begin());
    // With the ids 0, 5 and 8, a step forward goes from index 0 to player 5, and a step back from
    // index 1 to the free camera.
    if (found == ids.end()) index = step > 0 ? 0 : 1;  // whoever was followed has left
    Follow(ids[size_t(Next(index, step, int(ids.size())))]);
}

void Spectating::FollowNextDivision(int step) {
    const Cup& cup = *Context::Instance()->cup;
    // Next may lead through all divisions and back to the first. No player is named, so the server
    // is sent 0 as the id.
    if (cup.divisionCount > 1) Choose(Next(cup.division, step, cup.divisionCount), nullptr);
}

// Players who tap on and on ask the server only for the last.
void Spectating::Choose(int division, const CupPlayerSpectateInfo* player) {
    // The player is copied and only the id goes on to the routine, because the pointer leads into
    // the cup's list, which may change during the delay.
    CupChoice = player ? std::optional(*player) : std::nullopt;
    ShowWatched();
    // Each choice starts the delay anew: taps at 0, 0.4 and 0.8 seconds lead to one message, at
    // 1.8.
    choice.Stop();
    choice = Run(SendChoice(division, player ? player->playerId : 0));
}

Routine Spectating::SendChoice(int division, int playerId) {
    co_await RealSeconds(CUP_CHOICE_DELAY);
    match->SendCupSpectateMessage(division, playerId);
}

void Spectating::TakeCupPlayer() {
    CupChoice.reset();
    const auto& cup = Context::Instance()->cup;
    if (cup && cup->spectatedPlayer) {
        const CupPlayer& player = *cup->spectatedPlayer;
        CupChoice = CupPlayerSpectateInfo{player.playerId, player.displayName, player.position};
    }
    ShowWatched();
}

void Spectating::KeepCupPlayer() {
    // After a change of division there is no chosen player. Once the request is out, the player
    // named by the record is taken; before that, it would overwrite a choice still on its way.
    if (match->IsSpectator() && !CupChoice && choice.HasEnded()) TakeCupPlayer();
}

void Spectating::ResetState() {
    FollowedPlayerId = 0;
    CupChoice.reset();
    // A message still waiting for its delay must not go out after the reset.
    choice.Stop();
}

}
