// The outline of what a picture shows, as polygons for colliders.
#pragma once

#include <vector>

#include "engine/base/Vector.h"
#include "engine/files/Picture.h"

namespace Brastel {

// One polygon for each island, counter-clockwise, in pixels from the lower left corner; holes are filled. No
// point of the true edge lies further than `tolerance` pixels from the polygon.
std::vector<std::vector<Vector2>> TraceOutlines(const Picture& picture, float tolerance);

}
