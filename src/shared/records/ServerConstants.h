// The limits that the backend sets for the running game.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/match/QueueType.h"

namespace Brastel {

struct ServerConstants {
    int64_t maxReplaySize = 1048576;  // bytes
    int32_t supporterPassPoints = 50, epicSupporterPassPoints = 300;
    int32_t minPracticeTimeSeconds = 10, maxPracticeTimeSeconds = 300;  // that count towards an advertisement
    int32_t maxLobbySize = 8, maxLobbyTeamCount = 4;
    OrderedMap<QueueType, int32_t> minQueueGroupSize, maxQueueGroupSize;
    int32_t runLeaderboardCacheEntryCount = 1000;
    // The stages of the secret skin, entry by entry.
    std::vector<std::string> secretSkinLevelIds;
    std::vector<int32_t> secretSkinLevelVersions, secretSkinRequiredPlayers;
};
DESCRIBE(
    ServerConstants, maxReplaySize, supporterPassPoints, epicSupporterPassPoints, minPracticeTimeSeconds,
    maxPracticeTimeSeconds, maxLobbySize, maxLobbyTeamCount, minQueueGroupSize, maxQueueGroupSize,
    runLeaderboardCacheEntryCount, secretSkinLevelIds, secretSkinLevelVersions, secretSkinRequiredPlayers)

}
