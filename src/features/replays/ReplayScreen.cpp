/*
 * Moves a clock, InterpolationTime, along the recorded frames and shows the main run between the
 * two around it, baseSnapshot and targetSnapshot. Open starts a routine that builds the level,
 * opens the replay and ends in Restart, directly or through SetGhostRuns. From then on FixedUpdate
 * advances the clock and steps the level, and Update draws the result. The ghosts read their own
 * replays by the same clock. UpdateTimeScale has to follow each change of state, speed or slow
 * motion, or the clock keeps its old pace.
 */
#include "src/features/replays/ReplayScreen.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/render/character/Rivals.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/replays/ReplayUI.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/entities/CharacterRecord.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(ReplayScreen)

RecordedRunUI& ReplayScreen::UI() { return Controls(); }
ReplayUI& ReplayScreen::Controls() { return Dialogs::Get<ReplayUI>(); }

void ReplayScreen::Open(Runs runDatas, std::shared_ptr<Brastel::LevelData> levelData) {
    TimeScale = 1;
    FollowCameraIndex = 0;
    // Throws on an empty list, so there must be at least one run. What is left after the erase
    // becomes the ghosts.
    ShowRun(runDatas.at(0), std::move(levelData));
    runDatas.erase(runDatas.begin());
    Run(StartLevel(std::move(runDatas)));
    Analytics::LogEvent(Analytics::EVENT_VIEW_REPLAY);
}

Routine ReplayScreen::StartLevel(Runs others) {
    Controls().Open(*this);
    co_await BuildLevel();
    if (Character) Character->partialSimulation = true;
    // The base states and the replay are made from *game, so they have to wait for BuildLevel.
    bases = std::make_unique<BaseGameStates>(*game);
    Replay = std::make_unique<Brastel::Replay>(*game);
    if (Try([this] { Replay->Open(RunData->replayPath, ReplayDataOf(*RunData)); })) {
        // Must come before the next line, since Restart does nothing while the state is DISABLED.
        // SetGhostRuns ends in a paused Restart too, so both ways start alike.
        State = ReplayScreenState::READY;
        others.empty() ? Restart(ReplayScreenState::PAUSED) : SetGhostRuns(others);
    } else {
        Controls().ResetState();
    }
}

void ReplayScreen::ShutdownReplays() {
    if (Replay) Log::Info("replays shutdown");
    RemoveGhosts([](const ReplayGhost&) { return true; });
    Replay = nullptr;
    bases = nullptr;
    leftLevel.reset();
    // Ends any slow motion at once instead of fading it: with a factor of 0, TimeScale() gives 1
    // whatever the target.
    highlight = {};
}

// --- Reading ----------------------------------------------------------------------------------------------

bool ReplayScreen::Try(const std::function<void()>& read) {
    try {
        read();
        return true;
    } catch (...) {
        Fail(std::current_exception());
        return false;
    }
}

void ReplayScreen::ReadFrame(Brastel::Replay& replay, ReplaySnapshot& snapshot) {
    replay.ReadFrame(snapshot, bases->For(replay));
}

bool ReplayScreen::SeekReplays(double position) {
    return Try([&] {
        Replay->Seek(position);
        // The same sum as in MoveGhost, so that seeking and playing agree: at position 10 a ghost
        // with an offset of 0.5 is sought at 10.5.
        for (const auto& ghost : Ghosts) ghost->replay->Seek(position + double(ghost->offset));
    });
}

// Reads on from wherever the replays stand, so they must have been sought first. If the first
// frame is also the last, no target is read and the run counts as ended.
bool ReplayScreen::InitializeSnapshots() {
    const bool isRead = Try([this] {
        ReadFrame(*Replay, *baseSnapshot);
        if (Replay->IsEnded()) {
            ReplayEnded();
        } else {
            ReadFrame(*Replay, *targetSnapshot);
            // The clock takes the time of the frame, not the position asked for, and so starts
            // exactly on a frame.
            InterpolationTime = baseSnapshot->time;
        }
        for (const auto& ghost : Ghosts) StartGhost(*ghost);
    });
    if (!isRead) return false;
    if (Character) Character->SetGravity(game->levelData->gravity);
    game->LoadState(baseSnapshot->gameState, Replay->Version);
    game->SyncronizeTransforms();
    if (Character) FallAsIn(*baseSnapshot, *Character);
    ShowJump();
    gameCamera->SnapToTarget();
    return true;
}

void ReplayScreen::ShowJump() {
    gameRenderer->ResetOnReplaySeek();
    gameCamera->ResetOnReplaySeek();
    gameCamera->ClearShakes();
    for (const auto& ghost : Ghosts) ghost->characterView->ResetOnReplaySeek();
}

void ReplayScreen::ReplayEnded() {
    // With the clock at Duration, ShowMainRun no longer interpolates and shows the last frame as
    // it is.
    InterpolationTime = Replay->Duration;
    if (State != ReplayScreenState::ENDED) Log::Info("replay ended");
    State = ReplayScreenState::ENDED;
    UpdateTimeScale();
}

// --- The clock --------------------------------------------------------------------------------------------

void ReplayScreen::Restart(ReplayScreenState state) {
    if (State == ReplayScreenState::DISABLED || !SeekReplays(0)) return;
    State = state;
    // The level is reset here anyway, so nothing has to catch up after an earlier jump.
    leftLevel.reset();
    ResetGame();
    for (const auto& ghost : Ghosts) {
        ghost->character->ResetState();
        ghost->characterView->ResetState();
    }
    // The ghosts may have changed since the last start, as SetGhostRuns comes through here.
    ListTeam();
    Controls().ResetState();
    UpdateTimeScale();
    // May itself set the state to ENDED, so the state asked for has to be set before.
    if (!InitializeSnapshots()) return;
    GameHasReset();
    PlayOwnMusic();
    isFirstStart = !game->scripts->levelStartOnceDone;
    if (IsLevelStepped()) StartScripts();
}

void ReplayScreen::StartScripts() {
    // Comes before the start scripts, so that what they draw at random follows the seed of the
    // recorded run.
    game->SetRandomSeed(Replay->RandomSeed);
    game->ProcessLevelStartScriptActivations();
    UpdateTimeScale();
}

void ReplayScreen::SetSpeed(float timeScale) {
    TimeScale = timeScale;
    UpdateTimeScale();
}

// The finish is shown as slowly as the runner has seen it. The level takes the steps of the run: the viewer's
// own speed only lets them come sooner or later.
void ReplayScreen::UpdateTimeScale() {
    float scale = game->logicState != GameLogicState::ENDED ? gameRenderer->ClockScale() : 1;
    if (game->logicState == GameLogicState::ENDING) scale *= Constants::ENDING_TIMESCALE;
    const bool stands = State == ReplayScreenState::PAUSED || State == ReplayScreenState::ENDED;
    GetClock().SetTimeScale(scale);
    // With a scale of 1, a chosen speed of 2 and a full highlight of 0.1, the clock runs at 0.2.
    GetClock().timeScale = stands ? 0 : scale * TimeScale * highlight.TimeScale();
}

void ReplayScreen::FixedUpdate() {
    if (State == ReplayScreenState::DISABLED) return;
    const float dt = GetClock().fixedDeltaTime;
    if (State == ReplayScreenState::PLAYING && !Controls().IsSeeking()) {
        leftLevel ? WaitForLevel(dt) : StepRun();
    }
    gameCamera->DoUpdate(dt);
}

void ReplayScreen::StepRun() {
    const float dt = GetClock().fixedDeltaTime;
    // Goes before the step of the level, which so meets the runner where the run has it now. A
    // failed read in there can disable the screen, hence the second look at the state.
    Interpolate(dt);
    if (IsLevelStepped() && State != ReplayScreenState::DISABLED) {
        game->Step(dt, true);
        // Its scripts have found the runner as the step before had left them.
        if (Character) FallAsIn(*baseSnapshot, *Character);
    }
    UpdateTimeScale();  // the very next step has another length then, as it had in the run
}

// Old replays hold all of the level.
bool ReplayScreen::IsLevelStepped() const { return Replay->Version > GameState::LAST_FULL_VERSION; }

void ReplayScreen::Interpolate(float dt) {
    InterpolationTime += double(dt);
    int32_t facing = 0;  // as the scripts of this step have found the runner, if one of them turns it
    // One step may pass several frames, and each pair is told to the level before it is swapped
    // away, so no hit is lost. With a target at 1.01, a clock going from 1.00 to 1.02 passes it
    // and reads the next.
    while (InterpolationTime >= targetSnapshot->time) {
        if (IsLevelStepped() && Character) {
            const CharacterEntityState &from = CharacterIn(*baseSnapshot), &to = CharacterIn(*targetSnapshot);
            Retell(*Character, from, to);
            HitUnit(*Character, from, to);
            if (IsTurnedByScript(from, to)) facing = from.direction;
        }
        std::swap(baseSnapshot, targetSnapshot);
        // After the swap the target is the older frame. At the end nothing replaces it, so it must
        // not be interpolated to any more; ReplayEnded sees to that.
        if (Replay->IsEnded()) {
            ReplayEnded();
            break;
        }
        if (!Try([this] { ReadFrame(*Replay, *targetSnapshot); })) return;
    }
    ShowMainRun();
    // Set after ShowMainRun, which loads the state of the frame. Facing is nonzero only if there
    // is a character, so no check is needed.
    if (facing != 0) Character->direction = facing;
    // A ghost that fails to read here stops the whole replay, unlike one that fails in AddGhost.
    Try([this] {
        for (const auto& ghost : Ghosts) MoveGhost(*ghost);
    });
}

void ReplayScreen::ShowMainRun() {
    game->LoadState(baseSnapshot->gameState, Replay->Version);
    const bool isBetween = InterpolationTime < Replay->Duration && InterpolationTime > baseSnapshot->time;
    if (isBetween) {
        // With frames at 2.0 and 2.1, a clock at 2.025 gives a share of 0.25.
        const double share =
            MathUtils::InverseLerp(baseSnapshot->time, targetSnapshot->time, InterpolationTime);
        game->Interpolate(
            targetSnapshot->gameState, float(MathUtils::Clamp(share, 0.0, 1.0)), Replay->Version);
    } else if (!IsLevelStepped()) {
        game->SyncronizeTransforms();
    }
    game->inputState = baseSnapshot->inputState;
}

void ReplayScreen::Update() {
    if (State == ReplayScreenState::DISABLED || State == ReplayScreenState::READY) return;
    if (leftLevel) BringLevel();
    gameRenderer->Render(!Controls().IsSeeking() && !leftLevel);
    ProcessHighlightKeys();
    UpdateHighlight();
    ShowFrame();
    // Filled anew for each frame, as the pointers don't own the views and ghosts may be removed in
    // between.
    shownGhosts.clear();
    for (const auto& ghost : Ghosts) {
        ghost->characterView->Render();
        shownGhosts.push_back(ghost->characterView.Get());
    }
    KeepRivalsClear(Character.Get(), shownGhosts);
}

// --- Slow motion ------------------------------------------------------------------------------------------

void ReplayScreen::StartHighlight(bool zoom, float timescale) { highlight.Start(zoom, timescale); }
void ReplayScreen::StopHighlight() { highlight.Stop(); }

void ReplayScreen::ProcessHighlightKeys() {
    // Letting go works even when shortcuts are not taken, so a highlight begun with the key can
    // still be ended.
    if (Input::Current().WentUp(Key::SPACE)) StopHighlight();
    if (Input::Current().WentDown(Key::SPACE) && TakesShortcuts()) Controls().OnPointerDownHighlight();
}

void ReplayScreen::UpdateHighlight() {
    if (!highlight.Advance(GetClock().deltaTime)) return;
    // Without a zoom the size of the view is left alone.
    if (highlight.Zooms()) gameCamera->SetOrthographicSize(highlight.ViewSize());
    UpdateTimeScale();
}

}
