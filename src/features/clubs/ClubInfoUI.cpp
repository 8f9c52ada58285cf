/*
 * Shows a club and lets the player join it, ask to, or settle a request or an invitation. Opening
 * stores copies of the club and its members; UpdateUI derives the buttons from them and from the
 * session's lists. The clicks go to ClubService, and an answer first changes the session and then
 * redraws, so the buttons follow the session and not the click. Joining and accepting an
 * invitation both end in Enter.
 */
#include "src/features/clubs/ClubInfoUI.h"

#include <algorithm>

#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/clubs/ClubMembership.h"
#include "src/features/clubs/ClubPeople.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(ClubInfoUI)

namespace {

template <class Entry>
bool IsAbout(const std::vector<Entry>& entries, const std::string& clubId) {
    return FindBy(entries, &Entry::clubId, clubId) != nullptr;
}

// Takes out each entry for the club, so duplicates go too, and a list without one stays as it is.
template <class Entry>
void Settle(std::vector<Entry>& entries, const std::string& clubId) {
    std::erase_if(entries, [&](const Entry& entry) { return entry.clubId == clubId; });
}

// Where the trophy road opens clubs.
int GetTrophiesForClubs() {
    // The first step that gives the feature counts. Without such a step the result is 0, which
    // CanEnter then puts into its toast.
    for (const TrophyRoadReward& step : GetCatalogues().trophyRoad.rewards) {
        if (step.reward.type == ClaimableRewardType::FEATURE &&
            step.reward.subType == EnumName(Feature::CLUBS)) {
            return step.trophies;
        }
    }
    return 0;
}

}

void ClubInfoUI::Open(const Club& newClub, const std::vector<User>& newMembers) {
    ClubInfoUIBase::Open();
    club = newClub;
    members = newMembers;
    UpdateUI();
}

void ClubInfoUI::UpdateUI() {
    const DataController& data = Session();
    const bool isInvited = IsAbout(data.UserClubInvitations, club.id),
               isRequested = IsAbout(data.UserClubRequests, club.id),
               isMember = data.User->club.clubId == club.id, isClosed = club.joinType == ClubJoinType::CLOSED;
    // At most one of these is true, and for a member none. A request goes before an invitation:
    // with both in an open club only the cancel button shows. A closed club ignores the request,
    // so its invitation can still be answered, and without an invitation it offers no button.
    const bool isWaiting = !isMember && !isClosed && isRequested,
               isAsked = !isMember && isInvited && !isWaiting,
               isFree = !isMember && !isClosed && !isWaiting && !isAsked;
    clubView->Initialize(club);
    joinButton->SetActive(isFree && club.joinType == ClubJoinType::OPEN);
    requestButton->SetActive(isFree && club.joinType == ClubJoinType::INVITE_ONLY);
    cancelRequestButton->SetActive(isWaiting);
    acceptInvitationButton->SetActive(isAsked);
    rejectInvitationButton->SetActive(isAsked);
    memberPool->Set(ClubPeople::GetMembers(members, false));
}

// Only the first obstacle is told: a player who lacks the feature and also has a club hears about
// the trophies. The member count is that of the copy taken in Open.
bool ClubInfoUI::CanEnter() const {
    const DataController& data = Session();
    if (!Contains(data.UserInventory->features, Feature::CLUBS)) {
        ShowToast("reach_x_trophies_for_clubs", GetTrophiesForClubs());
    } else if (!data.User->club.clubId.empty()) {
        ShowToast("you_already_have_club");
    } else if (club.memberCount >= Constants::MAX_CLUB_MEMBERS) {
        ShowToast("club_full");
    } else {
        return true;
    }
    return false;
}

void ClubInfoUI::OnClickJoin() {
    if (!CanEnter()) return;
    // Having exactly the required number is enough.
    if (Session().User->trophies >= club.requiredTrophies) return Join(club);
    ShowToast("not_enough_trophies");
}

// The server decides whether the player joins or has asked to.
void ClubInfoUI::Join(const Club& joined) {
    // The captures copy joined, although it is a reference, so the callbacks don't depend on the
    // caller's object when the answer comes.
    ClubService::JoinClub(
        joined.id,
        ClubMembership::WhenEntered(
            [=, this] { Join(joined); },
            [=, this](
                bool isMember, std::shared_ptr<UserClub> userClub, std::shared_ptr<UserClubRequest> request) {
                if (isMember && userClub) {
                    Enter(joined, *userClub);
                    return Analytics::LogEvent(Analytics::EVENT_JOIN_CLUB);
                }
                if (request) {
                    // Noted before the redraw, since UpdateUI looks for it in the session to swap
                    // the request button for the cancel button.
                    Session().UserClubRequests.push_back(*request);
                }
                UpdateUI();
                Analytics::LogEvent(Analytics::EVENT_CLUB_REQUEST);
            }));
}

void ClubInfoUI::Enter(const Club& joined, const UserClub& userClub) {
    ClubMembership::Enter(userClub, joined.name);
    // With the club tab open the dialog makes way for the reopened panel; elsewhere it stays and
    // is drawn anew, now for a member.
    if (MenuTabs::FindOpen<ClubPanelBase>()) {
        Close();
        ClubMembership::ReopenPanel();
    } else {
        UpdateUI();
    }
    if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
}

void ClubInfoUI::OnClickCancelRequest() {
    ClubService::CancelClubRequest(
        club.id, WhileCovered([this, id = club.id](ClubServiceResult result) {
            // Counts as done, so the entry is dropped just as on success. The club may have let
            // the player in, which is why LookForClub runs and the message is left to its
            // callback.
            const bool isAnswered = result == ClubServiceResult::REQUEST_NOT_FOUND;  // by the club, meanwhile
            if (result != ClubServiceResult::SUCCESS && !isAnswered) {
                return ShowProblem(result, [this] { OnClickCancelRequest(); });
            }
            Settle(Session().UserClubRequests, id);
            UpdateUI();
            if (isAnswered) return ClubMembership::LookForClub([result] { ShowProblem(result); });
            Analytics::LogEvent(Analytics::EVENT_CANCEL_CLUB_REQUEST);
        }));
}

// An invitation counts more than the trophies that the club asks for.
void ClubInfoUI::OnClickAcceptInvitation() {
    if (CanEnter()) AcceptInvitation(club);
}

void ClubInfoUI::AcceptInvitation(const Club& joined) {
    ClubService::AcceptClubInvitation(
        joined.id, ClubMembership::WhenEntered(
                       [=, this] { AcceptInvitation(joined); },
                       [=, this](std::shared_ptr<UserClub> userClub) {
                           if (userClub) Enter(joined, *userClub);
                           Analytics::LogEvent(Analytics::EVENT_ACCEPT_CLUB_INVITATION);
                       }));
}

void ClubInfoUI::OnClickRejectInvitation() {
    ClubService::RejectClubInvitation(
        club.id, WhenAnswered(
                     [this] { OnClickRejectInvitation(); },
                     [this, id = club.id] {
                         // The id was copied at the click, so the right invitation goes even if
                         // club has changed since. Once it is gone, an open club can offer its
                         // join button again.
                         Settle(Session().UserClubInvitations, id);
                         UpdateUI();
                         Analytics::LogEvent(Analytics::EVENT_REJECT_CLUB_INVITATION);
                     }));
}

}
