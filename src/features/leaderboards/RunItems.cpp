/*
 * Fills the rows of the run browser and answers taps and long presses on them. A row's Initialize
 * stores its data and calls UpdateUI, which can later redraw from that data alone. Each row finds
 * the browser among the parents of its object, asks it what is chosen or compared, and hands a
 * pick back to it. Changes to a run on the servers are followed up in the answer: the stored run
 * or the session is corrected, then the browser's cached rankings are cleared, and only then is it
 * redrawn, so that no old ranking is used again.
 */
#include "src/features/leaderboards/RunItems.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/RunUploadController.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/leaderboards/LeaderboardItems.h"
#include "src/features/leaderboards/RunBrowserUI.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(RunItem)
REGISTER_COMPONENT(UserRunItem)
REGISTER_COMPONENT(RaceRunItem)
REGISTER_COMPONENT(AuthorRunItem)
REGISTER_COMPONENT(LocalRunItem)

namespace {

using enum TooltipOptionRole;

// Online runs are aged by the server's clock; LocalRunItem uses this device's own.
std::string AgeOf(DateTime date) { return StringUtils::GetAgoString(date, ServerTime::Now()); }

void ConfirmDelete(std::function<void()> action) { Ask("delete_run_confirm", std::move(action)); }

}

// --- Every row --------------------------------------------------------------------------------------------

RunBrowserUI& RunRow::Browser() const { return *object->GetInParents<RunBrowserUI>(); }

// A time below 1 stands for no time: it gives "--" and no difference. With a base of 30000, a row
// of 31000 passes both numbers to the difference label, while the base row itself has none.
void RunRow::ShowTime(const std::string& runId, int64_t time) {
    const RunBrowserUI& browser = Browser();
    // Compared by id, as the row and the browser may hold different objects for one run. BaseRun
    // can be null, so it is tested first.
    const bool isBase = browser.BaseRun && browser.BaseRun->id == runId;
    // The base counts as marked without being among the selected runs. When a single run is
    // picked, no row is marked.
    selectedGo->object->SetActive(browser.Multiple && (isBase || browser.IsSelected(runId)));
    selectedGo->SetStyle(isBase ? "base row" : "chosen row");
    timeLabel->SetText(time < 1 ? "--" : StringUtils::GetRunTimeString(time));
    const bool isCompared = browser.Multiple && browser.BaseRun && !isBase && time > 0;
    timeDifferenceLabel->object->SetActive(isCompared);
    if (isCompared) timeDifferenceLabel->Initialize(time, browser.BaseRun->time);
}

// The base can't be picked, as it would be compared with itself. A run that is already selected
// does pass, so a second tap still reaches the browser's Select.
bool RunRow::CanSelect(const std::string& runId) const {
    const RunBrowserUI& browser = Browser();
    return browser.IsOpen() && !(browser.BaseRun && browser.BaseRun->id == runId);
}

// --- Runs that the servers keep ---------------------------------------------------------------------------

std::vector<TooltipOption> OnlineRunRow::MakeOptions() {
    TooltipBuilder::Options options;
    // Copied into the cache callbacks, which keep to this run even if Initialize gives the row
    // another one.
    const Brastel::Run shown = *run;
    const Ref<RunBrowserUI> browser(&Browser());
    LevelActions::AddClearFromCache(
        options,
        {[=] { return ReplayFolders::GetDownloadedFilePath(shown.levelId, shown.levelVersion, shown.id); }});
    // The list was empty before AddClearFromCache, so whatever is last now came from there. Its
    // callback is wrapped: the original one runs first, then the run is deselected, since its
    // replay file is no longer there to be used.
    if (!options.empty()) {
        options.back().callback = [=, clear = options.back().callback] {
            clear();
            if (browser) browser->Deselect(shown.id);
        };
    }
    options.push_back(
        {.key = "copy_run_id", .callback = [this] { CopyRunId(); }, .role = MODERATOR, .order = 2});
    options.push_back(
        {.key = "delete",
         .callback = [this] { Delete(); },
         .type = TooltipOptionType::DANGER_BUTTON,
         .role = MODERATOR,
         .order = 3});
    // Text and value come from the same flag: a run without it offers "Set shadow" and sends true.
    options.push_back(
        {.text = shown.shadowRun ? "Unset shadow" : "Set shadow",
         .callback = [this, value = !shown.shadowRun] { SetShadowRun(value); },
         .role = ADMIN,
         .order = 4});
    return options;
}

void OnlineRunRow::CopyRunId() { TooltipBuilder::Copy(run->id); }

// The flag on the stored run changes only in the answer. The callback has its own pointer to the
// run, so it changes the right one even if the row shows another by then.
void OnlineRunRow::SetShadowRun(bool shadowRun) {
    RunService::SetShadowRun(
        run->id, shadowRun, WhenAnswered(nullptr, [changed = run, shadowRun, browser = Ref(&Browser())] {
            changed->shadowRun = shadowRun;
            browser->ClearCache();
            browser->UpdateUI();
            ToastController::Instance().Show(
                shadowRun ? "Shadow flag set to True" : "Shadow flag set to False");
        }));
}

// The id is taken before the question is put, so a confirmation deletes the run that was asked
// about, whatever the row holds later.
void OnlineRunRow::Delete() {
    ConfirmDelete([runId = run->id, browser = Ref(&Browser())] {
        RunService::DeleteRun(runId, WhenAnswered(nullptr, [=] {
                                  Session().DeleteUserRun(runId);
                                  browser->Deselect(runId);
                                  browser->ClearCache();
                                  browser->UpdateUI();
                                  ShowToast("delete_run_success");
                              }));
    });
}

void RunItem::Initialize(const RunItemData& data) {
    run = data.run;
    position = data.position;
    UpdateUI();
}

void RunItem::UpdateUI() {
    ShowTime(run->id, run->time);
    place->Initialize(position);
    playerIconView->Initialize(run->user.playerIcon);
    skinView->Initialize(run->user.skin);
    displayNameLabel->SetText(run->user.displayName);
    // The club for which the run was made in the club league goes before the player's club; the
    // latter is used only where the former is empty.
    ShowOrHide(*clubLabel, run->clubLeagueClubName.empty() ? run->user.clubName : run->clubLeagueClubName);
    dateLabel->SetText(AgeOf(run->date));
}

// A run without a league club is open, and so is one of the player's own club. Another club's is
// locked only as long as the session counts the level as active, so nothing has to be unlocked
// afterwards.
bool RunItem::IsReplayLockedForClubLeague() const {
    return !run->clubLeagueClubId.empty() && run->clubLeagueClubId != Session().User->club.clubId &&
           Session().IsLevelActiveInClubLeague(run->levelId);
}

// CanSelect comes first, so the base run or a closed browser gives no toast about the lock.
void RunItem::OnClickSelect() {
    if (!CanSelect(run->id)) return;
    if (IsReplayLockedForClubLeague()) return ShowToast("cant_watch_replays_during_club_league");
    Browser().Select(*run, false);
}

void RunItem::OnLongPressTooltip() {
    TooltipBuilder::ShowUserTooltip(run->user.id, *object, MakeOptions(), {.runId = run->id});
}

// --- The player's best ------------------------------------------------------------------------------------

void UserRunItem::Initialize(std::shared_ptr<Brastel::Run> newRun, int newPosition) {
    run = std::move(newRun);
    position = newPosition;
    UpdateUI();
}

// Icon, skin, names and club come from the session's user and not from the run, so this row is up
// to date even where the stored run still has older ones.
void UserRunItem::UpdateUI() {
    ShowTime(run->id, run->time);
    place->InitializeOwn(position, Session().ServerConstants->runLeaderboardCacheEntryCount);
    playerIconView->Initialize(Session().User->playerIcon);
    skinView->Initialize(Session().User->skin);
    displayNameLabel->SetText(Session().User->displayName);
    ShowOrHide(*clubLabel, Session().User->clubName);
    dateLabel->SetText(AgeOf(run->date));
}

void UserRunItem::OnClickSelect() {
    if (CanSelect(run->id)) Browser().Select(*run, true);
}

void UserRunItem::OnLongPressTooltip() {
    TooltipBuilder::Options options = MakeOptions();
    // Offered only if the run's copy of the player's details is behind the session's user.
    if (run->IsUserInfoOutdated(*Session().User)) {
        options.push_back({.key = "update_info", .callback = [this] { UpdateRunInfo(); }});
    }
    options.push_back(
        {.key = "copy_player_id", .callback = [this] { CopyUserId(); }, .role = MODERATOR, .order = 2});
    TooltipBuilder::ShowGenericTooltip(*object, std::move(options), TooltipSide::RIGHT);
}

void UserRunItem::CopyUserId() { TooltipBuilder::Copy(run->user.id); }

// The request carries just the run's id. The stored run is brought up to date here in the answer,
// and the cached rankings go because they may still show the old details.
void UserRunItem::UpdateRunInfo() {
    RunService::UpdateRunInfo(run->id, WhenAnswered(nullptr, [changed = run, browser = Ref(&Browser())] {
                                  changed->UpdateUserInfo(*Session().User);
                                  browser->ClearCache();
                                  browser->UpdateUI();
                                  ShowToast("done");
                              }));
}

// --- A race -----------------------------------------------------------------------------------------------

void RaceRunItem::Initialize(const RaceRunItemData& newData) {
    data = newData;
    UpdateUI();
}

void RaceRunItem::UpdateUI() {
    const RacePlayer& player = data.player;
    ShowTime(player.runId, player.time);
    // Has to follow ShowTime, which has just set the shorter "--".
    if (player.time < 1) timeLabel->SetText("--:---");
    place->Initialize(player.position);
    playerIconView->Initialize(player.playerIcon);
    skinView->Initialize(player.skin);
    displayNameLabel->SetText(player.displayName);
    ShowOrHide(*clubLabel, player.clubName);
    trophyLabel->SetText(std::to_string(player.trophies));
    // Without a result the label gets an empty text. With one, 12 becomes "+12", 0 becomes "+0"
    // and -5 stays "-5", as to_string brings the minus itself.
    const int change = player.result ? player.result->trophyChange : 0;
    ShowOrHide(*trophyChangeLabel, !player.result ? "" : (change < 0 ? "" : "+") + std::to_string(change));
}

// A player may have no run id, and then there is nothing to pick. The race goes along with the
// player, as this row has no Run of its own.
void RaceRunItem::OnClickSelect() {
    if (!data.player.runId.empty() && CanSelect(data.player.runId)) Browser().Select(*data.race, data.player);
}

void RaceRunItem::OnLongPressTooltip() {
    TooltipBuilder::ShowUserTooltip(
        data.player.id, *object, {}, {.runId = data.player.runId, .raceId = data.race->id});
}

// --- The author -------------------------------------------------------------------------------------------

void AuthorRunItem::Initialize(int64_t newAuthorTime) {
    authorTime = newAuthorTime;
    UpdateUI();
}

// The author's run goes by a fixed id, so marking and comparing work as they do for other rows.
void AuthorRunItem::UpdateUI() { ShowTime(Constants::AUTHOR_RUN_ID, authorTime); }

void AuthorRunItem::OnClickSelect() {
    // 0 means that there is no author time; the row then shows "--" and ignores taps.
    if (authorTime != 0 && CanSelect(Constants::AUTHOR_RUN_ID)) Browser().SelectAuthorRun();
}

void AuthorRunItem::OnClickShowMedals() {
    // The row knows only the author's time; the other medal times are in the browser's data.
    const RunBrowserData& level = Browser().Data;
    Dialogs::Get<LevelMedalsUIBase>().Open(
        level.levelId, level.levelVersion, level.silverMedalTime, level.goldMedalTime, level.authorTime);
}

// --- On this device ---------------------------------------------------------------------------------------

void LocalRunItem::Initialize(const LocalRunItemData& newData) {
    data = newData;
    UpdateUI();
}

void LocalRunItem::UpdateUI() {
    const LocalRun& run = *data.localRun;
    ShowTime(run.id, run.time);
    dateLabel->SetText(StringUtils::GetAgoString(run.date, DateTime::Now()));
    // An unfinished run shows its own mark in place of the pending one.
    uploadPendingButton->SetActive(run.uploadState == LocalRunUploadState::PENDING && !data.unfinished);
    uploadFailedButton->SetActive(run.uploadState == LocalRunUploadState::FAILED);
    unfinishedGo->SetActive(data.unfinished);
}

// The missing replay is reported before CanSelect is asked, so even the base run gives the alert
// if its path is empty.
void LocalRunItem::OnClickSelect() {
    if (!Browser().IsOpen()) return;
    if (data.localRun->replayPath.empty()) {
        return ShowAlert("no_replay_file");
    }
    if (CanSelect(data.localRun->id)) Browser().Select(*data.localRun);
}

void LocalRunItem::ShowTooltip() {
    using enum LocalRunUploadState;
    TooltipBuilder::Options options;
    if (data.localRun->uploadState == PENDING || data.localRun->uploadState == FAILED) {
        options.push_back({.key = "upload", .callback = [this] { Upload(); }});
    }
    options.push_back(
        {.key = "delete", .callback = [this] { Delete(); }, .type = TooltipOptionType::DANGER_BUTTON});
    TooltipBuilder::ShowGenericTooltip(*object, std::move(options), TooltipSide::RIGHT);
}

// The spinner stays from here until the callback, which closes it first, whatever the outcome.
void LocalRunItem::Upload() {
    SpinnerController::Instance().Open();
    RunUploadController::Instance().UploadRun(
        *Context::Instance(), data.localRun, false,
        [run = data.localRun, browser = Ref(&Browser())](bool isDone) {
            SpinnerController::Instance().Close();
            // Redrawn even if the upload was not done, as the run's state may have changed. The
            // browser may have been closed or have gone in the meantime.
            if (browser && browser->IsOpen()) browser->UpdateUI();
            if (!isDone) return;
            // SUCCESS means that the run was kept. Otherwise a replay, in memory or on file, means
            // that it wasn't the best, and no replay at all is reported as the cause.
            const bool isKept = run->uploadState == LocalRunUploadState::SUCCESS;
            const bool hasReplay = run->unsavedReplay || !run->replayPath.empty();
            ShowToast(isKept ? "upload_run_success" : hasReplay ? "upload_run_not_best" : "no_replay_file");
        });
}

// The replay goes first, while the run is still at hand to tell which one it is; then the entry is
// taken out and the list saved, before the browser redraws.
void LocalRunItem::Delete() {
    ConfirmDelete([run = data.localRun, browser = Ref(&Browser())] {
        DeleteReplay(*run);
        LocalRunList& list = LocalData::Instance().GetLocalRunList(run->levelId, run->levelVersion);
        // Looked for in both lists, so it makes no difference whether the run was finished.
        const auto isIt = [&](const auto& each) { return each->id == run->id; };
        std::erase_if(list.localRuns, isIt);
        std::erase_if(list.unfinishedLocalRuns, isIt);
        list.Save(false);
        browser->Deselect(run->id);
        browser->UpdateUI();
    });
}

}
