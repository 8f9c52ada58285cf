/*
 * Turns changes of the game into actions by comparing it in Watch with what the last call saw. At
 * the ending the clock gets another scale and the result is taken; at the end the run is
 * finalized, and the next lesson or what the mode shows after a run follows. Deaths and laps are
 * looked at in the same call. Begin has to come first for a new run, or what the last one left in
 * the fields would count as a change.
 */
#include "src/features/match/RunCourse.h"

#include "engine/object/Runtime.h"
#include "src/client/render/GameCamera.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/session/Context.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/LevelFinishedUI.h"
#include "src/features/match/TutorialController.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchPages.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/Spectating.h"
#include "src/features/match/online/TeamEvents.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

constexpr float FINISH_BLUR_RATE = 10;

template <class... Pages>
AttemptFinishedUI* FindAttempt() {
    // Takes the first open page in the order of the template arguments; once one is found, the
    // rest aren't looked up.
    AttemptFinishedUI* found = nullptr;
    ((found = found ? found : Dialogs::FindOpen<Pages>()), ...);
    return found;
}

}

void RunCourse::Begin() {
    gameLogicState = screen.game->logicState;
    characterLaps = screen.Character ? screen.Character->laps : 0;
}

void RunCourse::Watch() {
    const Game& game = *screen.game;
    if (game.logicState != gameLogicState) {
        // The field is updated before anything is called, so that a change is handled once.
        const GameLogicState previous = std::exchange(gameLogicState, game.logicState);
        // Spectators skip the actions, but GameUI is still told of the change below.
        if (!screen.match->IsSpectator()) Enter(gameLogicState);
        // Entering a state can lead to another screen, and GameUI then hears nothing of it.
        if (!screen.Running) return;
        Dialogs::Get<GameUI>().GameLogicStateChanged(previous);
    }
    const CharacterEntity* character = screen.Character.Get();
    if (character && character->logicState == CharacterLogicState::DEAD &&
        character->logicStateDuration == 0) {
        CharacterHasDied();
    }
    // Asks the screen again instead of using the pointer above, as the death may have led to a
    // restart. Any difference counts, also a fall from 2 laps to 0.
    if (screen.Character && screen.Character->laps != characterLaps) {
        characterLaps = screen.Character->laps;
        Dialogs::Get<GameUI>().CharacterLapsChanged(characterLaps);
    }
}

void RunCourse::Enter(GameLogicState state) {
    switch (state) {
        case GameLogicState::STARTING:
            // Clock and blur get the same values as in End, so a start doesn't depend on End
            // having run.
            GetClock().SetTimeScale(1);
            screen.gameCamera->StartFollow();
            screen.gameCamera->SetBlurRefreshRate(0);
            break;
        case GameLogicState::PLAYING:
            if (screen.tutorialController->Enabled) screen.tutorialController->GameStarted();
            break;
        case GameLogicState::ENDING:
            Finish();
            break;
        case GameLogicState::ENDED:
            End();
            break;
    }
}

void RunCourse::CharacterHasDied() {
    if (Context::Instance()->origin == ContextOrigin::EDITOR) return;  // authors look at what killed it
    const MatchSession& match = *screen.match;
    // The checkpoint comes first: once one is reached and CanBeHelped is false, the character
    // revives there even where a death would be final.
    if (screen.Character->checkpointEntityId != 0 && !match.CanBeHelped()) {
        screen.Character->ReviveAtCheckpoint();
    } else if (match.IsDeathFinal()) {
        match.teamEvents->TellDeath();
    } else {
        screen.Restart();
    }
}

void RunCourse::Retry() {
    if (screen.match->IsSpectator()) return;
    if (Dialogs::Get<GameUI>().IsFocused()) {
        if (!screen.match->IsDeathFinal()) return screen.Restart();
        // There is only one try: giving up is all that is left.
        CharacterEntity* character = screen.Character.Get();
        // Only a character in its normal state and a game that is being played allow giving up, so
        // pressing the key again after the death changes nothing.
        if (character && character->logicState == CharacterLogicState::NORMAL &&
            screen.game->logicState == GameLogicState::PLAYING) {
            character->Die();
        }
        return;
    }
    auto& finished = Dialogs::Get<LevelFinishedUI>();
    // Focus decides who takes the key: a page that is open without it is passed over.
    if (finished.IsFocused()) return finished.OnClickRestart();
    auto* attempt =
        FindAttempt<RaceLevelFinishedUIBase, TeamRaceLevelFinishedUIBase, CupLevelFinishedUIBase>();
    if (attempt && attempt->IsFocused()) attempt->OnClickRestart();
}

// --- The goal ---------------------------------------------------------------------------------------------

void RunCourse::Finish() {
    const Game& game = *screen.game;
    GameCamera& camera = *screen.gameCamera;
    Log::Info(
        "game ended time=" + std::to_string(game.time) +
        " replaySize=" + std::to_string(screen.runs.ReplaySize()));
    // Stays until End sets the scale back to 1.
    GetClock().SetTimeScale(Constants::ENDING_TIMESCALE * screen.gameRenderer->ClockScale());
    camera.StopFollow();
    camera.SetBlurRefreshRate(FINISH_BLUR_RATE);
    // The runner comes to the middle, and the confetti with them.
    if (screen.Character && !game.cinematic)
        camera.PanToPosition(screen.Character->pos, Game::ENDING_DURATION);
    // Only takes the result here; Finalize saves and sends it in End, when the ending is over.
    screen.runs.Finish();
    if (IsLesson()) screen.tutorialController->LevelComplete();
}

void RunCourse::End() {
    GetClock().SetTimeScale(1);
    screen.gameCamera->SetBlurRefreshRate(0);
    // Comes before OpenNext and ShowAttempt, which lead away from the run.
    screen.runs.Finalize(RunEnd::FINISHED_OR_RESTARTED);
    screen.gameRenderer->ResetOnGameEnded();
    for (const auto& [playerId, ghost] : screen.match->ghosts->All) ghost.characterView->ResetOnGameEnded();
    IsLesson() ? screen.tutorialController->OpenNext() : ShowAttempt();
}

bool RunCourse::IsLesson() const {
    return screen.IsTutorial() && Context::Instance()->origin != ContextOrigin::EDITOR;
}

// How it went, and the way to the next one.
void RunCourse::ShowAttempt() {
    // Returns before the match pages are closed, and leaves GameUI open as well.
    if (MatchSession::Mode() == GameMode::ROUNDS_RACE) return screen.match->spectating->WatchOthers();
    CloseMatchPages();
    // The others of the team are still on their way: whoever waits for them can leave.
    if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE)
        return Dialogs::Get<GameUI>().ShowWaitingForTeam();
    // The two modes that returned above keep GameUI; from here on it makes room for the page of
    // the mode.
    Dialogs::Get<GameUI>().Close();
    switch (MatchSession::Mode()) {
        case GameMode::PRACTICE:
            return Dialogs::Get<LevelFinishedUI>().Open(screen);
        case GameMode::RACE:
            return OpenMatchPage<RaceLevelFinishedUIBase>();
        case GameMode::TEAM_RACE:
            return OpenMatchPage<TeamRaceLevelFinishedUIBase>();
        case GameMode::CUP:
            return OpenMatchPage<CupLevelFinishedUIBase>();
        default:
            return;
    }
}

}
