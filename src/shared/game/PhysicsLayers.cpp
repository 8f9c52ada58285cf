/*
 * Names the physics and sorting layers at start-up and sets which physics layers ignore each other
 * in a given world.
 */
#include "src/shared/game/PhysicsLayers.h"

#include <array>
#include <string_view>

#include "engine/draw/Layers.h"
#include "engine/object/PhysicsLayer.h"
#include "engine/physics/PhysicsWorld.h"

namespace Brastel {

void RegisterLayers() {
    // The order must follow the PhysicsLayers enum: index 1, "Character", is CHARACTER_LAYER.
    static constexpr std::array<std::string_view, 3> PHYSICS{"Default", "Character", "IgnoreCharacter"};
    SetPhysicsLayerNames(PHYSICS);

    // From back to front.
    static constexpr std::array<std::string_view, 9> SORTING{
        "Background", "UnderDecoration", "BackgroundDecoration", "Terrain",    "Ghosts",
        "Default",    "Entities",        "ForegroundDecoration", "DragObjects"};
    SortingLayer::SetOrder(SORTING);
}

void ApplyLayerRules(PhysicsWorld& physics) {
    physics.SetLayersMeet(CHARACTER_LAYER, IGNORE_CHARACTER_LAYER, false);
    physics.SetLayersMeet(CHARACTER_LAYER, CHARACTER_LAYER, false);  // runners pass through each other
}

namespace {

// Runs RegisterLayers during static initialization; the comma expression drops its void result and
// yields true.
[[maybe_unused]] const bool registered = (RegisterLayers(), true);

}

}
