// What keeps this program from reaching another one, or from being reached.
#pragma once

#include "engine/base/Error.h"

namespace Brastel {

BRASTEL_ERROR(NetworkError)

}
