// Lobbies: a host sets up games for those who have joined.
#include <algorithm>

#include "src/server/Call.h"
#include "src/server/levels/Levels.h"
#include "src/server/match/Matches.h"
#include "src/server/players/Names.h"
#include "src/server/players/Players.h"
#include "src/server/social/Invitations.h"
#include "src/server/social/Lobbies.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/LobbyCalls.h"

namespace Brastel {

namespace {

using enum LobbyServiceResult;

// Which lobbies make the cut is decided by trophies, not by age.
constexpr int MOST_LISTED = 50;

// A room can still name a lobby that has gone; that counts as being in none. Calls use this to
// find the lobby from the caller's own room, so they need no lobby id from outside.
const StoredLobby& GetOwn(const Call& call) {
    const std::string& id = call.GetRoom().lobbyId;
    const StoredLobby* lobby = id.empty() ? nullptr : call.store.Find<StoredLobby>(id);
    if (!lobby) throw Refusal(NOT_IN_LOBBY);
    return *lobby;
}

// In a lobby without a host nobody passes.
void RequireHost(const Call& call, const Lobby& lobby) {
    const LobbyMember* host = lobby.GetHost();
    if (!host || host->id != call.userId) throw Refusal(INSUFFICIENT_PERMISSIONS, 403);
}

// What the form of a lobby offers.
struct Settings {
    // As ReadName returned it, so callers store this one and not the text they were given.
    std::string name;
    bool isPrivate;
    int places;
    // The lobby later shares this object; it is not copied.
    std::shared_ptr<GameParams> params;
};

// Looks at the form alone, not at any lobby, so that creating and updating can share it. What
// depends on the members, such as too few places for them, is up to the caller.
Settings CheckSettings(
    const Call& call, const std::string& name, bool isPrivate, int places,
    const std::shared_ptr<GameParams>& params) {
    using namespace Constants;
    const Settings settings{
        ReadName(name, MIN_LOBBY_NAME_LENGTH, MAX_LOBBY_NAME_LENGTH, CheckLobbyNameCharacters), isPrivate,
        places, params};
    const int mostPlaces = call.server.numbers["serverConstants"]["maxLobbySize"].ToInt32();
    // With a maxLobbySize of 8, anything from 2 to 8 passes, while 1 and 9 are refused.
    Require(settings.places >= 2 && settings.places <= mostPlaces);
    // The test for null has to come first, as all that follows reads through the pointer.
    Require(settings.params && Contains(GAME_MODES, settings.params->gameMode));
    const auto [levelId, levelVersion] = settings.params->GetLevelIdAndVersion();
    if (!FindLevel(call.server, levelId, levelVersion)) throw Refusal(LEVEL_NOT_FOUND);
    // The class of the params decides which numbers there are to check. They must be among the
    // listed values; one that lies between two of them is refused.
    if (const auto* race = dynamic_cast<const RaceGameParams*>(settings.params.get())) {
        Require(Contains(RACE_DURATIONS_SECONDS, race->durationSeconds));
    } else if (const auto* teams = dynamic_cast<const TeamRaceGameParams*>(settings.params.get())) {
        Require(Contains(RACE_DURATIONS_SECONDS, teams->durationSeconds));
    } else if (const auto* rounds = dynamic_cast<const RoundsRaceGameParams*>(settings.params.get())) {
        Require(
            Contains(ROUNDS_RACE_ROUND_COUNTS, rounds->roundCount) &&
            Contains(ROUNDS_RACE_MAX_ROUND_DURATIONS_SECONDS, rounds->maxRoundDurationSeconds));
    }
    return settings;
}

// Newcomers take the smaller one of the first two.
int ChooseTeam(const Lobby& lobby) {
    // Without teams everybody who races is in team 1.
    if (!HasTeams(lobby.gameParams->gameMode)) return 1;
    const auto count = [&](int team) {
        return std::ranges::count(lobby.members, team, &LobbyMember::teamId);
    };
    // With three in team 1 and two in team 2 the newcomer gets 2; with two in each they get 1.
    // Spectators have team 0 and do not count.
    return count(2) < count(1) ? 2 : 1;
}

// The common part of creating and joining. It refuses nothing itself, so the caller must have made
// all checks, above all that the user is in no other lobby: the room holds one lobby id, and the
// old lobby would keep them as a member.
void Enter(Call& call, StoredLobby& lobby) {
    const User& user = call.GetUser();
    LobbyMember member{user.id,         user.displayName,    user.country,    user.clubName,
                       user.playerIcon, user.skin,           user.gliderSkin, user.hookSkin,
                       user.trail,      user.secondaryTrail, user.trophies,   user.league};
    // Chosen before the newcomer stands in the list, so that they are not counted themselves.
    member.teamId = ChooseTeam(lobby);
    // JoinLobby turns people away in state GAME, so this is for games that stay open. It comes
    // before push_back, which copies the member: later changes to this one would not reach the
    // lobby.
    if (lobby.InGame()) call.server.matches->JoinGame(lobby, member);
    lobby.members.push_back(member);
    // An invitation makes up for one removal. Whoever is removed again needs a new one.
    std::erase(lobby._removedUserIds, user.id);
    LeaveQueue(call.server, user.id);
    UserRoom& room = call.EditRoom();
    room.lobbyId = lobby.id;
    // All invitations go, also those to other lobbies.
    room.lobbyInvitations.Clear();
}

// Like GetOwn, a room that names a lobby which has gone counts as free, but here without a
// refusal.
bool IsInLobby(const Call& call) {
    const std::string& id = call.GetRoom().lobbyId;
    return !id.empty() && call.store.Find<StoredLobby>(id);
}

std::vector<LobbyInfo> GetLobbies(Call& call, const std::string& appVersion) {
    // Where there are too many, accounts that have never raced push nobody out.
    std::vector<const StoredLobby*> listed;
    for (const std::string& id :
         call.store.List("lobbies.public", {.scope = appVersion, .limit = MOST_LISTED, .descending = true}))
        listed.push_back(&call.store.Get<StoredLobby>(id));
    // The store has picked the lobbies with the most trophies; they are shown newest first. As the
    // sort is stable, those of the same date stay in order of trophies.
    std::ranges::stable_sort(listed, std::greater(), &StoredLobby::creationDate);
    std::vector<LobbyInfo> lobbies;
    for (const StoredLobby* lobby : listed) {
        const LobbyMember* host = lobby->GetHost();
        // A lobby without a host is still listed, with empty texts for the host.
        lobbies.push_back(
            {lobby->id, lobby->name, lobby->state, host ? host->id : "", host ? host->displayName : "",
             int(lobby->members.size()), lobby->maxMemberCount, lobby->gameParams});
    }
    return lobbies;
}

// Fills a lobby of its own and hands it to the store at the end, so that its places there are
// worked out with the creator and their trophies already in it.
void CreateLobby(
    Call& call, const std::string& name, bool isPrivate, int places,
    const std::shared_ptr<GameParams>& params) {
    const Settings settings = CheckSettings(call, name, isPrivate, places, params);
    RequireNoBan(call, USER_BANNED);
    if (HasRefusedWord(call.server, settings.name)) throw Refusal(BAD_NAME);
    // Entering a second lobby would overwrite the id of the first in the room and leave a member
    // behind there.
    if (IsInLobby(call)) throw Refusal(YOU_ARE_ALREADY_IN_LOBBY);
    StoredLobby lobby;
    lobby.id = MakeId();
    lobby.name = settings.name;
    lobby.privateLobby = settings.isPrivate;
    lobby.maxMemberCount = settings.places;
    lobby.gameParams = settings.params;
    lobby.creationDate = call.now;
    // The creator's version is that of the lobby: it decides who sees it in the list and who can
    // join.
    lobby._appVersion = call.GetUser().appVersion;
    Enter(call, lobby);
    // Set directly and not through SetHost, so a new lobby does not begin with a HOST_CHANGED
    // event. The host's time starts when FindLostHost first looks at it.
    lobby.members[0].host = true;
    call.store.Make<StoredLobby>(lobby.id, lobby);
}

void JoinLobby(Call& call, const std::string& lobbyId) {
    const StoredLobby* lobby = call.store.Find<StoredLobby>(lobbyId);
    // Joining again where one already is succeeds and changes nothing, so a repeated call does no
    // harm.
    if (lobby && call.GetRoom().lobbyId == lobbyId) return;
    RequireNoBan(call, USER_BANNED);
    if (!lobby) throw Refusal(LOBBY_NOT_FOUND);
    if (lobby->_appVersion != call.GetUser().appVersion) throw Refusal(INCOMPATIBLE_LOBBY);
    // Only GAME is closed to newcomers; a lobby in OPEN_GAME can be joined while it plays.
    if (lobby->state == LobbyState::GAME) throw Refusal(LOBBY_ALREADY_IN_GAME);
    // Read before Enter, which clears the invitations.
    const bool isInvited = IsInvited(call.GetRoom().lobbyInvitations, lobbyId, call.now);
    if (Contains(lobby->_removedUserIds, call.userId) && !isInvited) {
        throw Refusal(INSUFFICIENT_PERMISSIONS, 403);
    }
    // With four places, the fourth member gets in and a fifth is refused.
    if (int(lobby->members.size()) >= lobby->maxMemberCount) throw Refusal(LOBBY_FULL);
    // Last, so that nobody gives up a lobby for a full one.
    if (IsInLobby(call)) throw Refusal(YOU_ARE_ALREADY_IN_LOBBY);
    StoredLobby& entered = call.store.Edit<StoredLobby>(lobbyId);
    Enter(call, entered);
    AddEvent(call.server, entered, LobbyEventType::USER_JOINED, DescribeUser(call.GetUser()));
}

void RejectLobbyInvitation(Call& call, const std::string& lobbyId) {
    // The lobby may have gone since the invitation; then there is nobody left to tell.
    if (Reject(call, &UserRoom::lobbyInvitations, lobbyId) && call.store.Find<StoredLobby>(lobbyId)) {
        AddEvent(
            call.server, call.store.Edit<StoredLobby>(lobbyId), LobbyEventType::USER_REJECTED_INVITATION,
            DescribeUser(call.GetUser()));
    }
}

// Any member may invite, not just the host. The checks on the lobby match those of JoinLobby, so
// that nobody is invited to one that is full, in a closed game or of another version.
void InviteUserToLobby(Call& call, const std::string& otherId) {
    const User* user = call.store.Find<User>(otherId);
    Require(user && otherId != call.userId);
    const StoredLobby& lobby = GetOwn(call);
    RequireNoBan(call, USER_BANNED);
    if (int(lobby.members.size()) >= lobby.maxMemberCount) throw Refusal(LOBBY_FULL);
    if (lobby.state == LobbyState::GAME) throw Refusal(LOBBY_ALREADY_IN_GAME);
    // The block is read from the other user's list, the friendship below from the caller's own.
    if (call.store.Get<UserFriendship>(otherId).blockedUsers.Has(call.userId)) throw Refusal(BLOCKED_BY_USER);
    if (!call.store.Get<UserFriendship>(call.userId).friends.Has(otherId)) throw Refusal(NOT_YOUR_FRIEND);
    const std::string& otherLobby = call.store.Get<UserRoom>(otherId).lobbyId;
    // As in IsInLobby, an id whose lobby has gone does not count.
    if (!otherLobby.empty() && call.store.Find<StoredLobby>(otherLobby)) throw Refusal(USER_ALREADY_IN_LOBBY);
    if (user->appVersion != lobby._appVersion) throw Refusal(INCOMPATIBLE_LOBBY);
    Invite(
        call, call.store.Edit<UserRoom>(otherId).lobbyInvitations, lobby.id, Constants::MAX_LOBBY_INVITATIONS,
        INVITATION_ALREADY_SENT, USER_RECEIVED_TOO_MANY_INVITATIONS);
    // Comes after Invite, so an invitation that is refused there leaves no event in the lobby.
    AddEvent(
        call.server, call.store.Edit<StoredLobby>(lobby.id), LobbyEventType::USER_INVITED,
        DescribeUser(*user));
}

void RemoveUserFromLobby(Call& call, const std::string& memberId) {
    // Whoever wants to go themselves uses LeaveLobby, which does not bar them from coming back.
    Require(memberId != call.userId);
    const StoredLobby& lobby = GetOwn(call);
    // Already gone is as good as removed, so a repeated call succeeds.
    if (!FindBy(lobby.members, &LobbyMember::id, memberId)) return;
    RequireNoBan(call, USER_BANNED);
    RequireHost(call, lobby);
    // This reason makes LeaveLobby remember the user, who can then come back only with an
    // invitation.
    LeaveLobby(call.server, memberId, LobbyEventType::USER_REMOVED);
}

void SetLobbyHost(Call& call, const std::string& memberId) {
    const StoredLobby& lobby = GetOwn(call);
    const LobbyMember* host = lobby.GetHost();
    // Also covers a host who names themselves. The check below thus stops other members who ask
    // for the part.
    if (host && host->id == memberId) return;
    Require(memberId != call.userId);
    RequireNoBan(call, USER_BANNED);
    RequireHost(call, lobby);
    StoredLobby& edited = call.store.Edit<StoredLobby>(lobby.id);
    LobbyMember* member = FindBy(edited.members, &LobbyMember::id, memberId);
    if (!member) throw Refusal(MEMBER_NOT_FOUND);
    // Chosen by hand, they count as present again, and PassOn may pick them later.
    member->hostExcluded = false;
    SetHost(call.server, edited, memberId);
}

void UpdateLobbyMember(Call& call, const std::string& memberId, bool isSpectator, int team) {
    const StoredLobby& lobby = GetOwn(call);
    const int mostTeams = call.server.numbers["serverConstants"]["maxLobbyTeamCount"].ToInt32();
    // With a maxLobbyTeamCount of 4, teams 1 to 4 are allowed in a mode with teams, and just 1 in
    // the others.
    const int lastTeam = HasTeams(lobby.gameParams->gameMode) ? mostTeams : 1;
    // For a spectator the team is not looked at, as it is replaced by 0 below.
    Require(isSpectator || (team >= 1 && team <= lastTeam));
    RequireNoBan(call, USER_BANNED);
    RequireHost(call, lobby);
    StoredLobby& edited = call.store.Edit<StoredLobby>(lobby.id);
    LobbyMember* member = FindBy(edited.members, &LobbyMember::id, memberId);
    if (!member) throw Refusal(MEMBER_NOT_FOUND);
    // The checks after Edit still come before the first change, so a refusal leaves the member as
    // they were.
    if (lobby.InGame()) throw Refusal(LOBBY_ALREADY_IN_GAME);
    member->spectator = isSpectator;
    member->teamId = isSpectator ? 0 : team;
}

void UpdateLobby(
    Call& call, const std::string& name, bool isPrivate, int places,
    const std::shared_ptr<GameParams>& params) {
    const Settings settings = CheckSettings(call, name, isPrivate, places, params);
    const StoredLobby& lobby = GetOwn(call);
    // Nobody is thrown out by fewer places: with five members, four are refused and five pass.
    Require(settings.places >= int(lobby.members.size()));
    RequireNoBan(call, USER_BANNED);
    RequireHost(call, lobby);
    if (lobby.InGame()) throw Refusal(LOBBY_ALREADY_IN_GAME);
    if (HasRefusedWord(call.server, settings.name)) throw Refusal(BAD_NAME);
    StoredLobby& edited = call.store.Edit<StoredLobby>(lobby.id);
    // Both are read before gameParams is replaced, or the change of mode could not be seen.
    const bool hadTeams = HasTeams(edited.gameParams->gameMode),
               hasTeams = HasTeams(settings.params->gameMode);
    edited.name = settings.name;
    edited.privateLobby = settings.isPrivate;
    edited.maxMemberCount = settings.places;
    edited.gameParams = settings.params;
    // Teams are dealt anew just when the mode gains or loses them. Otherwise those set by the host
    // stay.
    if (hadTeams != hasTeams) {
        int next = 0;
        for (LobbyMember& member : edited.members) {
            // Racers get 1, 2, 1, 2 in member order. `next` does not move on for spectators, who
            // keep their team 0, so the teams differ by one racer at most.
            if (!member.spectator) member.teamId = hasTeams ? next++ % 2 + 1 : 1;
        }
    }
}

void StartGame(Call& call) {
    const StoredLobby& lobby = GetOwn(call);
    // A second start while the game runs changes nothing.
    if (lobby.InGame()) return;
    RequireNoBan(call, USER_BANNED);
    RequireHost(call, lobby);
    if (!FindBy(lobby.members, &LobbyMember::spectator, false)) throw Refusal(ALL_SPECTATORS);
    const auto [levelId, levelVersion] = lobby.gameParams->GetLevelIdAndVersion();
    // Asked again here, as the level may have gone since the settings were checked.
    if (!FindLevel(call.server, levelId, levelVersion)) throw Refusal(LEVEL_NOT_FOUND);
    StoredLobby& started = call.store.Edit<StoredLobby>(lobby.id);
    call.server.matches->StartGame(started);
    // Set after the match has started, so a failure there does not leave the lobby in a game.
    // Practice stays open: the lobby remains joinable and, unless private, in the public list.
    started.state =
        started.gameParams->gameMode == GameMode::PRACTICE ? LobbyState::OPEN_GAME : LobbyState::GAME;
    started.webSocketUrl = MATCH_ADDRESS;
}

void StopGame(Call& call) {
    const StoredLobby& lobby = GetOwn(call);
    if (!lobby.InGame()) return;
    RequireHost(call, lobby);
    // Copies, because the lobby's own gameId is cleared when the game ends. EndLobbyGame then
    // compares the two and does nothing if the lobby is already back in the menu.
    const std::string lobbyId = lobby.id, gameId = lobby.gameId;
    call.server.matches->StopGame(gameId);
    EndLobbyGame(call.server, lobbyId, gameId);
}

void HostPing(Call& call) {
    const StoredLobby& lobby = GetOwn(call);
    RequireHost(call, lobby);
    // FindLostHost reads this time; a host whose last sign is 150 seconds old loses the part if
    // there are others.
    call.server.hostSigns[lobby.id] = call.server.clock.Steady();
}

void SendLobbyChatMessage(Call& call, const std::string& message) {
    const std::string text = ReadChatMessage(call, message);
    const StoredLobby& lobby = GetOwn(call);
    RequireNoBan(call, USER_BANNED);
    // Chat shares the list with the other events, so many messages push out older joins and
    // departures too.
    AddEvent(
        call.server, call.store.Edit<StoredLobby>(lobby.id), LobbyEventType::CHAT,
        DescribeChat(call.GetUser(), text));
}

}

void AddLobbyCalls(Routes& routes) {
    using Calls = LobbyCalls<Served>;
    routes.Add(Calls::GetLobbies, GetLobbies);
    routes.Add(Calls::CreateLobby, CreateLobby);
    routes.Add(Calls::JoinLobby, JoinLobby);
    // Wrapped, as LeaveLobby takes the server and not the call; the reason is its default,
    // USER_LEFT.
    routes.Add(Calls::LeaveLobby, [](Call& call) { LeaveLobby(call.server, call.userId); });
    routes.Add(Calls::RejectLobbyInvitation, RejectLobbyInvitation);
    routes.Add(Calls::InviteUserToLobby, InviteUserToLobby);
    routes.Add(Calls::RemoveUserFromLobby, RemoveUserFromLobby);
    routes.Add(Calls::SetLobbyHost, SetLobbyHost);
    routes.Add(Calls::UpdateLobbyMember, UpdateLobbyMember);
    routes.Add(Calls::UpdateLobby, UpdateLobby);
    routes.Add(Calls::StartGame, StartGame);
    routes.Add(Calls::StopGame, StopGame);
    routes.Add(Calls::HostPing, HostPing);
    routes.Add(Calls::SendLobbyChatMessage, SendLobbyChatMessage);
    routes.Add(
        Calls::DeleteLobby,
        [](Call& call, const std::string& lobbyId) {
            // DeleteLobby expects a lobby that exists, so an unknown id ends here without an
            // error.
            if (call.store.Find<StoredLobby>(lobbyId)) DeleteLobby(call.server, lobbyId);
        },
        {.right = Right::MODERATOR});
}

}
