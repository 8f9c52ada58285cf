// A snapshot of a running game: its clock and the states of its entities.
//
// Snapshots up to replay version 12 hold every entity of a tile level and what scripts have asked of the
// presentation. Later ones hold the characters only: the rest is simulated again.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Vector.h"
#include "engine/data/Describe.h"

namespace Brastel {

struct EntityState;

DESCRIBED_ENUM(GameLogicState, STARTING, PLAYING, ENDING, ENDED)

struct GameState {
    // The last replay version whose snapshots hold the whole game.
    static constexpr int32_t LAST_FULL_VERSION = 12;

    GameState();
    GameState(GameState&&) noexcept;
    GameState& operator=(GameState&&) noexcept;
    ~GameState();

    double time = 0;
    GameLogicState logicState{};
    float logicStateDuration = 0;

    // Up to version 12 only.
    std::string soundId, musicId;
    bool cinematic = false;
    int32_t panCameraToEntityId = 0;
    float panCameraDuration = 0;
    std::string gameText;
    float gameTextDuration = 0;
    bool inputEnabled = true;
    Vector2 gravity{0, -75};

    // In the order of the game's entities. Saving again reuses them.
    std::vector<std::unique_ptr<EntityState>> entityStates;
};

}
