// Colliders in the shape of sprites.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/physics/PolygonCollider.h"

namespace Brastel {

// One path for each polygon of the sprite. Needs no display.
inline void UpdateShapeToSprite(PolygonCollider& collider, const Sprite& sprite) {
    collider.SetPaths(sprite.Outlines());
}

}
