/*
 * Shows one of three views of the player's club: members, requests with invitations, or chat. Show
 * switches the views and fills only the chosen one, with rows from ClubPeople or with the
 * session's chat events. OnCreate must have run before, as it builds the pools that Show fills.
 */
#include "src/features/clubs/OwnClubPage.h"

#include <algorithm>

#include "src/client/backend/calls/ClubService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/features/clubs/ClubPeople.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

REGISTER_COMPONENT(OwnClubPage)

namespace {

void Fill(PlayerItemPool& pool, const std::vector<PlayerItemData>& rows, Object& emptyNote) {
    pool.Set(rows);
    emptyNote.SetActive(rows.empty());
}

}

void OwnClubPage::OnCreate() {
    memberPool.emplace(*memberList);
    requestPool.emplace(*requestList);
    invitationPool.emplace(*invitationList);
    chatView->OnSend = [this](const std::string& text) {
        ClubService::SendClubChatMessage(text, chatView->WhenSent(text));
    };
}

void OwnClubPage::Show(const ClubData& clubData, ClubSubtab subtab) {
    // The toggle follows without notifying, since the choice is already being carried out here.
    subtabs->ChooseWithoutNotify(int(subtab));
    memberList->SetActive(subtab == ClubSubtab::MEMBERS);
    requestsGo->SetActive(subtab == ClubSubtab::REQUESTS);
    chatView->object->SetActive(subtab == ClubSubtab::CHAT);
    if (subtab == ClubSubtab::MEMBERS) {
        memberPool->Set(ClubPeople::GetMembers(clubData.members, true));
    } else if (subtab == ClubSubtab::REQUESTS) {
        Fill(*requestPool, ClubPeople::GetRequests(clubData), *noRequestsGo);
        Fill(*invitationPool, ClubPeople::GetInvitations(clubData), *noInvitationsGo);
    } else {
        ShowChat();
    }
}

void OwnClubPage::ShowChat() {
    const std::vector<ClubChannelEvent>& events = Session().ClubChannelEvents;
    chatView->Show(events);
    // Showing the chat counts as reading it, so the alert goes even if there are no events.
    BadgeController::Instance().ClearAlert("clubChannelEvents");
    // The largest of an empty range is undefined, so this return must stay ahead of it.
    if (events.empty()) return;
    // Takes the latest date rather than the last event's, so the events needn't be in order.
    LocalData::Instance().lastSeenClubChannelEventDate =
        std::ranges::max(events, {}, &ClubChannelEvent::date).date;
    LocalData::Save();
}

}
