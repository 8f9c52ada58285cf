// Outlines of shapes. A path is closed: its last point joins its first. Several paths are read by the
// even-odd rule, so that one inside another is a hole, whichever way they run.
#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Vector.h"

namespace Brastel {

using Path = std::vector<Vector2>;
using Paths = std::vector<Path>;

// Templates write "0 0, 4 0, 4 4; 1 1, 2 1, 2 2": points parted by commas, paths by semicolons.
bool ParseField(std::string_view text, Paths& value);

}
