// The materials of what levels show.
#pragma once

#include <memory>

#include "engine/draw/Material.h"
#include "src/level/RavuPrefabPropertyId.h"

namespace Brastel {

// Any other value is ALPHA.
const std::shared_ptr<const Material>& GetMaterial(BlendMode mode);

}
