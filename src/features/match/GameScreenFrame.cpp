// What the game screen looks at once a frame: it shows the game and reacts to what has changed in it.
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/render/character/Rivals.h"
#include "src/client/session/Context.h"
#include "src/client/ui/UIUtils.h"
#include "src/client/ui/debug/DebugInfo.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/LevelFinishedUI.h"
#include "src/features/match/online/ConnectionInfo.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/TeamEvents.h"

namespace Brastel {

static void ShowDebugInfo(const GameScreen& screen) {
    if (MatchSession::IsOnline()) {
        ShowConnection(*screen.match->connection, screen.match->ghosts->All,
                       [](const OnlineGhost& ghost) { return &ghost; });
    }
    DebugInfo* info = DebugInfo::Shown(DebugInfoMode::ALL);
    if (!info) return;
    info->AddDetailedInfo("ReplaySize: " + std::to_string(screen.ReplaySize() / 1024));
    if (screen.Character) info->AddDetailedInfo(*screen.Character);
}

void GameScreen::Update() {
    if (!Running) return;
    gameRenderer->Render(true);
    ProcessShortcuts();
    if (game->logicState != gameLogicState) {
        GameLogicState previous = std::exchange(gameLogicState, game->logicState);
        if (!match->IsSpectator()) GameLogicStateChanged(gameLogicState, previous);
        if (!Running) return;  // it led to another screen
        Dialogs::Get<GameUI>().GameLogicStateChanged(previous);
    }
    if (Character && Character->logicState == CharacterLogicState::DEAD &&
        Character->logicStateDuration == 0) {
        CharacterHasDied();
    }
    if (Character && Character->laps != characterLaps) {
        characterLaps = Character->laps;
        Dialogs::Get<GameUI>().CharacterLapsChanged(characterLaps);
    }
    if (PracticeGhost) {
        CharacterEntityView* ghost = PracticeGhost->characterView.Get();
        ghost->Render();
        KeepRivalsClear(Character.Get(), {&ghost, 1});
    }
    match->ShowFrame();
    ShowDebugInfo(*this);
}

void GameScreen::CharacterHasDied() {
    if (Context::Instance()->origin == ContextOrigin::EDITOR) return;  // authors look at what killed it
    if (Character->checkpointEntityId != 0 && !match->CanBeHelped()) {
        Character->ReviveAtCheckpoint();
    } else if (match->IsDeathFinal()) {
        match->teamEvents->TellDeath();
    } else {
        Restart();
    }
}

// --- Keys -------------------------------------------------------------------------------------------------

namespace {

template <class... Pages>
AttemptFinishedUI* FindAttempt() {
    AttemptFinishedUI* found = nullptr;
    ((found = found ? found : Dialogs::FindOpen<Pages>()), ...);
    return found;
}

}

void GameScreen::ProcessShortcuts() {
    if (!IsOpen() || UIUtils::IsInputFieldFocused() || !Input::Current().WentDown(Key::RETURN)) return;
    if (Dialogs::Get<GameUI>().IsFocused()) {
        if (!match->IsDeathFinal()) return Restart();
        // There is only one try: giving up is all that is left.
        if (Character && Character->logicState == CharacterLogicState::NORMAL &&
            game->logicState == GameLogicState::PLAYING) {
            Character->Die();
        }
        return;
    }
    auto& finished = Dialogs::Get<LevelFinishedUI>();
    if (finished.IsFocused()) return finished.OnClickRestart();
    auto* attempt =
        FindAttempt<RaceLevelFinishedUIBase, TeamRaceLevelFinishedUIBase, CupLevelFinishedUIBase>();
    if (attempt && attempt->IsFocused()) attempt->OnClickRestart();
}

// --- What has changed -------------------------------------------------------------------------------------

void GameScreen::GameLogicStateChanged(GameLogicState state, GameLogicState) {
    switch (state) {
        case GameLogicState::STARTING:
            GetClock().SetTimeScale(1);
            gameCamera->StartFollow();
            gameCamera->SetBlurRefreshRate(0);
            break;
        case GameLogicState::PLAYING:
            if (tutorialController->Enabled) tutorialController->GameStarted();
            break;
        case GameLogicState::ENDING:
            OnGameEnding();
            break;
        case GameLogicState::ENDED:
            OnGameEnded();
            break;
    }
}

}
