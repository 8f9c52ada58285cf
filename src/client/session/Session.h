// The signed-in player's data by a short name, for what asks for them again and again.
#pragma once

#include "src/client/session/DataController.h"

namespace Brastel {

inline DataController& Session() { return DataController::Instance(); }

}
