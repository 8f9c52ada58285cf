/*
 * Offers the player's invitations one by one and carries out the answers. A loop looks once a
 * second for a group invitation and then for a lobby invitation, and waits while the popup is
 * open. Group answers go straight to the service; an accepted lobby first passes the question
 * about leaving a race and then JoinLobby, which may come round again through LeaveLobby or a
 * retry. Answers arrive later, so the callbacks look at the session's room anew instead of relying
 * on what was there when they were made.
 */
#include "src/client/session/social/Invitations.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/GroupService.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/match/Farewells.h"
#include "src/client/session/match/LeaveRace.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/InvitationPopupController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// The first one that is still good and wasn't offered before; from now on it was.
template <class Invitation>
const Invitation* TakeNext(
    const OrderedMap<std::string, Invitation>& invitations, std::vector<DateTime>& seenDates) {
    for (const auto& [id, invitation] : invitations) {
        // The date is what counts, not the id: a second invitation with the same date is passed
        // over as already offered.
        if (!invitation.Active(ServerTime::Now()) || Contains(seenDates, invitation.date)) continue;
        seenDates.push_back(invitation.date);
        // Points into the session's map, so callers copy the id they need before the answer can
        // change that map.
        return &invitation;
    }
    return nullptr;
}

}

Routine Invitations::ShowInvitations() {
    for (;;) {
        // The order matters: the popup must exist before it is asked whether it is open. A lobby
        // invitation is only taken when no group invitation was shown, so neither is marked as
        // offered behind the other's popup.
        if (Screens::Instance().CurrentScreen() && InvitationPopupController::FindInstance() &&
            !InvitationPopupController::Instance().IsOpen() &&
            (ShowGroupInvitation() || ShowLobbyInvitation())) {
            Until closed([] { return !InvitationPopupController::Instance().IsOpen(); });
            co_await std::move(closed);
        }
        co_await RealSeconds(1);
    }
}

namespace {

// Whoever enters a group is out of the queue, unless a race was found just then.
void EndWaiting() {
    // Reads the room without a check, so the caller must have made sure that there is one.
    auto* queue = Dialogs::FindOpen<QueueUIBase>();
    if (!queue || !Session().UserRoom->raceId.empty()) return;
    queue->Close();
    Screens::Instance().OpenMenu();
}

// An invitation is offered once: a fault of the line doesn't take it away.
template <class Result>
void ShowProblemOfInvitation(
    Result result, std::function<void()> retry, std::function<void()> giveUp = nullptr) {
    if (IsRefusal(result)) return ShowProblem(result);
    AlertController::Instance().Open(
        GetText(result), {AlertButton::Retry(std::move(retry)), AlertButton::Cancel(std::move(giveUp))});
}

// Joining and rejecting share one ending. A retry repeats the same answer for the same group, and
// the invitations stay in the room until a call succeeds.
void AnswerGroupInvitation(const std::string& groupId, bool accepted) {
    const auto end = [=](GroupServiceResult result) {
        if (result != GroupServiceResult::SUCCESS)
            return ShowProblemOfInvitation(result, [=] { AnswerGroupInvitation(groupId, accepted); });
        if (!Session().UserRoom) return;
        if (accepted) EndWaiting();
        // Joining one group settles all group invitations; a rejection takes away only its own.
        accepted ? Session().UserRoom->groupInvitations.Clear()
                 : void(Session().UserRoom->groupInvitations.Remove(groupId));
    };
    accepted ? GroupService::JoinGroup(groupId, end) : GroupService::RejectGroupInvitation(groupId, end);
}

}

bool Invitations::ShowGroupInvitation() {
    const GroupInvitation* invitation =
        Session().UserRoom ? TakeNext(Session().UserRoom->groupInvitations, seenGroupInvitations) : nullptr;
    // The invitation was taken before this check. One that comes while invitations are blocked
    // therefore counts as offered, and isn't shown once the block ends.
    if (!invitation || ShouldBlockInvitations()) return false;
    // Holds a copy of the id, as the popup may be answered long after the invitation has left the
    // map.
    const auto answer = [groupId = invitation->groupId](bool accepted) {
        AnswerGroupInvitation(groupId, accepted);
    };
    InvitationPopupController::Instance().Show(
        Localization::Get("group_invite", invitation->displayName), InThisSession(answer));
    return true;
}

bool Invitations::ShowLobbyInvitation() {
    const LobbyInvitation* invitation =
        Session().UserRoom ? TakeNext(Session().UserRoom->lobbyInvitations, seenLobbyInvitations) : nullptr;
    if (!invitation || ShouldBlockInvitations()) return false;
    const auto answer = [this, lobbyId = invitation->lobbyId](bool accepted) {
        // Joining moves the player to the lobby's page, so a race has to be settled first. A
        // rejection changes no page and is sent at once.
        if (accepted) return AskToLeaveRace([=, this] { JoinLobby(lobbyId); });
        const auto end = [lobbyId](LobbyServiceResult result) {
            if (result != LobbyServiceResult::SUCCESS) return ShowProblem(result);
            if (Session().UserRoom) Session().UserRoom->lobbyInvitations.Remove(lobbyId);
        };
        LobbyService::RejectLobbyInvitation(lobbyId, end);
    };
    InvitationPopupController::Instance().Show(
        Localization::Get("lobby_invite", invitation->displayName), InThisSession(answer));
    return true;
}

bool Invitations::ShouldBlockInvitations() const {
    if (Session().User->blockGroupInvitations) return true;
    const std::shared_ptr<GameParams>& game = Context::Instance()->gameParams;
    // The second setting counts only during a cup: with it on, a game in another mode, or no game
    // at all, still lets invitations through.
    return Session().User->blockGroupInvitationsInDravcup && game && game->gameMode == GameMode::CUP;
}

void Invitations::JoinLobby(const std::string& lobbyId) {
    // Both are noted before the call, because they describe the moment of asking and the answer
    // may find things changed.
    const bool wasFree = !LinkController::IsOnlineGameNear();
    const bool wasThere = Session().UserRoom && Session().UserRoom->lobbyId == lobbyId;
    LobbyService::JoinLobby(
        lobbyId, WhileCovered([=, this](LobbyServiceResult result) {
            if (result == LobbyServiceResult::YOU_ARE_ALREADY_IN_LOBBY) {
                const auto change = [=, this] {
                    // The player leaves the old room, and isn't told that it has closed.
                    if (auto* room = Dialogs::FindOpen<LobbyUIBase>()) {
                        room->Close();
                        Dialogs::Get<LobbyListUIBase>().Open();
                    }
                    // LeaveLobby calls back even when it failed. The new attempt may then be told
                    // again that the player is in a lobby, and asks once more.
                    LeaveLobby([=, this] { JoinLobby(lobbyId); });
                };
                return Ask("already_in_lobby_leave_confirm", change);
            }
            if (result != LobbyServiceResult::SUCCESS) {
                // A race may have been found meanwhile.
                const auto retry = [=, this] { AskToLeaveRace([=, this] { JoinLobby(lobbyId); }); };
                const auto giveUp = [=] {
                    // Who was in this very lobby before the call stays there on giving up.
                    // Otherwise a join whose answer was lost could leave the player in a lobby
                    // they think they never entered.
                    if (!wasThere)
                        Farewells::Instance().LeaveLobby(lobbyId);  // the answer may have been lost
                };
                return ShowProblemOfInvitation(result, retry, giveUp);
            }
            Farewells::Instance().EnterLobby();
            if (Session().UserRoom) Session().UserRoom->lobbyInvitations.Clear();
            // Only a match that began during the call keeps the page closed. The join still
            // counts: the farewells know of it and the lobby invitations are cleared. If an online
            // game was near from the start, `wasFree` is false and the page opens.
            if (wasFree && LinkController::IsOnlineGameNear()) return;  // a match has begun meanwhile
            NavigationController::Instance().CloseAllUIs({Dialogs::FindOpen<FriendsUIBase>()});
            Screens::Instance().OpenMenu([] { Dialogs::Get<LobbyUIBase>().Open(); });
        }));
}

void Invitations::LeaveLobby(std::function<void()> callback) {
    // Read before the request, since the room may no longer name the lobby when the answer comes.
    const std::string lobbyId = Session().UserRoom ? Session().UserRoom->lobbyId : "";
    Session().StopListeningOnLobby();
    LobbyService::LeaveLobby(WhileCovered([=](LobbyServiceResult result) {
        // A failed leave is handed on with the lobby's id and doesn't hold up the caller, who goes
        // on in either case.
        if (result != LobbyServiceResult::SUCCESS) Farewells::Instance().LeaveLobby(lobbyId);
        if (callback) callback();
    }));
}

}
