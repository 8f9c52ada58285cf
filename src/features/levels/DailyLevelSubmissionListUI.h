// Levels that wait to become the level of the day, for those who choose.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/features/levels/SubmissionItem.h"

namespace Brastel {

// The numbers matter: each is the index of its toggle and is cast to DailyLevelSubmissionState to
// ask the backend, so the order must match both.
DESCRIBED_ENUM(DailyLevelSubmissionListTab, UNREVIEWED, ACCEPTED, REJECTED)

struct DailyLevelSubmissionItemData {
    std::shared_ptr<const DailyLevelSubmission> dailyLevelSubmission;
};

class DailyLevelSubmissionItem final : public SubmissionItem, public IPoolItem<DailyLevelSubmissionItemData> {
public:
    void Initialize(const DailyLevelSubmissionItemData& newData) override;

    void OnClickPlay();
    void OnLongPressTooltip();
    void OnClickAuthorInfo();

private:
    // Shared, because the menu's callbacks may still need it after the card shows another.
    std::shared_ptr<const DailyLevelSubmission> submission;
};
DESCRIBE_DERIVED(DailyLevelSubmissionItem, SubmissionItem, OnClickPlay, OnLongPressTooltip, OnClickAuthorInfo)

class DailyLevelSubmissionListUI final : public DailyLevelSubmissionListUIBase {
public:
    void Open() override;
    // Only forgets; nothing is fetched before UpdateUI is called.
    void ClearCache();
    void UpdateUI();
    void OnChooseTab(int tab);

    void OnCreate() override;

    // Read when a card is initialized, so cards already shown keep the old setting until then.
    bool ShowNames = false;

private:
    DESCRIBED_PRIVATELY(DailyLevelSubmissionListUI)
    using SubmissionPages = Pages<DailyLevelSubmissionItemData>;
    static std::shared_ptr<SubmissionPages> MakePages(DailyLevelSubmissionListTab tab);
    void ShowCounts();

    Ref<ToggleGroup> tabs;
    Ref<Label> unreviewedLabel, acceptedLabel;
    Ref<PagedListView> submissionList;
    // Empty until OnCreate, which must run before Open or UpdateUI.
    std::optional<PagedList<DailyLevelSubmissionItem, DailyLevelSubmissionItemData>> submissionPool;

    DailyLevelSubmissionListTab currentTab{};
    int pendingTotalCount = -1, queuedTotalCount = -1;  // -1 until they are known
    // Filled when a tab is first shown and kept until ClearCache, so going back to a tab shows the
    // same pages.
    OrderedMap<DailyLevelSubmissionListTab, std::shared_ptr<SubmissionPages>> dailyLevelSubmissions;
    Awaited awaitedCounts;
};
DESCRIBE_DERIVED(
    DailyLevelSubmissionListUI, BaseUI, tabs, unreviewedLabel, acceptedLabel, submissionList, OnChooseTab)

}
