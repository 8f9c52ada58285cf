// Where something goes in a room that is larger: "top left", "center", "bottom".
#pragma once

#include <string_view>

#include "engine/base/Vector.h"

namespace Brastel {

struct Alignment {
    Vector2 at{0, 1};  // fractions of the room that is left over, from the lower left corner

    bool operator==(const Alignment&) const = default;
};
bool ParseField(std::string_view text, Alignment& alignment);

}
