// The layers of the game's scenes, which templates name as below.
#pragma once

namespace Brastel {

enum PhysicsLayers : int {
    DEFAULT_LAYER,           // "Default"
    CHARACTER_LAYER,         // "Character"
    IGNORE_CHARACTER_LAYER,  // "IgnoreCharacter": the character passes through it
};

class PhysicsWorld;

// Makes the names of physics and sorting layers known. Done when the program starts; again only by tests that
// have named others.
void RegisterLayers();

// Which physics layers collide.
void ApplyLayerRules(PhysicsWorld& physics);

}
