// The best runs of teams on a level, for each size of a team and for events. One is watched with all its
// members.
#pragma once

#include "engine/controls/Dropdown.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/PlaceTile.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/shared/records/levels/Run.h"

namespace Brastel {

class TeamSurvivalRunUserItem final : public Component, public IPoolItem<TeamSurvivalRunUser> {
public:
    void Initialize(const TeamSurvivalRunUser& user) override;

private:
    DESCRIBED_PRIVATELY(TeamSurvivalRunUserItem)

    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel;
};
DESCRIBE(TeamSurvivalRunUserItem, skinView, displayNameLabel, clubLabel)

struct TeamSurvivalRunItemData {
    int position = 0;
    std::shared_ptr<TeamSurvivalRun> run;
};

// A run of the list.
class TeamSurvivalRunItem : public Component, public IPoolItem<TeamSurvivalRunItemData> {
public:
    void Initialize(const TeamSurvivalRunItemData& data) override;
    void OnClickSelect();
    void OnLongPressTooltip();

protected:
    DESCRIBED_PRIVATELY(TeamSurvivalRunItem)
    void ShowRun();
    void Delete() const;

    Ref<PlaceTile> place;
    Ref<Label> timeLabel, dateLabel;
    Ref<Object> users;
    std::optional<ItemPool<TeamSurvivalRunUserItem, TeamSurvivalRunUser>> userPool;
    std::shared_ptr<TeamSurvivalRun> run;
};
DESCRIBE(TeamSurvivalRunItem, place, timeLabel, dateLabel, users, OnClickSelect, OnLongPressTooltip)

// The player's best, above it.
class UserTeamSurvivalRunUserItem final : public TeamSurvivalRunItem {
public:
    using TeamSurvivalRunItem::Initialize;
    void Initialize(std::shared_ptr<TeamSurvivalRun> newRun, int position);
};
DESCRIBE_DERIVED(UserTeamSurvivalRunUserItem, TeamSurvivalRunItem)

class TeamSurvivalRunBrowserUI final : public TeamSurvivalRunBrowserUIBase {
public:
    using Runs = std::vector<std::shared_ptr<RunData>>;

    void Open(const TeamSurvivalRunBrowserData& data, std::function<void(Runs)> newCallback) override;
    void ClearCache() override { runs.Clear(); }
    void UpdateUI();
    // Loads what its members did. Those whose replay can't be had are left out.
    void Select(const TeamSurvivalRun& run);
    void OnChangeTag(int index);

    static std::string GetTagName(std::string_view tag);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(TeamSurvivalRunBrowserUI)
    using RunPages = Pages<TeamSurvivalRunItemData>;

    std::shared_ptr<RunPages> MakePages() const;
    void FetchUserRun();
    int GetPosition(const TeamSurvivalRun& run) const;

    Ref<Dropdown> tagDropdown;
    Ref<PagedListView> runList;
    Ref<UserTeamSurvivalRunUserItem> userRunItem;

    std::optional<PagedList<TeamSurvivalRunItem, TeamSurvivalRunItemData>> runPool;
    std::function<void(Runs)> callback;
    std::vector<std::string> tags;
    std::string currentTag;
    std::string lastShown;                                    // the context and level of what is kept
    OrderedMap<std::string, std::shared_ptr<RunPages>> runs;  // by tag
    Awaited awaitedUserRun;
};
DESCRIBE_DERIVED(TeamSurvivalRunBrowserUI, BaseUI, tagDropdown, runList, userRunItem, OnChangeTag)

}
