// What kinds of objects there are, and which figures they show.
#pragma once

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(
    RavuPrefabType, GROUP, SPAWN, SPRITE, TERRAIN, ICE, FLOATING_ZONE, CHARACTER, END_FLAG, GRABBER, BUMPER,
    SWITCHER, BOOSTER, HOOK_ANCHOR, DOUBLE_JUMPER, DASHER, FAN, GRAVITY_PORTAL, BUTTON, DOOR, KILLER,
    CHECKPOINT, REVIVE_PAD, UNIT, IMAGE, TEXT, AREA, POINT, SPRITE_SHAPE, PARTICLE_SYSTEM, SLINGSHOT)

// The figure of a sprite, and the outline that the editor stamps for a shape.
DESCRIBED_ENUM(
    RavuPrefabMeshType, NONE, SQUARE, CIRCLE, TRIANGLE, RIGHT_TRIANGLE, PENTAGON, HEXAGON, HEART, MOON,
    SQUARE_OUTLINE, CIRCLE_OUTLINE, SEMICIRCLE, SEMICIRCLE_OUTLINE, QUARTERCIRCLE, QUARTERCIRCLE_OUTLINE,
    SLOPE, HEPTAGON, OCTAGON, STAR, STAR_4, STAR_6, CROSS, RHOMBUS, DROP, TRAPEZOID, ROUNDED_SQUARE,
    ROUNDED_SQUARE_OUTLINE, SLOPE_IN, SLOPE_OUT)

// Its outline is its PATHS.
constexpr bool IsShape(RavuPrefabType type) {
    using enum RavuPrefabType;
    return type == TERRAIN || type == ICE || type == FLOATING_ZONE || type == AREA || type == SPRITE_SHAPE;
}

// The editor can merge such objects into one shape.
constexpr bool IsMergeable(RavuPrefabType type) {
    return type == RavuPrefabType::SPRITE || type == RavuPrefabType::SPRITE_SHAPE;
}

}
