// A level as a running game: for whoever plays it without a screen, such as servers, tests and tools.
//
//     Runtime runtime;
//     Game& game = LoadGame(runtime, level);
//     CharacterEntity& character = FindCharacter(game);
//
// A program that links only what is shared (`shared` in CMakeLists.txt) has no views, and says so at its
// start: Content::SkipsUnknownParts = true.
#pragma once

#include <memory>

#include "engine/object/Runtime.h"
#include "src/shared/game/Game.h"

namespace Brastel {

// Both throw an InvalidDataError for a level that can't be played.
Game& LoadGame(Runtime& runtime, const std::shared_ptr<LevelData>& level);
CharacterEntity& FindCharacter(Game& game);  // in levels of objects a new one at the start

}
