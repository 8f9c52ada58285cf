// Between our units and the physics library's metres. Only files of this room include it.
//
// The library moves nothing farther than 2 metres a step. At half a metre a unit that is 4 units, enough for
// any fall. Halving and doubling are exact, so no bits are lost on the way.
#pragma once

#include <box2d/b2_math.h>

#include "engine/base/Vector.h"

namespace Brastel {

inline constexpr float METERS_PER_UNIT = 0.5f;

// Farther out, in units, the library's numbers are too coarse to tell what touches.
inline constexpr float WORLD_LIMIT = 100000;

inline b2Vec2 ToMeters(Vector2 v) { return {v.x * METERS_PER_UNIT, v.y * METERS_PER_UNIT}; }
inline Vector2 FromMeters(const b2Vec2& v) { return {v.x / METERS_PER_UNIT, v.y / METERS_PER_UNIT}; }

inline bool IsInWorld(Vector2 v) {
    return v.x >= -WORLD_LIMIT && v.x <= WORLD_LIMIT && v.y >= -WORLD_LIMIT && v.y <= WORLD_LIMIT;
}

}
