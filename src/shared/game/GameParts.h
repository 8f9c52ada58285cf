// What a game keeps for itself. Only the game's own files include it.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/physics/Collider.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/objects/RavuLayerRef.h"
#include "src/shared/game/objects/RavuObjectRef.h"

namespace Brastel {

struct Game::Parts {
    int32_t nextEntityId = 1;
    static void KeepFree(int32_t& next, int32_t usedId) {
        if (usedId >= next) next = FollowingId(usedId);
    }
    int loadingDepth = 0;  // of the object that is being loaded, below its layer
    bool isLoadComplete = true;

    // What a followed ghost touches, now and in the last step. Only compared, as these may be gone.
    static constexpr int MAX_QUERY_RESULTS = 10;
    std::array<Collider*, MAX_QUERY_RESULTS> queryResults{};
    std::array<Ref<Collider>, MAX_QUERY_RESULTS> prevQueryResults;
    int prevQueryResultCount = 0;
};

}
