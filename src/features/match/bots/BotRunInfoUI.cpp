/*
 * Shows the bot runs handed to Open: a diagram of the finished times, the number of failures by
 * difficulty, and a list with the newest first. BotRuns is the source of it all, and UpdateUI
 * derives the rest from it. Delete removes a run from BotRuns after the server has confirmed it,
 * and then updates. A time of 0 means failed, one above 0 finished.
 */
#include "src/features/match/bots/BotRunInfoUI.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(FinishedBotRunGroupItem)
REGISTER_COMPONENT(BotRunItem)
REGISTER_COMPONENT(BotRunInfoUI)

void FinishedBotRunGroupItem::Initialize(const FinishedBotRunGroup& group) {
    entry = group;
    // The bar takes its share of the item's height: 3 runs where the highest bar has 12 fill a
    // quarter. The divisor is at least 1, since bars are built just when some run has finished.
    barTransform->SetLength(
        Axis::Y, Rectangle::Of(*object)->Height() * float(entry.count) / float(entry.highest));
}

void FinishedBotRunGroupItem::OnClickInfo() {
    TooltipController::Instance().Open(
        *object, TooltipSide::TOP, true,
        {{.text = std::to_string(entry.count), .type = TooltipOptionType::TEXT}});
}

void BotRunItem::Initialize(const BotRun& botRun) {
    id = botRun.id;
    const bool isOwn = botRun.userId == Session().User->id;
    ownerLabel->SetText(Localization::Get(isOwn ? "owner" : "remote"));
    timeLabel->SetText(StringUtils::GetRunTimeString(botRun.time));
    durationLabel->SetText(FormatNumber(botRun.duration, "0.00"));
    dateLabel->SetText(StringUtils::GetAgoString(botRun.date, ServerTime::Now()));
}

void BotRunItem::OnClickDelete() {
    // Takes the id by value and looks the dialog up on confirmation, so the answer doesn't depend
    // on what this row shows by then.
    Ask("generic_confirm_cannot_undo", [id = id] { Dialogs::Get<BotRunInfoUI>().Delete(id); });
}

void BotRunInfoUI::OnCreate() {
    finishedRunGroupPool.emplace(*finishedRunGroupContainer);
    botRunPool.emplace(*botRunContainer);
}

void BotRunInfoUI::Open(std::vector<BotRun> botRuns) {
    BaseUI::Open();
    BotRuns = std::move(botRuns);
    UpdateUI();
}

void BotRunInfoUI::UpdateUI() {
    ShowFinishedRuns();
    // Folding over no difficulties gives true, so countFailed() counts failures of any difficulty,
    // and countFailed(EASY) those of that one.
    auto countFailed = [this](auto... difficulty) {
        return std::ranges::count_if(BotRuns, [&](const BotRun& run) {
            return run.time == 0 && (... && (run.difficulty == difficulty));
        });
    };
    failedRunsLabel->SetText(Localization::Get("failed_runs_x", countFailed()));
    easyFailedRunsLabel->SetText(std::to_string(countFailed(BotRunDifficulty::EASY)));
    mediumFailedRunsLabel->SetText(std::to_string(countFailed(BotRunDifficulty::MEDIUM)));
    hardFailedRunsLabel->SetText(std::to_string(countFailed(BotRunDifficulty::HARD)));

    // Sorted in a copy, so BotRuns keeps the order in which it was handed over.
    std::vector<BotRun> sorted = BotRuns;
    std::ranges::stable_sort(sorted, std::greater(), &BotRun::date);
    botRunPool->Set(sorted);
}

// A diagram from the slowest run to the fastest one, a bar for each half second.
void BotRunInfoUI::ShowFinishedRuns() {
    std::vector<int64_t> groups;
    for (const BotRun& run : BotRuns) {
        if (run.time > 0) groups.push_back(run.GetTimeCategory());
    }
    finishedRunsLabel->SetText(Localization::Get("finished_runs_x", groups.size()));
    finishedRunsYScaleMinLabel->SetText("0");
    std::vector<FinishedBotRunGroup> bars;
    int64_t slowest = 0, fastest = 0;
    if (!groups.empty()) {
        fastest = std::ranges::min(groups);
        // Caps the width at MAX_BARS. If the slowest group lies 500 groups after the fastest,
        // slowest becomes fastest plus 199 groups, which makes 200 bars.
        slowest = std::min(std::ranges::max(groups), fastest + (MAX_BARS - 1) * BotRun::GROUP_SIZE);
        bars.resize(size_t((slowest - fastest) / BotRun::GROUP_SIZE + 1));
        for (int64_t group : groups) {
            // Bar 0 is the slowest. Groups at 0, 1, 1 and 3 sizes above the fastest give four bars
            // with the counts 1, 0, 2, 1. The inner min puts runs beyond the cap into bar 0;
            // without it the index would be negative.
            ++bars[size_t((slowest - std::min(group, slowest)) / BotRun::GROUP_SIZE)].count;
        }
        const int highest = std::ranges::max(bars, {}, &FinishedBotRunGroup::count).count;
        // A bar is drawn by an item that sees no other bars, so each carries the common maximum.
        for (FinishedBotRunGroup& bar : bars) bar.highest = highest;
    }
    // Time falls from left to right, hence the slowest at the minimum. Without finished runs both
    // ends show the time 0.
    finishedRunsXScaleMinLabel->SetText(StringUtils::GetRunTimeString(slowest));
    finishedRunsXScaleMaxLabel->SetText(StringUtils::GetRunTimeString(fastest));
    finishedRunsYScaleMaxLabel->SetText(std::to_string(bars.empty() ? 0 : bars.front().highest));
    finishedRunGroupPool->Set(bars);
}

void BotRunInfoUI::Delete(const std::string& runId) {
    SpinnerController::Instance().Open();
    RunService::DeleteBotRun(runId, [this, runId](RunServiceResult result) {
        SpinnerController::Instance().Close();
        if (result != RunServiceResult::SUCCESS) {
            // The run stays in BotRuns after a failure, and Retry starts over with the same id,
            // spinner included.
            return AlertController::Instance().Open(
                GetText(result),
                {AlertButton::Retry([this, runId] { Delete(runId); }), AlertButton::Cancel()});
        }
        std::erase_if(BotRuns, [&](const BotRun& run) { return run.id == runId; });
        UpdateUI();
    });
}

}
