/*
 * Runs the screen on which a recorded run is watched. ShowRun stores the run and its level and
 * prepares them, BuildLevel creates the character and places the camera, and ShowFrame then
 * compares the game with the last known state and passes changes on to the camera and the UI.
 * State guards playback: once it is DISABLED, by Close or after an error, SetState no longer
 * changes it. The character may be missing, so its uses are checked.
 */
#include "src/features/replays/RecordedRunScreen.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/levels/BestRuns.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/ui/UIUtils.h"
#include "src/client/ui/debug/DebugInfo.h"
#include "src/features/replays/RecordedRunUI.h"
#include "src/shared/game/CourseHash.h"
#include "src/shared/game/GameScripts.h"

namespace Brastel {

// --- Start ------------------------------------------------------------------------------------------------

void RecordedRunScreen::ShowRun(
    std::shared_ptr<Brastel::RunData> run, std::shared_ptr<Brastel::LevelData> level) {
    Screen::Open();
    RunData = std::move(run);
    LevelData = std::move(level);
    gameRenderer->PrepareLevel(LevelData);
    // Needs both RunData and LevelData, so it comes after they are stored.
    UpdateBestRun();
    if (Context::Instance()->origin != ContextOrigin::EDITOR) FetchUserGlobalRun();
    // Default music that is already playing goes on without a break; a level with other music
    // starts its own in any case.
    if (!Audio::MusicAudioInstance().IsPlaying() || !LevelData->defaultMusic) PlayLevelMusic();
}

void RecordedRunScreen::PlayOwnMusic() {
    // The exchange stands first so that it is evaluated each time and clears the flag. Music
    // changed by a script is thus put back once, and not again on the next call.
    if (std::exchange(game->scripts->hasChangedMusic, false) || !LevelData->defaultMusic) PlayLevelMusic();
}

void RecordedRunScreen::PlayLevelMusic() {
    Audio::PlayMusic(Assets::Instance().GetLevelMusic(*LevelData), AudioGroup::GAME_MUSIC);
}

Routine RecordedRunScreen::BuildLevel() {
    gameRenderer->AddOverlays(*overlays);
    Character = gameRenderer->BuildLevel(LevelData);
    if (Character) CharacterView = Character->Get<CharacterEntityView>();
    if (CharacterView) CharacterView->Dress(*RunData);
    RoutineHandle placing = gameCamera->Initialize(false);
    // Waits for the camera, so whoever awaits BuildLevel continues with the camera in place.
    co_await placing;
}

void RecordedRunScreen::ResetGame() {
    game->ResetState(true);
    gameRenderer->ResetState();
    gameCamera->Restart();
}

void RecordedRunScreen::GameHasReset() {
    // Takes the new state over without telling the UI, so that ShowLogicState does not report the
    // reset itself as a change.
    gameLogicState = game->logicState;
    characterLaps = Character ? Character->laps : 0;
}

// --- End --------------------------------------------------------------------------------------------------

void RecordedRunScreen::Close(
    const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData, std::function<void()> callback) {
    // Stopped first, so that no routine goes on working with the level while it is being taken
    // down.
    StopRoutines();
    ShutdownReplays();
    // The clock is shared, so a changed playback speed would otherwise last beyond this screen.
    GetClock().SetTimeScale(1);
    State = ReplayScreenState::DISABLED;
    // Named explicitly, so BaseUI's own Close runs and not an override in the UI class.
    UI().BaseUI::Close();
    const bool isRaceOver = Context::Instance()->origin == ContextOrigin::ENDED_RACE_GAME;
    // After a race has ended, the renderer is not told of the next level. The character is still
    // needed here, so it is cleared only afterwards.
    gameRenderer->LeaveLevel(isRaceOver ? nullptr : nextScreenLevelData, Character.Get());
    Character = nullptr;
    CharacterView = nullptr;
    Screen::Close(nextScreenLevelData, std::move(callback));
}

void RecordedRunScreen::Back() { UI().Back(); }

void RecordedRunScreen::Fail(std::exception_ptr error) {
    ErrorHandler::ShowReplayError(error);
    // Set directly and not through SetState, so the time scale is not updated here.
    State = ReplayScreenState::DISABLED;
}

// --- Playing ----------------------------------------------------------------------------------------------

void RecordedRunScreen::SetState(ReplayScreenState state) {
    if (State == ReplayScreenState::DISABLED) return;
    State = state;
    UpdateTimeScale();
}

void RecordedRunScreen::TogglePlay() {
    // A run that has ended starts again from the beginning; in states not listed here, the key or
    // button does nothing.
    switch (State) {
        case ReplayScreenState::PLAYING:
            return Pause();
        case ReplayScreenState::PAUSED:
            return Play();
        case ReplayScreenState::ENDED:
            return Restart(ReplayScreenState::PLAYING);
        default:
            return;
    }
}

void RecordedRunScreen::ShowLogicState() {
    if (game->logicState == gameLogicState) return;
    // gameLogicState has its new value before FollowLogicState reads it; the old one is passed
    // along separately. A state that came and went between two frames is not reported.
    const GameLogicState previous = std::exchange(gameLogicState, game->logicState);
    FollowLogicState(previous);
    UpdateTimeScale();
    UI().GameLogicStateChanged(previous);
}

void RecordedRunScreen::ShowFrame() {
    if (TakesShortcuts() && Input::Current().WentDown(Key::RETURN)) TogglePlay();
    ShowLogicState();
    // Compared with the last known number, so the UI hears of a lap once and not in each frame.
    if (Character && Character->laps != characterLaps) {
        characterLaps = Character->laps;
        UI().CharacterLapsChanged(characterLaps);
    }
    DebugInfo* info = DebugInfo::Shown(DebugInfoMode::ALL);
    if (info && Character) info->AddDetailedInfo(*Character);
}

void RecordedRunScreen::FollowLogicState(GameLogicState previous) {
    if (gameLogicState == GameLogicState::ENDING) {
        Log::Info("game ended in " + NumberText(game->time) + "s");
    }
    // Relies on the order of the enum: ENDING and whatever follows it stop the camera. Entering
    // STARTING makes it follow, while going from STARTING to a state before ENDING makes no call.
    if (gameLogicState >= GameLogicState::ENDING) {
        gameCamera->StopFollow();
    } else if (gameLogicState == GameLogicState::STARTING || previous != GameLogicState::STARTING) {
        gameCamera->StartFollow();
    }
}

bool RecordedRunScreen::TakesShortcuts() {
    // Keeps the return key from toggling playback while the player types or another dialog has the
    // focus.
    return IsOpen() && !UIUtils::IsInputFieldFocused() && UI().IsFocused();
}

// --- The run to compare with ------------------------------------------------------------------------------

void RecordedRunScreen::UpdateBestRun() {
    // In the editor the author's run is found by a hash of the course; elsewhere the version of
    // the level and the team mode of the run decide.
    BestRun = RecordedRunUI::IsFromEditor()
                  ? BestRuns::FindAuthorRun(LevelData->id, GetCourseHash(*LevelData))
                  : BestRuns::Find(LevelData->id, LevelData->version, RunData->teamSurvival);
}

void RecordedRunScreen::FetchUserGlobalRun() {
    BestRuns::Fetch(LevelData->id, LevelData->version, RunData->teamSurvival, [this] {
        // The answer can arrive after the screen was closed, when there is nothing left to update.
        if (!IsOpen()) return;
        UpdateBestRun();
        if (UI().IsOpen()) UI().UpdateBestRunUI();  // an answer that is known already comes before
    });
}

}
