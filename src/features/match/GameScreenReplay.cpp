// What becomes of a run: which recordings are kept, and what is sent.
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/levels/RunUploadController.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

bool GameScreen::ShouldRecordReplay() const {
    return recording && !tutorialController->Enabled && match->IsPlayer();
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
        if (recording) recording->Drop();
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
    if ((isKept || botRun) && recording->IsOn()) {
        SaveReplay(run, goOn);
    } else {
        goOn();
    }
}

void GameScreen::SaveReplay(std::shared_ptr<Brastel::LocalRun> run, std::function<void()> callback) {
    const std::shared_ptr<Context> context = Context::Instance();
    const std::string path = ReplayPathOf(*context, *run);
    recording->Save(path, [=](std::shared_ptr<const Bytes> unsaved) {
        run->unsavedReplay = unsaved;
        if (!unsaved) {
            run->replayPath = path;
            ListOf(*context, *run).Save(IsFromEditor(*context));
        }
        callback();
    });
}

}
