// What of an object can be touched, and what a frame or a picture goes by: not its light, its dust, and the
// lines that editors draw.
#pragma once

#include "engine/object/Object.h"
#include "engine/renderers/Renderer.h"

namespace Brastel {

inline bool IsSolid(const Renderer& renderer) {
    const std::string& tag = renderer.object->tag;
    return tag != "ExcludeRendererFromQueries" && tag != "ExcludeRenderer";
}

}
