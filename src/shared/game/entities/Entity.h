// The base of everything in a level that behaves: the character, pads, hazards, switches, signs.
//
// An entity keeps its transform in plain fields, on which simulation, snapshots and replays work. The game
// brings fields and object in line at fixed points of the step. Entities of object levels (ravuObject) live
// in the physics world alone: the game doesn't step them.
#pragma once

#include <memory>
#include <string>

#include "engine/object/Object.h"
#include "src/shared/game/entities/EntityState.h"
#include "src/shared/game/objects/RavuObjectUpdate.h"

namespace Brastel {

class Game;
struct GameScript;
struct GameScriptContext;
struct ObjectTileData;
struct RavuObjectRef;
struct Tile;

class Entity : public Component {
public:
    // Overrides call the base first.
    virtual void LoadTileData(const Tile& tile, std::shared_ptr<const ObjectTileData> tileData);
    virtual void Initialize(Game& game);                         // once the level is built
    virtual void InitializeRavuProperties(RavuObjectUpdate) {}   // its object's properties have changed
    virtual std::unique_ptr<EntityState> MakeState() const = 0;  // an empty one of the kind's own type
    virtual void ResetState();                                   // at every start of a run
    // States are of the type that MakeState gives.
    virtual void SaveState(EntityState& state) const;
    virtual void LoadState(const EntityState& state);
    virtual void Interpolate(const EntityState& state, float t);
    virtual void Prepare() {}             // after ResetState, when the run is to be played
    virtual void Step(float) {}           // before the physics
    virtual void PostStep(float) {}       // after them
    virtual void InitializeTransform();   // places the object, static parts included
    virtual void SynchronizeTransform();  // entity to object
    virtual void SynchronizeEntity();     // object to entity

    bool ShouldSynchronizeTransform() const {
        return !isStaticPos || !isStaticScale || !isStaticRotation || forceSynchronizeTransform;
    }
    std::string GetName() const;  // "Double jumper 7"

    // Runs a tile script on this entity.
    RoutineHandle RunScript(std::shared_ptr<const GameScript> script, const GameScriptContext& context);
    void StopScripts();

    int32_t id = 0;
    Vector2 pos, scale{1, 1};  // in the world; a tile is one unit
    float rotation = 0;        // degrees
    Vector2 initialPos, initialScale;
    float initialRotation = 0;
    Vector2Int gridPos;                              // its cell in a tile level
    std::shared_ptr<const ObjectTileData> tileData;  // of a tile level
    // Parts of the transform that never change in a run are neither saved nor synchronised.
    bool isStaticPos = false, isStaticScale = false, isStaticRotation = false;
    bool forceSynchronizeTransform = false;
    std::string startScriptId;
    int32_t runningScriptCount = 0;
    int32_t scriptStops = 0;  // grows with every StopScripts, so that a script can tell that it was stopped
    bool ravuObject = false;
    RavuObjectRef* objectRef = nullptr;  // the source of the incidents that it reports
    bool partialSimulation = false;      // driven from outside, by a replay
    Game* game = nullptr;
};

}
