// The popup of the player's group, friends and friend requests. It shows what the live databases tell and
// asks for nothing itself.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/social/ChatView.h"
#include "src/client/session/social/PlayerItem.h"

namespace Brastel {

struct SearchUser;

// Draws one page at a time, according to the current tab. The handlers on the session belong to
// the time between Open and Close and are registered under this object.
class FriendsUI final : public FriendsUIBase {
public:
    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    // Can be called at any time after OnCreate; it reads the session anew and keeps the chosen
    // tabs.
    void UpdateUI() override;

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(FriendsUI)
    void StopListening();
    void OnGroupChanged();
    void OnChooseTab(int index);
    void OnChooseGroupTab(int index);
    void OnClickGroupLeaveGroup();
    void OnClickFriendsAddFriend();
    // Runs only after the question of OnClickGroupLeaveGroup was confirmed.
    void LeaveGroup();
    void AddFriend(const SearchUser& user);

    // Goes by the room's groupId, not by the Group record.
    bool IsInGroup() const;
    void UpdateHeaderUI();
    void UpdateGroupUI();
    void UpdateRequestsUI();

    Ref<ToggleGroup> tabs, groupTabs;
    Ref<Object> groupToggle, groupPage, friendsPage, requestsPage, groupMemberList, friendList, noFriendsGo,
        invitationList, noInvitationsGo, requestList, noRequestsGo, blockedUserList, noBlockedUsersGo;
    Ref<ChatView> chatView;

    // Empty until OnCreate ties each to its list object.
    std::optional<PlayerItemPool> groupMemberPool, friendPool, invitationPool, requestPool, blockedUserPool;
};
DESCRIBE_DERIVED(
    FriendsUI, BaseUI, tabs, groupTabs, groupToggle, groupPage, friendsPage, requestsPage, groupMemberList,
    friendList, noFriendsGo, invitationList, noInvitationsGo, requestList, noRequestsGo, blockedUserList,
    noBlockedUsersGo, chatView, OnChooseTab, OnChooseGroupTab, OnClickGroupLeaveGroup,
    OnClickFriendsAddFriend)

}
