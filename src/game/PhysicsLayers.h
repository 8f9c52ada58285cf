// The physics layers of the game, by their numbers. Templates name them as below.
#pragma once

namespace Brastel {

enum PhysicsLayers : int {
    DEFAULT_LAYER,           // "Default"
    CHARACTER_LAYER,         // "Character"
    IGNORE_CHARACTER_LAYER,  // "IgnoreCharacter": the character passes through it
};

// Before the first template of the game is loaded.
void RegisterPhysicsLayers();

}
