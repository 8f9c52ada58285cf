// The levels of a contest, for its reviewers: those to judge, those that were judged, and how all of them
// rank.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/LongList.h"
#include "src/client/ui/lists/SortTab.h"
#include "src/features/levels/SubmissionItem.h"

namespace Brastel {

struct User;

DESCRIBED_ENUM(LevelSubmissionListTab, UNREVIEWED, REVIEWED, TOP)
DESCRIBED_ENUM(LevelReviewSortOrder, SCORE, DATE)

struct LevelSubmissionItemData {
    std::shared_ptr<LevelSubmission> levelSubmission;
    float score = -1;      // below 0 the row shows none
    bool isInTop = false;  // among those that win
};

class LevelSubmissionItem final : public SubmissionItem, public IPoolItem<LevelSubmissionItemData> {
public:
    void Initialize(const LevelSubmissionItemData& newData) override;

    void OnClickPlay();
    void OnLongPressTooltip();
    void OnClickAuthorInfo();
    void OnClickScore();  // who gave which, for administrators

private:
    DESCRIBED_PRIVATELY(LevelSubmissionItem)
    std::string GetScoreText(bool withComments) const;

    Ref<Object> vaultGo, scoreGo;
    Ref<Label> vaultLabel, scoreLabel;
    LevelSubmissionItemData data;
};
DESCRIBE_DERIVED(
    LevelSubmissionItem, SubmissionItem, vaultGo, scoreGo, vaultLabel, scoreLabel, OnClickPlay,
    OnLongPressTooltip, OnClickAuthorInfo, OnClickScore)

class LevelSubmissionListUI final : public LevelSubmissionListUIBase {
public:
    using Submissions = std::vector<std::shared_ptr<LevelSubmission>>;
    void Open() override;  // with what has been handed in to the contest of these days
    // The reviewers are known to administrators alone.
    void Open(
        const std::string& newCode, const std::vector<LevelSubmission>& newSubmissions,
        std::vector<std::shared_ptr<User>> newReviewers);
    void UpdateUI();

    void OnChooseTab(int tab);
    void OnClickReviewedSortScore() { Sort(LevelReviewSortOrder::SCORE); }
    void OnClickReviewedSortDate() { Sort(LevelReviewSortOrder::DATE); }

    std::string GetReviewerName(const std::string& userId) const;  // empty when unknown
    bool ShowNames = false;

private:
    DESCRIBED_PRIVATELY(LevelSubmissionListUI)
    std::vector<LevelSubmissionItemData> GetRows() const;
    void SortReviewed(std::vector<LevelSubmissionItemData>& rows) const;
    void Sort(LevelReviewSortOrder order);

    Ref<Label> title, unreviewedLabel, reviewedLabel;
    Ref<ToggleGroup> tabs;
    Ref<Object> sortGo;
    Ref<SortTab> reviewedSortScore, reviewedSortDate;
    Ref<ScrollView> submissionList;
    std::optional<LongList<LevelSubmissionItem, LevelSubmissionItemData>> submissionPool;

    std::string code, lastContextId;
    Submissions levelSubmissions;
    std::vector<std::shared_ptr<User>> reviewers;
    LevelSubmissionListTab currentTab{};
    LevelReviewSortOrder reviewedCurrentSortOrder{};
    bool reviewedCurrentSortOrderDesc = true;
};
DESCRIBE_DERIVED(
    LevelSubmissionListUI, BaseUI, title, unreviewedLabel, reviewedLabel, tabs, sortGo, reviewedSortScore,
    reviewedSortDate, submissionList, OnChooseTab, OnClickReviewedSortScore, OnClickReviewedSortDate)

}
