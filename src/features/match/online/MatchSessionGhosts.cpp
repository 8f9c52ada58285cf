// Snapshots: the own character goes out in frames of some twenty, and those of the others come in and move
// their ghosts. The first byte of a frame is its kind, which is that of the mode; then comes who sends it.
//
// Snapshots are written as differences from the character at the start of the level. All clients build the
// same one from the same level, so nobody has to send it.
#include "engine/object/Runtime.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/Practice.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

namespace {

// Turns the state of the own character into batched binary frames, and frames from others into
// moving ghosts. AddSnapshot gathers states in one writer until SendFrame hands the buffer to the
// connection; ReceiveFrame checks kind and sender, finds or makes the ghost and feeds it, and
// UpdateGhosts moves it on. The rest chooses whom the camera follows and reads from the ghosts who
// has ended or died. Neither direction works before the base character state is set, and both must
// keep the same order and width of fields.
constexpr int MOST_NAMED_PLAYERS = 5;  // of a cup: in a greater crowd ghosts are nobody

struct FrameKind {
    GameMode mode;
    SocketBinaryMessageType type;
};
// A mode needs a row here before its frames can be written or read, because FrameType uses the row
// it finds without a check.
constexpr FrameKind FRAME_KINDS[] = {
    {GameMode::PRACTICE, SocketBinaryMessageType::PRACTICE_SNAPSHOT},
    {GameMode::RACE, SocketBinaryMessageType::SNAPSHOT},
    {GameMode::TEAM_RACE, SocketBinaryMessageType::TEAM_RACE_SNAPSHOT},
    {GameMode::TEAM_SURVIVAL_RACE, SocketBinaryMessageType::TEAM_SURVIVAL_SNAPSHOT},
    {GameMode::ROUNDS_RACE, SocketBinaryMessageType::ROUNDS_RACE_SNAPSHOT},
    {GameMode::CUP, SocketBinaryMessageType::CUP_SNAPSHOT}};

SocketBinaryMessageType FrameType() {
    return FindBy(FRAME_KINDS, &FrameKind::mode, MatchSession::Mode())->type;
}

// Whoever the record lists under that number; none for strangers.
std::optional<Player> FindPlayer(const Context& context, int playerId) {
    for (const Player& player : MatchRecord::GetPlayers(context)) {
        if (player.playerId == playerId) return player;
    }
    return {};
}

// Unlike FindPlayer this gives a player for any number, so no sender in a cup is turned away as a
// stranger. The watched player is tried first, which keeps his name even in a crowd. With 5
// players in round 0 the top players are searched; with 6, or in a round below 0, everybody else
// is generic.
Player FindCupPlayer(const Cup& cup, int playerId) {
    if (cup.spectatedPlayer && cup.spectatedPlayer->playerId == playerId) return *cup.spectatedPlayer;
    const bool isCrowd = cup.round < 0 || cup.playerCount > MOST_NAMED_PLAYERS;
    const CupPlayer* known = isCrowd ? nullptr : cup.GetTopPlayerWithId(playerId);
    return known ? Player(*known) : GenericPlayer(playerId);
}

}

// --- Out --------------------------------------------------------------------------------------------------

void MatchSession::AddSnapshot() {
    const CharacterEntity* character = gameScreen->Character.Get();
    if (!character || !gameScreen->BaseCharacterState || !IsConnected()) return;
    try {
        // A count of 0 means that no frame is open, so the header is written once, before the
        // first snapshot.
        if (snapshotCount == 0) {
            snapshotWriter.Clear();
            snapshotWriter.Write(uint8_t(FrameType()));
            const int playerId = Context::Instance()->playerId;
            // The number takes two bytes in a cup and one elsewhere, so outside cups it must fit
            // into 0 to 255. ReceiveFrame makes the same choice by mode; if the two differed,
            // everything after the number would be read from the wrong place.
            Mode() == GameMode::CUP ? snapshotWriter.Write(int16_t(playerId))
                                    : snapshotWriter.Write(uint8_t(playerId));
        }
        snapshot.time = snapshotTime;
        snapshot.gameLogicState = gameScreen->game->logicState;
        character->SaveState(snapshot.characterEntityState);
        snapshot.Write(snapshotWriter, *gameScreen->BaseCharacterState);
    } catch (...) {
        // Half of it is in the frame already.
        Log::Error("dropping a frame of snapshots: " + Log::CurrentException());
        // With the count at 0 the next call clears the writer and begins a new frame. The
        // snapshots gathered before the failure are lost with it.
        snapshotCount = 0;
        return;
    }
    ++snapshotCount;
    const bool isTeam = Mode() == GameMode::TEAM_SURVIVAL_RACE;
    if (snapshotCount == (isTeam ? SNAPSHOT_GROUP_COUNT_TEAM_SURVIVAL : SNAPSHOT_GROUP_COUNT)) SendFrame();
}

void MatchSession::SendFrame() {
    // The count is reset before anything is sent, so the next snapshot opens a new frame even if
    // sending throws. With no frame open, the call does nothing.
    if (std::exchange(snapshotCount, 0) == 0) return;
    // Flushing comes before the length is taken, so that what the writer still holds is part of
    // the frame.
    snapshotWriter.Flush();
    connection->SendFrame(ByteSpan(snapshotBuffer).first(snapshotWriter.GetLength()));
}

// --- In ---------------------------------------------------------------------------------------------------

void MatchSession::ReceiveFrame(const std::shared_ptr<const Bytes>& frame) {
    const Context& context = *Context::Instance();
    // The sender is looked up in the record of the match, so frames that come before it are
    // dropped.
    if (MatchRecord::GetPhase(context) == MatchPhase::UNKNOWN) return;
    if (!gameScreen->BaseCharacterState) {
        return Log::Info("ignoring a frame because the base character state is not set");
    }
    try {
        GameStateReader reader(*frame);
        reader.SetLength(frame->size());
        const uint8_t type = reader.ReadByte();
        // Whole runs of bots come under a kind of their own, which has no row in the table, and
        // count only in these two modes.
        const bool isBot = type == uint8_t(SocketBinaryMessageType::BOT_RUN) &&
                           (Mode() == GameMode::RACE || Mode() == GameMode::TEAM_RACE);
        if (!isBot && type != uint8_t(FrameType())) return;
        const int playerId = Mode() == GameMode::CUP ? reader.ReadShort() : reader.ReadByte();
        const std::optional<Player> player =
            Mode() == GameMode::CUP ? FindCupPlayer(*context.cup, playerId) : FindPlayer(context, playerId);
        // Outside cups an unlisted sender is ignored. The own number is skipped too, or the own
        // character would get a ghost beside it.
        if (!player || playerId == context.playerId) return;
        OnlineGhost& ghost = GetOrCreateOnlineGhost(*player);
        if (isBot) {
            ghost.AddBotRun(reader, frame, *gameScreen->BaseCharacterState);
        } else {
            // The differences are resolved against the same base state that AddSnapshot writes
            // against.
            ghost.AddSnapshots(reader, *gameScreen->BaseCharacterState, Replay::VERSION);
        }
    } catch (...) {
        // A frame that can't be read costs only itself: the error ends here. A ghost made for it
        // stays.
        Log::Error("can't read a frame of the match: " + Log::CurrentException());
    }
}

// The look of a ghost is settled once, when the first frame of its player arrives. Later calls
// return the known ghost and ignore the rest of the given player, so a name or team that changes
// afterwards is not taken over.
OnlineGhost& MatchSession::GetOrCreateOnlineGhost(const Player& player) {
    auto known = Ghosts.find(player.playerId);
    if (known != Ghosts.end()) return known->second;
    const bool isNobody = player.id.empty();  // of whom only the number is known
    CharacterEntityView& view =
        gameScreen->gameRenderer->AddGhost(player.displayName, isNobody, gameScreen->CharacterTileData);
    view.Dress(player);
    const int teamId = MatchRecord::GetTeamId(*Context::Instance(), player.playerId);
    if (const auto color = Standings::FindTeamColor(teamId)) view.SetTeamColor(*color);
    view.object->SetActive(false);  // until enough is known to show it

    // The entry is made only after the view is complete, so an error while building the view
    // leaves no empty ghost in the map.
    OnlineGhost& ghost = Ghosts[player.playerId];
    ghost.playerId = player.playerId;
    ghost.characterView = &view;
    ghost.character = view.Get<CharacterEntity>();
    // Only in this mode does the game itself get to know the other characters; elsewhere they are
    // just shown.
    if (Mode() == GameMode::TEAM_SURVIVAL_RACE) gameScreen->game->otherCharacters.push_back(ghost.character);
    return ghost;
}

void MatchSession::DestroyGhosts() {
    for (const auto& [playerId, ghost] : Ghosts) {
        if (ghost.character) ghost.character->object->Destroy();
    }
    Ghosts.clear();
    // The game's list goes together with the ghosts, or it would keep characters that have just
    // been destroyed.
    gameScreen->game->otherCharacters.clear();
}

void MatchSession::UpdateGhosts(float dt) {
    const int spectatedPlayerId = GetSpectatedPlayerId();
    const CharacterEntity* own = gameScreen->Character.Get();
    const bool hidesNear = LocalData::Instance().settings.game.disableGhostsInProximity;
    for (auto& [playerId, ghost] : Ghosts) {
        // The step comes first, so that the distance check, the lead and the due events all work
        // with the state of this frame.
        ghost.Step(dt, IsConnected());
        if (own && hidesNear) ghost.CheckProximity(*own, dt);
        if (playerId == spectatedPlayerId) ghost.Lead(*gameScreen->gameRenderer);
        ProcessDueEvents(ghost);
    }
}

// --- Who is watched ---------------------------------------------------------------------------------------

int MatchSession::GetSpectatedPlayerId() const {
    const Context& context = *Context::Instance();
    if (Mode() == GameMode::CUP) {
        return context.cup && context.cup->spectatedPlayer ? context.cup->spectatedPlayer->playerId : 0;
    }
    return context.spectator ? FollowCameraPlayerId : 0;
}

void MatchSession::UpdateFollowCamera() {
    GameCamera& camera = *gameScreen->gameCamera;
    // Here 0 means a free camera. That is why FollowOwnCharacter, which also sets 0, directs the
    // camera itself instead of calling this method.
    if (FollowCameraPlayerId == 0) {
        camera.StopFollow();
        camera.SetCharacter(nullptr);
        return camera.free.Start(true);
    }
    auto ghost = Ghosts.find(FollowCameraPlayerId);
    const bool isOwn = FollowCameraPlayerId == Context::Instance()->playerId;
    camera.free.Stop();
    camera.SetCharacter(isOwn                   ? gameScreen->Character.Get()
                        : ghost != Ghosts.end() ? ghost->second.character.Get()
                                                : nullptr);
    camera.StartFollow();
}

void MatchSession::WatchOthers() {
    // Watching begins at the own number. The camera isn't touched here; it turns with the next
    // UpdateFollowCamera.
    FollowCameraPlayerId = Context::Instance()->playerId;
    if (auto* display = Dialogs::FindOpen<GameUI>()) display->UpdateSpectateUI();
}

void MatchSession::FollowOwnCharacter() {
    FollowCameraPlayerId = 0;
    GameCamera& camera = *gameScreen->gameCamera;
    camera.free.Stop();
    camera.SetCharacter(gameScreen->Character.Get());
    camera.StartFollow();
    if (auto* display = Dialogs::FindOpen<GameUI>()) display->UpdateSpectateUI();
}

// --- How far the others are -------------------------------------------------------------------------------

bool MatchSession::IsPlayerEnded(int playerId) const {
    if (playerId == Context::Instance()->playerId) {
        return gameScreen->game->logicState == GameLogicState::ENDED;
    }
    auto ghost = Ghosts.find(playerId);
    return ghost != Ghosts.end() && ghost->second.gameLogicState >= GameLogicState::ENDING;
}

bool MatchSession::IsPlayerDead(int playerId) const {
    if (playerId == Context::Instance()->playerId) {
        const CharacterEntity* character = gameScreen->Character.Get();
        // The own death counts only when the time of that state has run out.
        return character && character->logicState == CharacterLogicState::DEAD &&
               character->logicStateDuration <= 0;
    }
    // The others see a death at once. It is no end for who returns to a checkpoint.
    auto ghost = Ghosts.find(playerId);
    return ghost != Ghosts.end() && ghost->second.character->logicState == CharacterLogicState::DEAD &&
           ghost->second.character->checkpointEntityId == 0;
}

}
