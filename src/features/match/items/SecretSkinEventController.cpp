/*
 * Runs the portal from its placing to the request for the secret level. Initialize puts up the
 * open or closed prefab of the stage and enables the component; Update then moves the storm with
 * the camera and tests the player and the moving ghosts against the portal. Whoever is near enough
 * is noted in collidedCharacters and drawn in by a SendToPortal routine of their own. Only the
 * player's routine goes on to wait for the rest and calls ChangeLevel. After that ResetState has
 * to run before Initialize does anything again.
 */
#include "src/features/match/items/SecretSkinEventController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/Template.h"
#include "engine/object/Runtime.h"
#include "engine/physics/Body.h"
#include "engine/renderers/Camera.h"
#include "src/client/audio/Audio.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"

namespace Brastel {

REGISTER_COMPONENT(SecretSkinEventController)

namespace {

constexpr float ENTER_DURATION = 1.5f;
constexpr Vector2 STORM_OFFSET{40, 10};  // from the camera

}

std::optional<SecretSkinStage> SecretSkinStage::Find(
    const GameSettings& settings, const ServerConstants& constants) {
    size_t index = size_t(settings.secretSkinCurrentIndex);
    // One index reads all three lists, so the shortest sets the limit: sizes of 5, 5 and 4 allow
    // the indices 0 to 3.
    size_t count = std::min(
        {constants.secretSkinLevelIds.size(), constants.secretSkinLevelVersions.size(),
         constants.secretSkinRequiredPlayers.size()});
    if (settings.secretSkinCurrentIndex < 0 || index >= count) {
        Log::Error(
            "the server has no stage " + std::to_string(settings.secretSkinCurrentIndex) +
            " of the secret skin");
        return {};
    }
    return SecretSkinStage{
        int32_t(index), constants.secretSkinLevelIds[index], constants.secretSkinLevelVersions[index],
        constants.secretSkinRequiredPlayers[index]};
}

void SecretSkinEventController::Initialize(
    const SecretSkinStage& newStage, bool active, Game& game, SecretSkinRace& newRace) {
    if (IsEnabled()) return;
    const auto& portals = active ? portalActivePrefabs : portalInactivePrefabs;
    if (size_t(newStage.index) >= portals.size()) {
        Log::Error("there is no portal for stage " + std::to_string(newStage.index) + " of the secret skin");
        return;
    }
    stage = newStage;
    portalActive = active;
    race = &newRace;
    camera = game.camera;
    // A game without a spawn point still enables the component, but Update then returns at once
    // for want of a portal.
    if (Vector2 place; game.TryGetSpawnPoint(place)) {
        portalGo = portals[size_t(stage.index)]->Instantiate(*object);
        portalGo->SetPosition(Vector3(place));
        if (active && portalStormPrefab) portalStormGo = portalStormPrefab->Instantiate(*object);
    }
    SetEnabled(true);
}

void SecretSkinEventController::ResetState() {
    StopRoutines();
    if (portalGo) portalGo->Destroy();
    if (portalStormGo) portalStormGo->Destroy();
    // The run can end with the player inside the portal, so the body that SendToPortal took out of
    // the simulation is put back.
    if (switchedOff && switchedOff->body) switchedOff->body->SetSimulated(true);
    switchedOff = nullptr;
    stage = {};
    portalActive = false;
    race = nullptr;
    collidedCharacters.clear();
    SetEnabled(false);
}

void SecretSkinEventController::Update() {
    // A closed portal is only there to be seen; nobody is tested against it.
    if (!portalGo || !portalActive) return;
    if (portalStormGo && camera) {
        portalStormGo->SetPosition(camera->object->Position().XY() + STORM_OFFSET);
    }
    if (CharacterEntity* character = race->Character()) CheckCharacter(*character, true);
    for (const SecretSkinRace::Ghost& ghost : race->Ghosts()) {
        if (ghost.character && ghost.isInterpolating) CheckCharacter(*ghost.character, false);
    }
}

void SecretSkinEventController::CheckCharacter(CharacterEntity& character, bool isLocal) {
    Vector2 way = portalGo->Position().XY() - character.pos;
    if (way.LengthSquared() >= HIT_DISTANCE * HIT_DISTANCE) return;
    // A character stays within reach while it is drawn in, so without this test each frame would
    // start another routine. The same list tells IsEveryoneInside how many have arrived.
    if (std::ranges::find(collidedCharacters, &character) != collidedCharacters.end()) return;
    collidedCharacters.push_back(&character);
    Run(SendToPortal(&character, isLocal));
    if (isLocal) race->DisableInput();
}

Routine SecretSkinEventController::SendToPortal(Ref<CharacterEntity> character, bool isLocal) {
    Audio::PlaySound(enterPortalAudioPreset);
    character->velocity = {};
    // Only a body that was simulated until now is remembered, so ResetState doesn't switch on one
    // that was off before.
    if (character->body && character->body->IsSimulated()) {
        character->body->SetSimulated(false);
        if (isLocal) switchedOff = character;
    }
    character->SetGravity({});
    character->clearTrailCounter.Next();

    // The entity itself shrinks: the steps of the game write its transform to the object.
    Vector2 startPlace = character->pos, startScale = character->object->LocalScale().XY();
    Vector2 endPlace = portalGo->Position().XY();
    // The share is tested after the pass that used it, so the last pass runs with exactly 1 and
    // leaves the character at the portal's centre with a scale of 0.
    for (float elapsed = 0, share = 0; share < 1; elapsed += GetClock().deltaTime) {
        share = std::min(elapsed / ENTER_DURATION, 1.0f);
        // Squaring gives a slow start: after 0.75 of the 1.5 seconds the share is 0.5 and the way
        // 0.25, which is a quarter of the distance, a turn of 90 degrees and three quarters of the
        // size.
        float way = share * share;
        character->pos = startPlace + (endPlace - startPlace) * way;
        character->scale = startScale * (1 - way);
        character->rotation = 360 * way;
        character->velocity = {};
        character->InitializeTransform();
        co_await NextFrame();
        // The character may have gone during the wait, so the reference is tested before the next
        // pass writes to it.
        if (!character) co_return;
    }
    if (!isLocal) co_return;

    // Asks once a second, and after the answer is yes still waits one more second before the level
    // changes.
    for (bool isComplete = false; !isComplete;) {
        isComplete = IsEveryoneInside();
        co_await Seconds(1);
    }
    race->ChangeLevel(stage);
}

bool SecretSkinEventController::IsEveryoneInside() const {
    size_t count = 1;  // the player
    for (const SecretSkinRace::Ghost& ghost : race->Ghosts()) {
        if (ghost.character && ghost.character->logicState == CharacterLogicState::NORMAL) ++count;
    }
    // With two ghosts in the normal state three arrivals are needed. A ghost in another state
    // isn't waited for but may already be in the list, so the arrivals can exceed the count.
    return collidedCharacters.size() >= count;
}

}
