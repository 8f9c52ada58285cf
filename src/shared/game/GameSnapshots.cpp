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
    // Counts the saved entities, not all of them. With version 13 and the entities switch,
    // character, switch, character, the two characters get 0 and 1. Saving and loading therefore
    // need the same version and the same order of entities.
    size_t index = 0;
    for (Entity* entity : entities) {
        // Entities that belong to an object of an object level are left out in every version.
        if (entity->ravuObject) continue;
        // Recordings ask this of every entity in each step; a cast would take most of their time.
        bool isSaved =
            replayVersion <= GameState::LAST_FULL_VERSION || typeid(*entity) == typeid(CharacterEntity);
        if (!isSaved) continue;
        work(*entity, index++);
    }
}

}

// Writes into a state that may have been used before. What later versions do not hold keeps its
// former value in the state.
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
        // The index rises by one from zero, so it is at most one past the end, and a single push
        // is enough. Later saves reuse the slot, which relies on the same entity coming at the
        // same index.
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
        // A snapshot with fewer states than there are entities to load throws here instead of
        // reading past the end.
        entity.LoadState(*state.entityStates.at(index));
        // The cast is spared for later versions, whose snapshots carry no gravity of the level. It
        // follows the entity's own loading, so this gravity is the one that stays.
        auto* character = isFull ? dynamic_cast<CharacterEntity*>(&entity) : nullptr;
        if (character) character->SetGravity(state.gravity);
    });
}

void Game::Interpolate(const GameState& state, float t, int32_t replayVersion) {
    time += (state.time - time) * double(t);
    // In different logic states the durations count from different starts, so nothing between them
    // would make sense. The logic state itself is left as it is.
    if (logicState == state.logicState) {
        logicStateDuration +=
            (state.logicStateDuration - logicStateDuration) * MathUtils::Clamp(t, 0.0f, 1.0f);
    }
    ForEachSaved(entities, replayVersion, [&](Entity& entity, size_t index) {
        entity.Interpolate(*state.entityStates.at(index), t);
        if (entity.ShouldSynchronizeTransform()) entity.SynchronizeTransform();
    });
}

// Covers every entity outside object levels, whether snapshots hold it or not.
void Game::SyncronizeTransforms() {
    for (Entity* entity : entities) {
        if (!entity->ravuObject && entity->ShouldSynchronizeTransform()) entity->SynchronizeTransform();
    }
}

// The touches of the ghost's last step, empty for a new ghost. Use the reference at once, as the
// next call may add or erase entries.
Game::Parts::Touches& Game::Parts::TouchesOf(CharacterEntity& ghost) {
    for (auto& [known, touches] : ghostTouches) {
        if (known.Get() == &ghost) return touches;
    }
    // Entries of ghosts that are gone are dropped only when a new one is added, which keeps the
    // list from growing.
    std::erase_if(ghostTouches, [](const auto& entry) { return !entry.first; });
    return ghostTouches.emplace_back(&ghost, Touches()).second;
}

// Acts on colliders the ghost has begun to touch since its last call.
void Game::SimulateCollisions(CharacterEntity& ghost) {
    std::array<Collider*, std::tuple_size_v<Parts::Touches>> found;
    const int count = ghost.body ? ghost.body->FindOverlaps(found) : 0;
    Parts::Touches touched;
    std::copy_n(found.begin(), count, touched.begin());
    // The new touches are stored before anything is activated, and the loop works on copies, so
    // activations cannot disturb it. A ghost without a body stores none, and its next touches
    // count as new.
    const Parts::Touches known = std::exchange(parts->TouchesOf(ghost), touched);

    for (const Ref<Collider>& collider : touched) {
        // What an earlier one has activated may have removed this one.
        if (!collider || std::ranges::find(known, collider) != known.end()) continue;
        const Object& other = *collider->object;
        if (other.tag == "Trigger") {
            auto* trigger = other.GetInParents<TriggerEntity>();
            // Where all of a team are to come, the one of them who plays looks for the others.
            const bool waits = trigger && trigger->allPlayers && !otherCharacters.empty();
            if (trigger && !waits && trigger->CanActivate()) trigger->Activate(&ghost);
        } else if (other.tag == "Button") {
            auto* button = other.GetInParents<ButtonEntity>();
            if (button && !button->IsActivated()) button->Activate(&ghost);
        } else if (other.tag == "GravityPortal") {
            // Turns once on entering. Without the test against known touches, gravity would flip
            // in every step spent inside the portal.
            ghost.SetGravity(-ghost.gravity);
        }
    }
}

}
