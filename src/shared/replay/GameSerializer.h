// A step of a game as bits: what the player does in it, and the state of the game as differences from the
// state at the start of the level. As the base is always that one, each step can be read by itself.
//
// All versions since 3 can be read. The base must be saved under the rules of the same version
// (Game::SaveState).
#pragma once

#include "src/shared/game/GameInputState.h"
#include "src/shared/game/GameState.h"
#include "src/shared/replay/GameStateReader.h"
#include "src/shared/replay/GameStateWriter.h"

namespace Brastel::GameSerializer {

inline constexpr int32_t FIRST_WRITTEN_VERSION = GameState::LAST_FULL_VERSION + 1;

void Serialize(GameStateWriter& writer, const GameInputState& inputState, int32_t version);
void Deserialize(GameStateReader& reader, GameInputState& inputState, int32_t version);

void Serialize(GameStateWriter& writer, const GameState& state, const GameState& baseState, int32_t version);
// The state gets the entities of the base, whatever it held before.
void Deserialize(GameStateReader& reader, GameState& state, const GameState& baseState, int32_t version);

}
