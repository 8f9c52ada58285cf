/*
 * Lets the player pick one run or several for a level, and hands the pick to the callback given to
 * Open. Both forms of Open end in Show, which keeps the last tab while context and level are
 * unchanged, and UpdateUI then draws that tab. Online rankings are cached by key and fetched by
 * their pages, while history and race rows are built on the spot. Select takes a chosen run off
 * again or obtains its RunData and passes it to Choose. In single mode Choose closes the dialog
 * and delivers; in multiple mode it collects runs until OnClickSelect delivers them.
 */
#include "src/features/leaderboards/RunBrowserUI.h"

#include <algorithm>
#include "src/client/session/WhenAnswered.h"

#include "engine/content/Content.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/ReplayLoaderController.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

REGISTER_COMPONENT(RunBrowserUI)

namespace {

using enum RunBrowserTab;

// Needs a session with a user; there is no check for null.
const User& OwnUser() { return *Session().User; }

void ShowReplayError() { ShowAlert("load_replay_error"); }

}

void RunBrowserUI::OnCreate() {
    runPool.emplace(*runList);
    localRunPool.emplace(*localRunList->object);
    raceRunPool.emplace(*raceRunList->object);
}

// --- Opening ----------------------------------------------------------------------------------------------

void RunBrowserUI::Open(
    const RunBrowserData& data, bool offersNoGhost, std::function<void(std::shared_ptr<RunData>)> callback) {
    // The whole mode is set before Show, because Show already draws from it. Clearing the
    // selection drops runs left from an earlier opening with multiple choice.
    Multiple = false;
    practiceGhost = offersNoGhost;
    BaseRun = nullptr;
    selectedRuns.clear();
    singleCallback = std::move(callback);
    Show(data);
}

void RunBrowserUI::Open(
    const RunBrowserData& data, Runs selected, std::shared_ptr<RunData> baseRun,
    std::function<void(Runs)> callback) {
    // The runs passed in start out selected, and the dialog changes its own list of them. Closing
    // it by other means than OnClickSelect leaves the callback uncalled.
    Multiple = true;
    practiceGhost = false;
    BaseRun = std::move(baseRun);
    selectedRuns = std::move(selected);
    multipleCallback = std::move(callback);
    Show(data);
}

void RunBrowserUI::Show(const RunBrowserData& data) {
    RunBrowserUIBase::Open();
    // Has to precede ResetState and UpdateUI, which read the level from it.
    Data = data;
    const bool isInLeague = Session().IsUserParticipatingInClubLeague(data.levelId);
    // The season tab and the league tab stand in for each other: exactly one is active, depending
    // on whether this level counts for the player's club league.
    tabGos[size_t(SEASON)]->SetActive(!isInLeague);
    tabGos[size_t(CLUB_LEAGUE_GROUP)]->SetActive(isInLeague);
    tabGos[size_t(RACE)]->SetActive(Context::Instance()->origin == ContextOrigin::ENDED_RACE_GAME);
    const std::string shown =
        Context::Instance()->id + " " + data.levelId + " " + std::to_string(data.levelVersion);
    // The club may have left its league meanwhile, or the player the club.
    const bool isTabThere = tabGos[size_t(currentTab)]->IsActive();
    // The exchange stands first so that lastShown is updated even when the tab is gone. A new
    // context, level or version resets the dialog, and so does a tab that was just hidden, such as
    // the league tab after leaving the club.
    if (std::exchange(lastShown, shown) != shown || !isTabThere) ResetState();
    UpdateUI();
}

void RunBrowserUI::ResetState() {
    const DataController& data = Session();
    // The order follows which tabs Show has made active. The race comes first, then the league,
    // and SEASON is reached only outside the league, where its tab exists.
    currentTab = Context::Instance()->origin == ContextOrigin::ENDED_RACE_GAME       ? RACE
                 : data.IsUserParticipatingInClubLeague(Data.levelId)                ? CLUB_LEAGUE_GROUP
                 : LocalData::Instance().settings.general.runBrowserDefaultTabGlobal ? GLOBAL
                                                                                     : SEASON;
    world = true;
    season = data.SeasonNumber();
    ClearCache();
}

// The tabs whose rows come from a service; history and race are built from what is at hand.
bool RunBrowserUI::IsOnline() const { return currentTab != HISTORY && currentTab != RACE; }

void RunBrowserUI::UpdateUI() {
    tabs->ChooseWithoutNotify(int(currentTab));
    // The league group has no regions, so world is ignored there even when it was left false.
    const bool hasRegions = currentTab == SEASON || currentTab == GLOBAL;
    regionTabs->object->SetActive(hasRegions);
    regionTabs->ChooseWithoutNotify(world ? 0 : 1);
    regionFlagIcon->SetSprite(Content::Current().Get<Sprite>(GetSprite(OwnUser().country)));
    seasonStepper->object->SetActive(currentTab == SEASON);
    historyGo->SetActive(currentTab == HISTORY);
    onlineGo->SetActive(IsOnline());
    localGo->SetActive(currentTab == HISTORY);
    raceGo->SetActive(currentTab == RACE);
    multipleContainerGo->SetActive(Multiple);
    selectAllButton->SetActive(currentTab == HISTORY);  // the replays of others come one by one
    practiceGhostContainerGo->SetActive(practiceGhost);
    authorRunItem->Initialize(Data.authorTime);

    if (currentTab == HISTORY) return UpdateHistoryUI();
    if (currentTab == RACE) return UpdateRaceUI();
    UpdateOnlineUI();
}

void RunBrowserUI::OnChooseTab(int tab) {
    currentTab = RunBrowserTab(tab);
    UpdateUI();
}

void RunBrowserUI::OnChooseRegion(int region) {
    world = region == 0;
    UpdateUI();
}

// --- Rankings ---------------------------------------------------------------------------------------------

RunBrowserUI::OnlineRuns& RunBrowserUI::ShownRuns() {
    // Holds only what changes the ranking: "SEASON 5 region" for the country in season 5, "GLOBAL"
    // for the world, and "CLUB_LEAGUE_GROUP" whatever the region and season are.
    const std::string key = std::string(EnumName(currentTab)) +
                            (currentTab == SEASON ? " " + std::to_string(season) : "") +
                            (world || currentTab == CLUB_LEAGUE_GROUP ? "" : " region");
    OnlineRuns& runs = onlineRuns[key];
    // Null pages mean the key is new. The entry is filled in place, so the returned reference is
    // to the cached one.
    if (!runs.pages) runs = MakeOnlineRuns();
    return runs;
}

RunBrowserUI::OnlineRuns RunBrowserUI::MakeOnlineRuns() const {
    // A shared cell, since the position arrives with the ranking while the player's own row may be
    // drawn before or after that.
    auto position = std::make_shared<int>(POSITION_NOT_READY);
    // The choice is copied into the closure because the fields may have changed by the time the
    // pages ask. Nothing in it refers to the dialog.
    auto fetch = [=, tab = currentTab, isWorld = world, wantedSeason = season, id = Data.levelId,
                  version = Data.levelVersion](const std::vector<RunItemData>&, auto answer) {
        auto take = [=](RunServiceResult result, std::vector<Brastel::Run> runs, int32_t ownPosition) {
            // The position is written before the rows are handed over, so a handler that runs on
            // the new rows reads the right one. A failure leaves it at POSITION_NOT_READY.
            if (result == RunServiceResult::SUCCESS) {
                *position = ownPosition;
                Analytics::Parameters parameters{{"mode", EnumName(tab)}};
                if (tab != CLUB_LEAGUE_GROUP) parameters.emplace_back("world", isWorld);
                if (tab == SEASON) parameters.emplace_back("season", wantedSeason);
                Analytics::LogEvent(Analytics::EVENT_BROWSE_RUNS, parameters);
            }
            std::vector<RunItemData> rows;
            // Each run is moved into an object of its own that the row shares. Positions count
            // from 0.
            for (Brastel::Run& run : runs)
                rows.push_back({int(rows.size()), std::make_shared<Brastel::Run>(std::move(run))});
            answer(result, std::move(rows), true);
        };
        const Country country = OwnUser().country;
        if (tab == CLUB_LEAGUE_GROUP) {
            const DataController& data = Session();
            // Answering with an empty success shows no rows and no alert, and keeps the lines
            // below from using a club that is gone.
            if (!data.ClubData) return answer(RunServiceResult::SUCCESS, {}, true);  // it was left just now
            // The league uses its own running season, not the one on the stepper, and the group is
            // the club's in that season.
            const int now = data.CurrentClubLeagueSeason->season;
            const ClubLeagueData& league = data.ClubData->club.GetClubLeagueData(now);
            RunService::GetBestClubLeagueRuns(id, version, now, league.leagueNum, league.group, take);
        } else if (tab == SEASON) {
            isWorld ? RunService::GetBestSeasonWorldRuns(id, version, wantedSeason, take)
                    : RunService::GetBestSeasonRegionRuns(id, version, wantedSeason, country, take);
        } else {
            isWorld ? RunService::GetBestGlobalWorldRuns(id, version, take)
                    : RunService::GetBestGlobalRegionRuns(id, version, country, take);
        }
    };
    return {std::make_shared<Pages<RunItemData>>(fetch), position};
}

void RunBrowserUI::UpdateOnlineUI() {
    seasonStepper->Show(season);
    // The own row and its handler belong to the list shown before. They are dropped before
    // FetchUserRun, which may set them again through ShowUserRun.
    userRunItem->object->SetActive(false);
    runPool->onShow = nullptr;
    runPool->Show(ShownRuns().pages);
    FetchUserRun();
}

void RunBrowserUI::OnChooseSeason(int chosen) {
    season = chosen;
    UpdateUI();
}

void RunBrowserUI::FetchUserRun() {
    awaitedUserRun.Drop();  // that of another list
    auto take = awaitedUserRun.Answer([this](RunServiceResult result, std::shared_ptr<Brastel::Run> run) {
        // The answer may come when the dialog is closed or shows history or a race, where neither
        // the row nor an error message belongs.
        if (!IsOpen() || !IsOnline()) return;
        if (result != RunServiceResult::SUCCESS) {
            return ShowProblem(result);
        }
        const bool isOfWorld = world || currentTab == CLUB_LEAGUE_GROUP;
        // No run leaves the row hidden. In a region the run must also be from the player's present
        // country, otherwise it would stand beside a ranking it is not part of.
        if (run && (isOfWorld || run->country == OwnUser().country)) ShowUserRun(std::move(run));
    });
    DataController& data = Session();
    // The league tab shares the other branch with GLOBAL, so the run shown beside the group is the
    // player's global one.
    if (currentTab == SEASON) {
        data.FetchSeasonUserRun(Data.levelId, Data.levelVersion, season, take);
    } else {
        data.FetchGlobalUserRun(Data.levelId, Data.levelVersion, take);
    }
}

// Its place comes with the ranking, sooner or later.
void RunBrowserUI::ShowUserRun(std::shared_ptr<Brastel::Run> run) {
    userRunItem->object->SetActive(true);
    // Run and ranking may arrive in either order. If the ranking came first its position is read
    // here; if it comes later, the handler below draws the row again with it.
    userRunItem->Initialize(run, *ShownRuns().position);
    runPool->onShow = [this, run] { userRunItem->Initialize(run, *ShownRuns().position); };
}

// --- The player's own runs, and those of a race -----------------------------------------------------------

void RunBrowserUI::UpdateHistoryUI() {
    const bool isByDate = historyCurrentSortOrder == HistorySortOrder::DATE;
    historySortDate->Show(isByDate, historyCurrentSortOrderDesc);
    historySortTime->Show(!isByDate, historyCurrentSortOrderDesc);

    const LocalRunList& runs = LocalData::Instance().GetLocalRunList(Data.levelId, Data.levelVersion);
    std::vector<LocalRunItemData> rows;
    // Finished runs go in before unfinished ones. As the sort is stable, runs of equal date or
    // time keep that order.
    for (const auto& run : runs.localRuns) rows.push_back({run});
    for (const auto& run : runs.unfinishedLocalRuns) rows.push_back({run, true});
    const auto comesFirst = [=](const LocalRunItemData& a, const LocalRunItemData& b) {
        return isByDate ? a.localRun->date < b.localRun->date : a.localRun->time < b.localRun->time;
    };
    // Descending swaps the arguments instead of negating the result. A negated comparison would
    // put equal runs before each other, which breaks the ordering a sort requires.
    std::ranges::stable_sort(rows, [&](const LocalRunItemData& a, const LocalRunItemData& b) {
        return historyCurrentSortOrderDesc ? comesFirst(b, a) : comesFirst(a, b);
    });
    localRunPool->Set(std::move(rows));
}

// The newest, and the fastest, come first.
void RunBrowserUI::SortHistory(HistorySortOrder order, bool descending) {
    // The same order chosen again flips the direction, and the argument counts only for a new one.
    // With DATE descending, DATE gives ascending, while TIME with false gives the fastest first.
    // This must precede the assignment below, or the comparison would hold each time.
    historyCurrentSortOrderDesc =
        order == historyCurrentSortOrder ? !historyCurrentSortOrderDesc : descending;
    historyCurrentSortOrder = order;
    ScrollViewExtensions::ScrollToTop(*localRunList);
    UpdateUI();
}

void RunBrowserUI::UpdateRaceUI() {
    std::vector<RaceRunItemData> rows;
    const std::shared_ptr<Race>& race = Context::Instance()->race;
    // Without a race the list is still set, and so emptied.
    if (race) {
        for (const RacePlayer& player : race->players) rows.push_back({race, player});
    }
    // The smallest sort value comes first, and players with equal values keep their order in the
    // race.
    std::ranges::stable_sort(rows, {}, [](const RaceRunItemData& row) { return row.player.GetSortValue(); });
    raceRunPool->Set(std::move(rows));
}

// --- The choice -------------------------------------------------------------------------------------------

bool RunBrowserUI::IsSelected(const std::string& runId) const {
    // Compared by id, not by pointer, as selecting a run builds a new RunData each time.
    return std::ranges::any_of(selectedRuns, [&](const auto& run) { return run->id == runId; });
}

void RunBrowserUI::Deselect(const std::string& runId) {
    std::erase_if(selectedRuns, [&](const auto& run) { return run->id == runId; });
    UpdateRows();
}

// True means the click is used up and the caller must not load the run. Outside multiple choice
// nothing is toggled, so the run goes on to Choose.
bool RunBrowserUI::ToggleOff(const std::string& runId) {
    if (!Multiple || !IsSelected(runId)) return false;
    Deselect(runId);
    return true;
}

// Searches the tree at each call instead of keeping a list, so it reaches whichever rows exist at
// that moment.
void RunBrowserUI::UpdateRows() {
    std::vector<RunRow*> rows;
    object->CollectInTree(rows);
    for (RunRow* row : rows) row->UpdateUI();
}

void RunBrowserUI::Choose(std::shared_ptr<RunData> run) {
    // A replay may finish loading after the dialog was closed; its run is then dropped.
    if (!IsOpen()) return;
    if (Multiple) {
        selectedRuns.push_back(std::move(run));
        return UpdateRows();
    }
    // Closed before the callback, so that a callback which opens this dialog again is not undone.
    Close();
    singleCallback(std::move(run));
}

void RunBrowserUI::LoadReplay(
    const std::string& runId, std::function<std::shared_ptr<RunData>(const std::string& path)> makeRun) {
    // makeRun is called only on success and while the dialog still exists, which the captured
    // reference tells. A failure is reported either way.
    ReplayLoaderController::Instance().LoadReplay(
        Data.levelId, Data.levelVersion, runId,
        [self = Ref(this), makeRun = std::move(makeRun)](
            ReplayLoaderResult result, const std::string& path, std::exception_ptr exception) {
            if (result != ReplayLoaderResult::SUCCESS) {
                return ErrorHandler::HandleReplayLoaderError(result, exception);
            }
            if (self) self->Choose(makeRun(path));
        });
}

void RunBrowserUI::Select(const Brastel::Run& run, bool updateFromUser) {
    if (ToggleOff(run.id)) return;
    // Captures the run by value, because the caller's reference may be gone when the replay has
    // loaded.
    LoadReplay(run.id, [=](const std::string& path) {
        auto chosen = std::make_shared<RunData>(run, path);
        if (updateFromUser) chosen->UpdateFromUser(OwnUser());
        return chosen;
    });
}

void RunBrowserUI::Select(const Race& race, const RacePlayer& player) {
    if (ToggleOff(player.runId)) return;
    LoadReplay(
        player.runId, [=](const std::string& path) { return std::make_shared<RunData>(race, player, path); });
}

void RunBrowserUI::Select(const LocalRun& localRun) {
    // Unlike the other two, this needs no LoadReplay: the run is built from the local record and
    // chosen at once.
    if (!ToggleOff(localRun.id)) Choose(std::make_shared<RunData>(localRun, OwnUser()));
}

// Where it lies depends on where the level is from: this device, the game itself, or the servers.
void RunBrowserUI::SelectAuthorRun() {
    // The author's run goes by one fixed id, whichever of the places below it comes from, so a
    // second click takes it off.
    if (ToggleOff(Constants::AUTHOR_RUN_ID)) return;
    const StockLevel* stock = GetCatalogues().levels.Find(Data.levelId);
    const ContextOrigin origin = Context::Instance()->origin;
    // Here the level may be one made on this device. Its author's run is then looked up among the
    // editor runs of the level, by the id the level names.
    if (origin == ContextOrigin::BROADCAST_LEVELS || origin == ContextOrigin::BROADCAST_LEVELS_GAME) {
        LocalData& local = LocalData::Instance();
        const auto* level = FindBy(local.GetLocalLevelList().localLevels, &LocalLevel::id, Data.levelId);
        const auto* run =
            level
                ? FindBy(local.GetEditorRunList(Data.levelId).localRuns, &LocalRun::id, (*level)->authorRunId)
                : nullptr;
        if (run) {
            auto chosen = std::make_shared<RunData>(**run, OwnUser());
            // Replaces the local id, without which IsSelected and ToggleOff would not know it as
            // the author's run.
            chosen->id = Constants::AUTHOR_RUN_ID;
            return Choose(std::move(chosen));
        }
        // A local level without its run has no other source, so this ends in an error. A level
        // that is also in the catalogue goes on to the branch below.
        if (!stock) return ShowReplayError();
    }
    if (stock) {
        return LoadStockAuthorRun(
            ReplayFolders::GetStockFilePath(Data.levelId, Data.levelVersion, stock->group));
    }
    // The last resort, by the fixed id. The replay is at a path here, so the bytes are empty; for
    // a stock level it is the path that is empty.
    LoadReplay(Constants::AUTHOR_RUN_ID, [level = Data](const std::string& path) {
        return std::make_shared<RunData>(level, path, Bytes());
    });
}

void RunBrowserUI::LoadStockAuthorRun(const std::string& address) {
    SpinnerController::Instance().Open();
    Content::Current().Load<Bytes>(address).OnCompleted([self = Ref(this)](ContentLoadHandle<Bytes> handle) {
        // Closed before anything else, so the spinner goes away on failure too and even if the
        // dialog no longer exists.
        SpinnerController::Instance().Close();
        // The result is taken before the handle is released, and the shared pointer keeps the
        // bytes alive after that. Null means that loading failed.
        const std::shared_ptr<Bytes> bytes = handle.Result();
        handle.Release();
        if (!bytes) return ShowReplayError();
        if (self) self->Choose(std::make_shared<RunData>(self->Data, "", *bytes));
    });
}

// --- Buttons ----------------------------------------------------------------------------------------------

void RunBrowserUI::OnClickSelect() {
    // Keeps a click on a closed dialog from delivering twice. An empty selection is delivered like
    // any other.
    if (!IsOpen()) return;
    Close();
    multipleCallback(selectedRuns);
}

void RunBrowserUI::OnClickSelectAll() {
    if (!IsOpen() || !Multiple || currentTab != HISTORY) return;
    std::vector<std::shared_ptr<LocalRun>> eligible;
    for (const LocalRunItemData& row : localRunPool->Records()) {
        // The base run and runs without a replay are neither added nor removed by this button.
        const bool isBase = BaseRun && BaseRun->id == row.localRun->id;
        if (!isBase && !row.localRun->replayPath.empty()) eligible.push_back(row.localRun);
    }
    // Decides between adding and removing. With one of three eligible runs selected, a click adds
    // the other two, and the next removes all three. With none eligible this is true, but the loop
    // has nothing to do.
    const bool areAllSelected =
        std::ranges::all_of(eligible, [this](const auto& run) { return IsSelected(run->id); });
    for (const auto& run : eligible) {
        if (areAllSelected) {
            // Erased directly rather than through Deselect, which would update the rows for each
            // run. Runs picked on other tabs stay selected.
            std::erase_if(selectedRuns, [&](const auto& each) { return each->id == run->id; });
        } else if (!IsSelected(run->id)) {
            selectedRuns.push_back(std::make_shared<RunData>(*run, OwnUser()));
        }
    }
    UpdateRows();
}

void RunBrowserUI::OnClickDisablePracticeGhost() {
    if (!IsOpen()) return;
    Close();
    // Null stands for no ghost, so the callback given to the single form of Open has to accept it.
    singleCallback(nullptr);
}

}
