// The size of what is drawn on. One unit of the interface is one pixel, from the lower left corner, also on
// displays with a scale.
#pragma once

#include "engine/base/Vector.h"

namespace Brastel::Display {

// In pixels, never below 1 × 1. It follows the window.
Vector2Int Size();
// Without a window, or for one off screen, the size is what was set last; at first 1280 × 720.
void SetSize(Vector2Int size);

}
