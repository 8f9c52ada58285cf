// Lobbies: a host sets up games for those who have joined.
#include <algorithm>

#include "src/server/Call.h"
#include "src/server/levels/Levels.h"
#include "src/server/players/Names.h"
#include "src/server/players/Players.h"
#include "src/server/social/Invitations.h"
#include "src/server/social/Lobbies.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ServiceResults.h"

namespace Brastel {

namespace {

using enum LobbyServiceResult;

constexpr int MOST_LISTED = 50;

const StoredLobby& GetOwn(const Call& call) {
    const std::string& id = call.GetRoom().lobbyId;
    const StoredLobby* lobby = id.empty() ? nullptr : call.store.Find<StoredLobby>(id);
    if (!lobby) throw Refusal(NOT_IN_LOBBY);
    return *lobby;
}

void RequireNoBan(const Call& call) {
    if (IsBanned(call.GetUser(), call.now)) throw Refusal(USER_BANNED);
}

void RequireHost(const Call& call, const Lobby& lobby) {
    const LobbyMember* host = lobby.GetHost();
    if (!host || host->id != call.userId) throw Refusal(INSUFFICIENT_PERMISSIONS, 403);
}

// What the form of a lobby offers.
struct Settings {
    std::string name;
    bool isPrivate;
    int places;
    std::shared_ptr<GameParams> params;
};

Settings ReadSettings(const Call& call) {
    using namespace Constants;
    Settings settings{
        ReadName(call, "name", MIN_LOBBY_NAME_LENGTH, MAX_LOBBY_NAME_LENGTH, CheckLobbyNameCharacters),
        call.Get<bool>("privateLobby"), call.Get<int>("maxMemberCount"),
        call.Get<std::shared_ptr<GameParams>>("gameParams")};
    const int mostPlaces = call.server.numbers["serverConstants"]["maxLobbySize"].ToInt32();
    Require(settings.places >= 2 && settings.places <= mostPlaces);
    Require(settings.params && Contains(GAME_MODES, settings.params->gameMode));
    const auto [levelId, levelVersion] = settings.params->GetLevelIdAndVersion();
    Require(FindLevel(call.server, levelId, levelVersion).has_value());
    if (const auto* race = dynamic_cast<const RaceGameParams*>(settings.params.get())) {
        Require(Contains(RACE_DURATIONS_SECONDS, race->durationSeconds));
    } else if (const auto* teams = dynamic_cast<const TeamRaceGameParams*>(settings.params.get())) {
        Require(Contains(RACE_DURATIONS_SECONDS, teams->durationSeconds));
    } else if (const auto* rounds = dynamic_cast<const RoundsRaceGameParams*>(settings.params.get())) {
        Require(Contains(ROUNDS_RACE_ROUND_COUNTS, rounds->roundCount) &&
                Contains(ROUNDS_RACE_MAX_ROUND_DURATIONS_SECONDS, rounds->maxRoundDurationSeconds));
    }
    return settings;
}

// Newcomers take the smaller one of the first two.
int ChooseTeam(const Lobby& lobby) {
    if (!HasTeams(lobby.gameParams->gameMode)) return 1;
    const auto count = [&](int team) {
        return std::ranges::count(lobby.members, team, &LobbyMember::teamId);
    };
    return count(2) < count(1) ? 2 : 1;
}

void Enter(Call& call, StoredLobby& lobby) {
    const User& user = call.GetUser();
    LobbyMember member{user.id,         user.displayName,    user.country,    user.clubName,
                       user.playerIcon, user.skin,           user.gliderSkin, user.hookSkin,
                       user.trail,      user.secondaryTrail, user.trophies,   user.league};
    member.teamId = ChooseTeam(lobby);
    if (lobby.InGame()) call.server.matches->JoinGame(lobby, member);
    lobby.members.push_back(member);
    std::erase(lobby._removedUserIds, user.id);
    LeaveQueue(call.server, user.id);
    UserRoom& room = call.EditRoom();
    room.lobbyId = lobby.id;
    room.lobbyInvitations.Clear();
}

bool IsInLobby(const Call& call) {
    const std::string& id = call.GetRoom().lobbyId;
    return !id.empty() && call.store.Find<StoredLobby>(id);
}

Json GetLobbies(Call& call) {
    std::vector<LobbyInfo> lobbies;
    for (const std::string& id :
         call.store.List("lobbies.public",
                         {.scope = call.Text("appVersion"), .limit = MOST_LISTED, .descending = true})) {
        const auto& lobby = call.store.Get<StoredLobby>(id);
        const LobbyMember* host = lobby.GetHost();
        lobbies.push_back({lobby.id, lobby.name, lobby.state, host ? host->id : "",
                           host ? host->displayName : "", int(lobby.members.size()), lobby.maxMemberCount,
                           lobby.gameParams});
    }
    return Json::Record({{"lobbies", ToJson(lobbies)}});
}

Json CreateLobby(Call& call) {
    const Settings settings = ReadSettings(call);
    RequireNoBan(call);
    if (HasRefusedWord(call.server, settings.name)) throw Refusal(BAD_NAME);
    if (IsInLobby(call)) throw Refusal(YOU_ARE_ALREADY_IN_LOBBY);
    StoredLobby lobby;
    lobby.id = MakeId();
    lobby.name = settings.name;
    lobby.privateLobby = settings.isPrivate;
    lobby.maxMemberCount = settings.places;
    lobby.gameParams = settings.params;
    lobby.creationDate = call.now;
    lobby._appVersion = call.GetUser().appVersion;
    Enter(call, lobby);
    lobby.members[0].host = true;
    call.store.Make<StoredLobby>(lobby.id, lobby);
    return Json::Record();
}

Json JoinLobby(Call& call) {
    const std::string lobbyId = call.Text("lobbyId");
    const StoredLobby* lobby = call.store.Find<StoredLobby>(lobbyId);
    if (lobby && call.GetRoom().lobbyId == lobbyId) return Json::Record();
    RequireNoBan(call);
    if (!lobby) throw Refusal(LOBBY_NOT_FOUND);
    if (lobby->_appVersion != call.GetUser().appVersion) throw Refusal(INCOMPATIBLE_LOBBY);
    if (lobby->state == LobbyState::GAME) throw Refusal(LOBBY_ALREADY_IN_GAME);
    const bool isInvited = IsInvited(call.GetRoom().lobbyInvitations, lobbyId, call.now);
    if (Contains(lobby->_removedUserIds, call.userId) && !isInvited) {
        throw Refusal(INSUFFICIENT_PERMISSIONS, 403);
    }
    if (int(lobby->members.size()) >= lobby->maxMemberCount) throw Refusal(LOBBY_FULL);
    // Last, so that nobody gives up his lobby for a full one.
    if (IsInLobby(call)) throw Refusal(YOU_ARE_ALREADY_IN_LOBBY);
    StoredLobby& entered = call.store.Edit<StoredLobby>(lobbyId);
    Enter(call, entered);
    AddEvent(call.server, entered, LobbyEventType::USER_JOINED, DescribeUser(call.GetUser()));
    return Json::Record();
}

Json LeaveLobby(Call& call) {
    LeaveLobby(call.server, call.userId);
    return Json::Record();
}

Json RejectLobbyInvitation(Call& call) {
    const std::string lobbyId = call.Text("lobbyId");
    if (Reject(call, &UserRoom::lobbyInvitations, lobbyId) && call.store.Find<StoredLobby>(lobbyId)) {
        AddEvent(call.server, call.store.Edit<StoredLobby>(lobbyId), LobbyEventType::USER_REJECTED_INVITATION,
                 DescribeUser(call.GetUser()));
    }
    return Json::Record();
}

Json InviteUserToLobby(Call& call) {
    const std::string otherId = call.Text("invitedUserId");
    const User* user = call.store.Find<User>(otherId);
    Require(user && otherId != call.userId);
    const StoredLobby& lobby = GetOwn(call);
    RequireNoBan(call);
    if (int(lobby.members.size()) >= lobby.maxMemberCount) throw Refusal(LOBBY_FULL);
    if (lobby.state == LobbyState::GAME) throw Refusal(LOBBY_ALREADY_IN_GAME);
    if (call.store.Get<UserFriendship>(otherId).blockedUsers.Has(call.userId)) throw Refusal(BLOCKED_BY_USER);
    if (!call.store.Get<UserFriendship>(call.userId).friends.Has(otherId)) throw Refusal(NOT_YOUR_FRIEND);
    const std::string& otherLobby = call.store.Get<UserRoom>(otherId).lobbyId;
    if (!otherLobby.empty() && call.store.Find<StoredLobby>(otherLobby)) throw Refusal(USER_ALREADY_IN_LOBBY);
    if (user->appVersion != lobby._appVersion) throw Refusal(INCOMPATIBLE_LOBBY);
    Invite(call, call.store.Edit<UserRoom>(otherId).lobbyInvitations, lobby.id,
           Constants::MAX_LOBBY_INVITATIONS, INVITATION_ALREADY_SENT, USER_RECEIVED_TOO_MANY_INVITATIONS);
    AddEvent(call.server, call.store.Edit<StoredLobby>(lobby.id), LobbyEventType::USER_INVITED,
             DescribeUser(*user));
    return Json::Record();
}

Json RemoveUserFromLobby(Call& call) {
    const std::string memberId = call.Text("memberUserId");
    Require(memberId != call.userId);
    const StoredLobby& lobby = GetOwn(call);
    if (!FindBy(lobby.members, &LobbyMember::id, memberId)) return Json::Record();
    RequireNoBan(call);
    RequireHost(call, lobby);
    LeaveLobby(call.server, memberId, LobbyEventType::USER_REMOVED);
    return Json::Record();
}

Json SetLobbyHost(Call& call) {
    const std::string memberId = call.Text("memberUserId");
    const StoredLobby& lobby = GetOwn(call);
    const LobbyMember* host = lobby.GetHost();
    if (host && host->id == memberId) return Json::Record();
    Require(memberId != call.userId);
    RequireNoBan(call);
    RequireHost(call, lobby);
    StoredLobby& edited = call.store.Edit<StoredLobby>(lobby.id);
    LobbyMember* member = FindBy(edited.members, &LobbyMember::id, memberId);
    if (!member) throw Refusal(MEMBER_NOT_FOUND);
    member->hostExcluded = false;
    SetHost(call.server, edited, memberId);
    return Json::Record();
}

Json UpdateLobbyMember(Call& call) {
    const std::string memberId = call.Text("memberUserId");
    const bool isSpectator = call.Get<bool>("spectator");
    const int team = call.Get<int>("teamId");
    const StoredLobby& lobby = GetOwn(call);
    const int mostTeams = call.server.numbers["serverConstants"]["maxLobbyTeamCount"].ToInt32();
    const int lastTeam = HasTeams(lobby.gameParams->gameMode) ? mostTeams : 1;
    Require(isSpectator || (team >= 1 && team <= lastTeam));
    RequireNoBan(call);
    RequireHost(call, lobby);
    StoredLobby& edited = call.store.Edit<StoredLobby>(lobby.id);
    LobbyMember* member = FindBy(edited.members, &LobbyMember::id, memberId);
    if (!member) throw Refusal(MEMBER_NOT_FOUND);
    if (lobby.InGame()) throw Refusal(LOBBY_ALREADY_IN_GAME);
    member->spectator = isSpectator;
    member->teamId = isSpectator ? 0 : team;
    return Json::Record();
}

Json UpdateLobby(Call& call) {
    const Settings settings = ReadSettings(call);
    const StoredLobby& lobby = GetOwn(call);
    Require(settings.places >= int(lobby.members.size()));
    RequireNoBan(call);
    RequireHost(call, lobby);
    if (lobby.InGame()) throw Refusal(LOBBY_ALREADY_IN_GAME);
    if (HasRefusedWord(call.server, settings.name)) throw Refusal(BAD_NAME);
    StoredLobby& edited = call.store.Edit<StoredLobby>(lobby.id);
    const bool hadTeams = HasTeams(edited.gameParams->gameMode),
               hasTeams = HasTeams(settings.params->gameMode);
    edited.name = settings.name;
    edited.privateLobby = settings.isPrivate;
    edited.maxMemberCount = settings.places;
    edited.gameParams = settings.params;
    if (hadTeams != hasTeams) {
        int next = 0;
        for (LobbyMember& member : edited.members) {
            if (!member.spectator) member.teamId = hasTeams ? next++ % 2 + 1 : 1;
        }
    }
    return Json::Record();
}

Json StartGame(Call& call) {
    const StoredLobby& lobby = GetOwn(call);
    if (lobby.InGame()) return Json::Record();
    RequireNoBan(call);
    RequireHost(call, lobby);
    if (!FindBy(lobby.members, &LobbyMember::spectator, false)) throw Refusal(ALL_SPECTATORS);
    const auto [levelId, levelVersion] = lobby.gameParams->GetLevelIdAndVersion();
    Require(FindLevel(call.server, levelId, levelVersion).has_value());
    StoredLobby& started = call.store.Edit<StoredLobby>(lobby.id);
    call.server.matches->StartGame(started);
    started.state =
        started.gameParams->gameMode == GameMode::PRACTICE ? LobbyState::OPEN_GAME : LobbyState::GAME;
    started.webSocketUrl = MATCH_ADDRESS;
    return Json::Record();
}

Json StopGame(Call& call) {
    const StoredLobby& lobby = GetOwn(call);
    if (!lobby.InGame()) return Json::Record();
    RequireHost(call, lobby);
    const std::string lobbyId = lobby.id, gameId = lobby.gameId;
    call.server.matches->StopGame(gameId);
    EndLobbyGame(call.server, lobbyId, gameId);
    return Json::Record();
}

Json HostPing(Call& call) {
    const StoredLobby& lobby = GetOwn(call);
    RequireHost(call, lobby);
    call.server.hostSigns[lobby.id] = call.server.clock.Steady();
    return Json::Record();
}

Json SendLobbyChatMessage(Call& call) {
    const std::string text = ReadChatMessage(call);
    const StoredLobby& lobby = GetOwn(call);
    RequireNoBan(call);
    AddEvent(call.server, call.store.Edit<StoredLobby>(lobby.id), LobbyEventType::CHAT,
             DescribeChat(call.GetUser(), text));
    return Json::Record();
}

Json DeleteLobby(Call& call) {
    const std::string lobbyId = call.Text("lobbyId");
    if (call.store.Find<StoredLobby>(lobbyId)) DeleteLobby(call.server, lobbyId);
    return Json::Record();
}

}

void AddLobbyCalls(Routes& routes) {
    routes.Add("lobby/getLobbies", GetLobbies);
    routes.Add("lobby/createLobby", CreateLobby);
    routes.Add("lobby/joinLobby", JoinLobby);
    routes.Add("lobby/leaveLobby", LeaveLobby);
    routes.Add("lobby/rejectLobbyInvitation", RejectLobbyInvitation);
    routes.Add("lobby/inviteUserToLobby", InviteUserToLobby);
    routes.Add("lobby/removeUserFromLobby", RemoveUserFromLobby);
    routes.Add("lobby/setLobbyHost", SetLobbyHost);
    routes.Add("lobby/updateLobbyMember", UpdateLobbyMember);
    routes.Add("lobby/updateLobby", UpdateLobby);
    routes.Add("lobby/startGame", StartGame);
    routes.Add("lobby/stopGame", StopGame);
    routes.Add("lobby/hostPing", HostPing);
    routes.Add("lobby/sendLobbyChatMessage", SendLobbyChatMessage);
    routes.Add("lobby/deleteLobby", DeleteLobby, {.right = Right::MODERATOR});
}

}
