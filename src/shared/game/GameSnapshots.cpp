// Putting a running game back to an instant, and moving ghosts from recorded ones.
#include <algorithm>

#include "engine/physics/Body.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/game/GameParts.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/Switches.h"

namespace Brastel {

namespace {

// Calls `work(entity, index)` for every entity that snapshots of that version hold.
template <class Work>
void ForEachSaved(const std::vector<Entity*>& entities, int32_t replayVersion, Work&& work) {
    size_t index = 0;
    for (Entity* entity : entities) {
        if (entity->ravuObject) continue;
        // Recordings ask this of every entity in each step; a cast would take most of their time.
        bool isSaved =
            replayVersion <= GameState::LAST_FULL_VERSION || typeid(*entity) == typeid(CharacterEntity);
        if (!isSaved) continue;
        work(*entity, index++);
    }
}

}

void Game::SaveState(GameState& state, int32_t replayVersion) const {
    state.time = time;
    state.logicState = logicState;
    state.logicStateDuration = logicStateDuration;
    if (replayVersion <= GameState::LAST_FULL_VERSION) {
        state.soundId = soundId;
        state.musicId = musicId;
        state.cinematic = cinematic;
        state.panCameraToEntityId = panCameraToEntityId;
        state.panCameraDuration = panCameraDuration;
        state.gameText = gameText;
        state.gameTextDuration = gameTextDuration;
        state.inputEnabled = inputEnabled;
        state.gravity = levelData->gravity;
    }
    ForEachSaved(entities, replayVersion, [&](const Entity& entity, size_t index) {
        if (index == state.entityStates.size()) state.entityStates.push_back(entity.MakeState());
        entity.SaveState(*state.entityStates[index]);
    });
}

void Game::LoadState(const GameState& state, int32_t replayVersion) {
    time = state.time;
    logicState = state.logicState;
    logicStateDuration = state.logicStateDuration;
    bool isFull = replayVersion <= GameState::LAST_FULL_VERSION;
    if (isFull) {
        soundId = state.soundId;
        musicId = state.musicId;
        cinematic = state.cinematic;
        panCameraToEntityId = state.panCameraToEntityId;
        panCameraDuration = state.panCameraDuration;
        gameText = state.gameText;
        gameTextDuration = state.gameTextDuration;
        inputEnabled = state.inputEnabled;
    }
    ForEachSaved(entities, replayVersion, [&](Entity& entity, size_t index) {
        entity.LoadState(*state.entityStates.at(index));
        auto* character = isFull ? dynamic_cast<CharacterEntity*>(&entity) : nullptr;
        if (character) character->SetGravity(state.gravity);
    });
}

void Game::Interpolate(const GameState& state, float t, int32_t replayVersion) {
    time += (state.time - time) * double(t);
    if (logicState == state.logicState) {
        logicStateDuration +=
            (state.logicStateDuration - logicStateDuration) * MathUtils::Clamp(t, 0.0f, 1.0f);
    }
    ForEachSaved(entities, replayVersion, [&](Entity& entity, size_t index) {
        entity.Interpolate(*state.entityStates.at(index), t);
        if (entity.ShouldSynchronizeTransform()) entity.SynchronizeTransform();
    });
}

void Game::SyncronizeTransforms() {
    for (Entity* entity : entities) {
        if (!entity->ravuObject && entity->ShouldSynchronizeTransform()) entity->SynchronizeTransform();
    }
}

void Game::SimulateCollisions(CharacterEntity& ghost) {
    auto& found = parts->queryResults;
    auto& known = parts->prevQueryResults;
    int count = ghost.body ? ghost.body->FindOverlaps(found) : 0;
    std::array<Ref<Collider>, Parts::MAX_QUERY_RESULTS> touched;
    std::copy_n(found.begin(), count, touched.begin());

    for (int n = 0; n < count; ++n) {
        // What an earlier one has activated may have removed this one.
        if (!touched[n]) continue;
        auto knownEnd = known.begin() + parts->prevQueryResultCount;
        if (std::find(known.begin(), knownEnd, touched[n]) != knownEnd) continue;
        const Object& other = *touched[n]->object;
        if (other.tag == "Trigger") {
            auto* trigger = other.GetInParents<TriggerEntity>();
            if (trigger && trigger->CanActivate()) trigger->Activate(&ghost);
        } else if (other.tag == "Button") {
            auto* button = other.GetInParents<ButtonEntity>();
            if (button && !button->IsActivated()) button->Activate(&ghost);
        } else if (other.tag == "GravityPortal") {
            ghost.SetGravity(-ghost.gravity);
        }
    }
    known = touched;
    parts->prevQueryResultCount = count;
}

}
