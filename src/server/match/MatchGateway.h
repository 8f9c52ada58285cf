// What the rest of the server needs of the matches. They keep their players' tokens and everything that
// happens in them in memory; only results are stored.
#pragma once

#include <memory>
#include <string>

#include "src/server/net/Connection.h"
#include "src/shared/records/social/Lobby.h"

namespace Brastel {

class Server;

// What `webSocketUrl` of a record holds on the server. Whoever gets the record reads the whole address there,
// with the name by which they reach the server.
inline constexpr const char* MATCH_ADDRESS = "/match";

class MatchGateway {
public:
    virtual ~MatchGateway() = default;

    // Somebody has opened a connection with that token, which may be unknown.
    virtual void Connect(std::shared_ptr<Connection> connection, const std::string& token) = 0;

    // The calls below run inside the transaction of a call. What they begin in memory counts once that is
    // committed (Store::AfterCommit), and what they change in documents is part of it.

    // Makes the match that the lobby's parameters describe: fills its `gameId` and every member's `playerId`
    // and `token`, spectators too. When it is over or gone, the match itself calls EndLobbyGame of
    // src/server/social/Lobbies.h.
    virtual void StartGame(Lobby& lobby) = 0;
    // Somebody enters or leaves a lobby whose game runs. Whoever leaves loses their token.
    virtual void JoinGame(const Lobby& lobby, LobbyMember& member) = 0;
    virtual void LeaveGame(const std::string& gameId, const std::string& userId) = 0;
    virtual void StopGame(const std::string& gameId) = 0;

    // The player no longer waits in a queue. If they were given a race just then, their place is
    // withdrawn unless they have used its token.
    virtual void Withdraw(const std::string& userId) = 0;

    // All matches, before whoever carries their connections ends.
    virtual void End() = 0;
};

// The server's own, made once with it.
std::unique_ptr<MatchGateway> MakeMatches(Server& server);

}
