/*
 * Shows the group, friends and requests pages of the popup from the session's records. Open picks
 * the first tab, draws it and adds handlers to the session; from then on a tab choice or a changed
 * record leads to UpdateUI, which fills just the page that is visible. Actions go to the services,
 * and their effect on the pages comes back through the same handlers. Close takes the handlers off
 * again.
 */
#include "src/features/friends/FriendsUI.h"

#include "src/client/backend/calls/GroupService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/friends/FriendRows.h"
#include "src/features/friends/SearchUserUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/Group.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

REGISTER_COMPONENT(FriendsUI)

namespace {

// In the order in which they stand.
constexpr std::array TABS{FriendsTab::GROUP, FriendsTab::FRIENDS, FriendsTab::REQUESTS};

// The pool gets the rows, and the note stands in for them when there are none.
void Fill(PlayerItemPool& pool, const std::vector<PlayerItemData>& rows, Object& emptyNote) {
    pool.Set(rows);
    emptyNote.SetActive(rows.empty());
}

}

// The pools have to exist before the first UpdateUI, which uses them without a check.
void FriendsUI::OnCreate() {
    groupMemberPool.emplace(*groupMemberList);
    friendPool.emplace(*friendList);
    invitationPool.emplace(*invitationList);
    requestPool.emplace(*requestList);
    blockedUserPool.emplace(*blockedUserList);
    chatView->OnSend = [this](const std::string& text) {
        // The answer is handled by the callback that WhenSent makes for this very text.
        GroupService::SendGroupChatMessage(text, chatView->WhenSent(text));
    };
}

void FriendsUI::Open() {
    FriendsUIBase::Open();
    CurrentTab = IsInGroup() ? FriendsTab::GROUP : FriendsTab::FRIENDS;
    CurrentGroupTab = FriendsGroupTab::CHAT;
    UpdateHeaderUI();
    UpdateUI();
    // Takes off the handlers of an earlier Open that no Close followed, before adding them anew.
    StopListening();
    Session().OnGroupChanged.Add(this, [this](auto&&...) { OnGroupChanged(); });
    Session().OnUserFriendshipChanged.Add(this, [this](auto&&...) {
        // The group page shows nothing of the friendship record, and the other pages are filled
        // afresh whenever their tab is chosen.
        if (CurrentTab != FriendsTab::GROUP) UpdateUI();
    });
}

void FriendsUI::Close(std::function<void()> callback) {
    // The handlers go first, so a change that arrives while the popup closes no longer redraws it.
    StopListening();
    FriendsUIBase::Close(std::move(callback));
}

void FriendsUI::StopListening() {
    Session().OnGroupChanged.Remove(this);
    Session().OnUserFriendshipChanged.Remove(this);
}

bool FriendsUI::IsInGroup() const {
    const auto& room = Session().UserRoom;
    return room && !room->groupId.empty();
}

void FriendsUI::OnGroupChanged() {
    // The group's toggle depends on the group whichever tab is open, so it is updated before the
    // early return.
    UpdateHeaderUI();
    if (CurrentTab != FriendsTab::GROUP) return;
    // The group is gone while its page is open, so the view moves to the friends, and the inner
    // tab goes back to the chat for a later group.
    if (!IsInGroup()) {
        CurrentTab = FriendsTab::FRIENDS;
        CurrentGroupTab = FriendsGroupTab::CHAT;
    }
    UpdateUI();
}

void FriendsUI::OnChooseTab(int index) {
    // The index counts along TABS: 0 is the group, 1 the friends, 2 the requests. Anything else
    // makes at() throw.
    CurrentTab = TABS.at(size_t(index));
    UpdateUI();
}

void FriendsUI::OnChooseGroupTab(int index) {
    // Cast without a check, so the toggles must stand in the order of the FriendsGroupTab values.
    CurrentGroupTab = FriendsGroupTab(index);
    UpdateUI();
}

// --- Pages ------------------------------------------------------------------------------------------------

void FriendsUI::UpdateHeaderUI() { groupToggle->SetActive(IsInGroup()); }

void FriendsUI::UpdateUI() {
    // The reverse of OnChooseTab: REQUESTS stands at 2 in TABS. Choosing without notice keeps the
    // toggle from calling back into this method.
    tabs->ChooseWithoutNotify(int(std::ranges::find(TABS, CurrentTab) - TABS.begin()));
    groupPage->SetActive(CurrentTab == FriendsTab::GROUP);
    friendsPage->SetActive(CurrentTab == FriendsTab::FRIENDS);
    requestsPage->SetActive(CurrentTab == FriendsTab::REQUESTS);
    if (CurrentTab == FriendsTab::GROUP) UpdateGroupUI();
    if (CurrentTab == FriendsTab::FRIENDS) Fill(*friendPool, FriendRows::GetFriends(), *noFriendsGo);
    if (CurrentTab == FriendsTab::REQUESTS) UpdateRequestsUI();
}

void FriendsUI::UpdateGroupUI() {
    const bool isChat = CurrentGroupTab == FriendsGroupTab::CHAT;
    groupTabs->ChooseWithoutNotify(int(CurrentGroupTab));
    chatView->object->SetActive(isChat);
    groupMemberList->SetActive(!isChat);
    // The chat's alert is cleared only below this return, so looking at the members leaves it
    // standing.
    if (!isChat) return groupMemberPool->Set(FriendRows::GetGroupMembers());
    chatView->Show(Session().GroupEvents);
    BadgeController::Instance().ClearAlert("groupEvents");
}

void FriendsUI::UpdateRequestsUI() {
    const auto& known = Session().UserFriendship;
    // While no record is known an empty one takes its place, which gives three empty lists with
    // their notes.
    const UserFriendship friendship = known ? *known : UserFriendship{};
    Fill(*invitationPool, FriendRows::GetInvitations(friendship), *noInvitationsGo);
    Fill(*requestPool, FriendRows::GetRequests(friendship), *noRequestsGo);
    Fill(*blockedUserPool, FriendRows::GetBlockedUsers(friendship), *noBlockedUsersGo);

    BadgeController::Instance().ClearAlerts("friendInvitations_");
    std::vector<DateTime>& seen = LocalData::Instance().seenFriendInvitations;
    const size_t seenBefore = seen.size();
    for (const auto& [userId, invitation] : friendship.invitations) {
        // An invitation is remembered by its date alone, so two with the same date take one entry.
        if (!Contains(seen, invitation.date)) seen.push_back(invitation.date);
    }
    // Saves only when something was added: with 3 dates seen and one new invitation, 4 > 3 writes
    // the data, while a redraw without news does not.
    if (seen.size() > seenBefore) LocalData::Instance().Save();
}

// --- Actions ----------------------------------------------------------------------------------------------

void FriendsUI::OnClickGroupLeaveGroup() {
    Ask("leave_group_confirm", [this] { LeaveGroup(); });
}

// The page changes when the live database says that the player has left.
void FriendsUI::LeaveGroup() {
    GroupService::LeaveGroup(WhenAnswered(nullptr, [] { ShowToast("leave_group_success"); }));
}

void FriendsUI::OnClickFriendsAddFriend() {
    Dialogs::Get<SearchUserUI>().Open([this](const SearchUser& user) { AddFriend(user); });
}

void FriendsUI::AddFriend(const SearchUser& user) {
    const DataController& data = Session();
    // Picking oneself in the search does nothing, without a toast.
    if (user.id == data.User->id) return;
    const UserFriendship* friendship = data.UserFriendship.get();
    if (friendship && friendship->friends.Has(user.id)) {
        ShowToast("already_friends");
    } else if (friendship && friendship->requests.Has(user.id)) {
        ShowToast("request_already_sent");
    } else {
        // Also reached while the friendship record is unknown, as neither check can be made then.
        TooltipBuilder::AddFriend(user.id);
    }
}

}
