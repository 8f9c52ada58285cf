// Which groups of an object's configuration are to be applied anew.
#pragma once

#include <cstdint>

namespace Brastel {

enum class RavuObjectUpdate : int32_t {
    NONE = 0,
    TRANSFORM = 1,
    MESH = 2,         // geometry of built meshes
    RENDERER = 4,     // materials, patterns, secondary colour
    COLOR = 8,        // vertex colours
    PHYSICS = 16,     // body, layer, tag, colliders
    PROPERTIES = 30,  // all but the transform
    ALL = 31
};

constexpr RavuObjectUpdate operator|(RavuObjectUpdate a, RavuObjectUpdate b) {
    return RavuObjectUpdate(int32_t(a) | int32_t(b));
}
constexpr RavuObjectUpdate operator&(RavuObjectUpdate a, RavuObjectUpdate b) {
    return RavuObjectUpdate(int32_t(a) & int32_t(b));
}
constexpr bool HasAny(RavuObjectUpdate update, RavuObjectUpdate groups) {
    return (update & groups) != RavuObjectUpdate::NONE;
}

}
