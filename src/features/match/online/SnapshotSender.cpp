/*
 * Collects the own character's movement and sends it in groups. Step is the entry: it advances the
 * time, notes the input and at intervals lets AddSnapshot write into the open frame. A full group
 * or the end of a run goes out through SendFrame, which builds the frame of details in the same
 * buffer afterwards. The count tells whether a frame is open: at 0 the next snapshot begins a new
 * one.
 */
#include "src/features/match/online/SnapshotSender.h"

#include "src/client/backend/MatchConnection.h"
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchSession.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

REGISTER_COMPONENT(SnapshotSender)

namespace {

struct FrameKind {
    GameMode mode;
    SocketBinaryMessageType type;
};
// FrameType uses the row it finds without a check, so each mode in which snapshots are sent needs
// one here.
constexpr FrameKind FRAME_KINDS[] = {
    {GameMode::PRACTICE, SocketBinaryMessageType::PRACTICE_SNAPSHOT},
    {GameMode::RACE, SocketBinaryMessageType::SNAPSHOT},
    {GameMode::TEAM_RACE, SocketBinaryMessageType::TEAM_RACE_SNAPSHOT},
    {GameMode::TEAM_SURVIVAL_RACE, SocketBinaryMessageType::TEAM_SURVIVAL_SNAPSHOT},
    {GameMode::ROUNDS_RACE, SocketBinaryMessageType::ROUNDS_RACE_SNAPSHOT},
    {GameMode::CUP, SocketBinaryMessageType::CUP_SNAPSHOT}};

// A tap may be over before the next snapshot.
void Join(GameInputTouch& touch, const GameInputTouch& next) {
    // A DOWN that no snapshot has taken yet outlasts every later state but NONE, while the rest of
    // the touch comes from the newer one.
    const bool isNew = touch.state == GameInputTouchState::DOWN && next.state != GameInputTouchState::NONE;
    touch = next;
    if (isNew) touch.state = GameInputTouchState::DOWN;
}

}

SocketBinaryMessageType SnapshotSender::FrameType() {
    return FindBy(FRAME_KINDS, &FrameKind::mode, MatchSession::Mode())->type;
}

void SnapshotSender::ResetState() {
    time = 0;
    interval = count = 0;
    input.Reset();
}

bool SnapshotSender::Step(float dt) {
    time += double(dt);
    const GameLogicState state = gameScreen->game->logicState;
    // After the end of a run nothing may follow: the others see the finish only if it is told now.
    const bool isLast = state == GameLogicState::ENDED && toldState != state;
    // Remembering the state makes only the step that turns to ENDED the last one; further steps in
    // that state don't count as such.
    toldState = state;
    NoteInput();
    // RunBegins sets the interval to 2, so the first step brings it to 3 and is recorded, then the
    // fourth and the seventh.
    if (++interval >= SNAPSHOT_INTERVAL || isLast) {
        interval = 0;
        AddSnapshot();
    }
    // If the last snapshot has just filled the group, it is sent already and SendFrame finds
    // nothing to do.
    if (isLast) SendFrame();
    return isLast;
}

void SnapshotSender::NoteInput() {
    const GameInputState& now = gameScreen->game->inputState;
    // Input is gathered over the steps between two snapshots: a jump in any of them counts, and
    // the latest direction other than 0 stays.
    input.jump |= now.jump;
    if (now.direction != 0) input.direction = now.direction;
    if (!gameScreen->LevelData->ravuLevel) return;  // only scripts of objects ask where one touches
    Join(input.touch, now.touch);
    Join(input.secondaryTouch, now.secondaryTouch);
}

void SnapshotSender::AddSnapshot() {
    const CharacterEntity* character = gameScreen->Character.Get();
    // Without the base state there is nothing to write differences from. The input noted so far is
    // kept for the next snapshot that succeeds.
    if (!character || !gameScreen->BaseCharacterState || !connection->IsConnected()) return;
    try {
        if (count == 0) BeginFrame(FrameType());
        snapshot.time = time;
        snapshot.gameLogicState = gameScreen->game->logicState;
        character->SaveState(snapshot.characterEntityState);
        snapshot.Write(writer, *gameScreen->BaseCharacterState);
    } catch (...) {
        // Half of it is in the frame already.
        Log::Error("dropping a frame of snapshots: " + Log::CurrentException());
        // With the count at 0 the next snapshot calls BeginFrame, which clears the writer and with
        // it the broken rest.
        count = 0;
        return;
    }
    // The exchange hands over the gathered input and starts the next collection empty. The array
    // has room for 20 entries, so no group size may be larger.
    details[size_t(count++)] = {
        time, std::exchange(input, {}), character->gravity, gameScreen->game->randomSeed};
    const bool isTeam = MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE;
    if (count == (isTeam ? SNAPSHOT_GROUP_COUNT_TEAM_SURVIVAL : SNAPSHOT_GROUP_COUNT)) SendFrame();
}

void SnapshotSender::SendFrame() {
    // The count goes back to 0 at once, but the entries stay in place until the next snapshot, so
    // the span remains good for the details below.
    const auto told = std::span(details).first(size_t(std::exchange(count, 0)));
    if (told.empty()) return;
    EndFrame();
    // This clears the buffer, so the frame of snapshots has to be handed to the connection before.
    BeginFrame(SocketBinaryMessageType::SNAPSHOT_DETAILS);
    OnlineSnapshot::WriteDetails(writer, told);
    EndFrame();
}

void SnapshotSender::BeginFrame(SocketBinaryMessageType type) {
    writer.Clear();
    writer.Write(uint8_t(type));
    const int playerId = Context::Instance()->playerId;
    // A cup writes the id as a 16-bit number, the other modes as an 8-bit one, where ids have to
    // stay below 256. Whoever reads the frame must know the mode from its first byte to find where
    // the rest begins.
    MatchSession::Mode() == GameMode::CUP ? writer.Write(int16_t(playerId)) : writer.Write(uint8_t(playerId));
}

void SnapshotSender::EndFrame() {
    writer.Flush();
    connection->SendFrame(ByteSpan(buffer).first(writer.GetLength()));
}

}
