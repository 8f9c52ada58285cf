/*
 * Plays a run through a ReplayValidator in view, one validator frame to each fixed step. Open
 * leads to StartLevel, which builds the level, gives the validator the replay and calls Restart.
 * From then on FixedUpdate moves the run and the camera, and Update draws them. A failure in any
 * of these steps of the validator goes to Fail.
 */
#include "src/features/replays/ReplayValidatorScreen.h"

#include "engine/object/Runtime.h"
#include "src/client/render/ReplayGhost.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/replays/ReplayValidatorUI.h"

namespace Brastel {

REGISTER_COMPONENT(ReplayValidatorScreen)

RecordedRunUI& ReplayValidatorScreen::UI() { return Dialogs::Get<ReplayValidatorUI>(); }

void ReplayValidatorScreen::Open(
    std::vector<std::shared_ptr<Brastel::RunData>> runDatas, std::shared_ptr<Brastel::LevelData> levelData) {
    // Shows just the first run; an empty list throws here.
    ShowRun(runDatas.at(0), std::move(levelData));
    Run(StartLevel());
}

Routine ReplayValidatorScreen::StartLevel() {
    Dialogs::Get<ReplayValidatorUI>().Open(*this);
    co_await BuildLevel();
    validator = std::make_unique<ReplayValidator>(*game, RunData->time);
    validator->logDifferences = true;
    try {
        validator->Open(RunData->replayPath, ReplayDataOf(*RunData));
        // Has to be set before Restart, which does nothing while the screen is disabled.
        State = ReplayScreenState::READY;
    } catch (...) {
        Fail(std::current_exception());
        UI().ResetState();
    }
    Restart(ReplayScreenState::PAUSED);
}

void ReplayValidatorScreen::Restart(ReplayScreenState state) {
    if (State == ReplayScreenState::DISABLED) return;
    // The validator goes back before the game is reset, and starts only once the reset is
    // complete.
    if (!validator->Rewind()) return Fail(validator->Failure());
    State = state;
    ResetGame();
    UpdateTimeScale();
    UI().ResetState();
    GameHasReset();
    PlayOwnMusic();
    if (!validator->Start()) Fail(validator->Failure());
}

void ReplayValidatorScreen::UpdateTimeScale() { GetClock().SetTimeScale(game->timeScale); }

void ReplayValidatorScreen::FixedUpdate() {
    if (State == ReplayScreenState::DISABLED) return;
    if (State == ReplayScreenState::PLAYING) {
        if (!validator->ProcessFrame()) return Fail(validator->Failure());
        if (validator->HasEnded()) State = ReplayScreenState::ENDED;
    }
    // Also runs while paused or ended, so the camera isn't tied to the run.
    gameCamera->DoUpdate(GetClock().fixedDeltaTime);
}

void ReplayValidatorScreen::Update() {
    if (State == ReplayScreenState::DISABLED) return;
    gameRenderer->Render(true);
    ShowFrame();
}

}
