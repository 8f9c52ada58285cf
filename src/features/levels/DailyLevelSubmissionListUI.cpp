/*
 * Shows the submitted levels by state on three tabs and lets a state be changed from a card's
 * menu. UpdateUI draws what is cached and fetches only what is missing. A change goes from the
 * menu through SetState to the backend, and a successful answer empties the cache and updates the
 * list, counts included. So whoever needs fresh data must call ClearCache before UpdateUI.
 */
#include "src/features/levels/DailyLevelSubmissionListUI.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(DailyLevelSubmissionItem)
REGISTER_COMPONENT(DailyLevelSubmissionListUI)

using enum DailyLevelSubmissionState;

namespace {

DailyLevelSubmissionListUI& DailyList() { return Dialogs::Get<DailyLevelSubmissionListUI>(); }

// What has been decided before is overruled.
void SetState(
    std::shared_ptr<const DailyLevelSubmission> submission, DailyLevelSubmissionState state,
    const std::vector<std::string>& tags) {
    // The answer may come after the list was emptied, so the closure holds the submission itself.
    // The version that was judged is sent along, which is what INVALID_VERSION answers to.
    LevelService::SetDailyLevelSubmissionState(
        submission->id, state, tags, submission->state != PENDING, submission->levelVersion,
        WhileCovered([=](LevelServiceResult result) {
            const bool isOutdated = result == LevelServiceResult::INVALID_VERSION;
            // An outdated version also empties the cache, since the card on screen no longer
            // matches the backend.
            if (result == LevelServiceResult::SUCCESS || isOutdated) {
                DailyList().ClearCache();
                DailyList().UpdateUI();
            }
            if (result == LevelServiceResult::SUCCESS) return ShowToast("update_review_success");
            if (isOutdated) return ShowProblem(result);  // the new one is to be looked at first
            ShowProblem(result, [=] { SetState(submission, state, tags); });
        }));
}

}

// --- Cards ------------------------------------------------------------------------------------------------

void DailyLevelSubmissionItem::Initialize(const DailyLevelSubmissionItemData& newData) {
    submission = newData.dailyLevelSubmission;
    Show(*submission, DailyList().ShowNames);
}

void DailyLevelSubmissionItem::OnClickPlay() {
    LevelActions::Play(*submission, ContextOrigin::DAILY_SUBMISSION);
}
void DailyLevelSubmissionItem::OnClickAuthorInfo() { TooltipBuilder::ShowUser(submission->userId); }

void DailyLevelSubmissionItem::OnLongPressTooltip() {
    TooltipBuilder::Options options;
    const DailyLevelSubmissionState state = submission->state;
    // The callback holds the submission and not the card, which may have been given another one by
    // the time a choice is made.
    const auto add = [&](const char* key, const char* detail, DailyLevelSubmissionState next,
                         std::vector<std::string> tags) {
        options.push_back({.text = Localization::Get(key) + detail, .callback = [=, chosen = submission] {
                               SetState(chosen, next, tags);
                           }});
    };
    // A pending one can be accepted or rejected, a queued one put back or rejected, a rejected one
    // put back or accepted; in any other state only the option for names is added.
    if (state == QUEUED || state == REJECTED) add("cancel", "", PENDING, {});
    if (state == PENDING || state == REJECTED) {
        add("accept", " (race)", QUEUED, {Constants::LEVEL_TAG_RACE});
        add("accept", " (untagged)", QUEUED, {});
    }
    if (state == PENDING || state == QUEUED) add("reject", "", REJECTED, {});
    options.push_back(NamesOption<DailyLevelSubmissionListUI>());
    LevelMenu::Show(*submission, *object, std::move(options));
}

// --- The list ---------------------------------------------------------------------------------------------

void DailyLevelSubmissionListUI::OnCreate() { submissionPool.emplace(*submissionList); }

void DailyLevelSubmissionListUI::Open() {
    BaseUI::Open();
    currentTab = {};
    ClearCache();
    UpdateUI();
}

void DailyLevelSubmissionListUI::ClearCache() {
    // An answer to the earlier question must not fill in old counts once they are unknown again.
    awaitedCounts.Drop();
    pendingTotalCount = queuedTotalCount = -1;
    dailyLevelSubmissions.Clear();
}

void DailyLevelSubmissionListUI::UpdateUI() {
    ShowCounts();
    // Both counts are set together, so testing one is enough. After a failure they stay at -1, and
    // the next UpdateUI, such as after a change of tab, asks again.
    if (pendingTotalCount < 0) {
        LevelService::GetDailyLevelSubmissionStats(
            awaitedCounts.Answer([this](LevelServiceResult result, int pending, int queued) {
                if (result != LevelServiceResult::SUCCESS) return;
                pendingTotalCount = pending;
                queuedTotalCount = queued;
                ShowCounts();
            }));
    }
    // A notification would lead to OnChooseTab and from there back here.
    tabs->ChooseWithoutNotify(int(currentTab));
    std::shared_ptr<SubmissionPages>& pages = dailyLevelSubmissions[currentTab];
    if (!pages) pages = MakePages(currentTab);
    submissionPool->Show(pages);
}

void DailyLevelSubmissionListUI::ShowCounts() {
    const auto show = [](Label& label, const char* key, int count) {
        const std::string number =
            "<br><size=75%><color=#B194FF>" + std::to_string(count) + "</color></size>";
        // An unknown count leaves the title alone, while 0 is shown as a number.
        label.SetText(Localization::Get(key) + (count < 0 ? "" : number));
    };
    show(*unreviewedLabel, "new", pendingTotalCount);
    show(*acceptedLabel, "accepted", queuedTotalCount);
}

void DailyLevelSubmissionListUI::OnChooseTab(int tab) {
    currentTab = DailyLevelSubmissionListTab(tab);
    UpdateUI();
}

// What waits longest comes first; of the rejected ones, the latest.
std::shared_ptr<DailyLevelSubmissionListUI::SubmissionPages> DailyLevelSubmissionListUI::MakePages(
    DailyLevelSubmissionListTab tab) {
    return std::make_shared<SubmissionPages>(
        [tab](const std::vector<DailyLevelSubmissionItemData>& known, auto answer) {
            const bool isRejected = tab == DailyLevelSubmissionListTab::REJECTED;
            // The date of the last row is where the next page starts. The first page of rejected
            // ones goes back from now, that of the others goes forward from the epoch.
            const DateTime last = !known.empty() ? known.back().dailyLevelSubmission->date
                                  : isRejected   ? ServerTime::Now()
                                                 : UNIX_EPOCH;
            LevelService::GetDailyLevelSubmissions(
                DailyLevelSubmissionState(tab), isRejected ? "desc" : "asc", last,
                [=](LevelServiceResult result, std::vector<DailyLevelSubmission> page) {
                    std::vector<DailyLevelSubmissionItemData> rows;
                    for (DailyLevelSubmission& submission : page) {
                        rows.push_back({std::make_shared<DailyLevelSubmission>(std::move(submission))});
                    }
                    // The submissions were moved out, but page keeps its size; fewer than a full
                    // page means the end.
                    answer(result, std::move(rows), page.size() < Constants::LEVEL_BROWSER_ENTRY_COUNT);
                });
        });
}

}
