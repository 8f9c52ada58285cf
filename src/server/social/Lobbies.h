// Lobbies and groups: who is in them, and what the calls, the matches and the jobs do to them alike.
#pragma once

#include <string>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// The match of that lobby is over or gone: back to the menu, unless another game has begun.
void EndLobbyGame(Server& server, const std::string& lobbyId, const std::string& gameId);

// With everything that hangs on it: the match, the host's part, the lobby itself after the last one.
void LeaveLobby(Server& server, const std::string& userId, LobbyEventType reason = LobbyEventType::USER_LEFT);
void LeaveGroup(Server& server, const std::string& userId, GroupEventType reason = GroupEventType::USER_LEFT);
void DeleteLobby(Server& server, const std::string& lobbyId);

// The newest ones stay. `data` is that of the kind.
void AddEvent(Server& server, Lobby& lobby, LobbyEventType type, Json data);
void AddEvent(Server& server, Group& group, GroupEventType type, Json data);
Json DescribeUser(const User& user);  // the data of most of them
Json DescribeChat(const User& user, const std::string& text);

// One host, one leader: the others stop being it.
void SetHost(Server& server, Lobby& lobby, const std::string& userId);
void SetLeader(Server& server, Group& group, const std::string& userId);

// Whoever has had no connection for too long leaves; a host who gives no sign hands over.
void FindLostMembers(Server& server);
// When the server starts, no game of before goes on.
void ForgetGames(Server& server);

}
