#include "src/shared/game/entities/Slingshot.h"

#include "engine/draw/LineRenderer.h"
#include "engine/draw/SpriteRenderer.h"

namespace Brastel {

REGISTER_COMPONENT(Slingshot)

}
