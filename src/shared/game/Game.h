// One simulated level: the root that everything else in a run hangs on.
//
// Whoever plays, replays, validates or edits a level owns a Game and steps it. Several run side by side, each
// with its own objects and physics. A game never draws: views, camera and sound read it between the steps.
// The same level, seed and inputs give the same run on every machine, bit for bit.
//
//     game->Initialize(level);
//     game->ResetState(true);
//     game->SetRandomSeed(seed);
//     game->ProcessLevelStartScriptActivations();
//     while (...) {
//         game->inputState = ...;
//         game->Step(FIXED_STEP, false);
//     }
//     game->Shutdown();
//
// Game.cpp has the life cycle and the step, GameLevel.cpp loads levels. What a game holds stands in its
// bases: the objects of the level, what is asked of the presentation, and the scene around it; its scripts
// are in GameScripts.h.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/base/Rect.h"
#include "engine/content/Template.h"
#include "engine/data/OrderedMap.h"
#include "engine/object/Event.h"
#include "engine/object/Object.h"
#include "src/shared/core/SeededRandom.h"
#include "src/shared/game/GameConstants.h"
#include "src/shared/game/GameIncident.h"
#include "src/shared/game/GameInputState.h"
#include "src/shared/game/GamePresentation.h"
#include "src/shared/game/GameScenery.h"
#include "src/shared/game/GameState.h"
#include "src/shared/game/entities/Entity.h"
#include "src/shared/game/objects/GameObjects.h"
#include "src/shared/game/objects/RavuObjectUpdate.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/objects/RavuPrefab.h"

namespace Brastel {

class CharacterEntity;
class Camera;
class Collider;
class GameScripts;
class GameStage;
class PhysicsWorld;
class SpriteRenderer;
class Texture;
class TileMap;
class TransitionOverlay;
enum class ContactPhase;
struct Contact;
struct RavuLayerRef;
struct RavuObjectRef;
struct RavuScriptActionContext;
struct RavuScriptContext;
struct RavuScriptRef;
class RavuScriptInstance;
struct RavuVariableInstance;

class Game final : public Component, public GameObjects, public GamePresentation, public GameScenery {
public:
    static constexpr float FIXED_STEP = 0.016666668f;  // at normal speed; slowed games take smaller steps
    static constexpr Vector2 DEFAULT_GRAVITY{0, -75};
    static constexpr Vector2 OBJECT_GRAVITY{0, -9.81f};  // of dynamic objects; characters have their own
    static constexpr Vector2 TILE_SIZE{1, 1};
    static constexpr float STARTING_DURATION = 1, ENDING_DURATION = 0.4f;
    static constexpr float KILL_ZONE_HEIGHT = 5;
    static constexpr int32_t EPHEMERAL_STATE_FRAMES =
        5;  // steps that a request for a sound, music or text lasts
    static constexpr Color KILL_COLOR{1, 0, 74 / 255.0f, 1};
    static constexpr Color PURPLE_COLOR{127 / 255.0f, 42 / 255.0f, 1, 1};
    static constexpr Color DARK_PURPLE_COLOR{85 / 255.0f, 0, 212 / 255.0f, 1};
    static constexpr Color GREEN_COLOR{0, 1, 102 / 255.0f, 1};
    static constexpr Color YELLOW_COLOR{1, 1, 0, 1};

    Game();
    ~Game() override;
    void OnCreate() override;

    // --- Life cycle and step (Game.cpp)

    // Builds the game from a level. What can't be loaded is logged and left out; tells whether all could.
    bool Initialize(std::shared_ptr<LevelData> level);
    void InitializePartial();       // the level is still built
    void ResetState(bool prepare);  // back to the start of a run
    void Shutdown();
    void ShutdownPartial();            // removes only what the run has added
    void SetRandomSeed(int64_t seed);  // after the reset: all that is left to chance in a run hangs on it
    // `partialStep`: time and logic state come from a replay.
    void Step(float dt, bool partialStep);
    void End();
    int64_t GetTimeMillis() const { return int64_t(time * 1000); }
    void UpdateLevelProperties(const LevelData& level);

    // --- The level (GameLevel.cpp)

    bool LoadLevelData(const LevelData& level);
    void UpdateTheme(const LevelData& level);
    RavuLayerRef* AddRavuLayer(std::shared_ptr<RavuLayer> layer);
    void InitializeRavuLayer(RavuLayerRef& layer);
    RavuLayerRef* LoadRavuLayer(std::shared_ptr<RavuLayer> layer, int32_t& order);
    void RemoveRavuLayer(int32_t layerId);
    RavuObjectRef* LoadRavuObjectHierarchy(
        std::shared_ptr<RavuObjectData> data, const RavuLayer& layer, Object& parent, int32_t& order);
    static float GetZPos(int32_t order) { return 500 - 0.001f * float(order); }
    RavuObjectRef* AddRavuObject(
        std::shared_ptr<RavuObjectData> data, std::shared_ptr<const RavuPrefab> prefab,
        const RavuLayer* layer, Object& parent, float zPos);
    RavuObjectRef* RemoveRavuObject(int32_t objectId);  // null for an unknown id
    void UpdateBounds();
    CharacterEntity* SpawnCharacter();  // of an object level; null without a start
    bool TryGetSpawnPoint(Vector2& position) const;
    void ShowMenuBackground(bool showEffects);
    void ShowGameBackground(std::string_view theme, Color color, bool showEffects);
    void ShowEditorBackground(Color color);
    void HideAllBackgrounds();

    // --- Snapshots (GameSnapshots.cpp)

    void SaveState(GameState& state, int32_t replayVersion) const;
    void LoadState(const GameState& state, int32_t replayVersion);
    void Interpolate(const GameState& state, float t, int32_t replayVersion);
    void SyncronizeTransforms();
    void SimulateCollisions(CharacterEntity& ghost);

    // --- Contacts and incidents (GameContacts.cpp)

    void AddCollision(ContactPhase phase, RavuObjectRef& source, const Contact& contact);
    RavuObjectRef* GetRavuObjectInParent(const Object* object) const;  // the nearest one upwards
    void AddIncident(const GameIncident& incident) { incidents.push_back(incident); }

    // --- Scripts (GameRequests.cpp, GameScripts.h)

    void ProcessLevelStartScriptActivations();
    void ProcessRunningScripts(float dt);
    void ProcessScriptActivations(float dt);
    // Starts an instance whose context is filled. Null when it has ended or failed.
    RavuScriptInstance* ActivateScript(RavuScriptRef& script, std::unique_ptr<RavuScriptInstance> instance);
    // On behalf of another player: unknown ids do nothing.
    void ActivateScript(int32_t scriptId, int32_t collidedObjectId);
    void DisableScript(
        const RavuScriptActionContext& context, std::string_view reason = "process time too long");
    void StopScript(int32_t scriptId);
    int32_t GetRunningScriptCount() const;
    RavuScriptRef* LoadRavuScript(std::shared_ptr<RavuScript> script);
    RavuVariableInstance* LoadVariable(std::shared_ptr<RavuVariable> variable);
    std::unique_ptr<RavuScriptRef> RemoveScript(int32_t scriptId);
    std::unique_ptr<RavuVariableInstance> RemoveVariable(int32_t variableId);
    void SetSound(std::string id);
    void SetMusic(std::string id);
    void SetGameText(std::string text, float duration);
    void ShowDialog(const std::string& text, Vector2 position, bool reverseDirection, float duration);
    void AddAudioInstance(int32_t audioInstanceId) { audioInstanceIds.push_back(audioInstanceId); }
    // Every failure of a script passes here.
    void LogScriptError(std::string_view source, std::string_view error) const;
    void LogScriptError(const RavuScriptContext& context, std::string_view error) const;
    void LogScriptError(const RavuScriptActionContext& context, std::string_view error) const;
    void LogScriptError(const GameScript& script, std::string_view error) const;

    // --- Entities (GameEntities.cpp)

    // Of exactly this class; subclasses don't count.
    template <class T>
    std::vector<T*> GetEntitiesWithType() const {
        std::vector<T*> found;
        for (Entity* entity : entities) {
            if (typeid(*entity) == typeid(T)) found.push_back(static_cast<T*>(entity));
        }
        return found;
    }
    template <class T>
    T* GetEntityWithType() const {
        for (Entity* entity : entities) {
            if (typeid(*entity) == typeid(T)) return static_cast<T*>(entity);
        }
        return nullptr;
    }
    // Null when there is no such entity, or when it is no T.
    template <class T = Entity>
    T* GetEntityWithId(int32_t id) const {
        return dynamic_cast<T*>(FindEntity(id));
    }
    int32_t GetNextEntityId();

    Entity* GetTileEntity(Vector2Int cell) const;
    Entity* AddTileEntity(const Tile& tile, Vector2Int cell, std::shared_ptr<const ObjectTileData> data);
    bool RemoveTileEntity(Vector2Int cell);
    void DestroyEntity(Entity& entity);

    // --- Configuration of objects (ObjectSetup.h, ObjectKinds.h)

    void InitializeRavuObjectTransform(RavuObjectRef& object, float zPos);
    void InitializeRavuObjectProperties(RavuObjectRef& object, RavuObjectUpdate update);
    void ResetParticleSystems();

    // --- State

    double time = 0;  // seconds of play
    float timeScale = 1;
    GameLogicState logicState{}, prevLogicState{};
    float logicStateDuration = 0;  // seconds left in STARTING or ENDING
    int32_t frame = 0;             // steps since the last reset
    double elapsed = 0;            // seconds that they took, the countdown included
    float currentDeltaTime = 0;

    GameInputState inputState;  // filled by the owner before each step
    bool inputEnabled = true;
    // After a short tap inputDown stays set until the next one, and inputReleased through the next press:
    // scripts and replays rely on it.
    bool inputDown = false, inputHeld = false, inputReleased = false;
    int32_t heldSide = 0;  // of the screen: when the button is let go no finger is there any more

    int32_t laps = 0;
    bool centerCamera = false;
    Bounds cameraBounds;
    std::vector<Entity*> entities;  // in the order of their making, which is that of the simulation

    std::vector<Ref<CharacterEntity>> otherCharacters;  // of the other players of a team; the owner fills it

    // What happened in the current step.
    std::vector<CollisionData> collisionEnter, collisionStay, collisionExit;
    std::vector<GameIncident> incidents;

    int64_t randomSeed = 0;
    SeededRandom random{0};

    const std::unique_ptr<GameScripts> scripts;
    Event<RavuScriptInstance&> OnActivateRavuScript;

    GameConstants constants;

    PhysicsWorld* physics = nullptr;  // on the same object

private:
    struct Parts;  // handles, look-ups and scratch space

    void StepLogicState(float dt);
    void AgeRequests();
    void RestoreObjects();
    void PlaceView();  // as a run starts
    void ClearEvents();
    void ClearPresentation();  // speech bubbles and sounds of scripts
    void StopScriptSounds();
    void HideTransition();

    bool Try(std::string_view what, const std::function<void()>& work);
    std::shared_ptr<RavuObjectData> FindObject(int32_t id) const;
    std::array<TileMap*, 6> TileMaps() const;
    void LoadTiles(const LevelData& level);
    void BuildTileColliders();
    Entity* MakeTileEntity(const Tile& tile, Vector2Int cell, std::shared_ptr<const ObjectTileData> data);
    void DropEntitiesIn(const Object& object);
    void DestroyTemplate(Entity& entity);  // all that was made with it
    Entity* FindEntity(int32_t id) const;

    std::unique_ptr<Parts> parts;
};
DESCRIBE(
    Game, camera, characterPrefab, underDecorationTilemap, backgroundDecorationTilemap, terrainTilemap,
    iceTilemap, floatingZoneTilemap, foregroundDecorationTilemap, entityContainer, killZoneTransform,
    mountainsBackground, halloweenBackground, christmasBackground, mountainsEffects, halloweenEffects,
    christmasEffects, customBackground, plainBackground, transitionOverlay)

}
