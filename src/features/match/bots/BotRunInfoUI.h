// The recorded runs that play as bots on a level: how their times spread, how many have failed, and each of
// them to be deleted.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/levels/Run.h"

namespace Brastel {

// A bar of the diagram: so many runs within half a second, of so many at most.
struct FinishedBotRunGroup {
    int count = 0, highest = 0;
};

class FinishedBotRunGroupItem final : public Component, public IPoolItem<FinishedBotRunGroup> {
public:
    void Initialize(const FinishedBotRunGroup& group) override;
    void OnClickInfo();

private:
    DESCRIBED_PRIVATELY(FinishedBotRunGroupItem)

    Ref<Rectangle> barTransform;
    FinishedBotRunGroup entry;
};
DESCRIBE(FinishedBotRunGroupItem, barTransform, OnClickInfo)

class BotRunItem final : public Component, public IPoolItem<BotRun> {
public:
    void Initialize(const BotRun& botRun) override;
    void OnClickDelete();

private:
    DESCRIBED_PRIVATELY(BotRunItem)

    Ref<Label> ownerLabel, timeLabel, durationLabel, dateLabel;
    std::string id;
};
DESCRIBE(BotRunItem, ownerLabel, timeLabel, durationLabel, dateLabel, OnClickDelete)

class BotRunInfoUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/bot_run_info";
    static constexpr int64_t MAX_BARS = 200;  // slower runs than fit are counted in the first bar

    using BaseUI::Open;
    void Open(std::vector<BotRun> botRuns);
    void UpdateUI();
    void Delete(const std::string& runId);

    void OnCreate() override;

    std::vector<BotRun> BotRuns;

private:
    DESCRIBED_PRIVATELY(BotRunInfoUI)
    void ShowFinishedRuns();

    Ref<Label> finishedRunsLabel, finishedRunsXScaleMinLabel, finishedRunsXScaleMaxLabel,
        finishedRunsYScaleMinLabel, finishedRunsYScaleMaxLabel;
    Ref<Object> finishedRunGroupContainer;
    Ref<Label> failedRunsLabel, easyFailedRunsLabel, mediumFailedRunsLabel, hardFailedRunsLabel;
    Ref<Object> botRunContainer;

    std::optional<ItemPool<FinishedBotRunGroupItem, FinishedBotRunGroup>> finishedRunGroupPool;
    std::optional<ItemPool<BotRunItem, BotRun>> botRunPool;
};
DESCRIBE_DERIVED(
    BotRunInfoUI, BaseUI, finishedRunsLabel, finishedRunsXScaleMinLabel, finishedRunsXScaleMaxLabel,
    finishedRunsYScaleMinLabel, finishedRunsYScaleMaxLabel, finishedRunGroupContainer, failedRunsLabel,
    easyFailedRunsLabel, mediumFailedRunsLabel, hardFailedRunsLabel, botRunContainer)

}
