// The steps that kinds of objects share when their properties are applied. Each reads what it needs from the
// object, so a fade that changes one colour reads one colour.
#pragma once

#include "engine/geometry/Path.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/objects/RavuObjectRef.h"

namespace Brastel {

enum class ColliderType { NONE, CIRCLE, POLYGON, EDGE };

class ObjectSetup {
public:
    ObjectSetup(Game& game, RavuObjectRef& object)
        : game(game), object(object), level(*game.levelData), root(*object.transform) {}

    // Properties: what a script has set in this run, else what is stored, else the template's default.
    bool Bool(RavuPrefabPropertyId id) const { return object.GetBoolProperty(id, level); }
    int32_t Int(RavuPrefabPropertyId id) const { return object.GetIntProperty(id, level); }
    float Float(RavuPrefabPropertyId id) const { return object.GetFloatProperty(id, level); }
    Vector2 Vector(RavuPrefabPropertyId id) const { return object.GetVectorProperty(id, level); }
    Brastel::Color Color(RavuPrefabPropertyId id) const { return object.GetColorProperty(id, level); }
    std::string Text(RavuPrefabPropertyId id) const { return object.GetStringProperty(id, level); }
    template <class T>
    T Get(RavuPrefabPropertyId id) const {
        if constexpr (std::is_same_v<T, bool>) return Bool(id);
        if constexpr (std::is_same_v<T, int32_t>) return Int(id);
        if constexpr (std::is_same_v<T, float>) return Float(id);
        if constexpr (std::is_same_v<T, Brastel::Color>) return Color(id);
        if constexpr (std::is_same_v<T, IntListPtr>) return object.GetIntListProperty(id, level);
    }
    template <class T>
    T Enum(RavuPrefabPropertyId id) const {
        return T(Int(id));
    }
    // The stored outlines, without points that can't be reached.
    Paths Outlines() const;

    void PlaceVisual() const;  // moves the first child as the template says
    void SetUpFill(Renderer& renderer) const;
    void SetUpBorder(Renderer& renderer) const;
    void SetUpBody() const;
    // Of what falls, the collider may lie that far beside the picture, in units of the world.
    void SetUpColliders(ColliderType type, float radius, const Paths& paths, float unseen = 0.025f) const;

    Game& game;
    RavuObjectRef& object;
    const LevelData& level;
    Object& root;

private:
    PhysicsType GetPhysicsType() const { return Enum<PhysicsType>(RavuPrefabPropertyId::PHYSICS_TYPE); }
    void SetUpCollisionHandler(bool reports) const;
    bool IsOpen() const;
    bool Falls() const;
    template <class T>
    void FitColliders(size_t count) const;
};

// By kind.
void SetUpSprite(const ObjectSetup& setup, RavuObjectUpdate update);
void SetUpShape(const ObjectSetup& setup, RavuObjectUpdate update);
void SetUpParticleSystem(const ObjectSetup& setup);

}
