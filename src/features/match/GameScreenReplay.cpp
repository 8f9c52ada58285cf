// The recording of each run, from its first step to the file, and what is sent of it.
#include <limits>

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/levels/RunUploadController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

// --- Recording --------------------------------------------------------------------------------------------

void GameScreen::InitializeReplay() {
    replay = nullptr;
    bases = nullptr;
    if (LevelData->disableReplays) return;
    replay = std::make_unique<Replay>(*game);
    bases = std::make_unique<BaseGameStates>(*game);
}

int64_t GameScreen::ReplaySize() const { return replay ? replay->Size : 0; }

bool GameScreen::ShouldRecordReplay() const {
    return replay && !tutorialController->Enabled && match->IsPlayer();
}

void GameScreen::StartReplay() {
    if (!ShouldRecordReplay()) return;
    TryToRecord([this] {
        replay->Reset();
        replay->StartRecord(Replay::VERSION);
        replay->RecordFrame(replayTime = 0, bases->baseGameState);
    });
}

void GameScreen::RecordReplayFrame(float dt) {
    if (!replay || replay->State != ReplayState::RECORDING) return;
    TryToRecord([&] { replay->RecordFrame(replayTime += double(dt), bases->baseGameState); });
    if (replay->Size <= DataController::Instance().ServerConstants->maxReplaySize) return;
    replay->Reset();
    ShowToast("replay_too_long");
}

// The run goes on without a recording.
void GameScreen::TryToRecord(const std::function<void()>& work) {
    try {
        work();
    } catch (...) {
        Log::Error("recording a replay failed: " + Log::CurrentException());
        ToastController::Instance().Show(Localization::Get("replay_error"), std::current_exception());
        replay->ResetState();
    }
}

// --- What is kept -----------------------------------------------------------------------------------------

namespace {

bool IsFromEditor(const Context& context) { return context.origin == ContextOrigin::EDITOR; }

LocalRunList& ListOf(const Context& context, const LocalRun& run) {
    LocalData& data = LocalData::Instance();
    return IsFromEditor(context) ? data.GetEditorRunList(run.levelId)
                                 : data.GetLocalRunList(run.levelId, run.levelVersion);
}

std::string ReplayPathOf(const Context& context, const LocalRun& run) {
    return IsFromEditor(context) ? ReplayFolders::GetEditorFilePath(run.levelId, run.id)
                                 : ReplayFolders::GetLocalFilePath(run.levelId, run.levelVersion, run.id);
}

void UploadRun(const std::shared_ptr<Context>& context, const std::shared_ptr<LevelData>& level,
               const std::shared_ptr<LocalRun>& run) {
    if (IsFromEditor(*context)) return;
    auto& uploads = RunUploadController::Instance();
    uploads.UploadRun(*context, run, false, [=, &uploads](bool) {
        if (context->dailyLevel) uploads.CheckRunRewards(*level, *run);
    });
}

// The best run of a race is sent in any case, so that the others can watch it, also one that wasn't worth
// sending for itself.
void UploadBestOfRace(const Context& context, const std::string& levelId, int32_t levelVersion) {
    const std::string raceId = RunUploadController::GetRaceId(context);
    if (raceId.empty()) return;
    auto best = LocalData::Instance().GetLocalRunList(levelId, levelVersion).GetBestRaceLocalRun(raceId);
    if (!best) return;
    if (best->uploadState == LocalRunUploadState::SUCCESS) {
        return Log::Info("skip race run upload uploadState=SUCCESS");
    }
    if (best->uploadState == LocalRunUploadState::SKIPPED) best->uploadState = LocalRunUploadState::PENDING;
    RunUploadController::Instance().UploadRun(context, best, true);
}

}

// Another run, another game and even another screen may have begun when the file is written: what is needed
// then is taken along.
void GameScreen::FinalizeRun(RunEnd end) {
    if (tutorialController->Enabled) return;
    if (!ShouldRecordReplay()) {
        if (replay && replay->State == ReplayState::RECORDING) replay->Reset();
        return;
    }
    const std::shared_ptr<Context> context = Context::Instance();
    const bool isTeamOver = context->teamSurvivalRace && end != RunEnd::FINISHED_OR_RESTARTED;
    const bool isTeamWon = isTeamOver && context->teamSurvivalRace->state == TeamSurvivalRaceState::ENDED;
    const bool isUnsent = LocalRun && LocalRun->uploadState == LocalRunUploadState::PENDING;
    const bool isTeamRun = isTeamWon && (end == RunEnd::TEAM_SURVIVAL_RACE_OVER || isUnsent);
    if (isTeamRun) FileTeamSurvivalRun();
    if (isTeamOver && !isTeamWon && LocalRun) {  // nobody will ask for its replay
        LocalRun->uploadState = LocalRunUploadState::SKIPPED;
        ListOf(*context, *LocalRun).Save(false);
    }
    // Once each. The server takes replays of a team only when it has survived.
    const bool isSent = LocalRun && std::exchange(sentRun, LocalRun) != LocalRun &&
                        MatchSession::Mode() != GameMode::TEAM_SURVIVAL_RACE;

    std::shared_ptr<Brastel::LocalRun> run = LocalRun ? LocalRun : FileUnfinishedRun();
    const bool isKept = bool(run);
    if (!run) {
        run = std::make_shared<Brastel::LocalRun>();
        run->levelId = LevelData->id;
        run->levelVersion = LevelData->version;
    }
    std::shared_ptr<BotRunUploadData> botRun;
    if (end != RunEnd::LEFT) botRun = autoruns->TakeBotRun(run);

    auto goOn = [=, level = LevelData, autoruns = autoruns] {
        if (isSent) UploadRun(context, level, run);
        if (isTeamRun) RunUploadController::Instance().UploadTeamSurvivalReplay(run);
        if (end == RunEnd::RACE_OVER) UploadBestOfRace(*context, level->id, level->version);
        if (botRun && autoruns) autoruns->OfferBotRun(botRun);
    };
    if ((isKept || botRun) && replay->State == ReplayState::RECORDING) {
        SaveReplay(run, goOn);
    } else {
        goOn();
    }
}

void GameScreen::SaveReplay(std::shared_ptr<Brastel::LocalRun> run, std::function<void()> callback) {
    const std::shared_ptr<Context> context = Context::Instance();
    const std::string path = ReplayPathOf(*context, *run);
    auto saved = [=](const std::optional<NoResult>& result, std::exception_ptr error) {
        if (result) {
            Log::Info("saved replay to " + path);
            run->replayPath = path;
            ListOf(*context, *run).Save(IsFromEditor(*context));
        } else {
            Log::Error("saving the replay failed: " + path);
            ToastController::Instance().Show(Localization::Get("save_replay_error"), error);
        }
        callback();
    };
    TaskRunner::Instance().Run<NoResult>(replay->EndRecordAsync(path), std::numeric_limits<float>::infinity(),
                                         saved);
}

}
