/*
 * Shows the people of a lobby and its chat on two tabs. UpdateUI draws only the chosen tab from
 * the session's data, so it has to be called again after a change of tab or data. For the members,
 * GetTeams sorts them into groups, and each group becomes a LobbyTeamItem with a pool of member
 * rows of its own.
 */
#include "src/features/lobbies/LobbyPeopleView.h"

#include <map>

#include "src/client/backend/calls/LobbyService.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/shared/core/Colors.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LobbyTeamItem)
REGISTER_COMPONENT(LobbyPeopleView)

namespace {

// Team 1 has the colour at index 0. Zero, negative numbers and teams beyond the list get the
// secondary text colour.
Color TeamColor(int teamId) {
    const std::vector<Color>& colors = GetColors().teamColors;
    return teamId > 0 && teamId <= int(colors.size()) ? colors[size_t(teamId) - 1]
                                                      : GetColors().secondaryTextColor;
}

// Teams by their numbers, then those who watch. Nobody needs an empty one.
std::vector<LobbyTeamItemData> GetTeams(const Lobby& lobby) {
    const bool hasTeams = lobby.gameParams && HasTeams(lobby.gameParams->gameMode);
    std::map<int, std::vector<LobbyMember>> members;
    std::vector<LobbyMember> spectators;
    // Without teams all players go under key 1, whatever teamId they carry, and so form a single
    // group. A team appears in the map only once a player is put into it, which is why empty ones
    // are missing.
    for (const LobbyMember& member : lobby.members) {
        (member.spectator ? spectators : members[hasTeams ? member.teamId : 1]).push_back(member);
    }
    std::vector<LobbyTeamItemData> teams;
    for (const auto& [teamId, players] : members) {
        // An empty header makes LobbyTeamItem hide both the label and the stripe.
        teams.push_back({hasTeams ? Localization::Get("team_x", teamId) : "", TeamColor(teamId), players});
    }
    if (!spectators.empty()) {
        teams.push_back({Localization::Get("spectators"), GetColors().secondaryTextColor, spectators});
    }
    return teams;
}

}

void LobbyTeamItem::Initialize(const LobbyTeamItemData& data) {
    headerLabel->object->SetActive(!data.header.empty());
    headerLabel->SetText(data.header);
    headerLabel->SetColor(data.color);
    stripe->object->SetActive(!data.header.empty());
    stripe->SetColor(data.color);
    // Created at the first use and kept, so later calls fill the same pool.
    if (!memberPool) memberPool.emplace(*memberContainer);
    memberPool->Set(data.members);
}

void LobbyPeopleView::OnCreate() {
    teamPool.emplace(*teamContainer, nullptr, true);
    chatView->OnSend = [this](const std::string& text) {
        LobbyService::SendLobbyChatMessage(text, chatView->WhenSent(text));
    };
}

void LobbyPeopleView::UpdateUI(int tab) {
    const DataController& data = Session();
    const Lobby* lobby = data.Lobby.get();
    // Tab 0 is the chat; any other number shows the members.
    const bool isChat = tab == 0;
    tabs->ChooseWithoutNotify(tab);
    membersToggleLabel->SetText(
        lobby ? Localization::Get("player_count", lobby->members.size(), lobby->maxMemberCount)
              : Localization::Get("player_count", "-", "-"));
    chatView->object->SetActive(isChat);
    membersPage->SetActive(!isChat);
    if (isChat) {
        chatView->Show(data.LobbyEvents);
        // Cleared only here, when the messages are on view, so the alert stays while the members'
        // tab is open.
        BadgeController::Instance().ClearAlert("lobbyEvents");
    } else if (lobby) {
        teamPool->Set(GetTeams(*lobby));
    } else {
        // Without a lobby the rows of an earlier one must not remain.
        teamPool->Reset();
    }
}

}
