/*
 * Follows the player's runs on a level from the opening to the upload. LevelOpened and LevelBuilt
 * set up the comparison times and the recording, Prepare and Begin start a run, Finish files its
 * time, and Finalize saves the replay and then sends what is due. `LocalRun` is the run that has
 * reached its end, null until then, and much of the code decides by it. Runs from the editor go to
 * a list of their own and aren't uploaded. Saving ends in a callback, so the later steps work on
 * captured values instead of members.
 */
#include "src/features/match/LevelRuns.h"

#include <algorithm>

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/render/ReplayGhost.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/levels/AuthorRuns.h"
#include "src/client/session/levels/BestRuns.h"
#include "src/client/session/levels/RunUploadController.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/PracticeGhost.h"
#include "src/features/match/RunHistory.h"
#include "src/features/match/RunRecording.h"
#include "src/features/match/TutorialController.h"
#include "src/features/match/bots/AutorunController.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/RunReports.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/CourseHash.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/records/levels/BotRunUploadData.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

namespace {

const LocalGameSettings& Settings() { return LocalData::Instance().settings.game; }

// What still has to be sent stays, and so does what the player may want to see now.
void LimitRuns(RecordList<LocalRun>& runs, const LocalRun& newest, const ReplayGhost* ghost) {
    auto isNeeded = [&](const LocalRun& run) {
        // Runs of the newest one's race stay as well, so that UploadBestOfRace can still find the
        // best of them. An empty race id matches nothing, or all runs outside races would be kept.
        return run.uploadState == LocalRunUploadState::PENDING ||
               run.uploadState == LocalRunUploadState::FAILED ||
               (!newest.raceId.empty() && run.raceId == newest.raceId) ||
               (ghost && ghost->runData->id == run.id);
    };
    LimitRunHistory(runs, Settings().maxLocalRunHistorySize, "local runs", isNeeded);
}

// Keeps the run's time where it beats the best one.
void Improve(std::optional<RunTimeData>& best, const LocalRun& run) {
    // An equal time leaves the earlier run in place.
    if (!best || run.time < best->time) best = RunTimeData(run);
}

bool IsFromEditor(const Context& context) { return context.origin == ContextOrigin::EDITOR; }

LocalRunList& ListOf(const Context& context, const std::string& levelId, int32_t levelVersion) {
    LocalData& data = LocalData::Instance();
    // Editor runs are listed by level id alone, the others by id and version.
    return IsFromEditor(context) ? data.GetEditorRunList(levelId)
                                 : data.GetLocalRunList(levelId, levelVersion);
}

std::string ReplayPathOf(const Context& context, const LocalRun& run) {
    return IsFromEditor(context) ? ReplayFolders::GetEditorFilePath(run.levelId, run.id)
                                 : ReplayFolders::GetLocalFilePath(run.levelId, run.levelVersion, run.id);
}

void UploadRun(
    const std::shared_ptr<Context>& context, const std::shared_ptr<LevelData>& level,
    const std::shared_ptr<LocalRun>& run) {
    if (IsFromEditor(*context)) return;
    auto& uploads = RunUploadController::Instance();
    // The callback holds the shared pointers by value, so context, level and run outlive a change
    // of screen. Only the controller, a single instance, is captured by reference.
    uploads.UploadRun(*context, run, false, [=, &uploads](bool) {
        if (context->dailyLevel) uploads.CheckRunRewards(*level, *run);
    });
}

// The best run of a race is sent in any case, so that the others can watch it, also one that wasn't worth
// sending for itself.
void UploadBestOfRace(const Context& context, const std::string& levelId, int32_t levelVersion) {
    const std::string raceId = RunUploadController::GetRaceId(context);
    // No race id means that this game isn't a race whose runs are shared.
    if (raceId.empty()) return;
    auto best = LocalData::Instance().GetLocalRunList(levelId, levelVersion).GetBestRaceLocalRun(raceId);
    if (!best) return;
    if (best->uploadState == LocalRunUploadState::SUCCESS) {
        return Log::Info("skip race run upload uploadState=SUCCESS");
    }
    // SKIPPED is the state of a run that wasn't worth sending for itself; it has to be pending
    // again before it is handed over.
    if (best->uploadState == LocalRunUploadState::SKIPPED) best->uploadState = LocalRunUploadState::PENDING;
    RunUploadController::Instance().UploadRun(context, best, true);
}

}

LocalRunList& LevelRuns::List() const {
    return ListOf(*Context::Instance(), screen.LevelData->id, screen.LevelData->version);
}

std::shared_ptr<LocalRun> LevelRuns::MakeRun() const {
    auto run = std::make_shared<Brastel::LocalRun>();
    run->levelId = screen.LevelData->id;
    run->levelVersion = screen.LevelData->version;
    return run;
}

LevelRuns::LevelRuns(GameScreen& screen) : screen(screen) {}
LevelRuns::~LevelRuns() = default;

void LevelRuns::LevelOpened() {
    // Has to be known before UpdateBestRun, which looks up the author's run by this hash.
    if (Context::Instance()->origin == ContextOrigin::EDITOR) courseHash = GetCourseHash(*screen.LevelData);
    UpdateBestRun();
    if (Context::Instance()->origin != ContextOrigin::EDITOR && !screen.IsTutorial()) FetchUserRuns();
}

void LevelRuns::LevelBuilt() {
    // Stays null on levels without replays, which is why the other methods check `recording`
    // before they use it.
    if (!screen.LevelData->disableReplays) recording = std::make_unique<RunRecording>(*screen.game);
}

void LevelRuns::Prepare() {
    LocalRun = nullptr;
    // Fixed at the start: a run begun with an autorun counts as helped to its end.
    IsHelped = bool(screen.autoruns->Autorun);
    UpdateBestRun();
    // Both medals start out equal, and File raises `NewMedalType` when the run earns a better one.
    PrevMedalType = NewMedalType = Session().GetLevelMedal(screen.LevelData->id, screen.LevelData->version);
}

bool LevelRuns::ShouldRecord() const {
    // `recording` comes first, so levels without replays stop here; neither tutorials nor
    // spectators are recorded.
    return recording && !screen.tutorialController->Enabled && screen.match->IsPlayer();
}

int64_t LevelRuns::ReplaySize() const { return recording ? recording->Size() : 0; }

void LevelRuns::Begin() {
    if (ShouldRecord()) recording->Begin();
}

void LevelRuns::ResetState() {
    recording = nullptr;
    LocalRun = nullptr;
    BestRun.reset();
    ContextBestRun.reset();
}

// --- What a run is compared with --------------------------------------------------------------------------

void LevelRuns::UpdateBestRun() {
    const Context& context = *Context::Instance();
    BestRun = context.origin == ContextOrigin::EDITOR
                  ? BestRuns::FindAuthorRun(screen.LevelData->id, courseHash)
                  : BestRuns::Find(
                        screen.LevelData->id, screen.LevelData->version,
                        MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE);
    // Outside races the two are the same. In a race `ContextBestRun` is the best of that race
    // alone: with 30 s as the best ever and no run in this race yet, `BestRun` stays at 30 s and
    // `ContextBestRun` is empty.
    ContextBestRun = BestRun;
    if (MatchSession::Mode() != GameMode::RACE && MatchSession::Mode() != GameMode::TEAM_RACE) return;
    const std::string raceId = RunUploadController::GetRaceId(context);
    const auto best = raceId.empty() ? nullptr : List().GetBestRaceLocalRun(raceId);
    ContextBestRun = best ? std::optional(RunTimeData(*best)) : std::nullopt;
}

// Another device of the player may have seen a better one.
void LevelRuns::FetchUserRuns() {
    const bool isTeam = MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE;
    DataController& data = Session();
    // Only so that it is known when a run is to be sent.
    if (!isTeam)
        data.FetchSeasonUserRun(
            screen.LevelData->id, screen.LevelData->version, data.SeasonNumber(), [](auto, auto) {});
    BestRuns::Fetch(screen.LevelData->id, screen.LevelData->version, isTeam, [this] {
        // The answer may come after the screen has closed, so this is checked before anything is
        // updated.
        if (!screen.IsOpen() || LocalRun) return;  // a run that is over isn't compared with itself
        UpdateBestRun();
        if (auto* display = Dialogs::FindOpen<GameUI>()) display->UpdateBestRunUI();
    });
}

// --- The goal ---------------------------------------------------------------------------------------------

void LevelRuns::Finish() {
    LocalRun = MakeRun();
    LocalRun->time = screen.game->GetTimeMillis();
    if (screen.Character) *LocalRun->lapTimes = screen.Character->lapTimes;
    // A helped run keeps its time in `LocalRun` for display, but is neither filed nor reported.
    if (IsHelped) return ShowToast("helped_run");
    if (Context::Instance()->origin == ContextOrigin::EDITOR) return FileAuthorRun();
    if (screen.IsTutorial()) return;
    screen.match->runs->Tell(LocalRun);
    File();
}

// Who tests an own level sets its time: the best one on the level as it is now.
void LevelRuns::FileAuthorRun() {
    LocalRun->courseHash = courseHash;
    LocalLevelList& levels = LocalData::Instance().GetLocalLevelList();
    // A level missing from the local list gets no author time, yet the run is still filed below.
    if (auto* found = FindBy(levels.localLevels, &LocalLevel::id, screen.LevelData->id)) {
        LocalLevel& level = **found;
        level.updateDate = DateTime::Now();
        // The replay of the last one may still be on its way to the file.
        const bool isUnrecorded =
            AuthorRuns::IsUnrecorded(level, *screen.LevelData) && AuthorRuns::Find(level) != recordedRun;
        // Besides a faster time, a missing, unrecorded or outdated author run is reason enough. If
        // the course has changed since a 20 s run, a new one of 25 s replaces it.
        if (level.authorRunId.empty() || LocalRun->time < level.authorTime || isUnrecorded ||
            AuthorRuns::IsOutdated(level, courseHash)) {
            AuthorRuns::Set(level, LocalRun.get());
            screen.LevelData->UpdateLevelProperties(level);
        }
        levels.Save();
    }
    LocalRunList& runs = List();
    runs.localRuns.push_back(LocalRun);
    runs.Save(true);
}

void LevelRuns::File() {
    LocalRunList& runs = List();
    if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE) {
        runs.localTeamSurvivalRuns.push_back(LocalRun);
        LimitRuns(runs.localTeamSurvivalRuns, *LocalRun, screen.PracticeGhost.get());
        return runs.Save(false);  // the team's time is that of its last one
    }
    const MedalType medal = screen.LevelData->GetMedalType(LocalRun->time);
    // A worse run doesn't lower the medal. This and the next comparison rely on the values of
    // MedalType rising with their worth.
    NewMedalType = std::max(PrevMedalType, medal);
    if (medal > PrevMedalType && medal != MedalType::CHAMPION) {  // champions are found by the server
        LocalProgress& progress = LocalData::Instance().GetLocalProgress();
        // Noted as pending progress and saved at once, so that the new medal isn't lost if the
        // program ends.
        progress.pendingLevelProgresses[screen.LevelData->id][screen.LevelData->version].medalType = medal;
        progress.Save();
    }
    runs.localRuns.push_back(LocalRun);
    LimitRuns(runs.localRuns, *LocalRun, screen.PracticeGhost.get());
    // The list's best is saved with the list, while `BestRun` is the one the display compares
    // with; both have to be raised.
    Improve(runs.bestRun, *LocalRun);
    Improve(BestRun, *LocalRun);
    runs.Save(false);
}

// The whole team has the time of its last one, also who didn't get there.
void LevelRuns::FileTeamSurvivalRun() {
    const Context& context = *Context::Instance();
    const TeamSurvivalRace& race = *context.teamSurvivalRace;
    LocalRunList& runs = List();
    // The player didn't reach the goal, so Finish made no run. One is made up here, with an id
    // built from the race and the player.
    if (!LocalRun) {
        LocalRun = MakeRun();
        LocalRun->id = TeamSurvivalRun::GetReplayId(race.id, context.playerId);
        LocalRun->teamSurvivalRaceId = race.id;
        if (screen.Character) *LocalRun->lapTimes = screen.Character->lapTimes;
        runs.localTeamSurvivalRuns.push_back(LocalRun);
        LimitRuns(runs.localTeamSurvivalRuns, *LocalRun, nullptr);
    }
    // Replaces the player's own time, and has to happen before Improve compares it.
    LocalRun->time = race.time;
    // Without a best time in the race the run is marked as not to be sent.
    if (!race.bestTime) LocalRun->uploadState = LocalRunUploadState::SKIPPED;
    Improve(runs.bestTeamSurvivalRun, *LocalRun);
    Improve(BestRun, *LocalRun);
    runs.Save(false);
}

// Gives up nothing that the player wants to keep; null when there is nothing to keep.
std::shared_ptr<LocalRun> LevelRuns::FileUnfinishedRun() {
    const bool isRecorded = recording && recording->IsOn();
    // Nothing is kept if the setting is off, the clock hasn't started or no recording is on.
    if (!Settings().saveUnfinishedRuns || screen.game->time <= 0 || !isRecorded) return nullptr;
    const bool isTest = Context::Instance()->origin == ContextOrigin::EDITOR;
    LocalRunList& runs = List();
    const auto run = MakeRun();
    run->time = screen.game->GetTimeMillis();
    // An unfinished run isn't meant for upload, so it must not look pending.
    run->uploadState = LocalRunUploadState::SKIPPED;
    runs.unfinishedLocalRuns.push_back(run);
    LimitRunHistory(
        runs.unfinishedLocalRuns, Settings().maxUnfinishedLocalRunHistorySize, "unfinished local runs");
    runs.Save(isTest);
    return run;
}

// --- What is kept and sent --------------------------------------------------------------------------------

// Another run, another game and even another screen may have begun when the file is written: what is needed
// then is taken along.
void LevelRuns::Finalize(RunEnd end) {
    if (screen.tutorialController->Enabled) return;
    if (!ShouldRecord()) {
        // What was recorded so far has no use if this run isn't to be kept.
        if (recording) recording->Drop();
        return;
    }
    const std::shared_ptr<Context> context = Context::Instance();
    // FINISHED_OR_RESTARTED is about a single run; every other end closes the team's race for this
    // player.
    const bool isTeamOver = context->teamSurvivalRace && end != RunEnd::FINISHED_OR_RESTARTED;
    const bool isTeamWon = isTeamOver && context->teamSurvivalRace->state == TeamSurvivalRaceState::ENDED;
    // Read before FileTeamSurvivalRun, which may change the upload state.
    const bool isUnsent = LocalRun && LocalRun->uploadState == LocalRunUploadState::PENDING;
    // When the race itself is over the team's run is filed in any case. On the other ends it is
    // filed only if a run is still waiting to be sent.
    const bool isTeamRun = isTeamWon && (end == RunEnd::TEAM_SURVIVAL_RACE_OVER || isUnsent);
    if (isTeamRun) FileTeamSurvivalRun();
    if (isTeamOver && !isTeamWon && LocalRun) {  // nobody will ask for its replay
        LocalRun->uploadState = LocalRunUploadState::SKIPPED;
        List().Save(false);
    }
    // Once each. The server takes replays of a team only when it has survived.
    const bool isSent = LocalRun && !IsHelped && std::exchange(sentRun, LocalRun) != LocalRun &&
                        MatchSession::Mode() != GameMode::TEAM_SURVIVAL_RACE;

    // Reads as (LocalRun || IsHelped) ? LocalRun : FileUnfinishedRun(). A helped run that didn't
    // finish therefore stays null instead of being filed as unfinished.
    std::shared_ptr<Brastel::LocalRun> run = LocalRun || IsHelped ? LocalRun : FileUnfinishedRun();
    const bool isKept = run && !IsHelped;
    // A stand-by that isn't put in any list; it gives the bot run and the replay's path a level
    // and an id. `isKept` was settled before, so it doesn't count as kept.
    if (!run) run = MakeRun();
    std::shared_ptr<BotRunUploadData> botRun;
    if (end != RunEnd::LEFT) botRun = screen.autoruns->TakeBotRun(run);

    // Runs after the replay is saved, or at once if there is nothing to save. It captures copies
    // and no `this`, since this object may be busy with another run or gone by then.
    auto goOn = [=, level = screen.LevelData, autoruns = screen.autoruns] {
        if (isSent) UploadRun(context, level, run);
        if (isTeamRun) RunUploadController::Instance().UploadTeamSurvivalReplay(run);
        if (end == RunEnd::RACE_OVER) UploadBestOfRace(*context, level->id, level->version);
        if (botRun && autoruns) autoruns->OfferBotRun(botRun);
    };
    if ((isKept || botRun) && recording->IsOn()) {
        // Takes `LocalRun` and not `run`: for an unfinished run this is null, so KeepUnsent will
        // pass it over.
        if (isKept) recordedRun = LocalRun;
        SaveReplay(run, goOn);
    } else {
        goOn();
    }
}

void LevelRuns::SaveReplay(std::shared_ptr<Brastel::LocalRun> run, std::function<void()> callback) {
    const std::shared_ptr<Context> context = Context::Instance();
    // Worked out now, from the context of this run, because the current one may differ when the
    // file is done.
    const std::string path = ReplayPathOf(*context, *run);
    recording->Save(path, [=](std::shared_ptr<const Bytes> unsaved) {
        // If bytes come back, the file wasn't written: the run holds them in memory and has no
        // path. Otherwise the path is set and the list saved again, as it was first saved without
        // it.
        run->unsavedReplay = unsaved;
        run->replayPath = unsaved ? "" : path;
        if (!unsaved) ListOf(*context, run->levelId, run->levelVersion).Save(IsFromEditor(*context));
        // Called in both cases and only now, so that the upload finds either the path or the
        // bytes.
        callback();
    });
}

void LevelRuns::KeepUnsent() {
    // A finished run whose recording is still on hasn't been through saving yet, so that is done
    // first; it also sets `recordedRun` for the check below.
    if (LocalRun && recording && recording->IsOn()) Finalize(RunEnd::FINISHED_OR_RESTARTED);
    if (!recordedRun || recordedRun->uploadState != LocalRunUploadState::PENDING) return;
    Brastel::LocalRun& run = *recordedRun;
    LocalData& data = LocalData::Instance();
    LocalRunList& list = data.GetLocalRunList(run.levelId, run.levelVersion);
    if (!Contains(list.localRuns, recordedRun)) return;  // of an editor or a team
    // Its file is written in the background, which the end of the program waits for.
    if (!run.unsavedReplay)
        run.replayPath = ReplayFolders::GetLocalFilePath(run.levelId, run.levelVersion, run.id);
    list.Save(false);
    // One id per level and version: a later unsent run takes the place of an earlier one. The list
    // is saved before this note, so the id refers to a run already on file.
    data.GetLocalProgress().unsentRuns[run.levelId][run.levelVersion] = run.id;
    data.GetLocalProgress().Save();
}

}
