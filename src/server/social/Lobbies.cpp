/*
 * Keeps lobbies, groups and the rooms of their members in step when somebody leaves, goes missing
 * or a game ends. A UserRoom names the lobby and group of a user, while the lobby and group list
 * their members, so leaving changes both sides. FindLostMembers sweeps the store in one commit and
 * sends the missing through the same LeaveLobby and LeaveGroup that calls use; those pass on the
 * host's or leader's part and remove what has become empty. The steady times in server.hostSigns
 * decide when a silent host is replaced.
 */
#include "src/server/social/Lobbies.h"

#include <algorithm>

#include "src/server/Server.h"
#include "src/server/match/Matches.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/players/Players.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

// They grow from queue to group: somebody away for five minutes has lost their place in the queue
// and their lobby, but is still in their group.
constexpr TimeSpan LONGEST_ABSENCE_IN_QUEUE = TimeSpan::FromSeconds(40),
                   LONGEST_ABSENCE_IN_LOBBY = TimeSpan::FromMinutes(2),
                   LONGEST_ABSENCE_IN_GROUP = TimeSpan::FromMinutes(10),
                   LONGEST_SILENCE_OF_HOST = TimeSpan::FromSeconds(150);

// Shared by lobbies and groups, which differ in their event types and in how many events they
// keep.
template <class T, class Type>
void AddNewest(Server& server, T& room, Type type, Json data, size_t most) {
    // Read before push_back, as back() is the new event afterwards. A room without events gives an
    // empty date.
    const DateTime newest = room.lastEvents.empty() ? DateTime() : room.lastEvents.back().date;
    room.lastEvents.push_back({type, server.clock.Stamp(newest), std::move(data)});
    // One event goes for each one added, so a list that was within `most` stays within it.
    if (room.lastEvents.size() > most) room.lastEvents.erase(room.lastEvents.begin());
}

// Takes the first in member order who is not hostExcluded. The lobby must have members, as front()
// has no meaning on an empty list.
void PassOn(Server& server, Lobby& lobby) {
    LobbyMember* next = FindBy(lobby.members, &LobbyMember::hostExcluded, false);
    // When all are excluded, the first member gets the part, even if they have just lost it.
    if (!next) next = &lobby.members.front();
    SetHost(server, lobby, next->id);
}

// Members, teams and settings stay for the next game. With the state back at MENU, a lobby that is
// not private stands in lobbies.public again.
void StopGame(Lobby& lobby) {
    lobby.state = LobbyState::MENU;
    lobby.gameId.clear();
    lobby.webSocketUrl.clear();
    for (LobbyMember& member : lobby.members) {
        member.playerId = 0;
        member.token.clear();
    }
}

void FindLostHost(Server& server, const std::string& lobbyId) {
    const auto& lobby = server.store.Get<StoredLobby>(lobbyId);
    const DateTime now = server.clock.Steady();
    // A lobby without a sign yet, such as a new one, gets one now, so its host has the full time
    // from this first look.
    const DateTime lastSign = server.hostSigns.try_emplace(lobbyId, now).first->second;
    // After 149 seconds the host stays, at 150 they are replaced. Somebody alone keeps the part,
    // as there is nobody to take it.
    if (now - lastSign < LONGEST_SILENCE_OF_HOST || lobby.members.size() < 2) return;
    StoredLobby& edited = server.store.Edit<StoredLobby>(lobbyId);
    // Marked before PassOn, which would otherwise find the silent host again if they come first in
    // the list. SetLobbyHost lifts the mark.
    if (LobbyMember* host = FindBy(edited.members, &LobbyMember::host, true)) host->hostExcluded = true;
    PassOn(server, edited);
}

}

Json DescribeUser(const User& user) {
    return Json::Record({{"userId", user.id}, {"displayName", user.displayName}});
}
Json DescribeChat(const User& user, const std::string& text) {
    return Json::Record(
        {{"userId", user.id},
         {"displayName", user.displayName},
         {"playerIcon", user.playerIcon},
         {"skin", user.skin},
         {"text", text}});
}

void AddEvent(Server& server, Lobby& lobby, LobbyEventType type, Json data) {
    AddNewest(server, lobby, type, std::move(data), Constants::LOBBY_LAST_EVENT_COUNT);
}
void AddEvent(Server& server, Group& group, GroupEventType type, Json data) {
    AddNewest(server, group, type, std::move(data), Constants::GROUP_LAST_EVENT_COUNT);
}

// `userId` must be a member, or the lobby is left without a host. The fresh sign gives the new
// host their own full time, not the rest of the last one's.
void SetHost(Server& server, Lobby& lobby, const std::string& userId) {
    for (LobbyMember& member : lobby.members) member.host = member.id == userId;
    server.hostSigns[lobby.id] = server.clock.Steady();
    AddEvent(server, lobby, LobbyEventType::HOST_CHANGED, DescribeUser(server.store.Get<User>(userId)));
}
void SetLeader(Server& server, Group& group, const std::string& userId) {
    for (GroupMember& member : group.members) member.leader = member.id == userId;
    AddEvent(server, group, GroupEventType::LEADER_CHANGED, DescribeUser(server.store.Get<User>(userId)));
}

void EndLobbyGame(Server& server, const std::string& lobbyId, const std::string& gameId) {
    const StoredLobby* lobby = server.store.Find<StoredLobby>(lobbyId);
    // A late end of game A leaves the lobby alone when it already plays game B or has been
    // deleted.
    if (lobby && lobby->gameId == gameId) StopGame(server.store.Edit<StoredLobby>(lobbyId));
}

void LeaveLobby(Server& server, const std::string& userId, LobbyEventType reason) {
    // A copy, because the room's own string is cleared further down.
    const std::string lobbyId = server.store.Get<UserRoom>(userId).lobbyId;
    if (lobbyId.empty()) return;
    // First the lobby without them, then their room: so they read that they were removed, not that it was
    // closed.
    if (server.store.Find<StoredLobby>(lobbyId)) {
        StoredLobby& lobby = server.store.Edit<StoredLobby>(lobbyId);
        if (lobby.InGame() && server.matches) server.matches->LeaveGame(lobby.gameId, userId);
        const LobbyMember* host = lobby.GetHost();
        // Worked out before the erase, which moves or destroys the member that `host` points to.
        const bool wasHost = host && host->id == userId;
        std::erase_if(lobby.members, [&](const LobbyMember& member) { return member.id == userId; });
        // JoinLobby turns these users away until they are invited again.
        if (reason == LobbyEventType::USER_REMOVED) lobby._removedUserIds.push_back(userId);
        if (lobby.members.empty()) {
            // The list of members is empty by now, so DeleteLobby clears no room for this user;
            // the last line here does.
            DeleteLobby(server, lobbyId);
        } else {
            AddEvent(server, lobby, reason, DescribeUser(server.store.Get<User>(userId)));
            if (wasHost) PassOn(server, lobby);
        }
    }
    server.store.Edit<UserRoom>(userId).lobbyId.clear();
}

void DeleteLobby(Server& server, const std::string& lobbyId) {
    const auto& lobby = server.store.Get<StoredLobby>(lobbyId);
    if (lobby.InGame() && server.matches) server.matches->StopGame(lobby.gameId);
    // A copy, as the rooms are cleared after the lobby has gone from the store.
    const std::vector<LobbyMember> members = lobby.members;
    server.store.Remove<StoredLobby>(lobbyId);
    for (const LobbyMember& member : members) server.store.Edit<UserRoom>(member.id).lobbyId.clear();
    server.hostSigns.erase(lobbyId);
}

void LeaveGroup(Server& server, const std::string& userId, GroupEventType reason) {
    const std::string groupId = server.store.Get<UserRoom>(userId).groupId;
    if (groupId.empty()) return;
    if (server.store.Find<Group>(groupId)) {
        Group& group = server.store.Edit<Group>(groupId);
        const GroupMember* leader = group.GetLeader();
        // As in LeaveLobby, settled while `leader` still points to a member.
        const bool wasLeader = leader && leader->id == userId;
        RemoveFromQueue(server, userId);
        std::erase_if(group.members, [&](const GroupMember& member) { return member.id == userId; });
        if (group.members.empty()) {
            server.store.Remove<Group>(groupId);
        } else {
            AddEvent(server, group, reason, DescribeUser(server.store.Get<User>(userId)));
            if (wasLeader) SetLeader(server, group, group.members.front().id);
            // The others wait on, unless they are too few now.
            if (group.queueType == QueueType::COMPETITIVE_2V2) {
                // The loop goes over a copy, so it does not depend on what RemoveFromQueue does to
                // the group.
                const std::vector<GroupMember> members = group.members;
                for (const GroupMember& member : members) RemoveFromQueue(server, member.id);
            }
        }
    }
    server.store.Edit<UserRoom>(userId).groupId.clear();
}

void FindLostMembers(Server& server) {
    const auto isLost = [&](const std::string& userId, TimeSpan longest) {
        return server.live->GetAbsence(userId) > longest;
    };
    // After a tunnel the first call is there before the line of live values.
    const auto hasJustJoined = [&](const std::string& userId) {
        // Somebody who joined 10 seconds ago stays in the queue, even if their absence is already
        // 300 seconds.
        const auto joined = server.queueDates.find(userId);
        return joined != server.queueDates.end() &&
               server.clock.Steady() - joined->second < LONGEST_ABSENCE_IN_QUEUE;
    };
    server.store.Commit([&] {
        for (const std::string& userId : ListWaiting(server.store)) {
            if (isLost(userId, LONGEST_ABSENCE_IN_QUEUE) && !hasJustJoined(userId))
                RemoveFromQueue(server, userId);
        }
        for (const std::string& groupId : server.store.List("groups")) {
            const std::vector<GroupMember> members = server.store.Get<Group>(groupId).members;
            for (const GroupMember& member : members) {
                if (isLost(member.id, LONGEST_ABSENCE_IN_GROUP)) LeaveGroup(server, member.id);
            }
        }
        for (const std::string& lobbyId : server.store.List("lobbies")) {
            // LeaveLobby erases from the stored list, so both the loop and the id handed over need
            // a copy.
            const std::vector<LobbyMember> members = server.store.Get<StoredLobby>(lobbyId).members;
            for (const LobbyMember& member : members) {
                if (isLost(member.id, LONGEST_ABSENCE_IN_LOBBY)) LeaveLobby(server, member.id);
            }
            // The lobby may have gone with its last member. Hosts are looked at after the lost
            // have left, so that the part does not stay with one of them.
            if (server.store.Find<StoredLobby>(lobbyId)) FindLostHost(server, lobbyId);
        }
    });
}

void ForgetGames(Server& server) {
    // Rooms stand in this list by their raceId, so those who merely wait in a queue are not
    // touched.
    for (const std::string& userId : server.store.List("userRooms.race")) {
        server.store.Edit<UserRoom>(userId).SetInQueue(QueueType::NONE, server.clock.Now());
    }
    for (const std::string& lobbyId : server.store.List("lobbies")) {
        StopGame(server.store.Edit<StoredLobby>(lobbyId));
    }
}

}
