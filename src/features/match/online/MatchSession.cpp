// The line to the match server, and what the game screen asks in each step and frame.
#include "src/features/match/online/MatchSession.h"

#include "engine/object/Runtime.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/render/character/Rivals.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchPages.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(MatchSession)

GameMode MatchSession::Mode() {
    const auto& params = Context::Instance()->gameParams;
    return params ? params->gameMode : GameMode::PRACTICE;
}

bool MatchSession::IsOnline() {
    return Mode() != GameMode::PRACTICE || Context::Instance()->origin == ContextOrigin::LOBBY;
}

bool MatchSession::IsSpectator() const {
    const Context& context = *Context::Instance();
    if (Mode() == GameMode::CUP) return context.cup && context.cup->spectating;
    return context.spectator;
}

bool MatchSession::IsPlayer() const {
    const Context& context = *Context::Instance();
    if (Mode() == GameMode::CUP) return context.cup && context.cup->IsPlaying();
    return !context.spectator;
}

// --- The line ---------------------------------------------------------------------------------------------

void MatchSession::OnStart() {
    connection->onFirstOpen.Add(this, [this] { Run(Join()); });
    connection->onMessage.Add(
        this, [this](SocketJsonMessageType type, const Json& message) { ReceiveMessage(type, message); });
    connection->onFrame.Add(this, [this](const std::shared_ptr<const Bytes>& frame) { ReceiveFrame(frame); });
    connection->shouldReconnect = [this] {
        return !joinError && MatchRecord::GetPhase(*Context::Instance()) != MatchPhase::ENDED;
    };
}

void MatchSession::Open() {
    const Context& context = *Context::Instance();
    const Analytics::Parameters league{{"league", DataController::Instance().User->league}};
    if (Mode() == GameMode::RACE) {
        if (context.race && context.race->state == RaceState::ENDED) {
            return Dialogs::Get<RaceFinishedUIBase>().Open(false);
        }
        if (context.origin == ContextOrigin::RANKED) {
            LocalData::Instance().pendingRaceResultVisualisation = true;
            LocalData::Save();
            Analytics::LogEvent(Analytics::EVENT_START_RACE, league);
        }
    } else if (context.origin == ContextOrigin::EVENT) {
        if (Mode() == GameMode::TEAM_SURVIVAL_RACE)
            Analytics::LogEvent(Analytics::EVENT_START_TEAM_SURVIVAL_RACE, league);
        if (Mode() == GameMode::CUP) Analytics::LogEvent(Analytics::EVENT_START_CUP, league);
    }
    connection->Connect(context.webSocketUrl, context.token);
}

void MatchSession::Close() {
    StopRoutines();
    connection->Send(SocketJsonMessageType::LEAVE);
    connection->Disconnect();
    if (transitionAnimController) transitionAnimController->object->SetActive(false);
}

void MatchSession::ResetState() {
    StopListening();
    DestroyGhosts();
    if (secretSkinEventController) secretSkinEventController->ResetState();
    if (eventItems) eventItems->ResetState();
    snapshotTime = 0;
    snapshotInterval = snapshotCount = 0;
    TimerOffset = 0;
    FollowCameraPlayerId = 0;
    joinError = hasSeenStart = isDeathTold = cupResultProcessed = isMusicOver = false;
    stageClock.Reset();
    lobbyGame.Reset();
    gameEventsReceivedByServer.clear();
    processedGameEvents.clear();
}

void MatchSession::Reconnect() { connection->Reconnect(); }

// --- Steps and frames -------------------------------------------------------------------------------------

namespace {

// While the own game stands still or runs slowly, what comes of the others piles up. A ghost that far behind
// would leap whenever its buffer is full, so it skips all but what it needs until the next bundle comes, and
// a little more.
void CatchUp(OnlineGhost& ghost) {
    constexpr int SNAPSHOTS_A_SECOND = 20, SPARE = 8;
    const double age = GetClock().realTime - ghost.lastReceivedSnapshotTime;
    const int needed = SPARE + std::max(int(SNAPSHOTS_A_SECOND * (1 - age)), 0);
    const int next = ghost.snapshots.CurrentSize - needed;
    if (next <= ghost.currentSnapshotIndex) return;
    ghost.currentSnapshotIndex = next;
    ghost.interpolationEnabled = false;  // begins anew from there
}

}

void MatchSession::RunBegins() {
    for (auto& [playerId, ghost] : Ghosts) CatchUp(ghost);
    snapshotInterval = SNAPSHOT_INTERVAL - 1;  // the first step is told at once
    isDeathTold = false;
}

void MatchSession::Step(float dt) {
    if (!IsOnline()) return;
    snapshotTime += double(dt);
    const GameLogicState state = gameScreen->game->logicState;
    // After the end of a run nothing may follow: the others see the finish only if it is told now.
    const bool isLast = state == GameLogicState::ENDED && toldState != state;
    toldState = state;
    if (++snapshotInterval >= SNAPSHOT_INTERVAL || isLast) {
        snapshotInterval = 0;
        AddSnapshot();
    }
    if (isLast) {
        SendFrame();
        for (auto& [playerId, ghost] : Ghosts) CatchUp(ghost);
    }
    UpdateGhosts(dt);
    if (Mode() == GameMode::TEAM_SURVIVAL_RACE) ReviveTeamMates();
}

void MatchSession::ShowFrame() {
    if (!IsOnline()) return;
    const CharacterEntity* character = gameScreen->Character.Get();
    static std::vector<CharacterEntityView*> shown;
    shown.clear();
    for (const auto& [playerId, ghost] : Ghosts) {
        if (!ghost.interpolationEnabled) continue;
        ghost.characterView->Render();
        shown.push_back(ghost.characterView.Get());
    }
    KeepRivalsClear(character, shown);
    if (isDeathTold && character && character->logicState == CharacterLogicState::NORMAL) {
        isDeathTold = false;  // a team-mate has come by
        FollowOwnCharacter();
    }
    CheckStage();
    if (gameScreen->IsOpen() && Context::Instance()->origin == ContextOrigin::LOBBY) {
        lobbyGame.Watch([this] { gameScreen->EndPracticeSession(); });
    }
}

}
