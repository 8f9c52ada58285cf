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

    // What each ghost that sets off switches has touched when the game last looked.
    using Touches = std::array<Ref<Collider>, 10>;
    std::vector<std::pair<Ref<CharacterEntity>, Touches>> ghostTouches;
    Touches& TouchesOf(CharacterEntity& ghost);
};

}
