// The materials of what levels show.
#pragma once

#include <memory>

#include "engine/draw/DrawMaterial.h"
#include "src/shared/level/objects/RavuPrefabPropertyId.h"

namespace Brastel {

// Any other value is ALPHA.
const std::shared_ptr<const DrawMaterial>& GetMaterial(BlendMode mode);

}
