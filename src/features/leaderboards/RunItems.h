// The rows of the run browser: runs of the rankings, the player's own best, those of a race, the author's,
// and what was recorded on this device.
#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/PlaceTile.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/levels/LocalRun.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/Race.h"

namespace Brastel {

// Only declared, since RunBrowserUI.h includes this header and including it here would make a
// circle.
class RunBrowserUI;
// Enough for declaring MakeOptions; whoever calls it needs the full type.
struct TooltipOption;

// What they have in common: the time, how it compares, and whether it is chosen.
class RunRow : public Component {
public:
    // Draws from what the last Initialize stored. The online rows use their run without a null
    // test, so Initialize has to come first.
    virtual void UpdateUI() = 0;

protected:
    DESCRIBED_PRIVATELY(RunRow)
    RunBrowserUI& Browser() const;
    // Called by the UpdateUI of each kind of row. The id decides the marking, the time decides the
    // label and the difference.
    void ShowTime(const std::string& runId, int64_t time);
    // To be asked before a pick is passed to the browser.
    bool CanSelect(const std::string& runId) const;

    // Marks the base run as well as the chosen ones, with a style for each.
    Ref<StyledBox> selectedGo;
    Ref<Label> timeLabel;
    // Hidden unless there is a base run to compare with.
    Ref<TimeDifferenceLabel> timeDifferenceLabel;
};
DESCRIBE(RunRow, selectedGo, timeLabel, timeDifferenceLabel)

struct RunItemData {
    int position = 0;
    // Shared with the row and with callbacks that wait for an answer, so a change made there is
    // seen by whoever holds the same run.
    std::shared_ptr<Brastel::Run> run;
};

// Rows whose run the servers keep.
class OnlineRunRow : public RunRow {
public:
    void CopyRunId();
    void SetShadowRun(bool shadowRun);
    void Delete();

protected:
    // The entries that both kinds of online row have. RunItem adds them to the tooltip of the
    // run's player, UserRunItem puts its own after them.
    std::vector<TooltipOption> MakeOptions();
    // Null until Initialize, and replaced by each further call. A callback that may run later
    // should copy the pointer and not read it through the row.
    std::shared_ptr<Brastel::Run> run;
};
DESCRIBE_DERIVED(OnlineRunRow, RunRow)

class RunItem final : public OnlineRunRow, public IPoolItem<RunItemData> {
public:
    void Initialize(const RunItemData& data) override;
    void UpdateUI() override;
    void OnClickSelect();
    void OnLongPressTooltip();
    // While the club league lasts, nobody sees how other clubs run its levels.
    bool IsReplayLockedForClubLeague() const;

private:
    DESCRIBED_PRIVATELY(RunItem)

    Ref<PlaceTile> place;
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel, dateLabel;
    // Kept so that UpdateUI can redraw the place without new data.
    int position = 0;
};
DESCRIBE_DERIVED(
    RunItem, OnlineRunRow, place, playerIconView, skinView, displayNameLabel, clubLabel, dateLabel,
    OnClickSelect, OnLongPressTooltip)

class UserRunItem final : public OnlineRunRow {
public:
    // Takes run and position directly: the browser has a single row of this kind, outside the
    // pools.
    void Initialize(std::shared_ptr<Brastel::Run> newRun, int newPosition);
    void UpdateUI() override;
    void OnClickSelect();
    void OnLongPressTooltip();
    void CopyUserId();
    void UpdateRunInfo();  // with the name and looks of today

private:
    DESCRIBED_PRIVATELY(UserRunItem)

    Ref<PlaceTile> place;
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel, dateLabel;
    int position = 0;
};
DESCRIBE_DERIVED(
    UserRunItem, OnlineRunRow, place, playerIconView, skinView, displayNameLabel, clubLabel, dateLabel,
    OnClickSelect, OnLongPressTooltip)

struct RaceRunItemData {
    std::shared_ptr<Race> race;
    // A copy, so later changes to the race's players don't reach the row until it is initialized
    // again.
    RacePlayer player;
};

// Not an OnlineRunRow: it has a race and a player but no Run, so the entries for copying, flagging
// or deleting a run don't apply.
class RaceRunItem final : public RunRow, public IPoolItem<RaceRunItemData> {
public:
    void Initialize(const RaceRunItemData& newData) override;
    void UpdateUI() override;
    void OnClickSelect();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(RaceRunItem)

    Ref<PlaceTile> place;
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel, trophyLabel, trophyChangeLabel;
    RaceRunItemData data;
};
DESCRIBE_DERIVED(
    RaceRunItem, RunRow, place, playerIconView, skinView, displayNameLabel, clubLabel, trophyLabel,
    trophyChangeLabel, OnClickSelect, OnLongPressTooltip)

class AuthorRunItem final : public RunRow {
public:
    void Initialize(int64_t newAuthorTime);
    void UpdateUI() override;
    void OnClickSelect();
    void OnClickShowMedals();

private:
    // 0 before Initialize as well as for a level without an author time; in both cases a tap does
    // nothing.
    int64_t authorTime = 0;
};
DESCRIBE_DERIVED(AuthorRunItem, RunRow, OnClickSelect, OnClickShowMedals)

class LocalRunItem final : public RunRow, public IPoolItem<LocalRunItemData> {
public:
    void Initialize(const LocalRunItemData& newData) override;
    void UpdateUI() override;
    void OnClickSelect();
    // Both upload marks open the menu of the long press, and the upload starts only from there.
    void OnClickUploadPending() { ShowTooltip(); }
    void OnClickUploadFailed() { ShowTooltip(); }
    void OnLongPressTooltip() { ShowTooltip(); }
    void ShowTooltip();
    void Upload();
    void Delete();

private:
    DESCRIBED_PRIVATELY(LocalRunItem)

    Ref<Label> dateLabel;
    Ref<Object> uploadPendingButton, uploadFailedButton, unfinishedGo;
    LocalRunItemData data;
};
DESCRIBE_DERIVED(
    LocalRunItem, RunRow, dateLabel, uploadPendingButton, uploadFailedButton, unfinishedGo, OnClickSelect,
    OnClickUploadPending, OnClickUploadFailed, OnLongPressTooltip)

}
