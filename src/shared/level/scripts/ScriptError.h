// A script asked for something that can't be: it ends, the game goes on.
#pragma once

#include "engine/base/Error.h"

namespace Brastel {

BRASTEL_ERROR(ScriptError)

}
