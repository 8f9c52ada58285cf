// Places of the world on the interface above it.
#pragma once

#include "engine/base/Vector.h"

namespace Brastel {

class Camera;
class Rectangle;

namespace CanvasUtils {

// Counted from the centre of the canvas, in its units.
Vector2 WorldToCanvas(const Rectangle& canvas, Vector2 worldPosition, const Camera& camera);

}
}
