/*
 * Lists shared levels in one order at a time and fetches them page by page. Sort,
 * OnChangeTopTimeFrame and SearchSoon change the settings and then call UpdateUI, which looks up
 * pages under a key of order, time frame and direction and makes those that are missing. Pages
 * carry their own copy of the settings or ids they were made with. ShowDailyHeader follows when
 * rows are shown and starts the routine that renews the daily list. Initialize must come before
 * UpdateUI, as it creates levelPool.
 */
#include "src/features/levels/CustomLevelListView.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/widgets/Countdown.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/levels/LevelProgress.h"

namespace Brastel {

REGISTER_COMPONENT(CustomLevelListView)
REGISTER_COMPONENT(DailyLevelInfoUI)
REGISTER_COMPONENT(LevelBrowserUI)

namespace {

using enum CustomLevelSortOrder;

constexpr float SEARCH_DELAY = 0.4f;  // seconds after the last letter

std::string Trim(const std::string& text) {
    const size_t first = text.find_first_not_of(" \t");
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(" \t") - first + 1);
}

// The servers choose the level of the day soon after midnight, if there is any. They may be a little late.
DateTime GetNextChoice(DateTime date) {
    // At 00:00:10 this gives 00:00:15, at 00:00:30 it gives 00:01:00. The result is always later
    // than the date, so a list asked for at exactly 00:00:15 is tried again a minute after
    // midnight.
    for (int seconds : {15, 60}) {
        const DateTime choice = date.Date() + TimeSpan::FromSeconds(seconds);
        if (date < choice) return choice;
    }
    // Ends after one more call, since midnight itself lies before the first choice: noon gives
    // 00:00:15 of the next day.
    return GetNextChoice(date.Date() + TimeSpan::FromDays(1));
}

std::string TimeFrameKey(CustomLevelTopTimeFrame timeFrame) {
    return ServerTime::Now().Format(timeFrame == CustomLevelTopTimeFrame::MONTH ? "yyyyMM" : "yyyy");
}

std::vector<std::string> GetLikedLevelIds(bool newestFirst) {
    std::vector<std::pair<DateTime, std::string>> liked;
    for (const auto& part : Session().UserProgressParts) {
        for (const auto& [levelId, progress] : part->levelProgresses) {
            if (progress.like) liked.emplace_back(progress.likeDate, levelId);
        }
    }
    std::ranges::stable_sort(liked, {}, &std::pair<DateTime, std::string>::first);
    if (newestFirst) std::ranges::reverse(liked);
    std::vector<std::string> ids;
    for (auto& [date, levelId] : liked) ids.push_back(std::move(levelId));
    return ids;
}

}

std::string CustomLevelListView::GetUploadedCacheKey(
    CustomLevelSortOrder sortOrder, CustomLevelTopTimeFrame timeFrame) {
    const std::string name(EnumName(sortOrder));
    // The direction isn't part of it: UpdateUI and SearchSoon append " desc" or " asc" and must
    // spell it alike.
    return sortOrder == TOP ? name + "-" + std::string(EnumName(timeFrame)) : name;
}

std::string CustomLevelListView::GetCustomLevelSortOrder(
    CustomLevelSortOrder sortOrder, CustomLevelTopTimeFrame timeFrame) {
    switch (sortOrder) {
        case HOT:
            return "hotScore";
        case NEW:
            return "creationDate";
        case TOP:
            // With MONTH in March 2031 this is likesPerTimeFrame.203103, one entry within the
            // member.
            return "likesPerTimeFrame." + TimeFrameKey(timeFrame);
        case NAME:
            return "nameSearch";
        default:
            return "dailyFeatureDate";
    }
}

int CustomLevelListView::GetUploadedLevelLikes(
    const Level& level, CustomLevelSortOrder sortOrder, CustomLevelTopTimeFrame timeFrame) {
    return sortOrder == TOP ? level.likesPerTimeFrame.GetOr(TimeFrameKey(timeFrame), 0) : level.likes;
}

// --- Pages ------------------------------------------------------------------------------------------------

std::shared_ptr<CustomLevelListView::LevelPages> CustomLevelListView::MakePages() const {
    if (currentSortOrder == LIKED) return MakeLikedPages();
    return std::make_shared<LevelPages>(
        [order = currentSortOrder, isDescending = currentSortOrderDesc, timeFrame = topTimeFrame,
         name = searchedName](const std::vector<LevelItemData>& known, auto answer) {
            // The last row known marks where the next page goes on; the first page has none. It is
            // a copy, so the row keeps its thumbnail.
            std::optional<Level> last;
            if (!known.empty()) {
                last = *known.back().level;
                last->thumbnail.clear();  // only its place is asked for
            }
            LevelService::GetLevels(
                GetCustomLevelSortOrder(order, timeFrame), isDescending ? "desc" : "asc", name, last,
                [=, isFirst = known.empty()](LevelServiceResult result, std::vector<Level> page) {
                    if (isFirst && result == LevelServiceResult::SUCCESS) {
                        Analytics::LogEvent(Analytics::EVENT_BROWSE_LEVELS, {{"mode", EnumName(order)}});
                    }
                    std::vector<LevelItemData> rows;
                    for (Level& level : page) {
                        const int likes = GetUploadedLevelLikes(level, order, timeFrame);
                        const bool isToday = isFirst && rows.empty() && order == DAILY && isDescending;
                        rows.push_back({std::make_shared<Level>(std::move(level)), likes, isToday});
                    }
                    // Moving the levels out leaves the size of page as it was. A short page is the
                    // last; if a page held 20, 40 levels would take a third, empty one to find the
                    // end.
                    answer(result, std::move(rows), page.size() < Constants::LEVEL_BROWSER_ENTRY_COUNT);
                });
        });
}

// These go on after the ids that were asked for: levels that were deleted don't come back.
std::shared_ptr<CustomLevelListView::LevelPages> CustomLevelListView::MakeLikedPages() const {
    // The ids are fixed here, so likes given later don't shift the slices. next is shared because
    // the closure is const and its copies must count together. With 20 to a page, 45 ids are asked
    // for as 0 to 19, 20 to 39 and 40 to 44.
    return std::make_shared<LevelPages>([ids = GetLikedLevelIds(currentSortOrderDesc),
                                         next = std::make_shared<size_t>(0)](
                                            const std::vector<LevelItemData>&, auto answer) {
        const size_t end = std::min(*next + Constants::LEVEL_BROWSER_ENTRY_COUNT, ids.size());
        const std::vector<std::string> wanted(
            ids.begin() + std::ptrdiff_t(*next), ids.begin() + std::ptrdiff_t(end));
        // The end is judged by the ids and not by the answer, which may be short in the middle
        // when levels were deleted.
        LevelService::GetSpecificLevels(
            wanted, [=, isFirst = *next == 0, isLast = wanted.size() < Constants::LEVEL_BROWSER_ENTRY_COUNT](
                        LevelServiceResult result, std::vector<Level> page) {
                std::vector<LevelItemData> rows;
                // A failed answer leaves next where it is, so the same ids are asked for again.
                if (result == LevelServiceResult::SUCCESS) {
                    *next = end;
                    if (isFirst) {
                        Analytics::LogEvent(Analytics::EVENT_BROWSE_LEVELS, {{"mode", EnumName(LIKED)}});
                    }
                }
                for (Level& level : page) {
                    const int likes = level.likes;
                    rows.push_back({std::make_shared<Level>(std::move(level)), likes});
                }
                answer(result, std::move(rows), isLast);
            });
    });
}

// --- The view ---------------------------------------------------------------------------------------------

bool CustomLevelListView::IsFromBeforeAGame() const { return lastContextId != Context::Instance()->id; }

void CustomLevelListView::Initialize() {
    // After a game likes have changed, and there may be new levels.
    if (IsFromBeforeAGame()) ClearCache();
    lastContextId = Context::Instance()->id;
    std::vector<Dropdown::Option> options;  // in the language of this moment
    for (int n = 0; n < EnumCount<CustomLevelTopTimeFrame>(); ++n) {
        options.push_back({GetText(CustomLevelTopTimeFrame(n))});
    }
    topTimeFrameDropdown->SetOptions(std::move(options));
    if (levelPool) return;
    levelPool.emplace(*levelList);
    levelPool->onShow = [this] { ShowDailyHeader(); };
}

void CustomLevelListView::UpdateUI() {
    // A tab's index is its order. NAME has no tab, so during a search none is marked.
    for (size_t n = 0; n < sortTabs.size(); ++n) {
        sortTabs[n]->Show(CustomLevelSortOrder(n) == currentSortOrder, currentSortOrderDesc);
    }
    topTimeFrameDropdown->object->SetActive(currentSortOrder == TOP);
    topTimeFrameDropdown->SetIndexWithoutNotify(int(topTimeFrame));
    // With a notification the emptied field would start a search, and SearchSoon would switch to
    // DAILY.
    if (currentSortOrder != NAME) nameInputField->SetTextWithoutNotify("");

    // Indexed by the order, so it must follow the enum.
    constexpr const char* EMPTY_TEXTS[] = {"no_daily_levels", "no_published_levels", "no_published_levels",
                                           "no_top_levels",   "no_liked_levels",     "no_results"};
    levelList->SetEmptyText(EMPTY_TEXTS[size_t(currentSortOrder)]);

    const std::string key =
        GetUploadedCacheKey(currentSortOrder, topTimeFrame) + (currentSortOrderDesc ? " desc" : " asc");
    std::shared_ptr<LevelPages>& pages = levels[key];
    // True when the list on screen has lost its pages to ClearCache, as after RenewAt.
    const bool isRenewed = !pages && key == shownKey;
    if (!pages) {
        pages = MakePages();
        if (ShowsToday()) todayAskedDate = ServerTime::Now();
    }
    shownKey = key;
    isRenewed ? levelPool->Renew(pages) : levelPool->Show(pages);
}

// The clock is there on days that have a level.
void CustomLevelListView::ShowDailyHeader() {
    renewal.Stop();
    const auto& rows = levelPool->Shown()->Rows();
    dailyHeaderGo->SetActive(ShowsToday() && !rows.empty());
    if (!ShowsToday()) return;
    DateTime end;
    if (!rows.empty()) end = rows.front().level->dailyFeatureDate.Date() + TimeSpan::FromDays(1);
    dailyTimer->SetActive(ServerTime::Now() < end);
    Countdown::Show(*dailyTimerLabel, end);
    // Say Monday's level is shown: end is Tuesday 00:00, so the next try is at 00:00:15. If that
    // still brings Monday's, todayAskedDate is the later of the two and the try after it comes at
    // 00:01:00, then on Wednesday.
    renewal = Run(RenewAt(GetNextChoice(std::max(end, todayAskedDate))));
}

Routine CustomLevelListView::RenewAt(DateTime date) {
    // Waits at least a second even for a date gone by, so that renewals can't follow each other
    // without a pause.
    do {
        co_await RealSeconds(1);
    } while (ServerTime::Now() < date);
    // Empties all orders, but shownKey stays, so UpdateUI calls Renew and not Show.
    ClearCache();
    UpdateUI();
}

void CustomLevelListView::Sort(CustomLevelSortOrder sortOrder) {
    // Otherwise a search still waiting would replace the chosen order a moment later.
    search.Stop();
    // Must be worked out before currentSortOrder changes. HOT chosen again turns from descending
    // to ascending; another order starts descending.
    currentSortOrderDesc = sortOrder != currentSortOrder || !currentSortOrderDesc;
    currentSortOrder = sortOrder;
    levelPool->ScrollToTop();
    UpdateUI();
}

void CustomLevelListView::OnChangeTopTimeFrame(int value) {
    topTimeFrame = CustomLevelTopTimeFrame(value);
    levelPool->ScrollToTop();
    UpdateUI();
}

void CustomLevelListView::OnChangeName(const std::string& value) {
    search.Stop();
    search = Run(SearchSoon(value));
}

// Not for every letter: a name is typed quickly.
Routine CustomLevelListView::SearchSoon(std::string name) {
    // name is a copy, since the text that OnChangeName was given may be gone after the wait.
    co_await RealSeconds(SEARCH_DELAY);
    currentSortOrder = name.empty() ? DAILY : NAME;
    currentSortOrderDesc = name.empty();
    searchedName = Trim(name);
    levels.Remove(GetUploadedCacheKey(NAME, topTimeFrame) + " asc");  // of another name
    // Without a shown key UpdateUI takes the results for a new list and not for a renewal of the
    // last.
    shownKey.clear();
    levelPool->ScrollToTop();
    UpdateUI();
}

void CustomLevelListView::OnClickDailyLevelInfo() { Dialogs::Get<DailyLevelInfoUI>().Open(); }

// --- The page ---------------------------------------------------------------------------------------------

void LevelBrowserUI::Open() {
    // Lists open at their top, but a game leads back to where one was.
    auto& rows = *levelList->object->GetInTree<PagedListView>(true);
    const Vector2 place = rows.Offset();
    LevelBrowserUIBase::Open();
    // Asked before Initialize, which takes over the id of the current context and so makes the
    // answer false.
    if (levelList->IsFromBeforeAGame()) rows.SetOffset(place);
    levelList->Initialize();
    levelList->UpdateUI();
    Screens::Instance().Menu().ShowPendingRewards();
}

void LevelBrowserUI::Back() {
    LevelBrowserUIBase::Back();
    Dialogs::Get<MenuUIBase>().Open(MenuPanel::PLAY);
}

}
