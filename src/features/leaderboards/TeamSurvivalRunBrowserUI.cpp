/*
 * Lists the best team survival runs of a level for one tag at a time, with the player's own best
 * beside them, and loads the replays of a whole team when a run is picked. Open builds the tags,
 * settles the current one and calls UpdateUI, which shows that tag's pages and then fetches the
 * player's run. Pages are made once for a tag and kept in a map, so returning to a tag finds them
 * again. Select hands the replays to the callback given to Open, after the last load has ended.
 */
#include "src/features/leaderboards/TeamSurvivalRunBrowserUI.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/ReplayLoaderController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/levels/RunTags.h"
#include "src/shared/records/players/User.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(TeamSurvivalRunUserItem)
REGISTER_COMPONENT(TeamSurvivalRunItem)
REGISTER_COMPONENT(UserTeamSurvivalRunUserItem)
REGISTER_COMPONENT(TeamSurvivalRunBrowserUI)

// --- Rows -------------------------------------------------------------------------------------------------

void TeamSurvivalRunUserItem::Initialize(const TeamSurvivalRunUser& user) {
    skinView->Initialize(user.skin);
    displayNameLabel->SetText(user.displayName);
    clubLabel->SetText(user.clubName);
    clubLabel->object->SetActive(!user.clubName.empty());
}

void TeamSurvivalRunItem::Initialize(const TeamSurvivalRunItemData& data) {
    run = data.run;
    place->Initialize(data.position);
    ShowRun();
}

// The position may also be POSITION_NOT_READY or POSITION_MISSING, which is why the place is set
// through InitializeOwn.
void UserTeamSurvivalRunUserItem::Initialize(std::shared_ptr<TeamSurvivalRun> newRun, int position) {
    run = std::move(newRun);
    place->InitializeOwn(position, Constants::RUN_BROWSER_ENTRY_COUNT);
    ShowRun();
}

void TeamSurvivalRunItem::ShowRun() {
    // The pool is made at the first run shown; later runs only replace the members in it.
    if (!userPool) userPool.emplace(*users);
    userPool->Set(run->users);
    timeLabel->SetText(StringUtils::GetRunTimeString(run->time));
    dateLabel->SetText(StringUtils::GetAgoString(run->date, ServerTime::Now()));
}

void TeamSurvivalRunItem::OnClickSelect() {
    auto& browser = *object->GetInParents<TeamSurvivalRunBrowserUI>();
    if (browser.IsOpen()) browser.Select(*run);
}

void TeamSurvivalRunItem::OnLongPressTooltip() {
    using enum TooltipOptionRole;
    TooltipBuilder::Options options;
    std::vector<std::function<std::string()>> replays;
    std::string userIds;
    for (const TeamSurvivalRunUser& user : run->users) {
        // There is a replay file for each member, named after run and player. The path is worked
        // out when asked for, from a captured run, so a row that has moved on to another run
        // doesn't matter.
        replays.push_back([shown = run, playerId = user.playerId] {
            return ReplayFolders::GetDownloadedFilePath(
                shown->levelId, shown->levelVersion, TeamSurvivalRun::GetReplayId(shown->id, playerId));
        });
        // Members "a" and "b" give "a,b". These are the users' id, while the replays above go by
        // playerId.
        userIds += (userIds.empty() ? "" : ",") + user.id;
    }
    LevelActions::AddClearFromCache(options, replays);
    options.push_back(
        {.key = "copy_run_id",
         .callback = [id = run->id] { TooltipBuilder::Copy(id); },
         .role = MODERATOR,
         .order = 2});
    options.push_back(
        {.key = "copy_player_id",
         .callback = [userIds] { TooltipBuilder::Copy(userIds); },
         .role = MODERATOR,
         .order = 2});
    options.push_back(
        {.key = "delete",
         .callback = [this] { Delete(); },
         .type = TooltipOptionType::DANGER_BUTTON,
         .role = MODERATOR,
         .order = 3});
    TooltipBuilder::ShowGenericTooltip(*object, std::move(options), TooltipSide::RIGHT);
}

void TeamSurvivalRunItem::Delete() const {
    // Id and browser are taken now, not when the player confirms. There is no selection to correct
    // as in the run browser, since a pick here closes the list.
    const auto remove = [id = run->id, browser = Ref(object->GetInParents<TeamSurvivalRunBrowserUI>())] {
        RunService::DeleteTeamSurvivalRun(id, WhenAnswered(nullptr, [=] {
                                              Session().DeleteUserTeamSurvivalRun(id);
                                              browser->ClearCache();
                                              browser->UpdateUI();
                                              ShowToast("delete_run_success");
                                          }));
    };
    Ask("delete_run_confirm", remove);
}

// --- The list ---------------------------------------------------------------------------------------------

void TeamSurvivalRunBrowserUI::OnCreate() { runPool.emplace(*runList); }

// Whatever follows TEAM_TAG is put into the text as the number of players. An unknown tag gets an
// empty name.
std::string TeamSurvivalRunBrowserUI::GetTagName(std::string_view tag) {
    if (tag == EVENT_TAG) return Localization::Get("event");
    if (tag.starts_with(TEAM_TAG)) return Localization::Get("x_players", tag.substr(TEAM_TAG.size()));
    return "";
}

void TeamSurvivalRunBrowserUI::Open(
    const TeamSurvivalRunBrowserData& data, std::function<void(Runs)> newCallback) {
    TeamSurvivalRunBrowserUIBase::Open();
    Data = data;
    callback = std::move(newCallback);

    // The order here is that of the dropdown, and OnChangeTag uses its index in this list. With
    // lobbies of up to 4, an event level has five tags: 0 is the event and 3 is the team of three.
    tags.clear();
    if (Assets::IsEventLevel(data.levelId)) tags.emplace_back(EVENT_TAG);
    const auto largestTeam = size_t(Session().ServerConstants->maxLobbySize);
    for (size_t players = 1; players <= largestTeam; ++players) tags.push_back(TeamTag(players));
    std::vector<Dropdown::Option> options;
    for (const std::string& tag : tags) options.push_back({GetTagName(tag)});
    tagDropdown->SetOptions(std::move(options));

    // The tag that was looked at last stays until something was played, or another level comes.
    const std::string shown =
        Context::Instance()->id + " " + data.levelId + " " + std::to_string(data.levelVersion);
    // Stores the new key and compares the old one in a single step. If they differ, the cached
    // pages go, and a tag that came with the data replaces the current one; an empty tag leaves
    // it.
    if (std::exchange(lastShown, shown) != shown) {
        if (!data.tag.empty()) currentTag = data.tag;
        ClearCache();
    }
    // The current tag may not exist on this level, such as the event's after moving to an ordinary
    // level. The requested tag is next in line, then the team of two.
    if (!Contains(tags, currentTag)) currentTag = Contains(tags, data.tag) ? data.tag : TeamTag(2);
    UpdateUI();
}

void TeamSurvivalRunBrowserUI::UpdateUI() {
    // Without notifying, because OnChangeTag would call UpdateUI again.
    tagDropdown->SetIndexWithoutNotify(int(std::ranges::find(tags, currentTag) - tags.begin()));
    userRunItem->object->SetActive(false);
    // The old hook holds the run of the tag shown before, and would put it back into the player's
    // row when the new pages are shown.
    runPool->onShow = nullptr;
    // A tag seen for the first time gets a null entry; as this is a reference, the new pages are
    // stored in the map.
    std::shared_ptr<RunPages>& pages = runs[currentTag];
    if (!pages) pages = MakePages();
    // Must come before FetchUserRun, as GetPosition reads the pages that the pool shows.
    runPool->Show(pages);
    FetchUserRun();
}

void TeamSurvivalRunBrowserUI::OnChangeTag(int index) {
    currentTag = tags[size_t(index)];
    UpdateUI();
}

std::shared_ptr<TeamSurvivalRunBrowserUI::RunPages> TeamSurvivalRunBrowserUI::MakePages() const {
    // Level and tag are copied, so these pages go on asking for their own tag after another has
    // been chosen.
    return std::make_shared<RunPages>([level = Data, tag = currentTag](const auto&, auto answer) {
        RunService::GetBestTeamSurvivalRuns(
            level.levelId, level.levelVersion, tag,
            [=](RunServiceResult result, std::vector<TeamSurvivalRun> best) {
                if (result == RunServiceResult::SUCCESS) {
                    Analytics::LogEvent(Analytics::EVENT_BROWSE_TEAM_SURVIVAL_RUNS);
                }
                std::vector<TeamSurvivalRunItemData> rows;
                for (TeamSurvivalRun& run : best) {
                    // The position is the number of rows so far, so the first run gets 0 and the
                    // second 1.
                    rows.push_back({int(rows.size()), std::make_shared<TeamSurvivalRun>(std::move(run))});
                }
                // A failed call is answered too, so that the pages learn its result.
                answer(result, std::move(rows), true);
            });
    });
}

// Tells a ranking that isn't ready from one that is but lacks the run. The search is by id, since
// the player's run is fetched apart from the rows and is another object.
int TeamSurvivalRunBrowserUI::GetPosition(const TeamSurvivalRun& run) const {
    const RunPages& pages = *runPool->Shown();
    if (pages.State() != PagesState::READY) return POSITION_NOT_READY;
    const auto* row = FindBy(pages.Rows(), [](const auto& each) { return each.run->id; }, run.id);
    return row ? row->position : POSITION_MISSING;
}

void TeamSurvivalRunBrowserUI::FetchUserRun() {
    awaitedUserRun.Drop();  // that of another tag
    Session().FetchTagUserTeamSurvivalRun(
        Data.levelId, Data.levelVersion, currentTag,
        awaitedUserRun.Answer([this](RunServiceResult result, std::shared_ptr<TeamSurvivalRun> run) {
            if (!IsOpen()) return;
            if (result != RunServiceResult::SUCCESS) {
                return ShowProblem(result);
            }
            // The player has no run under this tag; the row stays hidden, as UpdateUI left it.
            if (!run) return;
            userRunItem->object->SetActive(true);
            userRunItem->Initialize(run, GetPosition(*run));
            // Ranking and run may arrive in either order. If the run is first, its position is not
            // ready yet, and this works it out again when the pool shows its rows.
            runPool->onShow = [this, run] { userRunItem->Initialize(run, GetPosition(*run)); };
        }));
}

// --- The choice -------------------------------------------------------------------------------------------

namespace {

struct TeamReplays {
    std::vector<std::shared_ptr<RunData>> runs;  // one for each member, null where it failed
    // Loads that have not ended; failed ones are counted down as well.
    size_t missing = 0;
};

}

void TeamSurvivalRunBrowserUI::Select(const TeamSurvivalRun& run) {
    auto replays = std::make_shared<TeamReplays>();
    // Sized beforehand, so each answer writes to its own member's place in whatever order the
    // loads end.
    replays->runs.resize(run.users.size());
    replays->missing = run.users.size();
    const auto finish = [self = Ref(this), replays] {
        SpinnerController::Instance().Close();
        if (!self || !self->IsOpen()) return;
        // Members whose replay failed are left out and the others keep their order: with four
        // members and one failure, three runs are passed on. The alert comes only if none is left.
        std::erase(replays->runs, nullptr);
        if (replays->runs.empty()) {
            return ShowAlert("load_replay_error");
        }
        self->Close();
        self->callback(replays->runs);
    };
    // With no members no load would ever end the count, so it finishes at once, with the alert.
    if (run.users.empty()) return finish();
    // Each load has a spinner of its own, and the first to end takes it away: it is held until the last one.
    for (size_t n = 0; n < run.users.size(); ++n) {
        const std::string replayId = TeamSurvivalRun::GetReplayId(run.id, run.users[n].playerId);
        ReplayLoaderController::Instance().LoadReplay(
            Data.levelId, Data.levelVersion, replayId,
            [=, user = run.users[n]](ReplayLoaderResult result, const std::string& path, std::exception_ptr) {
                if (result == ReplayLoaderResult::SUCCESS) {
                    replays->runs[n] = std::make_shared<RunData>(run, user, path);
                }
                // Three members count 3, 2, 1, 0, and only the last answer finishes, whether it
                // succeeded or not.
                if (--replays->missing == 0) return finish();
                SpinnerController::Instance().Open();
            });
    }
}

}
