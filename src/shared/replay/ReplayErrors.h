// What replays and their bit streams fail with, besides damaged data (engine/base/Error.h).
#pragma once

#include "engine/base/Error.h"

namespace Brastel {

BRASTEL_ERROR(StateError)                         // not at this moment: the caller's mistake
BRASTEL_ERROR(UnsupportedReplayVersionException)  // made by a newer version of the game, or a very old one

}
