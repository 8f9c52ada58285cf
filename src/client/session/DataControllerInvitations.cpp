// Invitations into groups and lobbies, and the way into and out of a lobby.
#include "src/client/backend/calls/GroupService.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/InvitationPopupController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// The first one that is still good and wasn't offered before; from now on it was.
template <class Invitation>
const Invitation* TakeNext(const OrderedMap<std::string, Invitation>& invitations,
                           std::vector<DateTime>& seenDates) {
    // Returns a pointer into the map, which holds only as long as the map isn't changed. Callers
    // copy the id they need before they wait for the player.
    for (const auto& [id, invitation] : invitations) {
        // The date, not the id, tells whether an invitation was offered: a second one from the
        // same group with a new date is shown again. With 10:00 already seen, invitations of 10:00
        // and 10:05 give the one of 10:05. Inactive ones are skipped without being marked.
        if (!invitation.Active() || Contains(seenDates, invitation.date)) continue;
        seenDates.push_back(invitation.date);
        return &invitation;
    }
    return nullptr;
}

}

// One at a time, and none before the first screen is open: whoever accepts leaves the screen.
Routine DataController::ShowInvitations() {
    for (;;) {
        // The two Show calls come last because they mark an invitation as seen and open the popup.
        // The lobby's turn comes only when no group invitation was shown.
        if (Screens::Instance().CurrentScreen() && InvitationPopupController::FindInstance() &&
            !InvitationPopupController::Instance().IsOpen() &&
            (ShowGroupInvitation() || ShowLobbyInvitation())) {
            Until closed([] { return !InvitationPopupController::Instance().IsOpen(); });
            co_await std::move(closed);
        }
        // Sets the pace of the loop, also after a popup has closed, so two invitations are at
        // least a second apart.
        co_await RealSeconds(1);
    }
}

bool DataController::ShowGroupInvitation() {
    const GroupInvitation* invitation =
        UserRoom ? TakeNext(UserRoom->groupInvitations, seenGroupInvitations) : nullptr;
    // TakeNext has marked the invitation by now, so one that is found while invitations are
    // blocked isn't offered later either.
    if (!invitation || ShouldBlockInvitations()) return false;
    // The id is copied because the room record may have been replaced by the time the player
    // answers.
    const auto answer = [this, groupId = invitation->groupId](bool accepted) {
        const auto end = [=, this](GroupServiceResult result) {
            if (result != GroupServiceResult::SUCCESS) return ShowProblem(result);
            // The room can be gone when the server's answer arrives.
            if (!UserRoom) return;
            // Joining drops all group invitations, rejecting just this one. The cast to void gives
            // both branches of the conditional the same type.
            accepted ? UserRoom->groupInvitations.Clear() : void(UserRoom->groupInvitations.Remove(groupId));
        };
        accepted ? GroupService::JoinGroup(groupId, InThisSession(end))
                 : GroupService::RejectGroupInvitation(groupId, InThisSession(end));
    };
    InvitationPopupController::Instance().Show(Localization::Get("group_invite", invitation->displayName),
                                               InThisSession(answer));
    return true;
}

bool DataController::ShowLobbyInvitation() {
    const LobbyInvitation* invitation =
        UserRoom ? TakeNext(UserRoom->lobbyInvitations, seenLobbyInvitations) : nullptr;
    if (!invitation || ShouldBlockInvitations()) return false;
    const auto answer = [this, lobbyId = invitation->lobbyId](bool accepted) {
        // Accepting goes through JoinLobby, which also handles a player who is still in another
        // lobby.
        if (accepted) return JoinLobby(lobbyId);
        const auto end = [=, this](LobbyServiceResult result) {
            if (result != LobbyServiceResult::SUCCESS) return ShowProblem(result);
            if (UserRoom) UserRoom->lobbyInvitations.Remove(lobbyId);
        };
        LobbyService::RejectLobbyInvitation(lobbyId, InThisSession(end));
    };
    InvitationPopupController::Instance().Show(Localization::Get("lobby_invite", invitation->displayName),
                                               InThisSession(answer));
    return true;
}

// Holds for groups and lobbies alike. The first setting blocks in general, the second only while
// the current game is a cup; without a game it has no effect.
bool DataController::ShouldBlockInvitations() const {
    if (User->blockGroupInvitations) return true;
    const std::shared_ptr<GameParams>& game = Context::Instance()->gameParams;
    return User->blockGroupInvitationsInDravcup && game && game->gameMode == GameMode::CUP;
}

// Needs a room: OnUserRoomValueChanged calls it only when there is one. The entries stay in the
// lists, which are merely read here.
void DataController::RejectInactiveInvitations() {
    for (const auto& [id, invitation] : UserRoom->groupInvitations) {
        if (!invitation.Active()) GroupService::RejectGroupInvitation(invitation.groupId);
    }
    for (const auto& [id, invitation] : UserRoom->lobbyInvitations) {
        if (!invitation.Active()) LobbyService::RejectLobbyInvitation(invitation.lobbyId);
    }
}

void DataController::JoinLobby(const std::string& lobbyId) {
    // Noted before the request, so that the answer can tell a match that began meanwhile from one
    // that was already near. In the first case the player stays where they are; in the second the
    // menu opens all the same.
    const bool wasFree = !LinkController::IsOnlineGameNear();
    LobbyService::JoinLobby(
        lobbyId, WhileCovered([=, this](LobbyServiceResult result) {
            if (result == LobbyServiceResult::YOU_ARE_ALREADY_IN_LOBBY) {
                const auto change = [=, this] {
                    // The player leaves the old room, and isn't told that it has closed.
                    if (auto* room = Dialogs::FindOpen<LobbyUIBase>()) {
                        room->Close();
                        Dialogs::Get<LobbyListUIBase>().Open();
                    }
                    // Joins again with the same id once the request to leave is answered.
                    LeaveLobby([=, this] { JoinLobby(lobbyId); });
                };
                return Ask("already_in_lobby_leave_confirm", change);
            }
            if (result != LobbyServiceResult::SUCCESS) return ShowProblem(result);
            if (UserRoom) UserRoom->lobbyInvitations.Clear();
            if (wasFree && LinkController::IsOnlineGameNear()) return;  // a match has begun meanwhile
            NavigationController::Instance().CloseAllUIs({Dialogs::FindOpen<FriendsUIBase>()});
            Screens::Instance().OpenMenu([] { Dialogs::Get<LobbyUIBase>().Open(); });
        }));
}

void DataController::LeaveLobby(std::function<void()> callback) {
    // Comes before the request, so changes of the old lobby no longer arrive while the player
    // leaves. It also ends the host's pings and forgets the lobby.
    StopListeningOnLobby();
    SpinnerController::Instance().Open();
    // The result isn't looked at: after a failure, too, the spinner has to close and the caller
    // has to go on.
    LobbyService::LeaveLobby(InThisSession([callback = std::move(callback)](LobbyServiceResult) {
        SpinnerController::Instance().Close();
        if (callback) callback();
    }));
}

}
