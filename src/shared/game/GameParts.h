// What a game keeps for itself. Only the game's own files include it.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/physics/Collider.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/RavuLayerRef.h"
#include "src/shared/game/RavuObjectRef.h"

namespace Brastel {

struct Game::Parts {
    using ObjectList = std::vector<RavuObjectRef*>;

    // Handles of this level, also of what was removed.
    std::vector<std::unique_ptr<RavuLayerRef>> layerRefs;
    std::vector<std::unique_ptr<RavuObjectRef>> objectRefs;

    // By the object of the scene. An entry may outlive its object, whose address then goes to another one:
    // the handle knows.
    std::unordered_map<const Object*, RavuObjectRef*> objectsByTransform;
    std::array<ObjectList, EnumCount<RavuPrefabType>()> objectsByType;
    OrderedMap<std::string, ObjectList> objectsByTag;

    std::unordered_map<int32_t, TextureList> patternTextures;  // of the level's own patterns

    int32_t nextEntityId = 1, nextLayerId = 1, nextObjectId = 1;
    static int32_t Following(int32_t id) { return int32_t(uint32_t(id) + 1); }  // ids may be anything
    static void KeepFree(int32_t& next, int32_t usedId) {
        if (usedId >= next) next = Following(usedId);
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
