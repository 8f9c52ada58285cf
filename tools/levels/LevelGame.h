// A built-in level as a game that the tools play.
#pragma once

#include <memory>

#include "engine/object/Runtime.h"
#include "src/shared/game/Game.h"

namespace Brastel {

// Both throw an InvalidDataError for a level that can't be played.
Game& LoadGame(Runtime& runtime, const std::shared_ptr<LevelData>& level);
CharacterEntity& FindCharacter(Game& game);  // in levels of objects a new one at the start

}
