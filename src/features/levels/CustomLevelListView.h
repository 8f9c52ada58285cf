// The levels that players have made and shared: the daily ones, hot, new, liked most, liked by this player,
// and by name. What was fetched stays until a game was played.
#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/controls/TextField.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelItem.h"
#include "src/client/session/levels/LevelListView.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/client/ui/lists/SortTab.h"
#include "src/shared/records/levels/Level.h"

namespace Brastel {

DESCRIBED_ENUM(CustomLevelSortOrder, DAILY, HOT, NEW, TOP, LIKED, NAME)

class CustomLevelListView final : public LevelListView {
public:
    void Initialize() override;
    void UpdateUI() override;
    void ClearCache() { levels.Clear(); }
    bool IsFromBeforeAGame() const;

    void OnClickSortDaily() { Sort(CustomLevelSortOrder::DAILY); }
    void OnClickSortHot() { Sort(CustomLevelSortOrder::HOT); }
    void OnClickSortNew() { Sort(CustomLevelSortOrder::NEW); }
    void OnClickSortTop() { Sort(CustomLevelSortOrder::TOP); }
    void OnClickSortLiked() { Sort(CustomLevelSortOrder::LIKED); }
    void OnChangeTopTimeFrame(int value);
    void OnChangeName(const std::string& value);
    void OnClickDailyLevelInfo();

    static std::string GetUploadedCacheKey(CustomLevelSortOrder sortOrder, CustomLevelTopTimeFrame timeFrame);
    // The member of Level by which the backend sorts.
    static std::string GetCustomLevelSortOrder(
        CustomLevelSortOrder sortOrder, CustomLevelTopTimeFrame timeFrame);
    static int GetUploadedLevelLikes(
        const Level& level, CustomLevelSortOrder sortOrder, CustomLevelTopTimeFrame timeFrame);

private:
    DESCRIBED_PRIVATELY(CustomLevelListView)
    using LevelPages = Pages<LevelItemData>;

    void Sort(CustomLevelSortOrder sortOrder);
    Routine SearchSoon(std::string name);
    std::shared_ptr<LevelPages> MakePages() const;
    std::shared_ptr<LevelPages> MakeLikedPages() const;
    bool ShowsToday() const {
        return currentSortOrder == CustomLevelSortOrder::DAILY && currentSortOrderDesc;
    }
    void ShowDailyHeader();
    Routine RenewAt(DateTime date);

    std::vector<Ref<SortTab>> sortTabs;  // of all orders but the last
    Ref<Dropdown> topTimeFrameDropdown;
    Ref<TextField> nameInputField;
    Ref<Object> dailyHeaderGo, dailyTimer;
    Ref<Label> dailyTimerLabel;
    Ref<PagedListView> levelList;

    std::optional<PagedList<LevelItem, LevelItemData>> levelPool;
    OrderedMap<std::string, std::shared_ptr<LevelPages>> levels;  // by cache key and direction
    CustomLevelSortOrder currentSortOrder = CustomLevelSortOrder::DAILY;
    bool currentSortOrderDesc = true;
    CustomLevelTopTimeFrame topTimeFrame{};
    std::string searchedName;
    DateTime todayAskedDate;  // when the level of the day was last asked for
    RoutineHandle search, renewal;
    std::string lastContextId, shownKey;
};
DESCRIBE_DERIVED(
    CustomLevelListView, LevelListView, sortTabs, topTimeFrameDropdown, nameInputField, dailyHeaderGo,
    dailyTimer, dailyTimerLabel, levelList, OnClickSortDaily, OnClickSortHot, OnClickSortNew, OnClickSortTop,
    OnClickSortLiked, OnChangeTopTimeFrame, OnChangeName, OnClickDailyLevelInfo)

// What the level of the day is.
class DailyLevelInfoUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/daily_level_info";
};
DESCRIBE_DERIVED(DailyLevelInfoUI, BaseUI)

// The page with them.
class LevelBrowserUI final : public LevelBrowserUIBase {
public:
    void Open() override;
    void Back() override;  // to the play tab
    void ClearCache() override { levelList->ClearCache(); }
    void UpdateUI() override { levelList->UpdateUI(); }

private:
    DESCRIBED_PRIVATELY(LevelBrowserUI)
    Ref<CustomLevelListView> levelList;
};
DESCRIBE_DERIVED(LevelBrowserUI, BaseUI, levelList)

}
