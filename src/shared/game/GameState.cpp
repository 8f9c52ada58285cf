/*
 * Defines the special members where EntityState is complete, as destroying its unique pointers
 * requires.
 */
#include "src/shared/game/GameState.h"

#include "src/shared/game/entities/EntityState.h"

namespace Brastel {

GameState::GameState() = default;
GameState::GameState(GameState&&) noexcept = default;
GameState& GameState::operator=(GameState&&) noexcept = default;
GameState::~GameState() = default;

}
