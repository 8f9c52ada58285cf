// The layers and objects of the level that a game plays, and every way to find them.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "src/shared/game/objects/RavuObjectUpdate.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/objects/RavuPrefab.h"

namespace Brastel {

class Object;
class Texture;
struct RavuLayerRef;
struct RavuObjectRef;

struct QueryResult {
    RavuObjectRef* objectRef = nullptr;
};

using TextureList = std::vector<std::shared_ptr<Texture>>;

int32_t FollowingId(int32_t id);  // ids may be anything

class GameObjects {
public:
    GameObjects();
    ~GameObjects();

    int32_t GetNextRavuLayerId();
    int32_t GetNextRavuObjectId();

    RavuLayerRef* GetRavuLayer(int32_t layerId) const;
    RavuObjectRef* GetRavuObject(int32_t objectId) const;
    RavuObjectRef* GetRavuObject(const Object* object) const;  // that very object's
    RavuObjectRef* GetRavuObjectWithPrefabType(RavuPrefabType type) const;
    std::span<RavuObjectRef* const> GetRavuObjectsWithPrefabType(RavuPrefabType type) const;
    RavuObjectRef* GetRavuObjectWithTag(std::string_view tag) const;
    std::span<RavuObjectRef* const> GetRavuObjectsWithTag(std::string_view tag) const;
    void GetRavuObjects(std::span<const int32_t> ids, std::vector<RavuObjectRef*>& found) const;  // appends

    // Never empty. Shared with who shows them, so that deleting a pattern doesn't pull them away.
    const TextureList& GetRavuPatternTextures(int32_t patternId);
    const TextureList& GetRavuPatternTextures(const RavuPattern& pattern);
    void UpdateRavuPatternTextures(int32_t patternId, const TextureList& textures);
    void DeleteRavuPatternTextures(int32_t patternId);

    // The scope is the parent object if it isn't 0, else the layer if it isn't 0, else all layers that are
    // neither hidden nor locked.
    RavuObjectRef* PointQuery(Vector2 worldPoint, int32_t parentObjectId, int32_t layerId) const;
    std::vector<QueryResult> BoxQuery(
        Vector2 center, Vector2 extents, int32_t parentObjectId, int32_t layerId,
        const std::vector<int32_t>* onlyPrefabIds = nullptr) const;

    void MarkRavuObjectUpdated(RavuObjectRef& object, RavuObjectUpdate update);
    void UpdateObjectTag(RavuObjectRef& object, std::string_view tag, std::string_view previousTag);

    std::shared_ptr<LevelData> levelData;

    // Handles by id, in the order of their making. Those of removed objects live on until Shutdown.
    OrderedMap<int32_t, RavuLayerRef*> ravuLayers;
    OrderedMap<int32_t, RavuObjectRef*> ravuObjects;
    std::vector<RavuObjectRef*> startObjects;                     // made for the run
    OrderedMap<RavuObjectRef*, RavuObjectUpdate> updatedObjects;  // what the next reset must restore
    std::vector<RavuObjectRef*> dynamicObjects;                   // with a dynamic body
    std::vector<RavuObjectRef*> particleSystemObjects;

protected:
    RavuLayerRef& MakeLayerRef(std::shared_ptr<RavuLayer> layer);
    RavuObjectRef& MakeObjectRef(
        std::shared_ptr<RavuObjectData> data, std::shared_ptr<const RavuPrefab> prefab, Object& made);
    void DropObject(RavuObjectRef& object);  // its handle stays
    void DropLevel();
    void FreeRefs();  // once nobody holds a handle any more

    int32_t nextLayerId = 1, nextObjectId = 1;

private:
    const Object& QueryScope(int32_t parentObjectId, int32_t layerId) const;
    RavuObjectRef* PointQuery(Vector2 worldPoint, const Object& parent) const;
    void BoxQuery(
        Vector2 center, Vector2 extents, const Object& parent, const std::vector<int32_t>* onlyPrefabIds,
        std::vector<QueryResult>& found) const;

    std::vector<std::unique_ptr<RavuLayerRef>> layerRefs;
    std::vector<std::unique_ptr<RavuObjectRef>> objectRefs;
    // By the object of the scene. An entry may outlive its object, whose address then goes to another one:
    // the handle knows.
    std::unordered_map<const Object*, RavuObjectRef*> objectsByTransform;
    std::array<std::vector<RavuObjectRef*>, EnumCount<RavuPrefabType>()> objectsByType;
    OrderedMap<std::string, std::vector<RavuObjectRef*>> objectsByTag;
    std::unordered_map<int32_t, TextureList> patternTextures;  // of the level's own patterns
};

}
