/*
 * Takes a game from a loaded level through its runs and down again. Initialize has the level
 * built, ResetState rewinds clocks, requests, physics, entities and objects, and Shutdown clears
 * all of it. Step takes the input first, moves the entities, lets physics work on their
 * transforms, and then shows scripts the contacts before these are dropped. ResetState itself
 * doesn't seed `random`, so a repeatable run needs SetRandomSeed after it.
 */
#include "src/shared/game/Game.h"

#include "engine/base/Random.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/renderers/SpriteRenderer.h"
#include "engine/renderers/TileMap.h"
#include "engine/renderers/TransitionOverlay.h"
#include "src/shared/game/GameParts.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/GameStage.h"
#include "src/shared/game/IEntityView.h"
#include "src/shared/game/PhysicsLayers.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

REGISTER_COMPONENT(Game)

static void ClearContacts(Game& game) {
    game.collisionEnter.clear();
    game.collisionStay.clear();
    game.collisionExit.clear();
}

// GameScripts gets the game half built: `constants`, `physics` and `parts` come after `scripts` in
// the class, so its constructor must not touch them yet.
Game::Game() : scripts(std::make_unique<GameScripts>(*this)), parts(std::make_unique<Parts>()) {
    view.game = this;
}

Game::~Game() = default;

void Game::OnCreate() {
    physics = object->GetOrAdd<PhysicsWorld>();
    physics->SetGravity(OBJECT_GRAVITY);
    ApplyLayerRules(*physics);
}

bool Game::Initialize(std::shared_ptr<LevelData> level) {
    levelData = std::move(level);
    stage = object->Get<GameStage>();
    parts->nextEntityId = nextLayerId = nextObjectId = 1;
    // By chance, so nothing drawn before SetRandomSeed can be repeated; randomSeed isn't told of
    // it.
    random = SeededRandom(Random::Int(INT32_MIN, INT32_MAX));
    return LoadLevelData(*levelData);
}

void Game::InitializePartial() {
    BuildTileColliders();  // an editor may have changed the tiles
    UpdateBounds();
    ResetParticleSystems();
    for (Entity* entity : entities) {
        entity->Initialize(*this);
        if (!entity->ravuObject) entity->InitializeTransform();
    }
}

void Game::ResetState(bool prepare) {
    time = elapsed = 0;
    timeScale = 1;
    logicState = prevLogicState = GameLogicState::STARTING;
    logicStateDuration = STARTING_DURATION;
    soundId.clear();
    musicId.clear();
    gameText.clear();
    cinematic = false;
    panCameraToEntityId = 0;
    panCameraDuration = gameTextDuration = 0;
    inputEnabled = timerEnabled = true;
    inputDown = inputHeld = inputReleased = false;
    heldSide = 0;
    frame = soundFrames = musicFrames = gameTextFrames = 0;
    ClearEvents();
    ClearPresentation();

    physics->Reset();
    for (Entity* entity : entities) {
        entity->ResetState();
        // For these the object's transform counts, and RestoreObjects puts it back below if the
        // run has changed it.
        if (entity->ravuObject) continue;
        if (prepare) entity->Prepare();
        if (entity->ShouldSynchronizeTransform()) entity->SynchronizeTransform();
    }
    RestoreObjects();
    SyncronizeTransforms();  // the character's object was one of them
    ResetParticleSystems();
    PlaceView();

    scripts->Reset();
    HideTransition();
}

// Takes back what scripts and physics did to the level's objects in the last run.
void Game::RestoreObjects() {
    // Each entry says what was changed, so only those groups are set up again. An object without a
    // transform just has its properties reset.
    for (auto& [updated, update] : updatedObjects) {
        updated->ResetProperties();
        if (!updated->transform) continue;
        if (HasAny(update, RavuObjectUpdate::TRANSFORM)) {
            InitializeRavuObjectTransform(*updated, updated->transform->LocalPosition().z);
        }
        if (!HasAny(update, RavuObjectUpdate::PROPERTIES)) continue;
        RavuObjectUpdate groups = update & RavuObjectUpdate::PROPERTIES;
        InitializeRavuObjectProperties(*updated, groups);
        if (updated->entity) updated->entity->InitializeRavuProperties(groups);
        if (updated->entityView) updated->entityView->InitializeRavuProperties(groups);
    }
    updatedObjects.Clear();
    // These are put back whether or not they are in updatedObjects, since physics moves them by
    // itself. Velocities go too, so that no body takes its motion into the next run.
    for (RavuObjectRef* dynamic : dynamicObjects) {
        if (!dynamic->transform) continue;
        InitializeRavuObjectTransform(*dynamic, dynamic->transform->LocalPosition().z);
        if (!dynamic->body) continue;
        dynamic->body->SetVelocity({});
        dynamic->body->SetAngularVelocity(0);
    }
}

void Game::PlaceView() {
    view.SetCharacter(GetEntityWithType<CharacterEntity>());
    view.StopFollow();
    view.SetPosition({});
    view.Restart();
    view.SnapToTarget();
}

void Game::Shutdown() {
    time = 0;
    timeScale = 1;
    logicState = prevLogicState = GameLogicState::STARTING;
    logicStateDuration = 0;

    // From the last: among thousands, a parent finds that child at once.
    for (size_t n = entities.size(); n-- > 0;) DestroyTemplate(*entities[n]);
    entities.clear();
    for (auto& [id, layer] : ravuLayers) {
        if (layer->transform) layer->transform->Destroy();
    }
    DropLevel();
    levelData = nullptr;
    otherCharacters.clear();
    parts->ghostTouches.clear();
    ClearEvents();

    scripts->Clear();

    // Colliders come from the tiles, so building them again from emptied maps leaves none.
    for (TileMap* map : TileMaps()) map->ClearTiles();
    BuildTileColliders();
    HideTransition();
    ClearPresentation();

    // Contexts and instances that pointed to them are gone by now.
    FreeRefs();
}

void Game::ShutdownPartial() {
    // Moved out first, so that the loop goes over a list that RemoveRavuObject can't change under
    // it.
    std::vector<RavuObjectRef*> added = std::move(startObjects);
    startObjects.clear();
    for (RavuObjectRef* ref : added) RemoveRavuObject(ref->id);
    scripts->levelStartOnceDone = false;
}

void Game::SetRandomSeed(int64_t seed) {
    randomSeed = seed;
    scripts->SeedVariables(seed);
    random = SeededRandom(seed);
}

void Game::Step(float dt, bool partialStep) {
    scripts->sleepers.BeginTurn();
    currentDeltaTime = dt;
    elapsed += double(dt);
    // A button held for three steps gives inputDown true, false, false, and inputReleased turns
    // true on the step after. Both need inputHeld from the last step, so that is overwritten last.
    if (inputState.jump) {
        inputDown = !inputHeld;
        heldSide = inputState.direction;
    } else {
        inputReleased = inputHeld;
    }
    inputHeld = inputState.jump;
    if (!partialStep) StepLogicState(dt);
    AgeRequests();

    // Entities may come and go while others step.
    auto forEachStepped = [this](auto&& work) {
        for (size_t n = 0; n < entities.size(); ++n) {
            Entity& entity = *entities[n];
            if (!entity.ravuObject && !entity.partialSimulation) work(entity);
        }
    };
    forEachStepped([dt](Entity& entity) { entity.Step(dt); });
    forEachStepped([](Entity& entity) {
        if (entity.ShouldSynchronizeTransform()) entity.SynchronizeTransform();
    });
    // Physics needs the places that the entities have just moved to, and they take back afterwards
    // where it has put them.
    physics->Step(dt);
    forEachStepped([](Entity& entity) {
        if (entity.ShouldSynchronizeTransform()) entity.SynchronizeEntity();
    });
    if (partialStep) {
        // Until now the runner stood where the last step has left them, and touched what they did there.
        for (Entity* entity : entities) {
            if (entity->partialSimulation) entity->SynchronizeTransform();
        }
    }
    forEachStepped([dt](Entity& entity) { entity.PostStep(dt); });

    ProcessRunningScripts(dt);
    ProcessScriptActivations(dt);
    // Scripts have had their turn with them; left in place, they would count again in the next
    // step.
    ClearContacts(*this);
    view.DoUpdate(dt);
    ++frame;
    scripts->sleepers.EndTurn();
}

// STARTING lasts 1 s, about 60 steps at normal speed. The step that ends it adds no play time yet,
// the next one does. ENDING adds none either, so `time` stays as End has left it.
void Game::StepLogicState(float dt) {
    switch (logicState) {
        case GameLogicState::STARTING:
            logicStateDuration -= dt;
            if (logicStateDuration > 0) break;
            logicState = GameLogicState::PLAYING;
            logicStateDuration = 0;
            break;
        case GameLogicState::PLAYING:
            time += dt;
            break;
        case GameLogicState::ENDING:
            logicStateDuration -= dt;
            if (logicStateDuration > 0) break;
            logicState = GameLogicState::ENDED;
            logicStateDuration = 0;
            break;
        case GameLogicState::ENDED:
            break;
    }
}

// Runs before entities and scripts, so a request made in this step isn't aged at once: a count of
// 5 set now runs out in the fifth step after. At 0 nothing is pending.
void Game::AgeRequests() {
    if (soundFrames > 0 && --soundFrames == 0) soundId.clear();
    if (musicFrames > 0 && --musicFrames == 0) musicId.clear();
    if (gameTextFrames > 0 && --gameTextFrames == 0) {
        gameText.clear();
        gameTextDuration = 0;
    }
}

static constexpr double SHORTEST_RUN = 0.001;  // seconds; a time of 0 means none

// Works only while PLAYING, so a second call doesn't start the ending anew. If `time` is still 0
// it becomes 0.001, which GetTimeMillis gives as 1.
void Game::End() {
    if (logicState != GameLogicState::PLAYING) return;
    logicState = GameLogicState::ENDING;
    logicStateDuration = ENDING_DURATION;
    time = std::max(time, SHORTEST_RUN);
}

void Game::UpdateLevelProperties(const LevelData& level) {
    laps = level.laps;
    centerCamera = level.centerCamera;
}

// Step itself drops just the contacts and leaves the incidents alone.
void Game::ClearEvents() {
    ClearContacts(*this);
    incidents.clear();
}

// Initialize is what looks up `stage`, hence the test.
void Game::ClearPresentation() {
    if (stage) stage->ClearDialogs();
    StopScriptSounds();
}

void Game::HideTransition() {
    if (transitionOverlay) transitionOverlay->part = CoverPart::NONE;
}

}
