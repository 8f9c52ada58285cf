// The runs on a level: the best of the season, of all time and of the club league, those of the race that has
// just ended, and the player's own on this device. To pick one, or several to compare with another.
//
// RunItems.h has the rows.
#pragma once

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/client/ui/lists/SortTab.h"
#include "src/features/leaderboards/RunItems.h"
#include "src/features/leaderboards/SeasonStepper.h"

namespace Brastel {

DESCRIBED_ENUM(RunBrowserTab, SEASON, GLOBAL, HISTORY, RACE, CLUB_LEAGUE_GROUP)
DESCRIBED_ENUM(HistorySortOrder, DATE, TIME)

class RunBrowserUI final : public RunBrowserUIBase {
public:
    void Open(
        const RunBrowserData& data, bool practiceGhost,
        std::function<void(std::shared_ptr<RunData>)> callback) override;
    void Open(
        const RunBrowserData& data, Runs selectedRuns, std::shared_ptr<RunData> baseRun,
        std::function<void(Runs)> callback) override;
    void ClearCache() override { onlineRuns.Clear(); }
    void UpdateUI() override;

    // What the rows ask and do.
    bool Multiple = false;
    std::shared_ptr<RunData> BaseRun;  // with which the others are compared; null when one is picked
    bool IsSelected(const std::string& runId) const;
    void Deselect(const std::string& runId);                    // its replay has gone
    void Select(const Brastel::Run& run, bool updateFromUser);  // with the player's looks of today
    void Select(const Race& race, const RacePlayer& player);
    void Select(const LocalRun& localRun);
    void SelectAuthorRun();

    void OnChooseTab(int tab);
    void OnChooseRegion(int region);  // 0: the world
    void OnChooseSeason(int chosen);
    void OnClickHistorySortDate() { SortHistory(HistorySortOrder::DATE, true); }
    void OnClickHistorySortTime() { SortHistory(HistorySortOrder::TIME, false); }
    void OnClickSelect();
    void OnClickSelectAll();
    void OnClickDisablePracticeGhost();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RunBrowserUI)
    // A ranking, and the player's place in it as soon as it is known.
    struct OnlineRuns {
        std::shared_ptr<Pages<RunItemData>> pages;
        std::shared_ptr<int> position;
    };

    void Show(const RunBrowserData& data);
    void ResetState();
    bool IsOnline() const;

    OnlineRuns& ShownRuns();
    OnlineRuns MakeOnlineRuns() const;
    void UpdateOnlineUI();
    void FetchUserRun();
    void ShowUserRun(std::shared_ptr<Brastel::Run> run);
    void UpdateHistoryUI();
    void SortHistory(HistorySortOrder order, bool descending);
    void UpdateRaceUI();

    bool ToggleOff(const std::string& runId);
    void LoadReplay(
        const std::string& runId, std::function<std::shared_ptr<RunData>(const std::string& path)> makeRun);
    void LoadStockAuthorRun(const std::string& address);
    void Choose(std::shared_ptr<RunData> run);
    void UpdateRows();

    Ref<ToggleGroup> tabs, regionTabs;
    std::vector<Ref<Object>> tabGos;  // in the order of RunBrowserTab
    Ref<SeasonStepper> seasonStepper;
    Ref<Object> historyGo, onlineGo, localGo, raceGo;
    Ref<Image> regionFlagIcon;
    Ref<SortTab> historySortDate, historySortTime;
    Ref<Object> multipleContainerGo, selectAllButton, practiceGhostContainerGo;
    Ref<PagedListView> runList;
    Ref<ScrollView> localRunList, raceRunList;
    Ref<UserRunItem> userRunItem;
    Ref<AuthorRunItem> authorRunItem;

    std::optional<PagedList<RunItem, RunItemData>> runPool;
    std::optional<LongList<LocalRunItem, LocalRunItemData>> localRunPool;
    std::optional<LongList<RaceRunItem, RaceRunItemData>> raceRunPool;

    bool practiceGhost = false;
    Runs selectedRuns;
    std::function<void(std::shared_ptr<RunData>)> singleCallback;
    std::function<void(Runs)> multipleCallback;

    std::string lastShown;  // the context and level for which all below holds
    RunBrowserTab currentTab{};
    bool world = true;
    int season = 0;
    OrderedMap<std::string, OnlineRuns> onlineRuns;
    Awaited awaitedUserRun;
    HistorySortOrder historyCurrentSortOrder{};
    bool historyCurrentSortOrderDesc = true;
};
DESCRIBE_DERIVED(
    RunBrowserUI, BaseUI, tabs, regionTabs, tabGos, seasonStepper, historyGo, onlineGo, localGo, raceGo,
    regionFlagIcon, historySortDate, historySortTime, multipleContainerGo, selectAllButton,
    practiceGhostContainerGo, runList, localRunList, raceRunList, userRunItem, authorRunItem, OnChooseTab,
    OnChooseRegion, OnChooseSeason, OnClickHistorySortDate, OnClickHistorySortTime, OnClickSelect,
    OnClickSelectAll, OnClickDisablePracticeGhost)

}
