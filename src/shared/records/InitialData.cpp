/*
 * Gives the JSON conversion of InitialData its one compiled place.
 */
#include "src/shared/records/InitialData.h"

#include "engine/data/JsonBinding.h"

namespace Brastel {

COMPILE_JSON(InitialData)

}
