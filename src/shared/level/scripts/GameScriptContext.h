// For whom a tile script runs.
#pragma once

#include "engine/object/Ref.h"

namespace Brastel {

class Entity;

struct GameScriptContext {
    Ref<Entity> enteringEntity;  // who set it off; null when the level or a death did
};

}
