/*
 * Turns the binary frames of a match into ghosts and moves them. Receive decodes a frame, finds or
 * makes the ghost of its player and hands the rest of the reader to it; Step then advances the
 * ghosts, and ShowFrame draws those that have begun to interpolate. The map `All` is shared by
 * these steps and also answers whether a player has ended or died. DestroyAll empties it between
 * rounds, and the next frame of a player makes the ghost anew.
 */
#include "src/features/match/online/MatchGhosts.h"

#include "engine/object/Runtime.h"
#include "src/client/backend/MatchConnection.h"
#include "src/client/local/LocalData.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/character/Rivals.h"
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/SnapshotSender.h"
#include "src/features/match/online/Spectating.h"
#include "src/features/match/online/TeamEvents.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/game/Game.h"
#include "src/shared/records/match/Cup.h"

namespace Brastel {

REGISTER_COMPONENT(MatchGhosts)

namespace {

constexpr int MOST_NAMED_PLAYERS = 5;  // of a cup: in a greater crowd ghosts are nobody

// Whoever the record lists under that number; null for strangers.
std::optional<Player> FindPlayer(const Context& context, int playerId) {
    for (const Player& player : MatchRecord::GetPlayers(context)) {
        if (player.playerId == playerId) return player;
    }
    return {};
}

// Gives a player for whatever number comes, unlike FindPlayer. The spectated one goes first, as
// their record is used even in a crowd; then a top player, if the cup is in a round and has at
// most 5 players; otherwise a generic one with just the number.
Player FindCupPlayer(const Cup& cup, int playerId) {
    if (cup.spectatedPlayer && cup.spectatedPlayer->playerId == playerId) return *cup.spectatedPlayer;
    const bool isCrowd = cup.round < 0 || cup.playerCount > MOST_NAMED_PLAYERS;
    const CupPlayer* known = isCrowd ? nullptr : cup.GetTopPlayerWithId(playerId);
    return known ? Player(*known) : GenericPlayer(playerId);
}

// While the own game stands still or runs slowly, what comes of the others piles up. A ghost that far behind
// would leap whenever its buffer is full, so it skips all but what it needs until the next bundle comes, and
// a little more.
void CatchUp(OnlineGhost& ghost) {
    constexpr int SNAPSHOTS_A_SECOND = 20, SPARE = 8;
    const double age = GetClock().realTime - ghost.lastReceivedSnapshotTime;
    // The longer ago the last bundle came, the sooner the next is due and the fewer snapshots must
    // be kept: 28 right after one, 18 after half a second (8 + 20 * 0.5), and 8 from one second
    // on.
    const int needed = SPARE + std::max(int(SNAPSHOTS_A_SECOND * (1 - age)), 0);
    const int next = ghost.snapshots.CurrentSize - needed;
    // With 100 snapshots and 18 needed, the ghost goes on from 82. If it is there already or
    // further, it stays, so this doesn't lead it backwards; a short buffer gives a small or
    // negative number and changes nothing.
    if (next <= ghost.currentSnapshotIndex) return;
    ghost.currentSnapshotIndex = next;
    ghost.interpolationEnabled = false;  // begins anew from there
}

}

void MatchGhosts::Receive(const std::shared_ptr<const Bytes>& frame) {
    const Context& context = *Context::Instance();
    // Without a record nobody can be matched to a number, so the frame is dropped and not kept for
    // later.
    if (MatchRecord::GetPhase(context) == MatchPhase::UNKNOWN) return;
    if (!gameScreen->BaseCharacterState) {
        return Log::Info("ignoring a frame because the base character state is not set");
    }
    try {
        GameStateReader reader(*frame);
        reader.SetLength(frame->size());
        const uint8_t type = reader.ReadByte();
        // A bot's whole run is accepted in these two modes only. In the others its type has to
        // pass the check below like that of a foreign frame.
        const bool isBot =
            type == uint8_t(SocketBinaryMessageType::BOT_RUN) &&
            (MatchSession::Mode() == GameMode::RACE || MatchSession::Mode() == GameMode::TEAM_RACE);
        const bool isDetails = type == uint8_t(SocketBinaryMessageType::SNAPSHOT_DETAILS);
        if (!isBot && !isDetails && type != uint8_t(SnapshotSender::FrameType())) return;
        // The number of the player follows the type byte and is wider in a cup. Reading the wrong
        // width would shift whatever is read after it.
        const int playerId = MatchSession::Mode() == GameMode::CUP ? reader.ReadShort() : reader.ReadByte();
        if (isDetails) {
            // Details only add to a ghost that exists. They don't make one, since they come
            // without the snapshots that would move it.
            const auto known = All.find(playerId);
            if (known != All.end()) known->second.AddDetails(reader);
            return;
        }
        const std::optional<Player> player = MatchSession::Mode() == GameMode::CUP
                                                 ? FindCupPlayer(*context.cup, playerId)
                                                 : FindPlayer(context, playerId);
        // The own run comes from the own game, so no ghost is made for it. Strangers outside a cup
        // are skipped as well.
        if (!player || playerId == context.playerId) return;
        OnlineGhost& ghost = GetOrCreate(*player);
        if (isBot) {
            ghost.AddBotRun(reader, frame, *gameScreen->BaseCharacterState);
        } else {
            ghost.AddSnapshots(reader, *gameScreen->BaseCharacterState, Replay::VERSION);
        }
    } catch (...) {
        // Whatever is thrown while reading ends with this frame, and the match goes on with the
        // next.
        Log::Error("can't read a frame of the match: " + Log::CurrentException());
    }
}

OnlineGhost& MatchGhosts::GetOrCreate(const Player& player) {
    auto known = All.find(player.playerId);
    if (known != All.end()) return known->second;
    const bool isNobody = player.id.empty();  // of whom only the number is known
    CharacterEntityView& view =
        gameScreen->gameRenderer->AddGhost(player.displayName, isNobody, gameScreen->CharacterTileData);
    view.Dress(player);
    const int teamId = MatchRecord::GetTeamId(*Context::Instance(), player.playerId);
    if (const auto color = Standings::FindTeamColor(teamId)) view.SetTeamColor(*color);
    view.object->SetActive(false);  // until enough is known to show it

    // Who only watches gets a buffer of another size. It is fixed when the ghost is made.
    const int most = match->IsSpectator() ? OnlineGhost::MAX_WATCHED_SNAPSHOTS : OnlineGhost::MAX_SNAPSHOTS;
    // References into a std::map stay valid while others are added, so callers may hold this one
    // until the ghost is erased.
    OnlineGhost& ghost = All.try_emplace(player.playerId, most).first->second;
    ghost.playerId = player.playerId;
    ghost.characterView = &view;
    ghost.character = view.Get<CharacterEntity>();
    // In this mode the game itself must know the other characters. DestroyAll clears that list
    // together with the ghosts, or it would keep characters that are destroyed.
    if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE)
        gameScreen->game->otherCharacters.push_back(ghost.character);
    return ghost;
}

void MatchGhosts::DestroyAll() {
    // Comes first, so that the view lets go of the ghost it follows while that still exists.
    Watched.Leave();
    for (const auto& [playerId, ghost] : All) {
        if (ghost.character) ghost.character->object->Destroy();
    }
    All.clear();
    gameScreen->game->otherCharacters.clear();
}

void MatchGhosts::Step(float dt) {
    const int spectatedPlayerId = match->spectating->GetPlayerId();
    const CharacterEntity* own = gameScreen->Character.Get();
    // The one who is watched may have no ghost yet, or none any more; then the loop below would
    // follow nobody and the old view would remain.
    if (!FindWatched()) Watched.Leave();
    const bool hidesNear = LocalData::Instance().settings.game.disableGhostsInProximity;
    for (auto& [playerId, ghost] : All) {
        // The ghost moves first: proximity, the watched view and the events that are due all go by
        // where it has got to in this step.
        ghost.Step(dt, connection->IsConnected());
        if (own && hidesNear) ghost.CheckProximity(*own, dt);
        if (playerId == spectatedPlayerId) {
            Watched.Follow(ghost);
        } else {
            ghost.characterView->SetWatched(false);
        }
        match->teamEvents->ProcessDue(ghost);
    }
}

void MatchGhosts::CatchUp() {
    // The qualified name is needed, as the method would otherwise hide the function above.
    for (auto& [playerId, ghost] : All) Brastel::CatchUp(ghost);
}

void MatchGhosts::ShowFrame() {
    shown.clear();
    for (const auto& [playerId, ghost] : All) {
        // A ghost whose interpolation is off, as after CatchUp, isn't rendered and isn't among
        // those that KeepRivalsClear gets.
        if (!ghost.interpolationEnabled) continue;
        ghost.characterView->Render();
        shown.push_back(ghost.characterView.Get());
    }
    const LocalGameSettings& settings = LocalData::Instance().settings.game;
    KeepRivalsClear(
        gameScreen->Character.Get(), shown,
        settings.disableGhostsInProximity && !settings.disableGhostNamesInProximity);
}

const OnlineGhost* MatchGhosts::FindWatched() const {
    const auto watched = All.find(match->spectating->GetPlayerId());
    return watched == All.end() ? nullptr : &watched->second;
}

bool MatchGhosts::LeadGame() const {
    // A ghost may be found for a player who isn't a spectator too, but it doesn't set the pace
    // then.
    const OnlineGhost* watched = match->IsSpectator() ? FindWatched() : nullptr;
    return watched && WatchedGame::CanFollow(*watched);
}

// --- How far they are -------------------------------------------------------------------------------------

bool MatchGhosts::IsPlayerEnded(int playerId) const {
    if (playerId == Context::Instance()->playerId) {
        // The own game has to be at ENDED, while a ghost counts from ENDING on. A player without a
        // ghost has not ended.
        return gameScreen->game->logicState == GameLogicState::ENDED;
    }
    auto ghost = All.find(playerId);
    return ghost != All.end() && ghost->second.gameLogicState >= GameLogicState::ENDING;
}

bool MatchGhosts::IsPlayerDead(int playerId) const {
    if (playerId == Context::Instance()->playerId) {
        const CharacterEntity* character = gameScreen->Character.Get();
        // The own death counts only once its state has run out, so that it can be seen to its end.
        return character && character->logicState == CharacterLogicState::DEAD &&
               character->logicStateDuration <= 0;
    }
    // The others see a death at once. It is no end for who returns to a checkpoint.
    auto ghost = All.find(playerId);
    return ghost != All.end() && ghost->second.character->logicState == CharacterLogicState::DEAD &&
           ghost->second.character->checkpointEntityId == 0;
}

}
