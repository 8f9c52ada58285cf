/*
 * Shows one member of the lobby as a row and sends the host's changes to the service. Initialize
 * copies the member and decides which buttons appear, from the session's view of who is host and
 * from the member's own state. The click handlers do not change the row; they only send requests
 * and show a toast.
 */
#include "src/features/lobbies/LobbyMemberItem.h"

#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LobbyMemberItem)

namespace {

// The rows follow when the live database tells of the change. Until then a row may get another member, so
// every action knows its own.
auto ThenToast(const char* key) {
    return WhenAnswered(nullptr, [key] { ShowToast(key); });
}

void UpdateLobbyMember(const std::string& userId, bool spectator, int teamId) {
    LobbyService::UpdateLobbyMember(userId, spectator, teamId, ThenToast("update_player_success"));
}

void RemoveUserFromLobby(const std::string& userId) {
    const auto remove = [=] { LobbyService::RemoveUserFromLobby(userId, ThenToast("remove_user_success")); };
    Ask("lobby_member_remove_confirm", remove);
}

bool HasTeams() {
    // False while there is no lobby or its game parameters are not known, so the row then behaves
    // as in a mode without teams.
    const auto& lobby = Session().Lobby;
    return lobby && lobby->gameParams && Brastel::HasTeams(lobby->gameParams->gameMode);
}

// Compares with the signed-in user, who has to be present in the session.
bool IsSelf(const LobbyMember& member) { return member.id == Session().User->id; }

}

void LobbyMemberItem::Initialize(const LobbyMember& newMember) {
    member = newMember;
    Get<StyledBox>()->SetStyle(IsSelf(member) ? "my row" : "row");
    playerIconView->Initialize(member.playerIcon);
    skinView->Initialize(member.skin);
    displayNameLabel->SetText(member.displayName);
    clubLabel->object->SetActive(!member.clubName.empty());
    clubLabel->SetText(member.clubName);
    hostGo->SetActive(member.host);
    const bool isHost = Session().IsLobbyHost();
    spectatorButton->SetActive(isHost && !member.spectator);
    // In a mode with teams this button also appears for those who already play, because it is the
    // way to move them to another team. Without teams it only brings a spectator back.
    playerButton->SetActive(isHost && (member.spectator || HasTeams()));
    removeButton->SetActive(isHost && !IsSelf(member));
}

void LobbyMemberItem::OnClickSelect() {
    if (!member.id.empty()) TooltipBuilder::ShowUser(member.id);
}

// A spectator belongs to no team, so the team number is sent as 0.
void LobbyMemberItem::OnClickSpectator() { UpdateLobbyMember(member.id, true, 0); }

void LobbyMemberItem::OnClickPlayer() {
    // Without teams there is nothing to choose, and the member becomes a player with team number 1
    // at once.
    if (!HasTeams()) return UpdateLobbyMember(member.id, false, 1);
    TooltipBuilder::Options teams;
    // Team numbers begin at 1 and include the maximum: a limit of 4 offers teams 1 to 4.
    for (int team = 1; team <= Session().ServerConstants->maxLobbyTeamCount; ++team) {
        teams.push_back({.text = Localization::Get("move_to_team_x", team), .callback = [=, id = member.id] {
                             UpdateLobbyMember(id, false, team);
                         }});
    }
    TooltipBuilder::ShowGenericTooltip(*playerButton, std::move(teams), TooltipSide::RIGHT);
}

void LobbyMemberItem::OnClickRemove() { RemoveUserFromLobby(member.id); }

void LobbyMemberItem::OnLongPressTooltip() {
    if (member.id.empty()) return;
    TooltipBuilder::Options options;
    // The extra options are for the host and other members only. Everybody else gets the plain
    // user tooltip with an empty list of additions.
    if (Session().IsLobbyHost() && !IsSelf(member)) {
        options = {
            {.key = "set_as_host",
             .callback =
                 [id = member.id] { LobbyService::SetLobbyHost(id, ThenToast("set_as_host_success")); }},
            {.key = "remove_from_lobby", .callback = [id = member.id] { RemoveUserFromLobby(id); }}};
    }
    TooltipBuilder::ShowUserTooltip(member.id, *object, std::move(options));
}

}
