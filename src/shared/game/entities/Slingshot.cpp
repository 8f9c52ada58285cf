/*
 * Registers the component and includes the renderers that its references name.
 */
#include "src/shared/game/entities/Slingshot.h"

#include "engine/renderers/LineRenderer.h"
#include "engine/renderers/SpriteRenderer.h"

namespace Brastel {

REGISTER_COMPONENT(Slingshot)

}
