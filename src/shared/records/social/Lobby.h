// Lobbies: a host sets up games for those who have joined.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/Json.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/players/Country.h"

namespace Brastel {

DESCRIBED_ENUM(LobbyState, MENU, QUEUE, GAME, OPEN_GAME)

DESCRIBED_ENUM(
    LobbyEventType, USER_JOINED, USER_LEFT, USER_INVITED, USER_REJECTED_INVITATION, USER_REMOVED,
    HOST_CHANGED, CHAT)

struct LobbyEvent {
    LobbyEventType type{};
    DateTime date;
    Json data;  // depends on the type
};
DESCRIBE(LobbyEvent, type, date, data)

struct LobbyMember {
    std::string id, displayName;
    Country country{};
    std::string clubName;
    std::string playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail;
    int trophies = 0;
    std::string league;
    // The host is marked here and not in Lobby, so handing the role over means changing the flags
    // of both members.
    bool host = false, hostExcluded = false;
    bool spectator = false;  // watches instead of playing
    int playerId = 0;        // in the game
    int teamId = 0;
    std::string token;  // for the match server
};
DESCRIBE(
    LobbyMember, id, displayName, country, clubName, playerIcon, skin, gliderSkin, hookSkin, trail,
    secondaryTrail, trophies, league, host, hostExcluded, spectator, playerId, teamId, token)

struct Lobby {
    std::string id, name;
    LobbyState state{};
    std::vector<LobbyMember> members;
    int maxMemberCount = 0;
    std::vector<LobbyEvent> lastEvents;
    DateTime creationDate;
    bool privateLobby = false;
    // Copying a Lobby copies only this pointer: both copies then share one GameParams, and a
    // change through either shows in the other. It is null until set.
    std::shared_ptr<GameParams> gameParams;
    std::string gameId;  // being played
    std::string webSocketUrl;

    // Both game states count. MENU and QUEUE do not, so a lobby that is still queueing is not in a
    // game.
    bool InGame() const { return state == LobbyState::GAME || state == LobbyState::OPEN_GAME; }
    // The pointer leads into members, so don't hold it while that vector changes.
    const LobbyMember* GetHost() const;
};
// InGame is listed among the fields although it is computed, so the description carries it next to
// the state it follows from. GetHost is not listed.
DESCRIBE(
    Lobby, id, name, state, members, maxMemberCount, lastEvents, creationDate, privateLobby, gameParams,
    gameId, webSocketUrl, InGame)
JSON_COMPILED_ONCE(Lobby)

// A row of the lobby browser.
struct LobbyInfo {
    std::string id, name;
    LobbyState state{};
    // A row carries just the host's id and name and a member count, where Lobby has the full
    // members.
    std::string hostId, hostDisplayName;
    int memberCount = 0, maxMemberCount = 0;
    // This is shared between copies of the row, and null until set.
    std::shared_ptr<GameParams> gameParams;
};
DESCRIBE(LobbyInfo, id, name, state, hostId, hostDisplayName, memberCount, maxMemberCount, gameParams)

struct LobbyInvitation {
    std::string lobbyId;
    std::string userId, displayName;  // who invites
    DateTime date;

    bool Active(DateTime now) const;
};
DESCRIBE(LobbyInvitation, lobbyId, userId, displayName, date)

}
