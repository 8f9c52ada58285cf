/*
 * Sends finished runs and team survival replays to the backend and merges the answers into the
 * session and the local data. UploadRun compares a run with the player's bests, packs its replay
 * and sends it with any pending medal; on success TakeOver updates runs, medals, rewards and
 * ranked points, in that order. SendUnsentRuns feeds runs left from an earlier session through the
 * same path. The upload state of the local run records each outcome, and a skipped run isn't sent
 * again.
 */
#include "src/client/session/levels/RunUploadController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/NumberText.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/client/ui/popups/TopPopupController.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/economy/Reward.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(RunUploadController)

struct RunUploadController::Answer {
    std::shared_ptr<Brastel::Run> run;
    std::vector<Reward> rewards;
    MedalType rewardedMedal{};
    std::shared_ptr<UserRankedLevel> rankedLevel;  // null: it earned no speed points
    int32_t speedPoints = 0, rankedPosition = 0;
};

namespace {

// What players report when a run couldn't be sent.
enum FailureCode { UNREADABLE_REPLAY = 1, TEAM_REPLAY_REFUSED = 3, RUN_REFUSED = 4 };

void SetUploadState(LocalRun& run, LocalRunUploadState state) {
    run.uploadState = state;
    // Saves the list of the run's level and version, so a change of state outlasts the program.
    LocalData::Instance().GetLocalRunList(run.levelId, run.levelVersion).Save(false);
}

void ShowError(const char* key, FailureCode code, const std::string& detail) {
    ToastController::Instance().Show(Localization::Get(key, int(code)), detail);
}

// The time isn't at fault: another try would end the same way.
bool IsFinal(RunServiceResult result) {
    using enum RunServiceResult;
    return result == SEASON_ENDED || result == LEVEL_NOT_FOUND || result == USER_BANNED ||
           result == CLUB_LEAGUE_SEASON_INACTIVE || result == LEVEL_NOT_IN_CLUB_LEAGUE ||
           result == YOU_CANT_PARTICIPATE_IN_CLUB_LEAGUE || result == YOU_CANT_PARTICIPATE_IN_RANKED;
}

struct PackedReplay {
    size_t size = 0;
    Bytes data;

    std::string Describe() const {
        // 1000 bytes packed into 250 give 0.25. A run without a replay has size 0, which must not
        // be divided by.
        const float ratio = size == 0 ? 0 : float(data.size()) / float(size);
        return " uncompressed=" + std::to_string(size) + " compressed=" + std::to_string(data.size()) +
               " ratio=" + NumberText(ratio);
    }
};

bool HasReplay(const LocalRun& run) { return run.unsavedReplay || !run.replayPath.empty(); }

// False, with a toast and the run marked, when the file can't be read.
bool ReadReplay(LocalRun& run, const char* errorKey, PackedReplay& replay) {
    // A run without a replay passes with empty data, so UploadRun can still send its time. Callers
    // that need a replay ask HasReplay first.
    if (!HasReplay(run)) return true;
    try {
        // The replay in memory comes first, as the run may not have a file yet.
        const Bytes file = run.unsavedReplay ? *run.unsavedReplay : Files::Read(run.replayPath);
        replay = {file.size(), Gzip::Compress(file)};
        return true;
    } catch (...) {
        Log::Error(Log::CurrentException());
        ToastController::Instance().Show(
            Localization::Get(errorKey, int(UNREADABLE_REPLAY)), std::current_exception());
        SetUploadState(run, LocalRunUploadState::FAILED);
        return false;
    }
}

// Lists of runs that were fetched before this one was known.
template <class Browser>
void ClearCacheOf(const LocalRun& run) {
    // Null when no such browser was made. One that shows another level or version keeps its cache.
    auto* browser = dynamic_cast<Browser*>(Dialogs::FindMade(Browser::VIEW));
    if (!browser) return;
    const auto& shown = browser->Data;
    if (shown.levelId == run.levelId && shown.levelVersion == run.levelVersion) browser->ClearCache();
}

// NONE when no medal of this level and version waits to be sent.
MedalType FindPendingMedal(const LocalRun& run) {
    const auto* versions = LocalData::Instance().GetLocalProgress().pendingLevelProgresses.Find(run.levelId);
    const auto* progress = versions ? versions->Find(run.levelVersion) : nullptr;
    return progress ? progress->medalType : MedalType::NONE;
}

// A better one may have been won since the medal was sent.
void ForgetPendingMedal(const LocalRun& run, MedalType sent) {
    // If a better medal was won while the upload was under way, the entry stays for the next
    // upload.
    if (FindPendingMedal(run) > sent) return;
    LocalProgress& progress = LocalData::Instance().GetLocalProgress();
    if (auto* versions = progress.pendingLevelProgresses.Find(run.levelId)) {
        versions->Remove(run.levelVersion);
        // The level's entry goes with its last version, so no empty ones are left behind.
        if (versions->Count() == 0) progress.pendingLevelProgresses.Remove(run.levelId);
    }
    progress.Save();
}

// They share a banner, as a second one would take the place of the first. What it can't tell is shown later.
void TakeRewards(const std::vector<Reward>& rewards) {
    DataController& data = Session();
    std::string text;
    for (const Reward& reward : rewards) {
        data.UserInventory->AddReward(reward, data);
        bool isTold = true;
        for (const RewardItem& item : reward.items) {
            const std::string told = item.GetTopPopupText();
            // One item without a text is enough to leave the whole reward for later, even if the
            // banner names its other items.
            isTold &= !told.empty();
            if (!text.empty()) text += ' ';
            text += told;
        }
        if (isTold) ForgetShownReward(reward.id);
    }
    if (!text.empty()) TopPopupController::Instance().Show(text);
}

void Tell(const RunUploadController::Callback& callback, bool done) {
    if (callback) callback(done);
}

}

std::string RunUploadController::GetRaceId(const Context& context) {
    // The mode decides which race counts: a team race in the context is ignored while the mode is
    // RACE, and the other way round.
    if (!context.gameParams) return "";
    const GameMode mode = context.gameParams->gameMode;
    if (mode == GameMode::RACE && context.race) return context.race->id;
    if (mode == GameMode::TEAM_RACE && context.teamRace) return context.teamRace->id;
    return "";
}

// --- Runs -------------------------------------------------------------------------------------------------

void RunUploadController::OnStart() {
    // Data from the cache doesn't start this: UploadRun measures runs against the bests in the
    // session's data, which could be out of date.
    Session().OnDataInitialized.Add(this, [this] {
        if (!Session().FromCache) SendUnsentRuns();
    });
}

// Those that were finished just before the program was left.
void RunUploadController::SendUnsentRuns() {
    // A copy, because forget removes entries from the original, and can do so while this loop is
    // still running.
    const auto unsent = LocalData::Instance().GetLocalProgress().unsentRuns;
    for (const auto& [levelId, versions] : unsent) {
        for (const auto& [version, runId] : versions) {
            // Holds its own copies of the key, since the answer can come after the loop and its
            // map are gone. The entry is removed whatever the outcome; a run that failed is then
            // marked by its upload state.
            const auto forget = [levelId = levelId, version = version](bool) {
                LocalProgress& progress = LocalData::Instance().GetLocalProgress();
                progress.unsentRuns[levelId].Remove(version);
                if (progress.unsentRuns[levelId].IsEmpty()) progress.unsentRuns.Remove(levelId);
                progress.Save();
            };
            LocalRunList& list = LocalData::Instance().GetLocalRunList(levelId, version);
            const auto* run = FindBy(list.localRuns, &LocalRun::id, runId);
            // The run may have been deleted or sent since, or its replay file may be gone. Then
            // only the entry is removed.
            const bool isUnsent = run && (*run)->uploadState == LocalRunUploadState::PENDING &&
                                  ((*run)->unsavedReplay || Files::Exists((*run)->replayPath));
            // The others of a race can watch it, even if it isn't the player's best.
            isUnsent ? UploadRun(Context(), *run, !(*run)->raceId.empty(), forget) : forget(false);
        }
    }
}

// Decides first whether the run is worth sending, then reads the replay, so a skipped run costs no
// reading or packing. The callback, if there is one, gets true for a run that was sent or found
// not good enough, and false for one that was skipped before or failed.
void RunUploadController::UploadRun(
    const Context& context, std::shared_ptr<LocalRun> localRun, bool forceUpload, Callback callback) {
    LocalRun& run = *localRun;
    if (run.uploadState == LocalRunUploadState::SKIPPED) {
        Log::Info("skip replay upload");
        return Tell(callback, false);
    }
    DataController& data = Session();
    auto isBetterThan = [&](const std::shared_ptr<Brastel::Run>& best) {
        // The first run on a level beats a missing best. An equal time doesn't count as better.
        return !best || run.time < best->time;
    };
    const int currentSeason = data.SeasonNumber();
    const bool isSeasonBest =
        isBetterThan(data.GetSeasonUserRun(run.levelId, run.levelVersion, currentSeason));
    // Zero stands for no season. With a season best of 32 s, an overall best of 30 s and a run of
    // 31 s in season 5, this sends season 5 and global false.
    const int season = isSeasonBest ? currentSeason : 0;
    const bool global = isBetterThan(data.GetGlobalUserRun(run.levelId, run.levelVersion));
    // A forced run goes on even with season 0 and global false, for example because others in its
    // race can watch it.
    if (season == 0 && !global && !forceUpload) {
        Log::Info("skip upload: run is worse than season and global runs");
        SetUploadState(run, LocalRunUploadState::SKIPPED);
        return Tell(callback, true);
    }
    PackedReplay replay;
    if (!ReadReplay(run, "run_upload_error_retry", replay)) return Tell(callback, false);

    // The run's own race id comes first: SendUnsentRuns passes an empty context, which has none to
    // offer.
    const std::string raceId = run.raceId.empty() ? GetRaceId(context) : run.raceId;
    // Read once and kept for the answer, so that TakeOver settles the medal that was sent and not
    // one won in the meantime.
    const MedalType medal = FindPendingMedal(run);
    Log::Info(
        "uploading run " + run.id + " season=" + std::to_string(season) +
        " global=" + (global ? "True" : "False") + " raceId=" + raceId +
        " medalType=" + std::string(EnumName(medal)) + replay.Describe());
    // The answer comes later and works on localRun, whose captured pointer keeps the run alive.
    RunService::AddRun(
        run.id, run.levelId, run.levelVersion, season, global, raceId,
        data.IsUserParticipatingInClubLeague(run.levelId), run.time, run.lapTimes, medal, replay.data,
        [=, this](
            RunServiceResult result, std::shared_ptr<Brastel::Run> stored, std::vector<Reward> rewards,
            MedalType rewardedMedal, std::shared_ptr<UserRankedLevel> rankedLevel, int32_t speedPoints,
            int32_t rankedPosition) {
            if (result == RunServiceResult::SUCCESS) {
                // The backend can accept a run without keeping it as a global, season or race run.
                // It is then marked SKIPPED, but its medal and rewards are still taken over below.
                const bool isKept =
                    stored && (stored->global || stored->season != 0 || !stored->raceId.empty());
                SetUploadState(
                    *localRun, isKept ? LocalRunUploadState::SUCCESS : LocalRunUploadState::SKIPPED);
                TakeOver(
                    *localRun, medal,
                    {stored, rewards, rewardedMedal, rankedLevel, speedPoints, rankedPosition});
                return Tell(callback, true);
            }
            const std::string name(EnumName(result));
            Log::Info("run upload failed result=" + name);
            SetUploadState(*localRun, LocalRunUploadState::FAILED);
            // A final refusal shows its reason alone. Others get the retry text with a code, and
            // the reason as detail. Both leave the run FAILED.
            if (IsFinal(result)) {
                ToastController::Instance().Show(GetText(result));
            } else {
                ShowError("run_upload_error_retry", RUN_REFUSED, GetText(result));
            }
            Tell(callback, false);
        });
}

// Brings the session in line with a successful answer. Medals come before rewards and ranked
// points, and each part is left alone when the answer holds nothing for it.
void RunUploadController::TakeOver(const LocalRun& localRun, MedalType sentMedal, const Answer& answer) {
    DataController& data = Session();
    if (answer.run) Log::Info("run upload success run=" + ToJson(*answer.run).ToString());
    // A run kept for its race alone is no best of the player and stays out of these lists.
    if (answer.run && (answer.run->season != 0 || answer.run->global)) {
        data.AddUserRun(answer.run);
        ClearCacheOf<RunBrowserUIBase>(localRun);
    }
    if (sentMedal != MedalType::NONE) {
        auto& version = data.GetLevelVersionProgress(localRun.levelId, localRun.levelVersion);
        // The stored medal never drops: it may already be better than the one that was sent.
        version.medalType = std::max(version.medalType, sentMedal);
        if (answer.rewardedMedal != MedalType::NONE) {
            data.GetLevelProgress(localRun.levelId).rewardedMedalType = answer.rewardedMedal;
        }
        // Counted anew from the level progress, so this has to follow the change above.
        data.User->medals = data.GetMedalCounters();
        ForgetPendingMedal(localRun, sentMedal);
    }
    TakeRewards(answer.rewards);
    TakeOverRanked(localRun, answer);
}

void RunUploadController::TakeOverRanked(const LocalRun& localRun, const Answer& answer) {
    DataController& data = Session();
    // Without speed points in the answer, or ranked data in the session, there is nothing to
    // update.
    if (!answer.rankedLevel || !data.UserRanked) return;
    const auto points = float(answer.speedPoints);
    data.UserRanked->levels[localRun.levelId][localRun.levelVersion] = *answer.rankedLevel;
    data.UserRanked->speedPoints = points;
    data.RankedPosition = answer.rankedPosition;
    if (auto& stats = data.User->rankedStats) {
        stats->speedPoints = points;
        // Keeps the peak: after 120 points a fall to 110 lowers the current value and leaves 120
        // here.
        stats->maxSpeedPoints = std::max(stats->maxSpeedPoints, points);
    }
    // Raised last, so listeners find the level, points and place already updated.
    onRankedChanged.Raise();
}

void RunUploadController::CheckRunRewards(const LevelData& level, const LocalRun& localRun) {
    DataController& data = Session();
    auto nameOf = [](MedalType medal) { return std::string(EnumName(medal)); };
    const MedalType medal = level.GetMedalType(localRun.time);
    const MedalType rewarded = data.GetLevelProgress(level.id).rewardedMedalType;
    // Asks the backend only when the run's medal is higher than the one already rewarded on this
    // level.
    if (rewarded >= medal) return;
    Log::Info("checking run rewards for medal " + nameOf(medal) + " rewardedMedalType=" + nameOf(rewarded));
    RunService::CheckRunRewards(
        level.id, level.version, medal,
        [=, levelId = level.id](
            RunServiceResult result, const std::vector<Reward>& rewards, MedalType newlyRewarded) {
            DataController& data = Session();
            if (result != RunServiceResult::SUCCESS) return;
            Log::Info(
                "check run rewards for medal " + nameOf(medal) +
                " success rewardedMedalType=" + nameOf(newlyRewarded));
            // NONE leaves the stored medal as it is, so the answer can't erase an earlier reward.
            if (newlyRewarded != MedalType::NONE) {
                data.GetLevelProgress(levelId).rewardedMedalType = newlyRewarded;
            }
            TakeRewards(rewards);
        });
}

// --- Replays of team survival -----------------------------------------------------------------------------

void RunUploadController::UploadTeamSurvivalReplay(std::shared_ptr<LocalRun> localRun, Callback callback) {
    LocalRun& run = *localRun;
    if (run.uploadState == LocalRunUploadState::SKIPPED) {
        Log::Info("skip team survival replay upload");
        return Tell(callback, false);
    }
    PackedReplay replay;
    // HasReplay has to be asked here, as ReadReplay lets a run without a replay pass. Such a run
    // keeps its upload state and shows no toast.
    if (!HasReplay(run) || !ReadReplay(run, "run_upload_error", replay)) {
        return Tell(callback, false);
    }
    Log::Info("uploading replay " + run.teamSurvivalRaceId + replay.Describe());
    RunService::AddTeamSurvivalReplay(
        run.id, run.teamSurvivalRaceId, replay.data,
        [=](RunServiceResult result, std::shared_ptr<TeamSurvivalRun> stored) {
            if (result != RunServiceResult::SUCCESS) {
                const std::string name(EnumName(result));
                Log::Info("replay upload failed result=" + name);
                // Unlike UploadRun this makes no difference between final and passing refusals:
                // each is marked FAILED and shown with the same code.
                SetUploadState(*localRun, LocalRunUploadState::FAILED);
                ShowError("run_upload_error", TEAM_REPLAY_REFUSED, GetText(result));
                return Tell(callback, false);
            }
            Log::Info("replay upload success runId=" + localRun->id);
            SetUploadState(*localRun, LocalRunUploadState::SUCCESS);
            if (stored) Session().AddUserTeamSurvivalRun(stored);
            // Cleared even when the answer brought no stored run, so the browser doesn't go on
            // showing a list from before the upload.
            ClearCacheOf<TeamSurvivalRunBrowserUIBase>(*localRun);
            Tell(callback, true);
        });
}

}
