// A club as others see it, with what the player can do about it: join, ask to, or answer its invitation.
#pragma once

#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/social/PlayerItem.h"
#include "src/features/clubs/ClubView.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

class ClubInfoUI final : public ClubInfoUIBase {
public:
    void Open(const Club& club, const std::vector<User>& members) override;

    void OnCreate() override { memberPool.emplace(*memberContainer); }

private:
    DESCRIBED_PRIVATELY(ClubInfoUI)
    using ClubInfoUIBase::Open;
    void OnClickJoin();
    void OnClickCancelRequest();
    void OnClickAcceptInvitation();
    void OnClickRejectInvitation();
    // Each for the club that was shown when it was asked for, also when it is tried again.
    void Join(const Club& joined);
    void AcceptInvitation(const Club& joined);
    void Enter(const Club& joined, const UserClub& userClub);
    void UpdateUI();
    bool CanEnter() const;  // else a toast says why not

    Ref<ClubView> clubView;
    Ref<Object> joinButton, requestButton, cancelRequestButton, acceptInvitationButton,
        rejectInvitationButton, memberContainer;

    Club club;
    std::vector<User> members;
    std::optional<PlayerItemPool> memberPool;
};
DESCRIBE_DERIVED(
    ClubInfoUI, BaseUI, clubView, joinButton, requestButton, cancelRequestButton, acceptInvitationButton,
    rejectInvitationButton, memberContainer, OnClickJoin, OnClickCancelRequest, OnClickAcceptInvitation,
    OnClickRejectInvitation)

}
