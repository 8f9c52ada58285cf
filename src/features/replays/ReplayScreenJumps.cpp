// Jumps in the run. Its runners are there at once. Replays don't tell of the level: it takes the steps of the
// run up to there, unseen and some in each frame, from where it stands or else from the start.
#include <chrono>

#include "engine/object/Runtime.h"
#include "src/features/replays/ReplayScreen.h"
#include "src/shared/game/GameScripts.h"

namespace Brastel {

namespace {

using SteadyClock = std::chrono::steady_clock;

// Of a frame. A picture that waits for its level may come half as often, but not while a finger moves the
// bar.
constexpr std::chrono::milliseconds PORTION{8}, LARGE_PORTION{25};
constexpr float BEFORE_LARGE_PORTIONS = 0.2f, LONGEST_WAIT = 2;  // seconds

}

void ReplayScreen::Seek(double position) {
    if (State == ReplayScreenState::DISABLED) return;
    if (position <= 0) return Restart(ReplayScreenState::PAUSED);
    if (State == ReplayScreenState::ENDED) State = ReplayScreenState::PLAYING;
    if (IsLevelStepped()) {
        if (!leftLevel) LeaveLevel();
        leftLevel->wait = 0;
        gameCamera->StartFollow();
    }
    if (SeekReplays(position) && InitializeSnapshots()) UpdateTimeScale();
}

// --- The level --------------------------------------------------------------------------------------------

void ReplayScreen::LeaveLevel() {
    const Vector2 gravity = Character ? Character->gravity : Vector2();
    leftLevel = LevelPlace{baseSnapshot->time, InterpolationTime, gravity, *gameCamera};
}

bool ReplayScreen::ReturnToLevel() {
    if (!SeekReplays(leftLevel->frameTime) || !InitializeSnapshots()) return false;
    InterpolationTime = leftLevel->time;
    if (Character) Character->SetGravity(leftLevel->gravity);
    static_cast<GameView&>(*gameCamera) = leftLevel->view;
    gameCamera->SetPosition(gameCamera->Position());
    gameCamera->SetCharacter(FollowedCharacter());
    if (gameCamera->Target) gameCamera->StartFollow();
    UpdateTimeScale();
    return true;
}

bool ReplayScreen::RewindLevel() {
    game->ResetState(true);
    gameCamera->Restart();
    gameRenderer->StepUnseen();  // what lasts is over: scripts may ask for the same at once
    if (!SeekReplays(0) || !InitializeSnapshots()) return false;
    if (game->scripts->hasChangedMusic) PlayOwnMusic();
    game->scripts->levelStartOnceDone = !isFirstStart;
    StartScripts();
    return true;
}

// Takes it as far as a frame has time for. From one frame to the next the runners stand where the jump has
// led.
void ReplayScreen::BringLevel() {
    ShowLogicState();  // before scripts of the run hold the camera somewhere
    const auto start = SteadyClock::now();
    const double sought = InterpolationTime;
    const float wait = leftLevel->wait + GetClock().unscaledDeltaTime;
    const auto portion = wait < BEFORE_LARGE_PORTIONS ? PORTION : LARGE_PORTION;
    const GameView shown = *gameCamera;
    gameRenderer->SkipSteps([&] {
        Try([&] {
            if (!(sought < leftLevel->time ? RewindLevel() : ReturnToLevel())) return;
            while (State != ReplayScreenState::DISABLED && InterpolationTime < sought) {
                const float dt = GetClock().fixedDeltaTime;
                StepRun();
                gameCamera->DoUpdate(dt);
                if (game->logicState >= GameLogicState::ENDING) gameCamera->StopFollow();
                gameRenderer->StepUnseen();
                if (SteadyClock::now() - start > portion) break;
            }
        });
    });
    if (State == ReplayScreenState::DISABLED) return;
    if (InterpolationTime < sought) {
        LeaveLevel();
        leftLevel->wait = wait;
        static_cast<GameView&>(*gameCamera) = shown;
        if (!SeekReplays(sought) || !InitializeSnapshots()) return;
    } else {
        leftLevel.reset();
        ShowJump();
        gameRenderer->GoOnPanning();
    }
    UpdateTimeScale();
}

// The run goes on with its level, but nobody waits long for a slow one.
void ReplayScreen::WaitForLevel(float dt) {
    if (leftLevel->wait > LONGEST_WAIT) InterpolationTime += double(dt);
}

}
