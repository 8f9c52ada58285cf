// The end of a run: its time, its medal, where it is kept, and what comes next.
#include <algorithm>

#include "engine/object/Runtime.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/BestRuns.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/client/session/levels/RunUploadController.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/DialogController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/LevelFinishedUI.h"
#include "src/features/match/RunHistory.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchPages.h"
#include "src/features/match/online/RunReports.h"
#include "src/features/match/online/Spectating.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

constexpr float FINISH_TIME_SCALE = 0.2f;  // the last moment is worth a look
constexpr float FINISH_BLUR_RATE = 10;

// The very first screen may be the one that can't be opened.
void ShowSomething() {
    if (!Screens::Instance().CurrentScreen()) Screens::Instance().OpenMenu();
}

LocalRunList& RunsOf(const LevelData& level) {
    return LocalData::Instance().GetLocalRunList(level.id, level.version);
}

const LocalGameSettings& Settings() { return LocalData::Instance().settings.game; }

// What still has to be sent stays, and so does what the player may want to see now.
void LimitRuns(RecordList<LocalRun>& runs, const LocalRun& newest, const ReplayGhost* ghost) {
    auto isNeeded = [&](const LocalRun& run) {
        return run.uploadState == LocalRunUploadState::PENDING ||
               run.uploadState == LocalRunUploadState::FAILED ||
               (!newest.raceId.empty() && run.raceId == newest.raceId) ||
               (ghost && ghost->runData->id == run.id);
    };
    LimitRunHistory(runs, Settings().maxLocalRunHistorySize, "local runs", isNeeded);
}

// Keeps the run's time where it beats the best one.
void Improve(std::optional<RunTimeData>& best, const LocalRun& run) {
    if (!best || run.time < best->time) best = RunTimeData(run);
}

}

// --- What a run is compared with --------------------------------------------------------------------------

void GameScreen::UpdateBestRun() {
    const Context& context = *Context::Instance();
    BestRun = context.origin == ContextOrigin::EDITOR
                  ? BestRuns::FindAuthorRun(LevelData->id)
                  : BestRuns::Find(LevelData->id, LevelData->version,
                                   MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE);
    ContextBestRun = BestRun;
    if (MatchSession::Mode() != GameMode::RACE && MatchSession::Mode() != GameMode::TEAM_RACE) return;
    const std::string raceId = RunUploadController::GetRaceId(context);
    const auto best = raceId.empty() ? nullptr : RunsOf(*LevelData).GetBestRaceLocalRun(raceId);
    ContextBestRun = best ? std::optional(RunTimeData(*best)) : std::nullopt;
}

// Another device of the player may have seen a better one.
void GameScreen::FetchUserRuns() {
    const bool isTeam = MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE;
    DataController& data = DataController::Instance();
    // Only so that it is known when a run is to be sent.
    if (!isTeam)
        data.FetchSeasonUserRun(LevelData->id, LevelData->version, data.SeasonNumber(), [](auto, auto) {});
    BestRuns::Fetch(LevelData->id, LevelData->version, isTeam, [this] {
        if (!IsOpen()) return;
        UpdateBestRun();
        if (auto* display = Dialogs::FindOpen<GameUI>()) display->UpdateBestRunUI();
    });
}

// --- The finish -------------------------------------------------------------------------------------------

void GameScreen::OnGameEnding() {
    Log::Info("game ended time=" + std::to_string(game->time) +
              " replaySize=" + std::to_string(ReplaySize()));
    GetClock().SetTimeScale(FINISH_TIME_SCALE * game->timeScale);
    gameCamera->StopFollow();
    gameCamera->SetBlurRefreshRate(FINISH_BLUR_RATE);
    // The runner comes to the middle, and the confetti with them.
    if (Character && !game->cinematic) gameCamera->PanToPosition(Character->pos, Game::ENDING_DURATION);
    LocalRun = std::make_shared<Brastel::LocalRun>();
    LocalRun->levelId = LevelData->id;
    LocalRun->levelVersion = LevelData->version;
    LocalRun->time = game->GetTimeMillis();
    if (Character) *LocalRun->lapTimes = Character->lapTimes;

    if (Context::Instance()->origin == ContextOrigin::EDITOR) return FileAuthorRun();
    if (IsTutorial()) {
        const int done = GetCatalogues().levels.GetTutorialLevelIndex(LevelData->id) + 1;
        return SetTutorialLevelsComplete(
            std::max(DataController::Instance().User->tutorial.levelsComplete, done));
    }
    match->runs->Tell(LocalRun);
    FileRun();
}

// Who tests an own level sets its time: the best one counts.
void GameScreen::FileAuthorRun() {
    LocalData& data = LocalData::Instance();
    LocalLevelList& levels = data.GetLocalLevelList();
    if (auto* found = FindBy(levels.localLevels, &LocalLevel::id, LevelData->id)) {
        LocalLevel& level = **found;
        level.updateDate = DateTime::Now();
        if (level.authorRunId.empty() || LocalRun->time < level.authorTime) {
            level.authorRunId = LocalRun->id;
            level.authorTime = LevelData->authorTime = LocalRun->time;
            level.authorLapTimes.ShareWith(LocalRun->lapTimes);
            LevelData->authorLapTimes.ShareWith(LocalRun->lapTimes);
        }
        levels.Save();
    }
    LocalRunList& runs = data.GetEditorRunList(LevelData->id);
    runs.localRuns.push_back(LocalRun);
    runs.Save(true);
}

void GameScreen::FileRun() {
    LocalRunList& runs = RunsOf(*LevelData);
    if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE) {
        runs.localTeamSurvivalRuns.push_back(LocalRun);
        LimitRuns(runs.localTeamSurvivalRuns, *LocalRun, PracticeGhost.get());
        return runs.Save(false);  // the team's time is that of its last one
    }
    const MedalType medal = LevelData->GetMedalType(LocalRun->time);
    NewMedalType = std::max(PrevMedalType, medal);
    if (medal > PrevMedalType && medal != MedalType::CHAMPION) {  // champions are found by the server
        LocalProgress& progress = LocalData::Instance().GetLocalProgress();
        progress.pendingLevelProgresses[LevelData->id][LevelData->version].medalType = medal;
        progress.Save();
    }
    runs.localRuns.push_back(LocalRun);
    LimitRuns(runs.localRuns, *LocalRun, PracticeGhost.get());
    Improve(runs.bestRun, *LocalRun);
    runs.Save(false);
}

// The whole team has the time of its last one, also who didn't get there.
void GameScreen::FileTeamSurvivalRun() {
    const Context& context = *Context::Instance();
    const TeamSurvivalRace& race = *context.teamSurvivalRace;
    LocalRunList& runs = RunsOf(*LevelData);
    if (!LocalRun) {
        LocalRun = std::make_shared<Brastel::LocalRun>();
        LocalRun->id = TeamSurvivalRun::GetReplayId(race.id, context.playerId);
        LocalRun->levelId = LevelData->id;
        LocalRun->levelVersion = LevelData->version;
        LocalRun->teamSurvivalRaceId = race.id;
        if (Character) *LocalRun->lapTimes = Character->lapTimes;
        runs.localTeamSurvivalRuns.push_back(LocalRun);
        LimitRuns(runs.localTeamSurvivalRuns, *LocalRun, nullptr);
    }
    LocalRun->time = race.time;
    if (!race.bestTime) LocalRun->uploadState = LocalRunUploadState::SKIPPED;
    Improve(runs.bestTeamSurvivalRun, *LocalRun);
    runs.Save(false);
}

// Gives up nothing that the player wants to keep; null when there is nothing to keep.
std::shared_ptr<LocalRun> GameScreen::FileUnfinishedRun() {
    const bool isRecorded = recording && recording->IsOn();
    if (!Settings().saveUnfinishedRuns || game->time <= 0 || !isRecorded) return nullptr;
    const bool isTest = Context::Instance()->origin == ContextOrigin::EDITOR;
    LocalRunList& runs = isTest ? LocalData::Instance().GetEditorRunList(LevelData->id) : RunsOf(*LevelData);
    auto run = std::make_shared<Brastel::LocalRun>();
    run->levelId = LevelData->id;
    run->levelVersion = LevelData->version;
    run->time = game->GetTimeMillis();
    run->uploadState = LocalRunUploadState::SKIPPED;
    runs.unfinishedLocalRuns.push_back(run);
    LimitRunHistory(runs.unfinishedLocalRuns, Settings().maxUnfinishedLocalRunHistorySize,
                    "unfinished local runs");
    runs.Save(isTest);
    return run;
}

// --- After it ---------------------------------------------------------------------------------------------

void GameScreen::OnGameEnded() {
    GetClock().SetTimeScale(1);
    gameCamera->SetBlurRefreshRate(0);
    FinalizeRun(RunEnd::FINISHED_OR_RESTARTED);
    gameRenderer->ResetOnGameEnded();
    for (const auto& [playerId, ghost] : match->ghosts->All) ghost.characterView->ResetOnGameEnded();
    if (IsTutorial() && Context::Instance()->origin != ContextOrigin::EDITOR) {
        Run(OpenNextTutorial());
    } else {
        ShowAttempt();
    }
}

// How it went, and the way to the next one.
void GameScreen::ShowAttempt() {
    if (MatchSession::Mode() == GameMode::ROUNDS_RACE) return match->spectating->WatchOthers();
    CloseMatchPages();
    // The others of the team are still on their way: whoever waits for them can leave.
    if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE)
        return Dialogs::Get<GameUI>().ShowWaitingForTeam();
    Dialogs::Get<GameUI>().Close();
    switch (MatchSession::Mode()) {
        case GameMode::PRACTICE:
            return Dialogs::Get<LevelFinishedUI>().Open(*this);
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

// --- Lessons ----------------------------------------------------------------------------------------------

void GameScreen::SetTutorialLevelsComplete(int count) {
    UserTutorial& tutorial = DataController::Instance().User->tutorial;
    tutorial.levelsComplete = count;
    std::string event = Analytics::EVENT_TUTORIAL_LEVEL_COMPLETE;
    Analytics::LogEvent(event.replace(event.find("{0}"), 3, std::to_string(count)));
    if (count == int(GetCatalogues().levels.tutorialLevels.size())) {
        tutorial.complete = true;
        Analytics::LogEvent(Analytics::EVENT_TUTORIAL_COMPLETE);
    }
    UserService::UpdateTutorial(tutorial);
}

Routine GameScreen::OpenNextTutorial() {
    co_await NextFrame();
    const StockLevels& levels = GetCatalogues().levels;
    const size_t next = size_t(levels.GetTutorialLevelIndex(LevelData->id)) + 1;
    if (next < levels.tutorialLevels.size()) {
        Play(levels.tutorialLevels[next], Context::Instance()->origin);
    } else {
        auto goOn = [this](bool) {
            if (IsOpen()) Screens::Instance().OpenMenu();
        };
        DialogController::Instance().Open(Localization::Get("tutorial_end"), goOn, false, false);
    }
}

void GameScreen::SkipTutorial() {
    SetTutorialLevelsComplete(int(GetCatalogues().levels.tutorialLevels.size()));
    LocalData::Instance().tutorialSkipped = true;
    LocalData::Save();
    Screens::Instance().OpenMenu();
}

void GameScreen::Play(const StockLevel& stockLevel, ContextOrigin origin) {
    auto open = [=, contextId = Context::Instance()->id](LevelLoaderResult result,
                                                         std::shared_ptr<Brastel::LevelData> level,
                                                         std::exception_ptr exception) {
        if (Context::Instance()->id != contextId) return;  // the player has gone elsewhere meanwhile
        if (!level) return ErrorHandler::HandleLevelLoaderError(result, exception, ShowSomething);
        level->UpdateLevelInfo(stockLevel);
        Screens::Instance().OpenGame(std::move(level),
                                     Context::ForPractice(origin, stockLevel.id, stockLevel.version));
    };
    LevelLoaderController::Instance().LoadLevel(stockLevel.id, stockLevel.version, open);
}

}
