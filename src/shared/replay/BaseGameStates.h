// The game at the start of a level, which the frames of replays are read against. Old replays hold more of
// it.
#pragma once

#include "src/shared/game/Game.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

struct BaseGameStates {
    // Of a game that was just reset and has its character.
    explicit BaseGameStates(const Game& game) {
        game.SaveState(baseGameState, Replay::VERSION);
        game.SaveState(baseGameStateVersion12, GameState::LAST_FULL_VERSION);
    }
    const GameState& For(const Replay& replay) const {
        return replay.Version <= GameState::LAST_FULL_VERSION ? baseGameStateVersion12 : baseGameState;
    }

    GameState baseGameState, baseGameStateVersion12;
};

}
