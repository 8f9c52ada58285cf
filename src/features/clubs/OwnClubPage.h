// The people of the player's own club: its members, who wants to join, and what they say.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/social/ChatView.h"
#include "src/client/session/social/PlayerItem.h"

namespace Brastel {

struct ClubData;

class OwnClubPage final : public Component {
public:
    void Show(const ClubData& clubData, ClubSubtab subtab);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(OwnClubPage)
    void ShowChat();

    Ref<ToggleGroup> subtabs;
    Ref<Object> memberList, requestsGo, requestList, noRequestsGo, invitationList, noInvitationsGo;
    Ref<ChatView> chatView;

    std::optional<PlayerItemPool> memberPool, requestPool, invitationPool;
};
DESCRIBE(
    OwnClubPage, subtabs, memberList, requestsGo, requestList, noRequestsGo, invitationList, noInvitationsGo,
    chatView)

}
