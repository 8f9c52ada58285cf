/*
 * Lists the most reported players, levels and clubs, a tab for each, and lets a moderator reset
 * their counts. Each tab has a Pages object that fetches through one of the Fetch functions and a
 * PagedList that draws its rows. A reset goes to the server, and its answer makes the open dialog
 * drop all its pages and load the shown tab again. Pages must therefore exist before a list is
 * shown, which Open and Renew see to by calling ForgetPages first.
 */
#include "src/features/moderation/ReportsUI.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/session/Assets.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/LevelMenu.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel {

REGISTER_COMPONENT(ReportsLevelItem)
REGISTER_COMPONENT(ReportsUI)

namespace {

// A page with fewer records is taken as the last one: after 20 the list may ask again, after 19 it
// doesn't.
constexpr size_t REPORTS_A_PAGE = 20;

TooltipBuilder::Options ResetOption(std::function<void()> reset) {
    return {{.key = "reset_count", .callback = std::move(reset)}};
}
// What has no reports any more leaves the list.
auto ThenRenew() {
    return WhenAnswered(nullptr, [] {
        // Looked up when the answer comes and not when the reset was sent, since the dialog may
        // have been closed meanwhile. Then there is nothing to renew.
        if (auto* open = Dialogs::FindOpen<ReportsUI>()) open->Renew();
    });
}

// What was fetched as rows. The next page follows the last one by its id and its reports.
template <class Row, class Record, class Make>
auto TakePage(typename Pages<Row>::Answer answer, Make make) {
    // Turns each record into a row in the order received, which matters because the last row gives
    // the start of the next page. The answer's result is passed on untouched, also when the page
    // is empty.
    return [answer, make](auto result, const std::vector<Record>& page) {
        std::vector<Row> rows;
        for (const Record& record : page) rows.push_back(make(record));
        answer(result, std::move(rows), page.size() < REPORTS_A_PAGE);
    };
}

PlayerItemData MakeUserRow(const User& user) {
    PlayerItemData row{.league = user.league, .reports = user.pendingReports};
    row.user = BasicUser(user);
    // The options are built when they are asked for. The id is copied because `user` belongs to
    // the fetched page and won't live that long.
    row.options = [id = user.id] {
        return ResetOption([id] { UserService::ResetPendingReports(id, ThenRenew()); });
    };
    return row;
}

ClubItemData MakeClubRow(const Club& club) {
    return {.club = club, .reports = club.pendingReports, .options = [id = club.id] {
                return ResetOption([id] { ClubService::ResetPendingReports(id, ThenRenew()); });
            }};
}

void FetchUsers(const std::vector<PlayerItemData>& known, Pages<PlayerItemData>::Answer answer) {
    // The count can be dereferenced because MakeUserRow sets it in every row. For the first page
    // there is no last row to read, so a count of 0 is sent.
    UserService::GetTopReportedUsers(
        known.empty() ? "" : known.back().user.id, known.empty() ? 0 : *known.back().reports,
        TakePage<PlayerItemData, User>(answer, MakeUserRow));
}
void FetchLevels(const std::vector<Level>& known, Pages<Level>::Answer answer) {
    LevelService::GetTopReportedLevels(
        known.empty() ? "" : known.back().id, known.empty() ? 0 : known.back().pendingReports,
        TakePage<Level, Level>(answer, [](const Level& level) { return level; }));
}
void FetchClubs(const std::vector<ClubItemData>& known, Pages<ClubItemData>::Answer answer) {
    ClubService::GetTopReportedClubs(
        known.empty() ? "" : known.back().club.id, known.empty() ? 0 : known.back().club.pendingReports,
        TakePage<ClubItemData, Club>(answer, MakeClubRow));
}

}

void ReportsLevelItem::Initialize(const Level& newLevel) {
    level = newLevel;
    thumbnailImage->SetSprite(Assets::Instance().GetLevelThumbnail(level.id, level.thumbnail));
    nameLabel->SetText(level.name);
    // A first version goes without a mark: 1 shows nothing, 2 shows "v2".
    versionLabel->SetText(level.version < 2 ? "" : "v" + std::to_string(level.version));
    dateLabel->SetText(StringUtils::GetAgoString(level.creationDate, ServerTime::Now()));
    authorLabel->SetText(level.author.displayName);
    pendingReportsLabel->SetText(std::to_string(level.pendingReports));
}

void ReportsLevelItem::OnClickSelect() { LevelActions::Play(level, ContextOrigin::PRACTICE); }
void ReportsLevelItem::OnClickAuthorInfo() {
    // A level whose author has no id gets no tooltip.
    if (!level.author.id.empty()) TooltipBuilder::ShowUser(level.author.id);
}

void ReportsLevelItem::OnLongPressTooltip() {
    // The usual level menu, with the reset added to it. The callback copies the id, as this row
    // may hold another level when it runs.
    LevelMenu::Show({level, ListedLevel::REPORTS}, *object, ResetOption([id = level.id] {
                        LevelService::ResetPendingReports(id, ThenRenew());
                    }));
}

// The lists have to be there before Open, whose UpdateUI uses them at once.
void ReportsUI::OnCreate() {
    userRows.emplace(*userList);
    levelRows.emplace(*levelList);
    clubRows.emplace(*clubList);
}

void ReportsUI::Open() {
    ReportsUIBase::Open();
    currentTab = ReportsTab::USERS;
    // Must come before UpdateUI, which hands the new pages to the list. Each opening thus fetches
    // afresh.
    ForgetPages();
    UpdateUI();
}

// The moderator goes on at the same place.
void ReportsUI::Renew() {
    // All three tabs lose their pages, though only the shown one is renewed now. The others fetch
    // when they are next chosen, so they can't show counts from before the reset.
    ForgetPages();
    if (currentTab == ReportsTab::USERS) userRows->Renew(users);
    if (currentTab == ReportsTab::LEVELS) levelRows->Renew(levels);
    if (currentTab == ReportsTab::CLUBS) clubRows->Renew(clubs);
}

void ReportsUI::ForgetPages() {
    users = std::make_shared<Pages<PlayerItemData>>(FetchUsers);
    levels = std::make_shared<Pages<Level>>(FetchLevels);
    clubs = std::make_shared<Pages<ClubItemData>>(FetchClubs);
}

void ReportsUI::OnChooseTab(int index) {
    // The toggles have to follow the order of ReportsTab, from which the index is cast.
    currentTab = ReportsTab(index);
    UpdateUI();
}

void ReportsUI::UpdateUI() {
    tabs->ChooseWithoutNotify(int(currentTab));
    userList->object->SetActive(currentTab == ReportsTab::USERS);
    levelList->object->SetActive(currentTab == ReportsTab::LEVELS);
    clubList->object->SetActive(currentTab == ReportsTab::CLUBS);
    // Only the shown tab's list is given its pages. Going back to a tab shows the same Pages
    // object again, until ForgetPages replaces it.
    if (currentTab == ReportsTab::USERS) userRows->Show(users);
    if (currentTab == ReportsTab::LEVELS) levelRows->Show(levels);
    if (currentTab == ReportsTab::CLUBS) clubRows->Show(clubs);
}

}
