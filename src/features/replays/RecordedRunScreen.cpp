#include "src/features/replays/RecordedRunScreen.h"

#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/backend/RunService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/ToastController.h"
#include "src/client/ui/UIUtils.h"
#include "src/features/replays/RecordedRunUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Run.h"
#include "src/shared/replay/ReplayErrors.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

bool IsFromEditor() {
    const ContextOrigin origin = Context::Instance()->origin;
    return origin == ContextOrigin::EDITOR || origin == ContextOrigin::EDITOR_GAME;
}

// The run that the author of an own level has chosen for it.
std::optional<RunTimeData> FindAuthorRun(const std::string& levelId) {
    LocalData& data = LocalData::Instance();
    const auto* level = FindBy(data.GetLocalLevelList().localLevels, &LocalLevel::id, levelId);
    if (!level) return {};
    const auto* run = FindBy(data.GetEditorRunList(levelId).localRuns, &LocalRun::id, (*level)->authorRunId);
    return run ? std::optional(RunTimeData(**run)) : std::nullopt;
}

}

// --- Start ------------------------------------------------------------------------------------------------

void RecordedRunScreen::ShowRun(std::shared_ptr<Brastel::RunData> run,
                                std::shared_ptr<Brastel::LevelData> level) {
    Screen::Open();
    RunData = std::move(run);
    LevelData = std::move(level);
    if (game->levelData && game->levelData != LevelData) {
        gameRenderer->Shutdown();
        game->Shutdown();
    }
    game->ShowGameBackground(LevelData->theme, LevelData->GetBackgroundColor(), true);
    UpdateBestRun();
    if (Context::Instance()->origin != ContextOrigin::EDITOR) FetchUserGlobalRun();
    if (!Audio::MusicAudioInstance() || !LevelData->defaultMusic) PlayLevelMusic();
}

void RecordedRunScreen::PlayLevelMusic() {
    Audio::PlayMusic(Assets::Instance().GetLevelMusic(*LevelData), AudioGroup::GAME_MUSIC);
}

Routine RecordedRunScreen::BuildLevel() {
    if (game->levelData == LevelData) {
        game->InitializePartial();
    } else {
        game->Initialize(LevelData);
        gameRenderer->Initialize();
    }
    game->ResetState(true);
    gameRenderer->ResetState();
    if (LevelData->ravuLevel) {
        Character = game->SpawnCharacter();
        if (Character) gameRenderer->AddEntityView(*Character);
    } else {
        Character = game->GetEntityWithType<CharacterEntity>();
    }
    if (Character) CharacterView = Character->Get<CharacterEntityView>();
    if (CharacterView) Dress(*CharacterView, *RunData);
    RoutineHandle placing = gameCamera->Initialize(false);
    co_await placing;
}

void RecordedRunScreen::Dress(CharacterEntityView& view, const Brastel::RunData& run) {
    view.SetSkin(run.skin);
    view.SetGliderSkin(run.gliderSkin);
    view.SetHookSkin(run.hookSkin);
    view.SetTrail(run.trail, run.secondaryTrail);
}

void RecordedRunScreen::ResetGame() {
    game->ResetState(true);
    gameRenderer->ResetState();
    gameCamera->Restart();
}

void RecordedRunScreen::GameHasReset() {
    gameLogicState = game->logicState;
    gameTimeScale = game->timeScale;
    characterLaps = Character ? Character->laps : 0;
    if (!LevelData->defaultMusic) PlayLevelMusic();
}

// --- End --------------------------------------------------------------------------------------------------

void RecordedRunScreen::Close(const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData,
                              std::function<void()> callback) {
    StopRoutines();
    ShutdownReplays();
    GetClock().SetTimeScale(1);
    State = ReplayScreenState::DISABLED;
    UI().BaseUI::Close();
    const bool isKept = game->levelData && game->levelData == nextScreenLevelData &&
                        Context::Instance()->origin != ContextOrigin::ENDED_RACE_GAME;
    if (isKept) {
        if (Character) Character->partialSimulation = false;
        if (LevelData->ravuLevel && Character) gameRenderer->RemoveEntityView(*Character);
        game->ShutdownPartial();
        game->ResetState(false);
        gameRenderer->ResetState();
    } else {
        gameRenderer->Shutdown();
        game->Shutdown();
    }
    gameCamera->Shutdown();
    Character = nullptr;
    CharacterView = nullptr;
    Screen::Close(nextScreenLevelData, std::move(callback));
}

void RecordedRunScreen::Back() { UI().Back(); }

void RecordedRunScreen::Fail(std::exception_ptr error) {
    TellWhy(error);
    State = ReplayScreenState::DISABLED;
}

void RecordedRunScreen::TellWhy(std::exception_ptr error) {
    bool isUnsupported = false;
    try {
        std::rethrow_exception(error);
    } catch (const UnsupportedReplayVersionException&) {
        isUnsupported = true;
    } catch (...) {
    }
    if (isUnsupported) {
        ToastController::Instance().Show(Localization::Get("unsupported_replay_format"));
    } else {
        ToastController::Instance().Show(Localization::Get("replay_error"), error);
    }
}

std::shared_ptr<const Bytes> RecordedRunScreen::ReplayDataOf(const Brastel::RunData& run) {
    return run.replayData.empty() ? nullptr : std::make_shared<const Bytes>(run.replayData);
}

// --- Playing ----------------------------------------------------------------------------------------------

void RecordedRunScreen::SetState(ReplayScreenState state) {
    if (State == ReplayScreenState::DISABLED) return;
    State = state;
    UpdateTimeScale();
}

void RecordedRunScreen::TogglePlay() {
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

void RecordedRunScreen::ShowFrame() {
    if (TakesShortcuts() && Input::Current().WentDown(Key::RETURN)) TogglePlay();
    if (game->logicState != gameLogicState) {
        const GameLogicState previous = std::exchange(gameLogicState, game->logicState);
        FollowLogicState(previous);
        UpdateTimeScale();
        UI().GameLogicStateChanged(previous);
    }
    if (game->timeScale != gameTimeScale) {
        gameTimeScale = game->timeScale;
        UpdateTimeScale();
    }
    if (Character && Character->laps != characterLaps) {
        characterLaps = Character->laps;
        UI().CharacterLapsChanged(characterLaps);
    }
}

void RecordedRunScreen::FollowLogicState(GameLogicState previous) {
    if (gameLogicState >= GameLogicState::ENDING) {
        gameCamera->StopFollow();
    } else if (gameLogicState == GameLogicState::STARTING || previous != GameLogicState::STARTING) {
        gameCamera->StartFollow();
    }
}

bool RecordedRunScreen::TakesShortcuts() {
    return IsOpen() && !UIUtils::IsInputFieldFocused() && UI().IsFocused();
}

// --- The run to compare with ------------------------------------------------------------------------------

void RecordedRunScreen::UpdateBestRun() {
    if (IsFromEditor()) {
        BestRun = FindAuthorRun(LevelData->id);
        return;
    }
    const LocalRunList& runs = LocalData::Instance().GetLocalRunList(LevelData->id, LevelData->version);
    BestRun = RunData->teamSurvival ? runs.bestTeamSurvivalRun : runs.bestRun;
}

// Another device of the player may have seen a better one. Whoever has left meanwhile has it next time.
void RecordedRunScreen::FetchUserGlobalRun() {
    const std::string levelId = LevelData->id;
    const int32_t levelVersion = LevelData->version;
    auto take = [=, this, contextId = Context::Instance()->id](
                    const auto& run, std::optional<RunTimeData> LocalRunList::*best, const char* what) {
        std::string found = "fetch global ";
        found += what;
        found += run ? ToJson(*run).ToString() : "null";
        Log::Info(found);
        if (!run) return;
        LocalRunList& runs = LocalData::Instance().GetLocalRunList(levelId, levelVersion);
        if (!(runs.*best) || run->time < (runs.*best)->time) {
            runs.*best = RunTimeData(*run);
            runs.Save(false);
        }
        if (Context::Instance()->id != contextId || !IsOpen()) return;
        UpdateBestRun();
        UI().UpdateBestRunUI();
    };
    DataController& data = DataController::Instance();
    if (RunData->teamSurvival) {
        data.FetchGlobalUserTeamSurvivalRun(levelId, levelVersion, [=](RunServiceResult result, auto run) {
            if (result == RunServiceResult::SUCCESS) {
                take(run, &LocalRunList::bestTeamSurvivalRun, "team survival run ");
            }
        });
    } else {
        data.FetchGlobalUserRun(levelId, levelVersion, [=](RunServiceResult result, auto run) {
            if (result == RunServiceResult::SUCCESS) take(run, &LocalRunList::bestRun, "run ");
        });
    }
}

}
