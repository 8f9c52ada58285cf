// Where matchmaking, parties and lobbies place a player. The backend also keeps what the matchmaker needs to
// know.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/match/QueueType.h"
#include "src/shared/records/players/Country.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Group.h"
#include "src/shared/records/social/Lobby.h"

namespace Brastel {

struct UserRoom {
    std::string id;
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail;
    int trophies = 0;
    std::string league;
    std::string appVersion;
    UserStats stats;
    bool mediumLevels = false, hardLevels = false, seasonLevels = false;  // unlocked
    QueueType queueType{};
    DateTime joinedDate;
    // The race that the player was given.
    std::string raceId;
    std::string levelId;
    int levelVersion = 0;
    int playerId = 0;
    std::string webSocketUrl, token;
    bool removedFromQueue = false;
    std::string groupId;
    OrderedMap<std::string, GroupInvitation> groupInvitations;  // by party id
    std::vector<std::string> queueTeammateUserIds;
    int skippedResultCount = 0;
    std::string lobbyId;
    OrderedMap<std::string, LobbyInvitation> lobbyInvitations;  // by lobby id
    bool forceGeneration1Levels = false;
    int competitive1v1Elo = 0, competitive1v1LeagueNum = 0;
    int competitive2v2TeamElo = 0, competitive2v2TeamLeagueNum = 0;

    // From now on the player waits there; an earlier race is forgotten.
    void SetInQueue(QueueType queue, DateTime now);
};
DESCRIBE(
    UserRoom, id, displayName, clubName, country, playerIcon, skin, gliderSkin, hookSkin, trail,
    secondaryTrail, trophies, league, appVersion, stats, mediumLevels, hardLevels, seasonLevels, queueType,
    joinedDate, raceId, levelId, levelVersion, playerId, webSocketUrl, token, removedFromQueue, groupId,
    groupInvitations, queueTeammateUserIds, skippedResultCount, lobbyId, lobbyInvitations,
    forceGeneration1Levels, competitive1v1Elo, competitive1v1LeagueNum, competitive2v2TeamElo,
    competitive2v2TeamLeagueNum)
JSON_COMPILED_ONCE(UserRoom)

}
