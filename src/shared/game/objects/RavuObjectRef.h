// The running game's handle of one object of an object level.
//
// The game owns it and keeps it in place until Shutdown, also after the object was removed: scripts and lists
// hold plain pointers. What it refers to may be gone earlier, hence the Refs.
#pragma once

#include <memory>
#include <vector>

#include "engine/object/Ref.h"
#include "src/shared/level/objects/RavuObjectData.h"
#include "src/shared/level/objects/RavuPrefab.h"

namespace Brastel {

class Body;
class Collider;
class Entity;
class GameCollisionHandler;
class IEntityView;
class Object;
class Renderer;
class GameTextureAnimator;

struct RavuObjectRef {
    int32_t id = 0;
    Ref<Object> transform;
    std::shared_ptr<const RavuPrefab> prefab;
    std::shared_ptr<RavuObjectData> objectData;  // the level's own record
    RavuPropertyMap properties;  // what scripts have changed in this run; wins over the stored ones

    std::vector<Ref<Renderer>> renderers;  // its own, then those of the objects below it
    Ref<GameTextureAnimator> textureAnimator;
    Ref<Entity> entity;
    Ref<IEntityView> entityView;
    Ref<Body> body;
    Ref<GameCollisionHandler> collisionHandler;
    std::vector<Ref<Collider>> colliders;
    uint64_t mark = 0;  // of the set that scripts are comparing it with at this moment

    // The run's value, else the stored one, else the template's default.
    bool GetBoolProperty(RavuPrefabPropertyId id, const LevelData& level) const;
    int32_t GetIntProperty(RavuPrefabPropertyId id, const LevelData& level) const;
    float GetFloatProperty(RavuPrefabPropertyId id, const LevelData& level) const;
    std::string GetStringProperty(RavuPrefabPropertyId id, const LevelData& level) const;
    Vector2 GetVectorProperty(RavuPrefabPropertyId id, const LevelData& level) const;
    Color GetColorProperty(RavuPrefabPropertyId id, const LevelData& level) const;
    IntListPtr GetIntListProperty(RavuPrefabPropertyId id, const LevelData& level) const;
    void ResetProperties() { properties.Clear(); }

private:
    const RavuPropertyValue* FindValue(RavuPrefabPropertyId id) const;
};

}
