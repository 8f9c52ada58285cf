/*
 * Runs the club tab: chooses between the lists of clubs and the player's own club, loads that club
 * and switches its pages. Opening, choosing a tab and an answer from the server each change the
 * state and then call UpdateUI, which draws from the current tab, the loading flag and the
 * session. AskForUserClub brings the loaded club into the session, with gifts and role taken over
 * before the redraw. Leaving goes through ClubMembership, which empties the records and starts the
 * panel anew.
 */
#include "src/features/clubs/ClubPanel.h"

#include <algorithm>

#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/clubs/ClubFormUI.h"
#include "src/features/clubs/ClubLogUI.h"
#include "src/features/clubs/ClubMembership.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

REGISTER_COMPONENT(ClubPanel)

namespace {

bool HasClub() { return !Session().User->club.clubId.empty(); }

// Rests on the order of ClubTab: the tabs from CLUB on belong to the player's own club, those
// before it to the lists.
bool IsOwnClubTab(ClubTab tab) { return tab >= ClubTab::CLUB; }

// Others may have given the player another part in the club.
void TakeOwnRole() {
    const DataController& data = Session();
    const User* own = data.ClubData ? FindBy(data.ClubData->members, &User::id, data.User->id) : nullptr;
    // The user's record has its own copy of the role, and the club menu and the check before
    // leaving read that copy.
    if (own) data.User->club.role = own->club.role;
}

// What others have given since the club was loaded last.
void TakeGifts(const ClubData& before, const ClubData& now) {
    // Another device has changed the club. Gifts for a request from an earlier stay there may be known.
    if (before.club.id != now.club.id) return;
    const DataController& data = Session();
    for (const UserClubMaterialRequest& request : now.activeMaterialRequests) {
        if (request.userId != data.User->id) continue;
        // One that wasn't there yet is newer than all that is known.
        const auto* known = FindBy(before.activeMaterialRequests, &UserClubMaterialRequest::id, request.id);
        // Only the growth is added: 3 given at the last load and 8 now add 5, and a load without
        // new gifts adds 0. For a request not known before, the whole sum counts.
        data.UserInventory->materials[request.materialId] +=
            request.GetTotalDonatedAmount() - (known ? known->GetTotalDonatedAmount() : 0);
    }
}

}

// --- Coming and going -------------------------------------------------------------------------------------

void ClubPanel::Open() {
    ClubPanelBase::Open();
    DataController& data = Session();
    const bool hasClub = HasClub();
    CurrentTab = hasClub ? ForceTab.value_or(ClubTab::CLUB) : ClubTab::CLUB_LIST;
    // A forced tab is used once. Without a club it isn't used up but waits for an opening with
    // one.
    if (hasClub) ForceTab.reset();
    CurrentSubtab = ClubSubtab::MEMBERS;
    tabPage = hasClub ? 1 : 0;
    isLoading = false;
    hasClub ? LoadUserClub() : UpdateUI();
    // A club may have accepted a pending request meanwhile; with none pending the server isn't
    // asked.
    if (!hasClub && !data.UserClubRequests.empty()) ClubMembership::LookForClub();
    BadgeController::Instance().ClearAlert("newClub");
    if (LocalData::Instance().lastClubId != data.User->club.clubId) {
        LocalData::Instance().lastClubId = data.User->club.clubId;
        LocalData::Save();
    }
    // Other tabs don't show the chat, so its events needn't redraw them. The listener is bound to
    // this panel and is removed in Close.
    data.OnClubChannelEventsChanged.Add(this, [this](auto&&...) {
        if (CurrentTab == ClubTab::CLUB && CurrentSubtab == ClubSubtab::CHAT) UpdateUI();
    });
}

void ClubPanel::Close(std::function<void()> callback) {
    // Removed before the base class closes, so that no chat event redraws a panel on its way out.
    Session().OnClubChannelEventsChanged.Remove(this);
    ClubPanelBase::Close(std::move(callback));
}

// Without a spinner, so that what is read stays in its place.
void ClubPanel::Renew() { IsOwnClubTab(CurrentTab) ? AskForUserClub() : clubListPage->Renew(CurrentTab); }

void ClubPanel::LoadUserClub() {
    isLoading = true;
    // Drawn before asking, so that the spinner stands in for the club until the answer comes.
    UpdateUI();
    AskForUserClub();
}

void ClubPanel::AskForUserClub() {
    ClubService::GetUserClub([self = Ref(this)](
                                 ClubServiceResult result, std::shared_ptr<ClubData> clubData,
                                 std::shared_ptr<ClubLeagueSeason> season) {
        // If the panel is gone the whole answer is dropped, and the session stays as it was.
        if (!self) return;
        self->isLoading = false;
        DataController& data = Session();
        if (result == ClubServiceResult::SUCCESS) {
            // Must come before the new club replaces the old one, as the gifts are the difference
            // between the two.
            if (data.ClubData && clubData) TakeGifts(*data.ClubData, *clubData);
            data.ClubData = std::move(clubData);
            if (season) data.CurrentClubLeagueSeason = std::move(season);  // the known one may have ended
            data.ListenOnClubMemberPresences();
            // Reads the member list that was stored just above, and must precede the redraw.
            TakeOwnRole();
            return self->UpdateUI();
        }
        // Somebody has removed the player: without a club the panel offers others.
        if (result == ClubServiceResult::NOT_IN_CLUB) ClubMembership::Leave();
        // After Leave this falls back to the club list. After another failure it shows the club
        // known from before, or keeps the spinner if there is none.
        self->UpdateUI();
        // A player who has gone elsewhere meanwhile isn't bothered with an alert.
        if (!self->IsOpen()) return;
        const auto retry = [self] {
            if (self && self->IsOpen()) self->Open();
        };
        const auto cancel = [] {
            if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->OpenPanel(MenuPanel::PLAY);
        };
        AlertController::Instance().Open(
            GetText(result), {AlertButton::Retry(retry), AlertButton::Cancel(cancel)});
    });
}

// --- Tabs -------------------------------------------------------------------------------------------------

void ClubPanel::OnChooseTab(int index) {
    // The index is taken as the enum value, so the toggles must stand in the order of ClubTab.
    CurrentTab = ClubTab(index);
    UpdateUI();
}

void ClubPanel::OnChooseSubtab(int index) {
    CurrentSubtab = ClubSubtab(index);
    UpdateUI();
}

void ClubPanel::SetTabPage(int page) {
    // Turns only the row of tabs. The chosen tab and its content stay, even when its toggle is no
    // longer in sight.
    tabPage = page;
    UpdateTabs();
}

void ClubPanel::UpdateTabs() {
    const bool hasClub = HasClub();
    // With a club there are two pages of tabs: page 0 has the club list, page 1 the club league,
    // and the other tabs of the own club are on both. The remaining lists, such as the requests,
    // are hidden then. Without a club just the lists are seen.
    const auto isSeen = [&](ClubTab tab) {
        if (!hasClub) return !IsOwnClubTab(tab);
        if (tab == ClubTab::CLUB_LIST) return tabPage == 0;
        return tab == ClubTab::CLUB_LEAGUE ? tabPage == 1 : IsOwnClubTab(tab);
    };
    for (size_t n = 0; n < tabToggles.size(); ++n) tabToggles[n]->SetActive(isSeen(ClubTab(n)));
    tabPageLeftButton->SetActive(hasClub && tabPage > 0);
    tabPageRightButton->SetActive(hasClub && tabPage < 1);
}

// While the club is loaded nothing of it is known: right after joining, or when the start was without a
// connection.
void ClubPanel::UpdateUI() {
    // Catches the loss of the club while one of its tabs was chosen. It comes first because all
    // that follows depends on the current tab.
    if (!HasClub() && IsOwnClubTab(CurrentTab)) CurrentTab = ClubTab::CLUB_LIST;
    UpdateTabs();
    // Set without notifying, since this only repeats a choice already made and OnChooseTab would
    // call UpdateUI again.
    tabs->ChooseWithoutNotify(int(CurrentTab));
    const DataController& data = Session();
    const ClubData* clubData = isLoading ? nullptr : data.ClubData.get();
    const bool isOwn = IsOwnClubTab(CurrentTab);
    const auto isShown = [&](ClubTab tab) { return clubData && CurrentTab == tab; };
    spinnerGo->SetActive(isOwn && !clubData);
    clubGo->SetActive(isOwn && clubData);
    clubListPage->object->SetActive(!isOwn);
    ownClubPage->object->SetActive(isShown(ClubTab::CLUB));
    donationsPage->object->SetActive(isShown(ClubTab::DONATIONS));
    clubLeaguePage->object->SetActive(isShown(ClubTab::CLUB_LEAGUE));
    // Every update on one of these tabs starts its list over, which is why Renew goes to the page
    // directly.
    if (!isOwn) return clubListPage->Show(CurrentTab);
    if (!clubData) return;
    clubView->Initialize(clubData->club);
    if (CurrentTab == ClubTab::CLUB) ownClubPage->Show(*clubData, CurrentSubtab);
    if (CurrentTab == ClubTab::DONATIONS) donationsPage->UpdateUI();
    if (CurrentTab == ClubTab::CLUB_LEAGUE) clubLeaguePage->UpdateUI();
}

// --- The club's menu --------------------------------------------------------------------------------------

void ClubPanel::OnClickClubMenu() {
    std::vector<TooltipOption> options;
    if (Session().User->club.HasPermissions(ClubRole::ADMIN)) {
        options.push_back({.key = "update_club", .callback = [] { Dialogs::Get<UpdateClubUI>().Open(); }});
    }
    options.push_back({.key = "club_log", .callback = [this] { ShowClubLog(); }});
    options.push_back({.key = "leave_club", .callback = [this] { AskToLeaveClub(); }});
    TooltipController::Instance().Open(*clubMenuButton, TooltipSide::RIGHT, false, std::move(options));
}

void ClubPanel::ShowClubLog() {
    ClubService::GetClubLog(WhenAnswered(
        [this] { ShowClubLog(); },
        [](std::vector<ClubLogEntry> entries) { Dialogs::Get<ClubLogUI>().Open(std::move(entries)); }));
}

// A club with members always has somebody who leads it.
void ClubPanel::AskToLeaveClub() {
    const DataController& data = Session();
    // Without the loaded members the rule below can't be checked, so nothing happens.
    if (!data.ClubData) return;
    const auto admins = std::ranges::count_if(
        data.ClubData->members, [](const User& member) { return member.club.role == ClubRole::ADMIN; });
    // The only admin of three members is held back. With a second admin, or alone in the club, the
    // player may go.
    if (data.User->club.role == ClubRole::ADMIN && data.ClubData->club.memberCount > 1 && admins == 1) {
        return ShowAlert("give_admin_to_other_member_before_leave_club");
    }
    Ask("leave_club_confirm", [this] { LeaveClub(); });
}

void ClubPanel::LeaveClub() {
    ClubService::LeaveClub(WhenAnswered(
        [this] { LeaveClub(); },
        [] {
            // Runs only once the server has agreed. The club id must be emptied before reopening,
            // so that the panel starts on the club list instead of loading the club.
            ClubMembership::Leave();
            ClubMembership::ReopenPanel();
            Analytics::LogEvent(Analytics::EVENT_LEAVE_CLUB);
        }));
}

}
